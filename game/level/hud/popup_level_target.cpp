/*
 * Fills the board that opens a level and runs it on a fixed timeline. initWith() must come first,
 * since it stores the level config that the other steps read; it then writes the limit, the fail
 * rule and the target. After the appear clip and a reading pause, fly() moves the icons to the
 * given places while the board fades, and end() removes the object and calls `MoveAction`. Whether
 * a level is timed and whether it has a fail rule decide which icons are shown and sent.
 */
#include "game/level/hud/popup_level_target.h"

#include "engine/motion/animator.h"
#include "game/foundation/util/game_util.h"
#include "game/level/difficulty/player_man.h"
#include "game/sound/animator_sound_event.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/coin_man.h"

namespace zr {

namespace {

constexpr engine::Seconds kReadingTime = 0.8, kFlightTime = 0.5;
constexpr float kLandedSize = 0.6f;  // about that of the top bar's icons

const char* targetKey(ELevelPassType type) {
    switch (type) {
        case ELevelPassType::Coin: return "UI_level_target_coins";
        case ELevelPassType::Dish: return "UI_level_target_dishes";
        case ELevelPassType::Happy: return "UI_level_target_likes";
        case ELevelPassType::Combo: return "UI_level_target_combo";
        case ELevelPassType::ComboCount: return "UI_level_target_comboCount";
    }
    // Reached by a number from the config that matches no enumerator; showTarget() then leaves the
    // template's text.
    return nullptr;
}

const char* failRuleKey(ELevelFailedType type) {
    switch (type) {
        case ELevelFailedType::Leave: return "UI_level_target_angry";
        case ELevelFailedType::Burnt: return "UI_level_target_burn";
        case ELevelFailedType::Drop: return "UI_level_target_throw";
        default: return nullptr;
    }
}

}

void PopupLevelTarget::fields(engine::Fields& f) {
    using engine::Required;
    engine::Component::fields(f);
    f("spTime", spTime, Required)("spCustomer", spCustomer, Required)("lbCount", lbCount, Required);
    f("spPass", spPass, Required)("lbTargetScore", lbTargetScore, Required);
    f("spFailType", spFailType, Required)("spFailTypeText", spFailTypeText, Required);
    f("Pos1", Pos1, Required)("Pos2", Pos2, Required)("Move", Move, Required);
    f("bgAnim", bgAnim, Required)("AnimatorSoundEvent", AnimatorSoundEvent, Required);
}

void PopupLevelTarget::initWith(const std::shared_ptr<LevelConfig>& levelCfg, const Places& movepos) {
    levelConfig = levelCfg;
    AnimatorSoundEvent->init(levelCfg);
    showLimit();
    showFailRule();
    showTarget();
    if (const ObjectRef board = object()->findDeep("BG"); board && GameUtil::IsIpad()) board->setLocalScale(0.9f);

    // If the appear clip lasts 1.2 seconds, the icons leave at 2.0 and end() runs at 2.5.
    // `movepos` is copied because the caller's reference is gone by then, and the owner ties the
    // timeline to this component.
    engine::Sequence timeline;
    timeline.interval(GameUtil::getAnimatorDurationByName(bgAnim, "PopupLevelTarget_aniAppear") + kReadingTime);
    timeline.call([this, movepos] { fly(movepos); }).interval(kFlightTime).call([this] { end(); });
    timeline.owner(this);
}

void PopupLevelTarget::showLimit() {
    // One of the two icons stays active, and limitIcon() later picks the same one for the flight.
    for (const ObjectRef& icon : {spTime, spCustomer}) icon->setActive(icon == limitIcon());
    const auto player = PlayerMan::getInstance();
    // A timeout above 0 makes the level timed; with 0 or less the limit is the number of
    // customers. This is the same test as in limitIcon().
    const bool isTimed = levelConfig->timeout > 0;
    const int limit = isTimed ? player->getLevelTimeOut(*levelConfig) : player->getLevelCustomerCount(*levelConfig);
    const std::string text = GameUtil::GetLocalText(isTimed ? "UI_level_target_time" : "UI_level_target_guest");
    lbCount->setText(engine::replaceAll(text, "{1}", engine::toText(limit)));
}

void PopupLevelTarget::showFailRule() {
    spFailType->parent()->setActive(hasFailRule());
    spFailTypeText->object()->setActive(hasFailRule());
    if (!hasFailRule()) {
        // The parent is moved, not the icon, so that the text in the block goes along. Two blocks
        // then share the room of three.
        limitIcon()->parent()->setLocalPosition(Pos2->localPosition());
        spPass->parent()->setLocalPosition(Pos1->localPosition());
        return;
    }
    const auto rule = ELevelFailedType(levelConfig->levelFailType);
    showPicture(spFailType, getFailSpriteName(rule));
    if (const char* key = failRuleKey(rule)) spFailTypeText->setText(GameUtil::GetLocalText(key));
}

void PopupLevelTarget::showTarget() {
    const auto type = ELevelPassType(levelConfig->levelPassType);
    showPicture(spPass, getPassSpriteFrame(type));
    if (const char* key = targetKey(type))
        lbTargetScore->setText(
            engine::format(GameUtil::GetLocalText(key), PlayerMan::getInstance()->getLevelPassValue(*levelConfig)));
}

TargetPicture PopupLevelTarget::getPassSpriteFrame(ELevelPassType type) const {
    TargetPicture picture = passPicture(type);
    // The general picture is kept except for the sprite name: an island "2" gives
    // "target_money_m2".
    if (type == ELevelPassType::Coin)
        picture.second = "target_money_m" + CoinMan::getInstance()->_mapToIsland(levelConfig->mapId);
    return picture;
}

void PopupLevelTarget::fly(const Places& places) {
    auto send = [&](const ObjectRef& icon, engine::Vec3 place) {
        icon->setParent(Move);
        engine::moveTo(icon, place, kFlightTime).ease(engine::Ease::InSine);
        engine::scaleTo(icon, kLandedSize, kFlightTime).ease(engine::Ease::InSine);
    };
    // Without a rule the block is hidden and `places.failRule` is not used.
    if (hasFailRule()) send(spFailType, places.failRule);
    send(limitIcon(), places.limit);
    send(spPass, places.target);
    bgAnim->setEnabled(false);  // its clip would keep the board opaque
    // The fade takes half as long as the flight, so the board is gone before the icons land.
    if (const auto group = bgAnim->get<engine::CanvasGroup>()) engine::alphaTo(group, 0, 0.25);
}

void PopupLevelTarget::end() {
    SoundManager::ExecuteEvent("P000Cooking_TaskFly");
    engine::destroy(object());
    if (MoveAction) MoveAction();
}

}
