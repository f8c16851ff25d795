#include "game/tutorials/guide/user_guid_popup.h"

namespace zr {

// TODO: show the overlay with its hole on the target, the hand and the tip, and route the player's touches.
void UserGuidPopup::Init(engine::Vec2, MASKSHAPE, const std::string&, engine::Vec2, engine::Vec2, const std::string&) {
    object()->setActive(false);
}
void UserGuidPopup::Init(const ObjectRef&, MASKSHAPE, const std::string&, engine::Vec2, engine::Vec2) {
    object()->setActive(false);
}
void UserGuidPopup::SetTargetScale(engine::Vec3) {}
void UserGuidPopup::SetFingerPos(engine::Vec3) {}
void UserGuidPopup::SetCircleVisible(bool) {}
void UserGuidPopup::SetArrowVisible(bool, bool, engine::Vec2, bool) {}
void UserGuidPopup::_switchGuideTipType(GuideTipType) {}
void UserGuidPopup::setOpacity(float) {}

void UserGuidPopup::Hide(float delay, bool isHideMask, bool) { PopupWindowBase::Hide(delay, isHideMask, false); }

}
