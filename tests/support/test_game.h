#pragma once
#include <functional>
#include <memory>
#include <string>

#include "backstage/local_host.h"
#include "game/foundation/util/game_util.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"

/// The whole game with its packaged content: launched like a player's, with the local host and the local services
/// around it, and nothing that needs a window or a network.
///
///     TestGame game("Main");                                            // the page stands and is idle
///     game.back();                                                      // asks whether to quit
///     game.until([&] { return game.isOpen("PopupCommonYesOrNo"); }, 1);
///     game.tap("frame/continue");
///     game.expectIdle();
class TestGame {
public:
    struct Options {
        std::string page;               ///< to begin on; "": the page that the launch chooses for this player
        std::string level;              ///< to begin in
        std::function<void()> prepare;  ///< before the launch: preferences, the device
        std::function<void()> attend;   ///< at each start, also after a kill: to look on from the first frame
        bool lessons = false;           ///< off: a player who needs no lessons in the levels
        bool online = true;             ///< off: no service answers
        bool launched = true;           ///< off: the constructor does not wait for the first page
        std::string save;               ///< a folder of `keepSave`, to go on from there at the same time
        std::string content = CONTENT_FOLDER;
        int64_t utcMilliseconds = 1'767'225'600'000;  ///< 2026-01-01, midnight UTC
        uint64_t seed = 1;
        int windowWidth = 1280, windowHeight = 720;
        engine::SystemLanguage language = engine::SystemLanguage::English;  ///< of the device
    };
    static inline bool decodesAsPlayed = false;  ///< for measuring: tests decode no music

    explicit TestGame(const char* page = "") : TestGame(Options{.page = page}) {}
    explicit TestGame(Options options);
    ~TestGame();

    // Frames
    void step(engine::Seconds dt = 1.0 / 60) { engine_->step(dt); }
    void advance(engine::Seconds time) { engine_->advance(time); }
    void until(const std::function<bool()>& condition, engine::Seconds limit) { engine_->until(condition, limit); }
    /// Until a page stands and its loading screen is gone.
    void waitForPage(engine::Seconds limit = 15);
    static std::string page();  ///< "Main"; "" while none stands

    // The player. A path is looked for in the popup on top, then among all objects.
    void tap(const std::string& path);
    void back() { engine_->back(); }
    static bool isOpen(const std::string& popup);  ///< completely
    static bool isIdle();                          ///< touch is on, no page switch runs
    void expectIdle();                             ///< within 10 s

    /// Quits and starts again with all that was stored.
    void restart(std::function<void()> prepare = {});
    /// The process dies: the next start finds only what had reached the disk.
    void kill(std::function<void()> prepare = {});
    /// The process dies in the middle of a frame: what still runs until `kill` reaches the disk no more.
    void die();
    /// Copies what has reached the disk.
    void keepSave(const std::string& folder) const;

    TestEngine& engine() { return *engine_; }
    backstage::LocalHost& host() { return *host_; }

private:
    void start();
    Options options_;
    std::unique_ptr<TestFolder> profile_, lastWritten_;
    std::unique_ptr<TestEngine> engine_;
    backstage::LocalHost* host_ = nullptr;
};
