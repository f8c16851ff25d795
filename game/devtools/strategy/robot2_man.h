#pragma once
#include <memory>

namespace zr {

class GameFSM;

/// The strategy robot: it plays the running level through the taps that a player has.
class Robot2Man {
public:
    void start();
    void stop();
    void onLevelBegin(const std::shared_ptr<GameFSM>& fsm);
    void pause() { bPause = true; }
    void resume() { bPause = false; }

    bool bPause = false;
};

}
