/*
 * Opens a mask with a hole on a target, points a hand at it, puts a tip box beside it and routes
 * the taps. Most of it works on fallowTarget: its place and size make the hole, the hands hang
 * under it, and ring and tip box are placed from it. So its place must be set before the light is
 * fitted, and the light before hand and box are placed. The positions of des and handTip are only
 * wishes; keepClear moves their children tipBox_ and arm instead, again in each late frame. Taps
 * arrive through the static events of the mask and end in onTouched.
 */
#include "game/tutorials/guide/user_guid_popup.h"

#include "game/config/rewards.h"
#include "game/config/tutorial_config.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/data_manager.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/map_supply_area.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/shell/p_base.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/game_man.h"
#include "game/tutorials/guide/guide_layout.h"
#include "game/tutorials/guide/guide_light.h"
#include "game/tutorials/guide/kitchen_sights.h"
#include "game/tutorials/level/fte_man.h"

namespace zr {

using engine::Rect;
using engine::Vec2;
using engine::Vec3;
using GameUtil::GetLocalText;
using TAMSOR::Guidance::GuideMask2DScript;

namespace {

constexpr const char* kLayer = "PopupUI2";
constexpr float kHoleScale = 1.3f, kTabletHoleScale = 1.7f;  // of a light on a mere point
constexpr Vec2 kPointSize{160, 160};
constexpr float kLightMargin = 20;  // lets the round corners clear those of the target
constexpr float kRingWidth = 17;    // outside the light
constexpr Vec2 kTipBoxOffset{210.12878f, 340.36139f};
constexpr float kTabletTipBoxOffset = 400;
constexpr float kGuideWeight = 1000;   // of light and hand, which a tip never covers
constexpr float kWorthMoving = 20000;  // what a tip that is being read has to free by it
constexpr std::string_view kDoubleTapTips[] = {"28", "50912", "50913"};

std::string textOf(const TutorialConfig& tip) {
    const auto byTapCount = [](const char* threeTaps, const char* twoTaps) {
        return GetLocalText(GameMan::getInstance()->getTribleClickMode() ? threeTaps : twoTaps);
    };
    // Without a config for the boost the tip's own text stands alone.
    const auto withNameOf = [&](BoostType boost) {
        const auto config = BoostsMan::getInstance()->getBoostConfig(boost);
        return GetLocalText(tip.tips) + (config ? GetLocalText(config->name) : "");
    };
    if (tip.id == "28") return byTapCount("New_Tutorial_text_28_1", "New_Tutorial_text_28");
    if (tip.id == "89") return byTapCount("New_Tutorial_text_46_01", "New_Tutorial_text_46");
    if (tip.id == "93") return byTapCount("New_Tutorial_text_45", "New_Tutorial_text_45_01");
    if (tip.id == "50912") return byTapCount("New_Tutorial_burn_text01", "New_Tutorial_burn_text");
    if (tip.id == "90") return withNameOf(BoostType::DOUBLE_PROFIT);
    if (tip.id == "91") return withNameOf(BoostType::INSTANT_COOK);
    if (tip.id == "92") return withNameOf(BoostType::SUPER_COOK);
    // An empty text makes showTips hide the whole tip box.
    if (tip.id == "110") return "";
    if (tip.id == "112") return GetLocalText(tip.tips) + GetLocalText("UI_battle_pass_benefit_name");
    return GetLocalText(tip.tips);
}

void setActive(const ObjectRef& object, bool active) {
    if (object) object->setActive(active);
}

Rect rectBetween(Vec2 low, Vec2 high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }

}

void UserGuidPopup::onAwake() {
    tipBox_ = des->find("box");
    if (handTip) DataManagerShortcuts::RestingLocalScale(handTip);
    _switchGuideTipType(_guideTipType);
    // These events are static and outlive the guide, so CleanOnDestroy has to remove the same
    // pairs of object and method.
    GuideMask2DScript::onClickMask->add({this, &UserGuidPopup::OnClickMask});
    GuideMask2DScript::onClickTarget->add({this, &UserGuidPopup::OnClickTarget});
    GameUtil::AddClickEvent(
        circleTip, [this](auto&, auto&) { OnClickTarget(); }, true, "");
}

void UserGuidPopup::CleanOnDestroy() {
    PopupWindowBase::CleanOnDestroy();
    GuideMask2DScript::onClickMask->remove({this, &UserGuidPopup::OnClickMask});
    GuideMask2DScript::onClickTarget->remove({this, &UserGuidPopup::OnClickTarget});
}

// Opening

void UserGuidPopup::Init(Vec2 targetPos, MASKSHAPE shape, const std::string& description, Vec2 desPos, Vec2 offset,
                         const std::string& soundEvent) {
    Show("", false, soundEvent);
    const auto point = engine::screenToRect(*object(), targetPos);
    if (point) fallowTarget->rect()->setAnchoredPosition(*point);
    // The offset belongs to the converted point. When the conversion fails, fallowTarget stays
    // where it was and the offset is dropped too.
    setUp(shape, description, desPos, point ? offset : Vec2());
    _popWindowCanvas->setOverrideSorting(true);
    _popWindowCanvas->setSortingLayer(kLayer);
}

void UserGuidPopup::Init(const ObjectRef& target, MASKSHAPE shape, const std::string& description, Vec2 desPos,
                         Vec2 offset) {
    openOn(target, shape, description, desPos, offset);
    _popWindowCanvas->setSortingLayer(kLayer);
}

void UserGuidPopup::InitSquare(const ObjectRef& target, const std::string& description, Vec2 desPos) {
    openOn(target, MASKSHAPE::square, description, desPos, {0, 2});
    // Counts only for a mere point: when openOn has found a lit part, SetTargetScale turns this
    // into 1.
    SetTargetScale({1.1f, 1.1f, 1.1f});
    SetFingerPos({129, 4.2f, 0});
}

void UserGuidPopup::openOn(const ObjectRef& target, MASKSHAPE shape, const std::string& description, Vec2 desPos,
                           Vec2 offset) {
    Show("", false, "Common_PopupNormal");
    fallowTarget->setPosition(target->position().xy());
    setUp(shape, description, desPos, offset);
    // Has to follow setUp, because Setshape gives a square hole the size of its picture and
    // lightUp replaces that by the size of the target. With a lit part, the place and offset set
    // above give way to the middle of that part.
    lightUp(target);
}

void UserGuidPopup::setUp(MASKSHAPE shape, const std::string& description, Vec2 desPos, Vec2 offset) {
    // The offset is added to the present place, so callers position fallowTarget first.
    fallowTarget->setLocalPosition(fallowTarget->localPosition() + offset);
    fallowTarget->setActive(true);
    des->setActive(!description.empty());
    if (!description.empty()) {
        desTexxt->setText(description);
        des->rect()->setAnchoredPosition(desPos);
    }
    setActive(ChefGuide01, true);
    setActive(tipBox_, false);  // until all that it must not cover is there
    setActive(arm(), false);    // until its place and angle are set
    Setshape(shape);
    // While this is on, onTouched serves just the general touch callback and ClickMaskCallback;
    // the clipping callback and the filter wait until it is off.
    unmask->clickThrough = true;
    unmask->Target(fallowTarget);
    unmask->RefreshMesh();
}

void UserGuidPopup::Setshape(MASKSHAPE shape) {
    const bool isSquare = shape == MASKSHAPE::square;
    unmask->Shape(isSquare ? squareImg : circleImg);
    if (isSquare) fallowTarget->rect()->setSize(squareImg->size());
    _switchGuideTipType(isSquare ? GuideTipType::SquareParticle : GuideTipType::CircleParticle);
    showGuideTip(true, {0, isSquare ? -3.f : 0.f});
}

// Closing

void UserGuidPopup::Hide(float delay, bool isHideMask, bool) {
    if (_canvas) _canvas->alpha = 0;
    // The guide is still opening, so the delay is kept and OnShowComplete calls Hide again with
    // it.
    if (_state == WindowState::StartShow) earlyHideDelay_ = delay;
    PopupWindowBase::Hide(delay, isHideMask, false);
}

void UserGuidPopup::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    // Tests whether a delay was stored, not its value: a Hide(0) during the opening closes the
    // guide too.
    if (earlyHideDelay_) Hide(*earlyHideDelay_);
}

void UserGuidPopup::DelayHide(float t, Callback callback) {
    engine::delay(t, this, [this, callback = std::move(callback)] {
        Hide();
        // Runs as soon as Hide returns, so the closing delay may still lie ahead.
        if (callback) callback();
    });
}

float UserGuidPopup::HideWithAnim() {
    // There is no closing animation. Tweens of the content are stopped before the object is
    // destroyed, and OnHideComplete runs while it still exists.
    engine::killTweensOf(_contentTrans);
    OnHideComplete();
    _state = WindowState::HideComplete;
    engine::destroy(object());
    return 0;
}

// The hole, and the ring around it

void UserGuidPopup::RefreshMesh(const ObjectRef& target) {
    if (!target) return;
    // Only a target without a rect is searched for a marker. Where a lit part is found, lightUp
    // centres the hole on that part and the marker no longer matters.
    const ObjectRef marker = target->rect() ? nullptr : target->findDeep("newguide_pos");
    fallowTarget->setPosition((marker ? marker : target)->position().xy());
    lightUp(target);
    // Box and hand are placed from where lightUp has left fallowTarget, and keepClear comes last
    // since it starts from both wishes.
    adjustTipBox();
    _UpdateHandTip();
    keepClear();
}

void UserGuidPopup::lightUp(const ObjectRef& target) {
    // Set before SetTargetScale, which asks it whether a scale counts. For a mere point the light
    // becomes 160 * 1.3 = 208 wide.
    lit_ = litPartOf(target) ? target : nullptr;
    fallowTarget->rect()->setSize(kPointSize);
    SetTargetScale(Vec3(kHoleScale, kHoleScale, kHoleScale));
    fitLight();
}

/// Around all of the target, which may still pop up or grow, and with the ring on the screen.
void UserGuidPopup::fitLight() {
    // Measured anew at each call, so the hole follows a target that moves or grows. If the part is
    // gone, the last place and size remain.
    if (const auto part = lit_ ? litPartOf(lit_) : std::nullopt) {
        const Vec2 margin(kLightMargin, kLightMargin), ring(kRingWidth, kRingWidth);
        // Half the guide less the ring, counted from its middle. In a guide 1000 wide the limit is
        // 483: a target whose right edge is at 475 would be lit up to 495, is cut to 483, and the
        // ring ends at 500.
        const Vec2 room = object()->rect()->size() / 2 - ring;
        const auto onScreen = [&](Vec2 corner) {
            return Vec2(std::clamp(corner.x, -room.x, room.x), std::clamp(corner.y, -room.y, room.y));
        };
        const Vec2 low = onScreen(object()->toLocal(part->position()).xy() - margin);
        const Vec2 high = onScreen(object()->toLocal(Vec2(part->right(), part->top())).xy() + margin);
        const Vec2 center = (low + high) / 2, size = high - low;
        // This runs every late frame, so the mesh is rebuilt only after a real change.
        if (fallowTarget->localPosition().xy() != center || fallowTarget->rect()->size() != size) {
            fallowTarget->setLocalPosition(center);
            fallowTarget->rect()->setSize(size);
            unmask->RefreshMesh();
        }
    }
    if (_newGuideCircle) _newGuideCircle->object()->rect()->setSize(fallowTarget->rect()->size());
    ResetParPosition();
}

void UserGuidPopup::SetTargetScale(Vec3 scale) {
    // The hole already has the size of the target here; a further scale would make it larger than
    // what it shows.
    if (lit_) scale = {1, 1, 1};
    unmask->Size(scale.x);
    if (_guide_tip) _guide_tip->setLocalScale(scale);
    unmask->RefreshMesh();
}

void UserGuidPopup::refrechCircleInfo(DisplayRect& circle) {
    // A place of exactly (0, 0) stands for none given, and the hole stays where it is.
    if (circle.circleLocalPos != Vec2()) {
        // Makes the hole a mere point again. Otherwise fitLight would pull it back to the old
        // target in the next late frame, and the scale below would be ignored.
        lit_ = nullptr;
        fallowTarget->setLocalPosition(circle.circleLocalPos);
    }
    _switchGuideTipType(circle.guideTipType);
    // On a tablet 1.2 becomes 1.7 while 2 stays. A scale of 0 is raised as well, so the branch
    // below always runs there; elsewhere 0 leaves the hole's scale alone. The raised value goes
    // back to the caller through the reference.
    if (GameUtil::IsIpad()) circle.circleScale = std::max(circle.circleScale, kTabletHoleScale);
    if (const float scale = circle.circleScale; scale > 0) {
        unmask->Target(fallowTarget);
        SetTargetScale({scale, scale, scale});
    }
    showGuideTip(true);
    unmask->RefreshMesh();
}

void UserGuidPopup::RefreshCircleInfoIpad() {
    // Serves other devices too, which get the usual 1.3.
    const float scale = GameUtil::IsIpad() ? kTabletHoleScale : kHoleScale;
    SetTargetScale({scale, scale, scale});
}

void UserGuidPopup::addStencil() {
    unmask->Target(fallowTarget);
    setActive(_guide_tip, true);
}

void UserGuidPopup::clearStencil() {
    setActive(_guide_tip, false);
    // Closes the hole: clippingLayerEnable reports false from now on, until addStencil sets the
    // target again.
    unmask->Target(nullptr);
}

// The dark layer is looked at only in this moment, so switch it with SetDarkVisible before calling
// this.
void UserGuidPopup::SetCircleVisible(bool isShow) { setActive(circleTip, isShow && !unmask->object()->activeSelf()); }

void UserGuidPopup::_switchGuideTipType(GuideTipType type) {
    hideGuideTip();
    _guideTipType = type;
    _guide_tip = nullptr;
    // With _guide_tip left empty, the methods that show, scale or move the ring do nothing. Both
    // particle types share the one widget.
    if (!_newGuideCircle || type == GuideTipType::None || type == GuideTipType::CirclePng) return;
    _guide_tip = _newGuideCircle->object();
    _guide_tip->setActive(true);
    _newGuideCircle->Show();
}

void UserGuidPopup::showGuideTip(bool isShow, Vec2 offset) {
    hideGuideTip();
    if (!_guide_tip) return;
    _guide_tip->setActive(isShow);
    _guide_tip->setLocalPosition(fallowTarget->localPosition() + offset);
}

void UserGuidPopup::hideGuideTip() {
    if (_newGuideCircle) _newGuideCircle->Hide();
}

void UserGuidPopup::ResetParPosition() {
    if (_guide_tip) _guide_tip->setPosition(fallowTarget->position());
}

// The hand

void UserGuidPopup::SetArrowVisible(bool isShow, bool noHand, Vec2 offset, bool bWeak) {
    // Reads the id that showTips has stored, so a tip has to be shown before its hand.
    const bool tapsTwice = std::ranges::count(kDoubleTapTips, tutorial_id) > 0;
    switchHandTip(tapsTwice ? EGuideFingerType::DoubleClick : EGuideFingerType::NormalClick);
    // After switchHandTip, which always switches its hand on and would undo this.
    setActive(handTip, !noHand);
    fallowTarget->setActive(isShow);
    showGuideTip(isShow && !bWeak, offset);
}

void UserGuidPopup::switchHandTip(EGuideFingerType type) {
    const ObjectRef once = fallowTarget->findDeep("finger"), twice = fallowTarget->findDeep("double_finger");
    setActive(once, false);
    setActive(twice, false);
    // Empty if the prefab lacks that child; the methods for the hand check for it.
    handTip = type == EGuideFingerType::DoubleClick ? twice : once;
    setActive(handTip, true);
}

void UserGuidPopup::SetFingerPos(Vec3 localPosition) {
    if (handTip) handTip->setLocalPosition(localPosition);
}

void UserGuidPopup::SetFingerAngle(Vec3 angles) {
    if (handTip) handTip->setAngles(angles);
}

void UserGuidPopup::FlipFinger() {
    if (!handTip) return;
    // keepHandClear reads the sign of this scale to tell which way up the picture is.
    handTip->setLocalScale(handTip->localScale() * Vec3(-1, 1, 1));
    handTip->setLocalAngles({0, 0, -16});
}

/// In the kitchen the hand comes from the side that has room. Unturned it points to the left.
void UserGuidPopup::_UpdateHandTip() {
    const ObjectRef hud = PBase::isKitchenPage() ? engine::find("GameUI") : nullptr;
    const ObjectRef anchor = hud ? hud->findDeep("P001ScreenInPos") : nullptr;
    if (!anchor || !handTip) return;
    const bool isTablet = GameUtil::IsIpad();
    // Evaluated where it is called: on the right after SetFingerPos has moved the hand, on the
    // left before.
    const auto isLow = [&] { return handTip->position().y <= anchor->position().y; };
    if (handTip->position().x >= anchor->position().x) {
        if (isTablet) SetFingerPos({-70, 0, 0});
        // The wrist lies along the hand's own x axis, so 220 degrees brings it in from the lower
        // left. On a tablet 200 is flatter for a low target.
        handTip->setLocalAngles({0, 0, isTablet && isLow() ? 200.f : 220.f});
    } else {
        // From the right: nearly level at 16 degrees, steeply from above at 60 for a low target.
        handTip->setLocalAngles({0, 0, isLow() ? 60.f : 16.f});
        if (isTablet) SetFingerPos({57, 4, 0});
    }
}

// The tip box

void UserGuidPopup::showTips(const TutorialConfig& tip) {
    tutorial_id = tip.id;
    const std::string text = textOf(tip);
    des->setActive(!text.empty());
    if (!text.empty()) {
        desTexxt->setText(text);
        des->setLocalPosition(tip.pos);
    }
    // Has to be set before adjustTipBox, which then replaces the tip's own position by one beside
    // the target.
    autoAdjustPos = tip.autoAujustPos;
    adjustTipBox();
    setActive(ChefGuide01, !tip.isFoodBurnt());
    setActive(ChefGuide03, tip.isFoodBurnt());
    // onLateFrame shows the box again in the same call that places it, so it is not seen in its
    // old place.
    setActive(tipBox_, false);
}

void UserGuidPopup::SetTutorialVisible(bool isShow) {
    des->setActive(isShow);
    if (!isShow) tutorial_id.clear();  // or the hands of later guides would tap twice for a tip that is gone
}

UserGuidPopup::AUTOPOS UserGuidPopup::GetPosInScrren() const {
    const Vec3 place = fallowTarget->localPosition();
    // Being on either axis counts as the centre; otherwise the signs pick the quarter, so (-300,
    // 120) is left top.
    if (place.x == 0 || place.y == 0) return AUTOPOS::SCREEN_CENTER;
    if (place.x < 0) return place.y > 0 ? AUTOPOS::SCREEN_LEFTTOP : AUTOPOS::SCREEN_LEFTBOTTOM;
    return place.y > 0 ? AUTOPOS::SCREEN_RIGHTTOP : AUTOPOS::SCREEN_RIGHTBOTTOM;
}

/// From the target towards the middle of the screen.
void UserGuidPopup::adjustTipBox() {
    if (!autoAdjustPos) return;
    const float lowOffset = GameUtil::IsIpad() ? kTabletTipBoxOffset : kTipBoxOffset.x;
    Vec2 offset = kTipBoxOffset;
    // A target at (-300, 200) gets its box at about (-90, -140), one at (-300, -200) at about
    // (-90, 140). On a tablet the latter moves to x = 100, since only the two lower quarters use
    // the wider offset.
    switch (GetPosInScrren()) {
        case AUTOPOS::SCREEN_LEFTTOP: offset.y = -offset.y; break;
        case AUTOPOS::SCREEN_LEFTBOTTOM: offset.x = lowOffset; break;
        case AUTOPOS::SCREEN_RIGHTTOP: offset = -offset; break;
        case AUTOPOS::SCREEN_RIGHTBOTTOM: offset.x = -lowOffset; break;
        case AUTOPOS::SCREEN_CENTER: break;
    }
    des->setLocalPosition(fallowTarget->localPosition() + offset);
}

// Keeping the target clear

void UserGuidPopup::onLateFrame() {
    setActive(tipBox_, true);
    setActive(arm(), true);
    // The light first, because keepClear measures hand and box against the hole as it is now.
    fitLight();
    keepClear();
}

/// Hand and tip box move aside. Not only at the end of a frame: what a late event shows must not stand in its old place.
void UserGuidPopup::keepClear() {
    std::vector<Sight> sights;
    const bool showsHand = handTip && handTip->isActive();
    // The hand moves first, and the room it takes is then an obstacle for the tip box.
    if (showsHand) sights.emplace_back(keepHandClear(), kGuideWeight);
    if (!tipBox_ || !des->isActive()) return;
    const bool hearsAnyTap = _fteTouchCallback || _isBackgroundEvent;
    // The hint to tap appears only when a tap anywhere is heard, no hand points at a target, and
    // the tutorial waits for nothing beyond a tap.
    setActive(tipBox_->find("tapOn"), !showsHand && hearsAnyTap && !FTEMan::getInstance()->waitsForMoreThanATap());
    if (fallowTarget->activeSelf() || clippingLayerEnable()) {
        // A lit target has its full size already. A point uses the mask's scale while the hole is
        // open, else 1.3: 160 wide then keeps 104 free on each side.
        const float scale = lit_ ? 1 : clippingLayerEnable() ? unmask->Size() : kHoleScale;
        const Vec2 target = fallowTarget->localPosition().xy(), half = fallowTarget->rect()->size() * (scale / 2);
        sights.emplace_back(rectBetween(target - half, target + half), kGuideWeight);
    }
    // With a popup on top the kitchen is not weighed; only hand and light count.
    for (const auto& [place, weight] : getTopWindow() ? std::vector<Sight>() : kitchenSights())
        sights.emplace_back(rectBetween(object()->toLocal(place.position()).xy(),
                                        object()->toLocal(Vec2(place.right(), place.top())).xy()),
                            weight);

    const Vec2 wish = des->localPosition().xy(), half = tipBox_->rect()->size() * des->localScale().xy() / 2;
    const Rect wanted = rectBetween(wish - half, wish + half);
    // Stores the new wish and compares it with the previous one. A changed wish or box size always
    // leads to a new place.
    const bool isNew = std::exchange(tipWish_, wanted) != wanted;
    if (isNew || coveredBy(tipPlace_, sights) > kWorthMoving) {
        const Rect best = placeTipBox(wanted, sights, object()->rect()->rect());
        // For an unchanged wish the box stays unless moving pays. If it covers 50000, a place with
        // 35000 is refused and one with 25000 is taken; at 18000 no search is made at all.
        if (isNew || coveredBy(tipPlace_, sights) > coveredBy(best, sights) + kWorthMoving) tipPlace_ = best;
    }
    // Only the visible child moves. Moving des would turn this place into the next wish, and the
    // box would drift.
    tipBox_->setPosition(object()->toWorld(tipPlace_.center()));
}

/// Returns the room that the hand takes.
Rect UserGuidPopup::keepHandClear() {
    const ObjectRef arm = this->arm();
    if (!arm) return {};
    const auto inGuide = [this](const ObjectRef& from, Vec2 point) { return from->toSpaceOf(*object(), point).xy(); };
    const Vec2 wish = inGuide(handTip, {});
    // The hand's origin is the wished fingertip, and its x axis, with turn and mirroring applied,
    // is the wished direction to the wrist.
    const HandPose pose = placeHand({wish, (inGuide(handTip, {100, 0}) - wish).normalized()},
                                    fallowTarget->localPosition().xy(), object()->rect()->rect());

    // The arm is a child of the hand, so the pose is converted back into the hand's space.
    // Subtracting two converted points leaves a pure direction.
    const Vec3 fingertip = object()->toSpaceOf(*handTip, pose.fingertip);
    const Vec3 along = object()->toSpaceOf(*handTip, pose.fingertip + pose.toWrist * 100) - fingertip;
    // A wrist on the left turns an unmirrored picture over, so it is mirrored in y to stand
    // upright. On a hand that FlipFinger has mirrored, the same holds for a wrist on the right.
    const bool isUpsideDown = (pose.toWrist.x < 0) != (handTip->localScale().x < 0);
    arm->setLocalPosition(fingertip);
    arm->setLocalAngles({0, 0, std::atan2(along.y, along.x) * engine::kDegrees});
    arm->setLocalScale({1, isUpsideDown ? -1.f : 1.f, 1});
    return pose.bounds();
}

// Touches

void UserGuidPopup::regTouchClippingEvent(Callback callback, bool isBackgroundEvent) {
    _onTouchClipping = std::move(callback);
    _isBackgroundEvent = isBackgroundEvent;
}

void UserGuidPopup::onTouched(bool isInHole) {
    const auto call = [](Callback copy) {  // it may replace itself
        if (copy) copy();
    };
    // clickThrough is read after this call, so a callback that switches it decides where this very
    // tap goes.
    call(_fteTouchCallback);
    if (unmask->clickThrough) return call(ClickMaskCallback);
    // Beside the hole only a background event is served, and no filter runs.
    if (!isInHole) return call(_isBackgroundEvent ? _onTouchClipping : nullptr);

    // Kept apart from the filter, which is emptied below: later taps on the hole go to the same
    // area until clearParameter or a new filter.
    if (!filterAction.parameter.isNone()) _parameter = filterAction.parameter;
    if (filterAction.action && filterAction.target && !filterAction.parameter.isNone()) {
        // Taken out before it is called, so it runs once and may set the next filter itself.
        const FilterAction filter = std::exchange(filterAction, {});
        filter.action(filter.target, filter.parameter);
    }
    tapFilteredArea();
    call(_onTouchClipping);
}

/// The guide has caught the tap, so it taps the kitchen for the player.
void UserGuidPopup::tapFilteredArea() {
    // The parameter may hold something other than areas, or an empty list; then no tap is made. Of
    // several areas only the first is tapped.
    const auto* areas = _parameter.peek<AreaList>();
    const auto view = areas && !areas->empty() ? ZRAreaView::of(*areas->front()) : nullptr;
    const ObjectRef node = view ? view->getViewRect() : nullptr;
    if (!node) return;
    engine::PointerEvent tap;
    tap.position = node->position().xy();
    view->onClickArea(node, FTEMan::getInstance()->isNewFoodDoing() ? nullptr : &tap, true);
}

}
