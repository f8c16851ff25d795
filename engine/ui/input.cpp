/*
 * Collects finger and key events between frames and turns them into one steady state per frame.
 * The feeding calls only queue; beginFrame() ages the touches of the last frame, applies what fits
 * through apply(), keeps the rest for later and then derives the primary button. Keys taken by
 * something else must be discarded after beginFrame(), which fills them anew.
 */
#include "engine/ui/input.h"

namespace engine {

Touch* Input::find(int finger) {
    const auto found = std::ranges::find(touches_, finger, &Touch::finger);
    // Points into touches_, so it holds only until a touch is added or erased.
    return found == touches_.end() ? nullptr : &*found;
}
const Touch* Input::touch(int finger) const { return const_cast<Input*>(this)->find(finger); }
void Input::discardKeys() {
    keys_.clear();
    releases_.clear();
    text_.clear();
}

bool Input::keyDown(Key key) const { return std::ranges::count(keys_, key) > 0; }
bool Input::keyUp(Key key) const { return std::ranges::count(releases_, key) > 0; }

void Input::press(int finger, Vec2 position) { coming_.push_back({Change::Press, finger, position}); }
void Input::move(int finger, Vec2 position) { coming_.push_back({Change::Move, finger, position}); }
void Input::release(int finger) { coming_.push_back({Change::Release, finger, {}}); }
void Input::cancel() { coming_.push_back({Change::Cancel, 0, {}}); }

void Input::beginFrame() {
    keys_ = std::exchange(comingKeys_, {});
    releases_ = std::exchange(comingReleases_, {});
    text_ = std::exchange(comingText_, {});
    // up_ is still that of the last frame. Without this, the same finger pressed again at once
    // would pass for the old primary and down_ would stay false.
    if (up_) primary_ = -1;
    std::erase_if(touches_, &Touch::isOver);
    for (Touch& t : touches_) {
        t.phase = TouchPhase::Stationary;
        t.delta = {};
    }

    std::vector<int> waiting;  // fingers whose next change belongs to a later frame; the rest of theirs waits too
    std::vector<Change> later;
    for (const Change& change : std::exchange(coming_, {})) {
        const bool all = change.kind == Change::Cancel;
        // Order is kept per finger: after press, move and release in one go, this frame shows
        // Began and the next applies both others, ending as Ended.
        if ((all && !waiting.empty()) || std::ranges::count(waiting, change.finger) || !apply(change)) {
            waiting.push_back(change.finger);
            later.push_back(change);
        }
    }
    coming_ = std::move(later);
    if (!multiTouch) {
        bool first = true;
        std::erase_if(touches_, [&](Touch& t) {
            // The first touch that is not over stays; touches that are over do not use up that
            // place.
            if (t.isOver() || std::exchange(first, false)) return false;
            if (t.phase == TouchPhase::Began) return true;  // nobody hears of it
            t.phase = TouchPhase::Cancelled;
            return false;
        });
    }

    down_ = up_ = false;
    const Touch* primary = touch(primary_);
    if (!primary) {
        // Only a finger that begins now can become primary. One that was already down does not
        // take over when the primary lifts.
        const auto first = std::ranges::find(touches_, TouchPhase::Began, &Touch::phase);
        primary_ = first == touches_.end() ? -1 : first->finger;
        primary = touch(primary_);
        down_ = primary;
    }
    held_ = primary && !primary->isOver();
    up_ = primary && !held_;
    position_ = primary ? primary->position : hover_;
    // Without a primary, position() therefore stays where the last one was until hover() says
    // otherwise.
    if (primary) hover_ = position_;
}

bool Input::apply(const Change& change) {
    Touch* touch = find(change.finger);
    switch (change.kind) {
        case Change::Press:
            // False if the finger's earlier touch ended in this very frame: the new press waits
            // until that one is erased.
            if (touch) return !touch->isOver();  // a finger that is down already is no new one
            touches_.push_back({change.finger, TouchPhase::Began, change.position, {}});
            return true;
        case Change::Move:
            if (!touch || touch->isOver()) return true;
            if (touch->phase == TouchPhase::Began) return false;
            touch->phase = TouchPhase::Moved;
            // Several moves in a frame add up: from x 0 to 3 to 5 gives a delta of 5.
            touch->delta += change.position - touch->position;
            touch->position = change.position;
            return true;
        case Change::Release:
            if (!touch || touch->isOver()) return true;
            if (touch->phase == TouchPhase::Began) return false;
            touch->phase = TouchPhase::Ended;
            return true;
        case Change::Cancel:
            // Unlike a release this does not spare touches in Began: a press cancelled before the
            // frame is listed as Cancelled only.
            for (Touch& t : touches_)
                if (!t.isOver()) t.phase = TouchPhase::Cancelled;
            return true;
    }
    return true;
}

}
