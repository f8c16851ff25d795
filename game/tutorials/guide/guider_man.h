#pragma once
#include "game/foundation/singletons.h"
#include "game/tutorials/guide/guide_types.h"
#include "game/tutorials/guider_step.h"

namespace zr {

struct FTERect;

/// The one door through which tutorials drive the guide overlay, and the keeper of the finished guide steps.
class GuiderMan : public ZRMonoSingleton<GuiderMan> {
public:
    bool isExecuting = false;  ///< a guide is on the screen; no advert interrupts it

    // Steps
    bool isFinished(GuiderStep step) const;  ///< all are, while levels play by themselves
    void saveStep(GuiderStep step);
    void SetFinish(GuiderStep step);  ///< the same, and no step is in progress any more
    int CurrentGuid() const;          ///< the step in progress on the map, over restarts; -1 for none
    void CurrentGuid(int step);
    void setExecuting(bool executing);
    void setStopCallback(Callback callback) { _stopCallback = std::move(callback); }
    void stop();

    // The overlay
    void Init() override;  ///< every page calls it
    void SetSortingLayer(const std::string& layer);
    void ResetSortingLayer() { SetSortingLayer("PopupUINewGuide"); }
    void showGuide(const FTERect* rect = nullptr, float opacity = 0, bool dontClearStencil = false);
    void showDark(bool bWeak = false);  ///< weak: without the dark layer
    void showRectGuide(const ObjectRef& target, float opacity, bool dontClearStencil = false, bool ignoreClick = false,
                       bool bWeak = false);
    void addStencil();
    void showArrow(const ObjectRef& target, bool flipX = false, bool flipY = false, bool autoFlip = false,
                   const std::string& handAnimation = "", bool bWeak = false);
    void showArrowWithoutHand(const ObjectRef& target, bool bWeak = false);
    void showTutorial(int tutorialId, bool tapToContinue = false, const engine::Any& extra = {}, bool bWeak = false);
    void hideTutorial();
    void refrechCircleInfo(const DisplayRect& circle);
    void switchGuideTipType(GuideTipType type);
    void SetFingerPos(engine::Vec3 localPosition);
    void hideAll();

    // Touches on the overlay
    void initTouchEvent(bool isThrough);
    void regTouchClippingEvent(Callback callback, bool isBackgroundEvent = false);  ///< serves one touch
    void registerFTETouchCallback(Callback callback);                               ///< hears every touch
    void setClippingLayerFilter(FilterAction filter);
    void clearParameter();

protected:
    void Initialize() override {}

private:
    Callback _stopCallback;
};

}
