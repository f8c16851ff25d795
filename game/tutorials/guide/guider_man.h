#pragma once
#include "game/foundation/singletons.h"
#include "game/tutorials/guide/guide_types.h"
#include "game/tutorials/guider_step.h"

namespace zr {

struct FTERect;
class TutorialConfig;
class UserGuidPopup;

/// The one door through which tutorials drive the guide overlay, and the keeper of the finished guide steps. The
/// overlay belongs to the page; without one, all that would show or hide something does nothing.
class GuiderMan : public ZRMonoSingleton<GuiderMan, endsWithSave(28)> {
public:
    bool isExecuting = false;  ///< a guide is on the screen; no advert interrupts it
    bool isShowGuide = true;
    bool isTutorialPoping = false;  ///< a tip has just opened: taps do not dismiss it yet
    Ref<UserGuidPopup> _userGuidPopup;

    // Steps
    bool isFinished(GuiderStep step) const;  ///< all are, while levels play by themselves
    void saveStep(GuiderStep step);
    void SetFinish(GuiderStep step);  ///< the same, and no step is in progress any more
    int CurrentGuid() const;          ///< the step in progress on the map, over restarts; -1 for none
    void CurrentGuid(int step);
    /// That step was begun on this page and holds the player. One that an earlier visit has left does not.
    bool isLeading() const { return isLeading_; }
    void setInGuidingStep(GuiderStep step, bool inGuiding) { inGuidingList[step] = inGuiding; }
    bool isStepInGuiding(GuiderStep step) const { return inGuidingList.get(step); }
    void setExecuting(bool executing);
    void setStopCallback(Callback callback) { _stopCallback = std::move(callback); }
    void stop();

    // The overlay
    void Init() override;  ///< every page calls it
    void SetSortingLayer(const std::string& layer);
    void ResetSortingLayer() { SetSortingLayer("PopupUINewGuide"); }
    void showGuide(const FTERect* rect = nullptr, float opacity = 0, bool dontClearStencil = false);
    void hideAll();

    // Its dark layer and hole
    void showDark(bool bWeak = false);  ///< weak: without the dark layer
    static bool isScreenDark();         ///< by any guide: it leaves nothing to tap but its hole
    void hideGuide();
    void showWhite(bool bWeak = false);
    void hideWhite();
    void showRectGuide(const ObjectRef& target, float opacity, bool dontClearStencil = false, bool ignoreClick = false,
                       bool bWeak = false);
    void addStencil();
    void clearClippingStencil();
    void showCircle();
    void hideCircle();
    void refrechCircleInfo(DisplayRect circle);
    void RefreshCircleInfoIpad();
    void switchGuideTipType(GuideTipType type);
    void hideGuideTip();

    // Its hand, which turns by the overlay's own rules
    void showArrow(const ObjectRef& target, bool flipX = false, bool flipY = false, bool autoFlip = false,
                   const std::string& handAnimation = "", bool bWeak = false);
    void showFlipArrowWithoutChalk(const ObjectRef& target, bool flipX = false, bool flipY = false,
                                   bool autoFlip = false, const std::string& handAnimation = "", bool bWeak = false);
    void showArrowWithoutHand(const ObjectRef& target, bool bWeak = false);
    void hideArrow();
    void SetFingerPos(engine::Vec3 localPosition);

    // Its tip
    std::shared_ptr<TutorialConfig> getTutorialConfig(const std::string& id) const;
    void showTutorial(int tutorialId, bool tapToContinue = false, const engine::Any& extra = {}, bool bWeak = false);
    void hideTutorial();
    void RefreshDesLocalposition(engine::Vec3 position);
    void SetAutoAdjustPos(bool on);

    // Touches on the overlay
    void initTouchEvent(bool isThrough);
    /// Serves one touch, and only when the hole is open by now.
    void regTouchClippingEvent(Callback callback, bool isBackgroundEvent = false);
    void registerFTETouchCallback(Callback callback);  ///< hears every touch
    void setClippingLayerFilter(FilterAction filter);
    void clearParameter();

protected:
    void Initialize() override {}

private:
    void _showArrow(const ObjectRef& target, bool noHand, bool bWeak);
    void onTouched();

    Callback _stopCallback, _touchCallback;
    engine::OrderedMap<GuiderStep, bool> inGuidingList;
    engine::Tween tipOpening_;
    bool isLeading_ = false;
};

}
