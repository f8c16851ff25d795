#pragma once
#include <memory>
#include <string>

#include "engine/draw/painter.h"

namespace engine {

class App;

/// The game's window with its input and sound, or the same pictures without a display. Made before the game, whose
/// setup takes its painter, and ended after it.
class Window {
public:
    struct Options {
        std::string title;
        int width = 1280, height = 720;
        bool offscreen = false;  ///< draws without a display, for screenshots
        bool sound = true;
    };
    explicit Window(const Options& options);  ///< throws std::runtime_error with a clear text when it cannot open
    ~Window();
    std::unique_ptr<Painter> painter();  ///< for the setup of the game
    /// Hands input and window events to the game and shows frames until the player or the game quits.
    void run(App& app);
    void pump(App& app);  ///< only takes events in

private:
    struct Impl;
    std::unique_ptr<Impl> impl_;
};

}
