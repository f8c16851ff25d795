#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/clock.h"
#include "engine/draw/painter.h"
#include "engine/host/host.h"

namespace engine {

class Registry;

/// What a game needs to start.
struct Setup {
    std::string applicationId;
    std::vector<std::string_view> sortingLayers;  ///< back to front, all in front of "Default"
    /// Folder of the player's data; "" keeps all in memory (cache files go to a temporary folder).
    std::string profile;
    std::vector<std::string> content;  ///< folders of packaged resources, the first wins
    std::string firstScene;
    std::function<void(Registry&)> classes;               ///< registers the game's classes
    std::vector<std::function<void()>> beforeFirstScene;  ///< start-up hooks, in order
    std::vector<std::function<void()>> afterFirstScene;
    std::unique_ptr<Host> host;
    std::unique_ptr<Painter> painter;  ///< none: nothing is drawn
    uint64_t seed = 1;
    int64_t utcMilliseconds = 0;  ///< 0: the machine's clock
    bool realTime = false;        ///< clocks follow the machine; otherwise only `step` moves them
};

/// One running game. Several may follow each other in a process, never two at once.
///
/// A frame:
///   1  window and input events, clocks; quit, pause and focus; posted calls and host messages; finished requests and
///      loads become visible
///   2  a requested scene change
///   3  fixed steps that are due
///   4  pointer events of the UI
///   5  onFirstFrame of every component that became ready since
///   6  onFrame
///   7  waiting routines resume, then repeating calls that are due run
///   8  tweens and delayed calls; equal times in the order of creation
///   9  animators, skeletons, particles, with their events
///  10  onLateFrame
///  11  onFirstFrame of what became ready since, layout, then meshes of texts and canvases
///  12  drawing
///  13  routines that wait for the end of the frame
///  14  deferred destruction; unloaded assets read none
/// Within a step components run in the order of their awake.
class App {
public:
    explicit App(Setup setup);
    ~App();  ///< quits first when that has not happened
    App(const App&) = delete;

    void step(Seconds real = 1.0 / 60);  ///< one frame; none while paused
    void setFocus(bool focused);
    /// The window is hidden, or the process about to stop: handlers finish before it returns.
    void setPaused(bool paused);
    bool isPaused() const;
    /// Objects hear `onQuit`, everything is destroyed, preferences are saved.
    void quit();
    bool hasQuit() const;
    uint64_t checksum() const;  ///< of the game's state: objects, places, preferences, clocks

    static App* current();

    struct Parts;  // the single services, reached by their own functions
    Parts& parts() { return *parts_; }

private:
    std::unique_ptr<Parts> parts_;
};

void quitGame();    ///< ends the game after this frame
bool isQuitting();  ///< while objects hear `onQuit`, and afterwards

}
