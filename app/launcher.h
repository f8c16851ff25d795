#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/game.h"

namespace zr {

/// What the command line may ask for.
struct LaunchOptions {
    bool headless = false;
    std::optional<double> seconds;  ///< of game time, as fast as it can
    uint64_t seed = 1;
    std::string profile;  ///< where the player's data lies
    std::string content;
    int64_t utcMilliseconds = 0;
    std::string screenshot;  ///< a PNG of the last frame
    int width = 1280, height = 720;
    std::string page, popup, level;                  ///< where to begin instead of the launch
    std::optional<engine::SystemLanguage> language;  ///< of the device
    bool cheats = false;                             ///< the developers' tools can be reached
    bool autoplay = false;                           ///< the robots play `level`
    bool verbose = false, help = false;

    /// Throws std::runtime_error with a text for the player when a switch is unknown or its value makes no sense.
    static LaunchOptions read(const std::vector<std::string>& words);
};

/// The setup of the real game on these options.
engine::Setup gameSetup(const LaunchOptions& options);

/// Runs the game as the command line wants; answers the program's exit code.
int launch(const std::vector<std::string>& words);

}
