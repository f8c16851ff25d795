#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/app/app.h"
#include "engine/engine.h"

/// An engine for one test: no window, no sound, no content, and clocks that only the test moves. Its log is captured; a
/// line of level exception that the test did not announce fails it.
class TestEngine {
public:
    struct Options {
        std::function<void(engine::Registry&)> classes;
        std::vector<std::string> content;
        std::string profile;  ///< a folder to keep the preferences in; "" for memory only
        std::unique_ptr<engine::Host> host;
        std::string firstScene;
        int64_t utcMilliseconds = 1'767'225'600'000;  ///< 2026-01-01, midnight UTC
        uint64_t seed = 1;
    };
    TestEngine() : TestEngine(Options()) {}
    explicit TestEngine(Options options);
    ~TestEngine();

    void step(engine::Seconds dt = 1.0 / 60) {
        app_->step(dt);
        if (onStep) onStep();
    }
    std::function<void()> onStep;  ///< after each frame
    void steps(int count) {
        while (count-- > 0) step();
    }
    /// Steps by 1/60 s until the condition holds; fails the test when `limit` seconds of game time have passed.
    void until(const std::function<bool()>& condition, engine::Seconds limit);
    void advance(engine::Seconds time);  ///< that much game time, in steps of 1/60 s

    /// Where a finger goes: the middle of an object that is named by its path or given, or a point in design pixels.
    struct Spot {
        engine::Vec2 at;
        Spot(engine::Vec2 screen) : at(screen) {}
        Spot(const engine::Ref<engine::Object>& object);
        Spot(engine::Object* object) : Spot(engine::Ref<engine::Object>(object)) {}
        Spot(const char* path) : Spot(std::string(path)) {}
        Spot(const std::string& path);  ///< fails the test when there is no such active object
    };
    // Each goes through the real hit test and takes one frame. Whatever lies on top gets the finger.
    void press(const Spot& spot, int finger = 0);
    void move(const Spot& spot, int finger = 0);
    void release(int finger = 0);
    void tap(const Spot& spot, int finger = 0) { press(spot, finger), release(finger); }
    /// Press, move in some frames, release.
    void drag(const Spot& from, const Spot& to, int frames = 5);
    void back();  ///< the back key

    /// The next uniform fractions, one by one; afterwards the seed goes on.
    void chance(std::vector<double> fractions);

    const std::vector<engine::LogLine>& log() const { return log_; }
    bool hasLogged(std::string_view part) const;
    void expectException(std::string part) { announced_.push_back(std::move(part)); }

    engine::App& app() { return *app_; }

private:
    std::unique_ptr<engine::App> app_;
    std::vector<engine::LogLine> log_;
    std::vector<std::string> announced_;
};
