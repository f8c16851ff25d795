#pragma once
#include "game/tutorials/guide/guide_mask_2d_script.h"
#include "game/tutorials/guide/guide_tip_widgets.h"
#include "game/tutorials/guide/guide_types.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class TutorialConfig;

/// The guide overlay: a dark layer with a hole, a hand and a tip. It lies above the popups and counts as none.
///
/// `GuiderMan` keeps one for each page; steps on the map make their own, place it with `Init` and hide it. The places
/// given for hand and tip box are wishes: their pictures move aside where they would cover the target or leave the
/// screen, and the tip box also leaves orders, food and guests in sight.
class UserGuidPopup : public PopupWindow::PopupWindowBase {
public:
    enum class AUTOPOS { SCREEN_LEFTTOP, SCREEN_LEFTBOTTOM, SCREEN_RIGHTTOP, SCREEN_RIGHTBOTTOM, SCREEN_CENTER };

    ObjectRef des;  ///< the tip box; its child "box" is what is seen
    Ref<engine::Text> desTexxt;
    ObjectRef fallowTarget;  ///< stands on the target, is the mask's hole and carries the hands
    Ref<TAMSOR::Guidance::GuideMask2DScript> unmask;
    Ref<engine::Sprite> squareImg, circleImg;
    ObjectRef handTip;    ///< the hand in use; its child "arm" is what is seen
    ObjectRef circleTip;  ///< takes the tap on the target while there is no dark layer
    ObjectRef ChefGuide01, ChefGuide03;
    Ref<NewGuideCircle> _newGuideCircle;
    GuideTipType _guideTipType = GuideTipType::CircleParticle;
    FIELDS_OF(PopupWindowBase, des, desTexxt, fallowTarget, unmask, squareImg, circleImg, handTip, circleTip,
              ChefGuide01, ChefGuide03, _newGuideCircle, _guideTipType)

    FilterAction filterAction;

    // Opening. Taps on the target pass through until `unmask->clickThrough` is switched off.
    /// On a point of the screen.
    void Init(engine::Vec2 targetPos, MASKSHAPE shape, const std::string& description, engine::Vec2 desPos,
              engine::Vec2 offset = {}, const std::string& soundEvent = "");
    /// On an object.
    void Init(const ObjectRef& target, MASKSHAPE shape, const std::string& description, engine::Vec2 desPos,
              engine::Vec2 offset = {});
    void InitSquare(const ObjectRef& target, const std::string& description, engine::Vec2 desPos);

    // Closing
    /// Always silent. The guide is out of sight at once, since its target answers the tap already, but catches taps until
    /// it has closed. One that still opens closes afterwards.
    void Hide(float delay = kHideDelay, bool isHideMask = true, bool isPlaySound = true) override;
    void DelayHide(float t, Callback callback = {});

    // The hole, and the ring around it. Both are as large as the target; scales count only where that is a mere point.
    void RefreshMesh(const ObjectRef& target);  ///< moves hole, hand and tip box there
    void SetTargetScale(engine::Vec3 scale);
    void refrechCircleInfo(DisplayRect& circle);  ///< raises a scale that is too small for a tablet
    void RefreshCircleInfoIpad();
    void addStencil();
    void clearStencil();
    bool clippingLayerEnable() const { return bool(unmask->Target()); }
    void setOpacity(float opacity) { unmask->setColor({0, 0, 0, opacity}); }
    void SetDarkVisible(bool isShow) { unmask->object()->setActive(isShow); }
    void SetCircleVisible(bool isShow);
    void _switchGuideTipType(GuideTipType type);
    void hideGuideTip();
    void ResetParPosition();

    // The hand
    void SetArrowVisible(bool isShow, bool noHand = false, engine::Vec2 offset = {}, bool bWeak = false);
    void hideArrow() { fallowTarget->setActive(false); }
    void switchHandTip(EGuideFingerType type);
    void SetFingerPos(engine::Vec3 localPosition);
    void SetFingerAngle(engine::Vec3 angles);
    void FlipFinger();  ///< each call mirrors it again

    // The tip box
    void showTips(const TutorialConfig& tip);
    void SetTutorialVisible(bool isShow);
    void SetDesScale(engine::Vec3 scale) { des->setLocalScale(scale); }
    void RefreshDesLocalposition(engine::Vec3 position) { des->setLocalPosition(position); }
    void SetAutoAdjustPos(bool on) { autoAdjustPos = on; }
    AUTOPOS GetPosInScrren() const;

    // Touches. Every living guide hears the taps on every guide's mask.
    void initTouchEvent(bool isThrough) { unmask->clickThrough = isThrough; }
    void registerFTETouchCallback(Callback callback) { _fteTouchCallback = std::move(callback); }  ///< hears all, first
    void registerClickMaskCallback(Callback callback) { ClickMaskCallback = std::move(callback); }
    /// Hears the taps on the hole; as a background event also those beside it.
    void regTouchClippingEvent(Callback callback, bool isBackgroundEvent = false);
    void setClippingLayerFilter(FilterAction filter) { filterAction = std::move(filter); }
    void clearParameter() { _parameter = {}; }
    void OnClickTarget() { onTouched(true); }
    void OnClickMask() { onTouched(false); }

    bool LeaveCommonui() const override { return false; }
    bool isAddWindow() const override { return false; }
    void EscapeEvent() override {}
    void OnShowComplete() override;
    float HideWithAnim() override;
    void CleanOnDestroy() override;

protected:
    void onAwake() override;
    void onLateFrame() override;

private:
    void openOn(const ObjectRef& target, MASKSHAPE shape, const std::string& description, engine::Vec2 desPos,
                engine::Vec2 offset);
    void setUp(MASKSHAPE shape, const std::string& description, engine::Vec2 desPos, engine::Vec2 offset);
    void Setshape(MASKSHAPE shape);
    void lightUp(const ObjectRef& target);
    void fitLight();
    void showGuideTip(bool isShow, engine::Vec2 offset = {});
    void _UpdateHandTip();
    void adjustTipBox();
    void keepClear();
    ObjectRef arm() const { return handTip ? handTip->find("arm") : nullptr; }
    engine::Rect keepHandClear();
    void onTouched(bool isInHole);
    void tapFilteredArea();

    Callback ClickMaskCallback, _onTouchClipping, _fteTouchCallback;
    bool _isBackgroundEvent = false;
    engine::Any _parameter;  // of the last filter
    ObjectRef _guide_tip;
    std::string tutorial_id;
    bool autoAdjustPos = false;
    ObjectRef lit_;     // what the light is as large as; none: a mere point
    ObjectRef tipBox_;  // what is seen of `des`
    engine::Rect tipWish_, tipPlace_;
    std::optional<float> earlyHideDelay_;
};

}
