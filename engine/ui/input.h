#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 position, delta;  ///< design pixels
    bool isOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

enum class Key { Escape, Menu, F, Erase, Enter };

/// Fingers and keys of this frame. The mouse's primary button is a touch like any other. A touch that ended is listed
/// in its last frame.
class Input {
public:
    const std::vector<Touch>& touches() const { return touches_; }
    const Touch* touch(int finger) const;  ///< none when it is not down
    bool multiTouch = true;                ///< off: only the first finger counts

    // The primary button, or the finger that went down first
    bool pressed() const { return down_; }  ///< went down in this frame
    bool held() const { return held_; }
    bool released() const { return up_; }
    Vec2 position() const { return position_; }

    bool keyDown(Key key) const;  ///< went down in this frame
    bool keyUp(Key key) const;    ///< came up in this frame
    bool backKey() const { return keyDown(Key::Escape) || keyUp(Key::Menu); }
    const std::string& typed() const { return text_; }  ///< what the keyboard wrote in this frame

    // What window, tests and recordings put in; it counts from the next frame on. A finger that goes down and up
    // between two frames is down for one of them.
    void press(int finger, Vec2 position);
    void move(int finger, Vec2 position);
    void release(int finger);
    void cancel();  ///< all fingers: the system has taken them
    void key(Key key) { comingKeys_.push_back(key); }
    void releaseKey(Key key) { comingReleases_.push_back(key); }
    void type(std::string_view utf8) { comingText_ += utf8; }
    void hover(Vec2 position) { hover_ = position; }

    void beginFrame();
    void discardKeys();  ///< those of this frame: something in front of the game has taken them

private:
    struct Change {
        enum Kind { Press, Move, Release, Cancel } kind;
        int finger;
        Vec2 position;
    };
    bool apply(const Change& change);  // false: not in this frame
    Touch* find(int finger);
    std::vector<Change> coming_;
    std::vector<Key> comingKeys_, keys_, comingReleases_, releases_;
    std::string comingText_, text_;
    std::vector<Touch> touches_;
    Vec2 position_, hover_;
    int primary_ = -1;  // the finger that the primary button stands for
    bool down_ = false, held_ = false, up_ = false;
};

Input& input();

}
