#pragma once
#include "game/activities/streak/streak_popup.h"

namespace engine {
class Skeleton;
}

namespace zr {

/// Sorts the canvas of a part, when it has one, `above` orders over the popup that it is in.
void raiseInPopup(const ObjectRef& part, int above);
/// Plays a particle effect on a part, sorted in the same way.
ObjectRef playInPopup(const std::string& path, const ObjectRef& part, int above, bool autoDestroy);

/// A box of the marathon. The last character of its name is its number.
class MarathonRewardBoxController : public engine::Component {
public:
    Ref<engine::Skeleton> Sk;
    ObjectRef prize;  ///< each child shows one of its goods, with an "icon" and a "count"
    ObjectRef ndGlass, RewardBubblePos;
    Ref<PopupWithTips> _parentController, _parentController2;  ///< the main popup, the choice popup
    void fields(engine::Fields& f) override;

    ObjectRef particleObj;

    /// `unlock`: the run heads for this one.
    void init(bool unlock, const Ref<PopupWithTips>& marathonNoticeController,
              const Ref<PopupWithTips>& marathonChoiceController);
    void BoxParticle();
    void enableDescription() { canShowDescription = true; }
    void disableDescription() { canShowDescription = false; }

protected:
    void onFirstFrame() override;

private:
    int number() const { return name().back() - '0'; }
    void setUpView();
    void showPrize();
    void describe();
    void onShowNextGift(const engine::Any& activity);
    void onBoxOpen(const engine::Any& activity);

    bool isUnlock = false, canShowDescription = false;
};

/// The sign that stands where a box was passed by.
class MarathonIndicatorController : public engine::Component {
public:
    ObjectRef ndButton;  ///< the sign itself when not set
    Ref<engine::Skeleton> Sk;
    void fields(engine::Fields& f) override;

    void onFirstShow();

protected:
    void onFirstFrame() override;
};

/// A popup that lasts as long as its template's opening animation, which calls `callbackAppear` at its end.
class MarathonRewardBoxAniController : public PopupWindow::PopupWindowBase {
public:
    void fields(engine::Fields& f) override;

    using PopupWindowBase::createAndPopup;
    void createAndPopup(int /*index*/, Callback callback) { _callback = std::move(callback); }
    void popup() {}
    void callbackAppear();

private:
    Callback _callback;
};

}
