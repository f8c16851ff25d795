#pragma once

namespace engine {

/// Whether the game's clocks follow the machine's. When only `App::step` moves them, nothing may depend on how busy the
/// machine is: the same input then plays the same game.
bool followsMachine();
/// Seconds of a clock that runs on within a frame. It stands still in a game that does not follow the machine.
double machineSeconds();

}
