/*
 * Runs the app for a test frame by frame and judges its log at the end. The constructor builds the
 * app from the options and starts collecting log lines; waits and finger actions then advance it
 * through step, so onStep runs after their frames too. The destructor fails the test for logged
 * exceptions that expectException did not announce. A Spot works out its screen point when it is
 * built, so a finger aims at where the object was at that moment.
 */
#include "tests/support/test_engine.h"

#include <deque>

#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/collider.h"
#include "engine/ui/input.h"
#include "game/game.h"

TestEngine::TestEngine(Options options) {
    engine::setLogOutput(std::getenv("TEST_LOG") != nullptr);
    engine::Setup setup = zr::baseSetup();
    setup.profile = options.profile;
    setup.content = options.content;
    setup.classes = [this, classes = options.classes](engine::Registry& registry) {
        // The listener is set while the classes are registered, before the test's own
        // registration, so that lines logged from there on are caught.
        engine::listenToLog([this](const engine::LogLine& line) { log_.push_back(line); });
        if (classes) classes(registry);
    };
    setup.host = std::move(options.host);
    setup.firstScene = options.firstScene;
    setup.utcMilliseconds = options.utcMilliseconds;
    setup.seed = options.seed;
    app_ = std::make_unique<engine::App>(std::move(setup));
    engine::clock().zoneOffset = [](int64_t) { return 3600; };  // the game's midnights then fall on different moments
    engine::clock().zoneName = "UTC+1";
}

TestEngine::~TestEngine() {
    // Quitting comes before the log is read, so exceptions raised while the app shuts down count
    // as well.
    app_->quit();
    for (const engine::LogLine& line : log_) {
        if (line.level != engine::LogLevel::Exception) continue;
        // An announced part excuses any line that contains it, however many there are.
        const bool known =
            std::ranges::any_of(announced_, [&](auto& part) { return line.text.find(part) != std::string::npos; });
        if (!known) ADD_FAILURE() << "an exception was logged: " << line.text;
    }
    app_.reset();
}

void TestEngine::advance(engine::Seconds time) {
    // Rounds to whole frames: 0.45 s gives 27 steps. Without rounding, a product just below a
    // whole number would lose a frame.
    for (int i = int(std::lround(time * 60)); i > 0; --i) step();
}

void TestEngine::until(const std::function<bool()>& condition, engine::Seconds limit) {
    // The condition is checked before each step and once more after the last one. A limit of 2.5 s
    // allows 150 steps, and a condition that already holds takes none.
    for (int i = int(std::ceil(limit * 60)); !condition(); --i) {
        if (i <= 0) {
            ADD_FAILURE() << "still not so after " << limit << " s";
            return;
        }
        step();
    }
}

namespace {
engine::Vec2 middleOf(const engine::Object& object) {
    const auto canvas = object.getInParents<engine::Canvas>(true);
    // The root canvas decides, since an object on an overlay canvas is mapped to the screen
    // differently from one in the world.
    const bool overlay = canvas && canvas->root()->mode == engine::Canvas::Mode::Overlay;
    const auto toScreen = overlay ? engine::overlayToScreen() : engine::worldToScreen();
    if (!toScreen) {
        ADD_FAILURE() << object.path() << " is not on the screen: there is no camera";
        return {};
    }
    engine::Vec3 middle = object.position();
    if (object.rect()) {
        // Opposite corners are averaged, because the position of a rect is its pivot, which need
        // not be its middle. Without a rect the collider's centre is used, and failing that the
        // position.
        const auto corners = object.rect()->worldCorners();
        middle = (corners[0] + corners[2]) / 2;
    } else if (const auto collider = object.get<engine::Collider2D>()) {
        middle = collider->bounds().center();
    }
    return toScreen->point(middle).xy();
}
}

TestEngine::Spot::Spot(const engine::Ref<engine::Object>& object) : at(middleOf(*object)) {}
TestEngine::Spot::Spot(const std::string& path) {
    if (const auto object = engine::find(path); object && object->isActive())
        at = middleOf(*object);
    else
        ADD_FAILURE() << "there is no active object " << path;
}

void TestEngine::press(const Spot& spot, int finger) {
    engine::input().press(finger, spot.at);
    step();
}
void TestEngine::move(const Spot& spot, int finger) {
    engine::input().move(finger, spot.at);
    step();
}
void TestEngine::release(int finger) {
    engine::input().release(finger);
    step();
}
void TestEngine::drag(const Spot& from, const Spot& to, int frames) {
    press(from);
    // With 5 frames the finger stops at 0.2, 0.4, 0.6, 0.8 and 1 of the way, so it is released
    // exactly on the target.
    for (int i = 1; i <= frames; ++i) move(engine::lerp(from.at, to.at, float(i) / float(frames)));
    release();
}
void TestEngine::back() {
    engine::input().key(engine::Key::Escape);
    step();
}

void TestEngine::chance(std::vector<double> fractions) {
    // Shared, because the script is a copyable function and its copies must draw from one list.
    auto rest = std::make_shared<std::deque<double>>(fractions.begin(), fractions.end());
    engine::random().script = [rest] {
        const double next = rest->front();
        rest->pop_front();
        // Clearing the script right here would destroy the function while it is still running, so
        // that is posted for later.
        if (rest->empty()) engine::post([] { engine::random().script = nullptr; });
        return next;
    };
}

bool TestEngine::hasLogged(std::string_view part) const {
    return std::ranges::any_of(log_, [&](auto& line) { return line.text.find(part) != std::string::npos; });
}
