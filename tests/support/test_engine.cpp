#include "tests/support/test_engine.h"

#include <deque>

TestEngine::TestEngine(Options options) {
    engine::setLogOutput(std::getenv("TEST_LOG") != nullptr);
    engine::Setup setup;
    setup.profile = options.profile;
    setup.content = options.content;
    setup.classes = [this, classes = options.classes](engine::Registry& registry) {
        engine::listenToLog([this](const engine::LogLine& line) { log_.push_back(line); });
        if (classes) classes(registry);
    };
    setup.host = std::move(options.host);
    setup.firstScene = options.firstScene;
    setup.utcMilliseconds = options.utcMilliseconds;
    app_ = std::make_unique<engine::App>(std::move(setup));
    engine::clock().zoneOffset = [](int64_t) { return 3600; };  // the game's midnights then fall on different moments
    engine::clock().zoneName = "UTC+1";
}

TestEngine::~TestEngine() {
    app_->quit();
    for (const engine::LogLine& line : log_) {
        if (line.level != engine::LogLevel::Exception) continue;
        const bool known =
            std::ranges::any_of(announced_, [&](auto& part) { return line.text.find(part) != std::string::npos; });
        if (!known) ADD_FAILURE() << "an exception was logged: " << line.text;
    }
    app_.reset();
}

void TestEngine::advance(engine::Seconds time) {
    for (int i = int(std::lround(time * 60)); i > 0; --i) step();
}

void TestEngine::until(const std::function<bool()>& condition, engine::Seconds limit) {
    for (int i = int(std::ceil(limit * 60)); !condition(); --i) {
        if (i <= 0) {
            ADD_FAILURE() << "still not so after " << limit << " s";
            return;
        }
        step();
    }
}

void TestEngine::chance(std::vector<double> fractions) {
    auto rest = std::make_shared<std::deque<double>>(fractions.begin(), fractions.end());
    engine::random().script = [rest] {
        const double next = rest->front();
        rest->pop_front();
        if (rest->empty()) engine::post([] { engine::random().script = nullptr; });
        return next;
    };
}

bool TestEngine::hasLogged(std::string_view part) const {
    return std::ranges::any_of(log_, [&](auto& line) { return line.text.find(part) != std::string::npos; });
}
