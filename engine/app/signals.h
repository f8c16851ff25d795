#pragma once

namespace engine {

/// From now on a hang-up, a termination and Ctrl-C make the game quit and save at its next step. A game that does not
/// get there within ten seconds is killed.
void quitOnSignals();
bool takeQuitSignal();  ///< true once after such a signal

}
