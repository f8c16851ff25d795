/*
 * Checks small helpers one by one, mostly through tables of input and expected result. Those that
 * depend on time, screen or language read them from the engine, so the tests set these values
 * directly instead of waiting. A fresh TestEngine in each such test keeps the settings apart.
 */
#include "game/foundation/util/game_util.h"

#include "engine/draw/screen.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/vesta_helper.h"
#include "game/game.h"
#include "tests/support/test_engine.h"

using namespace engine;
using namespace zr;

namespace {

TEST(GameUtilTexts, AreCutFoldedAndSplit) {
    struct {
        // The end mark is searched behind the start mark: "]a[b]" gives "b", and the first pair
        // wins in "[x][y]". If either mark is missing, the result is empty.
        const char *from, *start, *end, *middle;
    } cuts[] = {{"[1,2]#x", "[", "]", "1,2"}, {"[x][y]", "[", "]", "x"}, {"a[b", "[", "]", ""},
                {"]a[b]", "[", "]", "b"},     {"abc", "[", "]", ""},     {"", "[", "]", ""}};
    for (const auto& c : cuts) EXPECT_EQ(GameUtil::MidStrEx(c.from, c.start, c.end), c.middle) << c.from;

    struct {
        const char *from, *to;
    } escapes[] = {{"plain é", "plain é"},
                   {R"(one\ntwo)", "one\ntwo"},
                   {R"(\t\x41\101\u00e9\cA\.)", "\tAAé\x01."},
                   {R"(\q \8 \xZ1 \)", R"(\q \8 \xZ1 \)"},
                   {R"(\ud83c\udf73)", "🍳"},
                   {R"(a\\b)", R"(a\b)"}};
    for (const auto& e : escapes) EXPECT_EQ(Extensions::DealString(e.from), e.to) << e.from;

    EXPECT_EQ(Extensions::SplitEx("", ',').size(), 0u);
    // Empty parts are kept, also behind the last comma, while an empty text has no parts at all.
    EXPECT_EQ(Extensions::SplitEx("a,,b,", ','), (std::vector<std::string>{"a", "", "b", ""}));
    EXPECT_EQ(Extensions::GetLeft("12-3-4", "-"), "12");
}

TEST(GameUtilTexts, OfDurations) {
    TestEngine engine;  // without a text table the units show their keys
    struct {
        int64_t seconds;
        const char *clock, *words;
    } cases[] = {{59, "00:00:59", ""},
                 {3599, "00:59:59", "59UI_time_minute_desc"},
                 {86400, "00:00:00", "1UI_time_day_desc"},
                 {90061, "01:01:01", "1UI_time_day_desc1K1UI_time_minute_desc"}};
    for (const auto& c : cases) {
        // The clock drops whole days: 86400 s shows 00:00:00, and 90061 s, which is 1 day, 1 hour,
        // 1 minute and 1 second, shows 01:01:01.
        EXPECT_EQ(GameUtil::CastTime2(c.seconds), c.clock);
        // The words leave seconds out, so 59 s give an empty text. "K" takes the place of the hour
        // unit; without it the default key is used, as below.
        EXPECT_EQ(GameUtil::CastTime(c.seconds, "K"), c.words);
    }
    EXPECT_EQ(GameUtil::CastTime(3600), "1UI_time_h");
    EXPECT_EQ(GameUtil::GetLocalText("nowhere"), "");
    EXPECT_TRUE(engine.hasLogged("Key: nowhere"));
}

TEST(GameUtilClicks, CountAgainOnlyAfterTheirTime) {
    TestEngine engine;
    engine::clock().realSeconds = 8;
    auto at = [](double now) {
        engine::clock().realSeconds = now;
        return GameUtil::CanClick("buy", 0.5f);
    };
    EXPECT_TRUE(at(8));
    EXPECT_FALSE(at(8.25));
    EXPECT_FALSE(at(8.5)) << "exactly at its end";
    EXPECT_TRUE(at(8.53125));
    // Counted from 8.53125 this is only 0.46875 s. The refused clicks before did not restart the
    // wait.
    EXPECT_FALSE(at(9)) << "since the last one that counted";
    // Each name has a wait of its own.
    EXPECT_TRUE(GameUtil::CanClick("sell", 0.5f));
}

TEST(GameUtilCalls, ComeLaterOnceAndEndByTheirId) {
    TestEngine engine;
    std::string said;
    // Even a delay of 0 waits for the next frame.
    GameUtil::DelayCall(0, [&] { said += 'a'; });
    EXPECT_EQ(said, "");
    GameUtil::DelayCall(
        0.5f, [&] { said += 'b'; }, "x");
    GameUtil::DelayCall(
        0.5f, [&] { said += 'c'; }, "x");
    // A call without a function must pass without an error.
    GameUtil::DelayCall(0.1f, {});
    const Ref<Object> view = create("view");
    GameUtil::DelayCall(0.5f, [&] { said += 'v'; }).owner(view);
    engine.step();
    EXPECT_EQ(said, "a");
    // Ends both calls that share the id. The one that belongs to the view ends with its object, so
    // nothing is added to "a".
    killTweens("x");
    destroyNow(view);
    engine.advance(1);
    EXPECT_EQ(said, "a");
}

TEST(GameUtilClock, ShowsTheWallAndTheSteadyTimeApart) {
    TestEngine engine;
    const double steady = GameUtil::GetMonotonicMilliseconds();
    // Local time runs one hour ahead of UTC here, which is also why 86400 reads as 01:00 below.
    EXPECT_EQ(GameUtil::GetLocalSystemTimeNow(), GameUtil::GetTimeStampL() + 3600);
    // Setting the wall clock forward by an hour must not touch the steady time.
    engine::clock().utcMilliseconds += 3'600'000;
    EXPECT_EQ(GameUtil::GetMonotonicMilliseconds(), steady);
    EXPECT_EQ(GameUtil::TimeStampToLocalTime(86400), "1970-01-02 01:00:00");
}

TEST(GameUtil, KnowTheShapeOfTheScreenAndTheLanguage) {
    TestEngine engine({.classes = registerFoundation});
    struct {
        int width, height;
        bool tablet;
        // The three screens have ratios of about 1.33, 1.78 and 2.22: a tablet, a plain phone and
        // one long enough to need room for a notch.
        float notch;
    } cases[] = {{1663, 1247, true, 0}, {1920, 1080, false, 0}, {2400, 1080, false, 120}};
    for (const auto& c : cases) {
        screen().set(c.width, c.height);
        EXPECT_EQ(GameUtil::IsIpad(), c.tablet);
        EXPECT_EQ(GameUtil::GetNotchScreenOffset(), c.notch);
    }
    resources().add("SettingAsset", std::make_unique<SettingAsset>());
    using Variants = OrderedMap<std::string, OrderedMap<std::string, int>>;
    // The keys are language names in lower case. Korean has no entry and falls back to english;
    // without any entry the result is empty.
    const Variants data{{"english", {{"a", 1}}}, {"chinesesimplified", {{"a", 2}}}};
    SettingReader::ScriptableObject()->Language = SystemLanguage::ChineseSimplified;
    EXPECT_EQ(GameUtil::Dic(data).get("a"), 2);
    EXPECT_FALSE(GameUtil::IsChinese());
    SettingReader::ScriptableObject()->Language = SystemLanguage::Korean;
    EXPECT_EQ(GameUtil::Dic(data).get("a"), 1);
    EXPECT_TRUE(GameUtil::Dic(Variants()).empty());
}

TEST(VestaHelper, BoundsHoldThePlacesOfWhatHasNoMesh) {
    TestEngine engine;
    const ObjectRef shelf = engine::create("shelf"), jar = engine::create("jar", shelf);
    shelf->setPosition({5, 7, 0});
    jar->setPosition({8, 6, 0});
    // The corners come from the positions alone: x from 5 to 8 and y from 6 to 7, given as lower
    // corner and size.
    EXPECT_EQ(TAMSOR::VestaHelper::CalcGamaObjectBoundsInWorld(shelf), engine::Rect(5, 6, 3, 1));
}

TEST(LooseValues, AreEqualAcrossNumbersTextsAndLists) {
    const Any texts = Any::List{"5", "7"}, numbers = Any::List{5, 7};
    struct {
        Any a, b;
        // The comparison has a direction: a list on the left equals a number it contains, also as
        // text, but a list on the right never matches. A text on the right is not looked up in a
        // list, and 5 differs from 5.0.
        bool equal;
    } cases[] = {{5, 5, true},          {5, "5", true},    {"5", 5, true},     {"a", "a", true},
                 {5, 5.0, false},       {texts, 5, true},  {numbers, 7, true}, {texts, "5", false},
                 {numbers, "5", false}, {Any(), 5, false}, {5, Any(), false},  {std::vector<int>{5}, 5, true},
                 {5, texts, false}};
    // The pointer difference prints the index of the failing row.
    for (const auto& c : cases) EXPECT_EQ(Extensions::EqualsEx(c.a, c.b), c.equal) << &c - cases;
    EXPECT_EQ(Extensions::IndexOfEx("tomato", "mat"), 2);
    EXPECT_EQ(Extensions::IndexOfEx(texts, "5"), -1);
}

TEST(Lists, AreShuffledSoThatNothingStays) {
    TestEngine engine;
    for (int count = 0; count < 8; ++count)
        for (int round = 0; round < 20; ++round) {
            std::vector<int> list(static_cast<size_t>(count));
            for (int i = 0; i < count; ++i) list[size_t(i)] = i;
            Extensions::shuffle(list);
            // A single element has nowhere to go, so lists of 0 and 1 are left out.
            for (int i = 0; count > 1 && i < count; ++i) EXPECT_NE(list[size_t(i)], i);
            std::ranges::sort(list);
            // After sorting, each number must be there exactly once: nothing was lost or doubled.
            for (int i = 0; i < count; ++i) EXPECT_EQ(list[size_t(i)], i);
        }
}

}
