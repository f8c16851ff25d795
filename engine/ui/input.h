#pragma once
#include <vector>

#include "engine/core/math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 position, delta;  ///< design pixels
};

enum class Key { Escape, Menu, F };

/// Fingers and keys of this frame. The mouse's primary button is a touch like any other. A touch that ended is listed
/// in its last frame.
class Input {
public:
    const std::vector<Touch>& touches() const { return touches_; }
    bool multiTouch = true;  ///< off: only the first finger counts

    bool pressed() const { return down_; }  ///< the primary button or finger went down in this frame
    bool held() const { return held_; }
    bool released() const { return up_; }
    Vec2 position() const { return position_; }
    bool keyDown(Key key) const;  ///< went down in this frame

    // What window, tests and recordings put in; it counts from the next frame on
    void press(int finger, Vec2 position);
    void move(int finger, Vec2 position);
    void release(int finger);
    void cancel();  ///< all fingers
    void key(Key key);
    void hover(Vec2 position);

    void beginFrame();

private:
    struct Change {
        enum Kind { Press, Move, Release, Cancel } kind;
        int finger;
        Vec2 position;
    };
    std::vector<Change> coming_;
    std::vector<Key> comingKeys_, keys_;
    std::vector<Touch> touches_;
    Vec2 position_;
    bool down_ = false, held_ = false, up_ = false;
};

Input& input();

}
