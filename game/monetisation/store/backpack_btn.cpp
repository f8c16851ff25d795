/*
 * Slides the bag between a place below the screen and a resting place 1.5 units higher. `onAwake`
 * works out both places, and `MoveIn` and `MoveOut` animate between them. The bag serves one
 * visit, since it destroys itself after `MoveOut`.
 */
#include "game/monetisation/store/backpack_btn.h"

#include "engine/draw/screen.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

namespace {
constexpr double kSlide = 0.2;
}

void BackpackBtn::onAwake() {
    // The integer division drops the fraction: a width of 1080 gives 5, and so an x of 3.
    const int halfWidth = engine::screen().width / 200;  // in whole world units
    outPos_ = {float(halfWidth) * 0.6f, float(engine::screen().height) / -200 - 1, 0};
    inPos_ = outPos_ + engine::Vec3(0, 1.5f, 0);
    object()->setPosition(outPos_);
}

void BackpackBtn::MoveIn(Callback call) {
    if (std::exchange(ismoving_, true)) return;
    object()->setPosition(outPos_);
    engine::moveTo(object(), inPos_, kSlide).onComplete([this, call = std::move(call)] {
        // Runs while `ismoving_` is still set, so a `MoveIn` from inside the callback is ignored.
        if (call) call();
        ismoving_ = false;
    });
}

void BackpackBtn::MoveOut(Callback call) {
    engine::killTweensOf(object());
    ismoving_ = true;
    engine::moveTo(object(), outPos_, kSlide).onComplete([this, call = std::move(call)] {
        if (call) call();
        engine::destroy(object());
    });
}

void BackpackBtn::Setlayer(const std::string& layername, int order) {
    const auto sprite = get<engine::SpriteRenderer>();
    sprite->setSortingLayer(layername);
    sprite->setSortingOrder(order);
}

void BackpackBtn::raiseAbovePopups() {
    using PopupWindow::PopupWindowBase;
    Setlayer(PopupWindowBase::sortingName, *PopupWindowBase::curMaxSortingOrder + 1);
}

}
