#pragma once
#include "game/tutorials/guide/guide_mask_2d_script.h"
#include "game/tutorials/guide/guide_types.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The guide overlay: a dark layer with a hole, a hand and a tip. It lies above the popups and counts as none.
class UserGuidPopup : public PopupWindow::PopupWindowBase {
public:
    Ref<TAMSOR::Guidance::GuideMask2DScript> unmask;
    FIELDS_OF(PopupWindowBase, unmask)

    Callback _fteTouchCallback;  ///< hears every touch first
    FilterAction filterAction;

    /// Opens on a point of the screen.
    void Init(engine::Vec2 targetPos, MASKSHAPE shape, const std::string& description, engine::Vec2 desPos,
              engine::Vec2 offset = {}, const std::string& soundEvent = "");
    /// Opens on an object's rectangle.
    void Init(const ObjectRef& target, MASKSHAPE shape, const std::string& description, engine::Vec2 desPos,
              engine::Vec2 offset = {});
    void SetTargetScale(engine::Vec3 scale);
    void SetFingerPos(engine::Vec3 localPosition);
    void SetCircleVisible(bool isShow);
    void SetArrowVisible(bool isShow, bool noHand = false, engine::Vec2 offset = {}, bool bWeak = false);
    void _switchGuideTipType(GuideTipType type);
    void setOpacity(float opacity);
    void registerFTETouchCallback(Callback callback) { _fteTouchCallback = std::move(callback); }

    bool LeaveCommonui() const override { return false; }
    bool isAddWindow() const override { return false; }
    void EscapeEvent() override {}
    void Hide(float delay, bool isHideMask = true, bool isPlaySound = true) override;  ///< always silent
};

}
