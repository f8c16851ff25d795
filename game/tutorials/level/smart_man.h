#pragma once

namespace zr {

class GameFSM;

/// The hint for a player who does nothing: it finds the area to tap next. The level's state machine owns it.
class SmartMan {
public:
    explicit SmartMan(GameFSM& level) : fsm(level) {}

    void reset();
    void update(float /*dt*/) {}
    void checkInvalidate();  ///< ends a hint that points at the wrong area by now
    void onClickArea();      ///< a tap of the player ends it

    GameFSM& fsm;
    bool _work = false;  ///< a hand shows the hint
    int currentActionArea = 0;
};

}
