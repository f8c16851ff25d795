#include <thread>

#include "engine/core/promise.h"
#include "tests/support/test_engine.h"

using namespace engine;

namespace {

TEST(StringFormat, WriteNumbersByFixedRules) {
    struct {
        float number;
        const char* text;
    } floats[] = {{30, "30"},       {0.1f, "0.1"},         {30.000002f, "30"},  {1234567, "1234567"},
                  {1e7f, "1E+07"},  {0.0001f, "0.0001"},   {0.00001f, "1E-05"}, {1.5e-6f, "1.5E-06"},
                  {-2.50f, "-2.5"}, {1.f / 3, "0.3333333"}};
    for (const auto& c : floats) EXPECT_EQ(toText(c.number), c.text);
    struct {
        double number;
        const char* text;
    } doubles[] = {
        {0.1, "0.1"}, {1.0 / 3, "0.3333333333333333"}, {123456789012345, "123456789012345"}, {1e15, "1E+15"}};
    for (const auto& c : doubles) EXPECT_EQ(toText(c.number), c.text);
    EXPECT_EQ(format("{0}/{1:D2} {2:F2} {3:###,###}|{4:###,###} {5:X} {7}", "a", 7, 2.345, 1234567, 0, 255),
              "a/07 2.35 1,234,567| FF {7}");
}

TEST(StringFormat, ReadNumbersStrictly) {
    for (const char* wrong : {"", " ", "1x", "1 2", "0x10", "1,5", "--1", "99999999999"}) {
        EXPECT_FALSE(tryParseInt(wrong)) << wrong;
        EXPECT_THROW(parseInt(wrong), ParseError) << wrong;
    }
    EXPECT_EQ(parseInt(" -12 "), -12);
    EXPECT_FLOAT_EQ(parseFloat("1.5e2"), 150);
    EXPECT_EQ(toInt(3e9), INT32_MIN);
    EXPECT_EQ(toInt(-3.9), -3);
    EXPECT_EQ(roundHalfEven(2.5), 2);
    EXPECT_EQ(roundHalfAway(2.5), 3);
    EXPECT_EQ(unescape(R"(a\nb\u00e9\q\)"), "a\nb\xC3\xA9\\q\\");
    EXPECT_EQ(validUtf8("a\xFF\xC3\xA9\xE2\x82"), "a\xEF\xBF\xBD\xC3\xA9\xEF\xBF\xBD");
}

TEST(Date, FollowTheCalendarAndTheZone) {
    EXPECT_EQ(formatDate(dateOf(951782399), "yyyy-MM-dd HH:mm:ss"), "2000-02-28 23:59:59");
    EXPECT_EQ(formatDate(dateOf(951782400), "yyyyMMdd"), "20000229");
    EXPECT_EQ(dateOf(-1).year, 1969);
    for (const int64_t moment : {0ll, 1767225600ll, 4102444799ll, -86401ll})
        EXPECT_EQ(secondsOf(dateOf(moment)), moment);
    Clock clock;
    clock.utcMilliseconds = 1767225600'000;  // midnight in UTC, one hour later here
    clock.zoneOffset = [](int64_t) { return 3600; };
    EXPECT_EQ(clock.nextLocalMidnight() - clock.utcSeconds(), 23 * 3600);
}

struct Listener : Tracked {
    std::vector<int> heard;
    Handlers<int>* handlers = nullptr;
    void hear(int value) { heard.push_back(value); }
    void leave(int) { handlers->remove({this, &Listener::leave}); }
    void join(int) { handlers->add({this, &Listener::hear}); }
};

TEST(Handlers, SurviveChangesDuringACall) {
    Handlers<int> handlers;
    Listener a, b;
    a.handlers = b.handlers = &handlers;
    handlers.add({&a, &Listener::leave});
    handlers.add({&a, &Listener::join});
    handlers.add({&b, &Listener::hear});
    handlers.add({&b, &Listener::hear});
    handlers(1);
    EXPECT_EQ(a.heard, std::vector<int>());
    EXPECT_EQ(b.heard, (std::vector<int>{1, 1}));
    handlers.remove({&b, &Listener::hear});  // the last of the two
    handlers(2);
    EXPECT_EQ(a.heard, std::vector<int>{2}) << "joined during the first call";
    EXPECT_EQ(b.heard, (std::vector<int>{1, 1, 2}));
    {
        Listener gone;
        handlers = Handler<int>(&gone, &Listener::hear);
        handlers.connect(&gone, [](int) { ADD_FAILURE() << "its owner is gone"; });
    }
    handlers(3);
    EXPECT_TRUE(handlers.empty());
}

TEST(Ref, ReadNoneForEverOnceTheirTargetIsGone) {
    std::vector<Ref<Listener>> old;
    for (int i = 0; i < 100; ++i) {
        const auto one = std::make_unique<Listener>();
        for (const auto& ref : old) EXPECT_FALSE(ref == one.get());  // though memory and slot are used again
        old.emplace_back(one.get());
        EXPECT_TRUE(old.back());
    }
    EXPECT_THROW(old[0]->hear(1), DeadObject);
    EXPECT_TRUE(old[0] == old[1] && old[0] == nullptr);
}

TEST(Any, GivesAReferenceBackAsItsOwnClassOrABase) {
    struct Pan : Tracked {};
    struct Wok : Pan {};
    auto wok = std::make_unique<Wok>();
    const Any any = Ref(wok.get());
    EXPECT_EQ(any.get<Ref<Wok>>().get(), wok.get());
    EXPECT_EQ(any.get<Ref<Pan>>().get(), wok.get());
    wok.reset();
    EXPECT_FALSE(any.get<Ref<Wok>>());
}

TEST(OrderedMap, KeepTheOrderOfFirstInsertion) {
    OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}, {"c", 3}};
    map["b"] = 9;
    map.erase("a");
    map["a"] = 4;
    EXPECT_EQ(map.keys(), (std::vector<std::string>{"b", "c", "a"}));
    const OrderedMap<std::string, int> copy = map;
    map.clear();
    EXPECT_EQ(copy.get("b"), 9);
    EXPECT_EQ(copy.get("x", -1), -1);
}

TEST(Log, MayFailAndWriteThemselves) {
    TestEngine engine;
    int heard = 0;
    listenToLog([&](const LogLine& line) {
        ++heard;
        logInfo("heard ", line.text);
        throw std::runtime_error("listener");
    });
    logInfo("a");
    guarded("a test", "", [] { logInfo("b"); });
    EXPECT_EQ(heard, 2);
    EXPECT_TRUE(engine.hasLogged("b"));
    std::thread([] { logInfo("from a worker"); }).join();
    EXPECT_EQ(heard, 2) << "listeners hear it on their own thread";
    engine.step();
    EXPECT_EQ(heard, 3);
}

TEST(Random, KeepsItsBounds) {
    TestEngine engine;
    engine.chance({0, 1, 1, 1});
    EXPECT_EQ(engine::random().range(3, 6), 3);
    EXPECT_EQ(engine::random().range(3, 6), 5);
    EXPECT_FLOAT_EQ(engine::random().range(0.f, 2.f), 2);
    const float weights[] = {0, 2, 1, 0};
    EXPECT_EQ(pickWeighted(weights), 2) << "the last entry with a weight";
    EXPECT_EQ(pickWeighted(std::span(weights, 1)), -1);
}

TEST(Promise, AnswerOnce) {
    Promise<int> first;
    std::vector<std::string> told;
    first
        .chain([](int value) {
            Promise<std::string> next;
            value > 0 ? next.resolve("got " + toText(value)) : next.reject("too small");
            return next;
        })
        .then([&](const std::string& text) { told.push_back(text); });
    first.resolve(3);
    first.resolve(4);
    first.then([&](int value) { told.push_back(toText(value)); });
    EXPECT_EQ(told, (std::vector<std::string>{"got 3", "3"}));
}

}
