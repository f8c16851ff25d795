#include "game/retention/achievements/achievement_item.h"

#include "game/config/map_data_config.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/achievements/pop_achievement.h"
#include "game/services/native/ts_native.h"
#include "game/sound/sound_manager.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/util.h"
#include "game/ui/input/drag_scroll_rect.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

using GameUtil::GetLocalText;

constexpr const char* kCups[] = {"gold_trophy_01", "bronze_trophy", "silver_trophy", "gold_trophy"};  // by stars
constexpr float kRewardY = -100, kRewardAboveButtonY = -61;

void playEffect(const std::string& path, const ObjectRef& parent) { GameUtil::playEffect(path, parent, "PopupUI2"); }

bool growsInLevels(EAchievementType type) {
    using enum EAchievementType;
    return type == USE_ITEM || type == COMBO || type == SERVE_CUSTOMER || type == DISH_SENT;
}

void goToNextLevel() {
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    if (const auto map = round ? ConfigMan::getInstance()->loadMapDataConfig(round->mapId) : nullptr)
        MainScene::LeadToLevel(IslandMan::getInstance()
                                   ->getRecommendedResult(*map, {.ignoreIslandAndRound = true, .IsNormalLevel = true})
                                   .level);
}

void goToFood(const Achievement& achievement, PopAchievement& list) {
    if (achievement.arg3 <= 0) return;
    const auto map = ConfigMan::getInstance()->loadMapDataConfig(engine::toText(achievement.arg3));
    const bool isOpen = map && IslandMan::getInstance()->isMapUsable(achievement.arg3) &&
                        AchievementMan::checkIsUnlockFood(*map, achievement);
    if (!isOpen) return list.tipObjs.push_back(Util::addMoveTips(GetLocalText("UI_achievement_locked_tip"), 1, {}));
    if (const auto level = AchievementMan::getRecommendedResult(*map, achievement))
        list.leaveFor([level] { MainScene::LeadToLevel(level); });
}

}

void AchievementItem::onAwake() {
    const auto claim = [this](auto&...) {
        if (TSNative::CanClick("achievement", 0.5f)) RefreshItemState();
    };
    GameUtil::AddClickButtonEvent(getBtn, claim, true, "AchievementPanel_GetButton");
    GameUtil::AddClickButtonEvent(goBtn, [this](auto&...) { onClickGo(); });
    for (const ObjectRef& button : {getBtn, goBtn}) button->add<DragScrollRect>();
}

Achievement& AchievementItem::achievement() const {
    return *AchievementMan::getInstance()->cfg.achievements.find(row<ListItemData>()->id);
}

void AchievementItem::Refresh() { ItemShow(achievement(), false); }

void AchievementItem::ItemShow(Achievement& curData, bool isClaim) {
    stopCelebrating();
    const int starsAtRest = curData.currentStar - (isClaim ? 1 : 0);
    showCup(starsAtRest);
    for (int i = 0; i < int(starList.size()); ++i) starList[i]->spriteName(i < starsAtRest ? "get_star" : "empty_star");
    if (isClaim) celebration_ = startRoutine(celebrate(curData.currentStar));

    title->setText(GetLocalText(curData.title));
    desc->setText(engine::replaceAll(GetLocalText(curData.desc), "%s", engine::toText(curData.describedTarget())));
    state = curData.isComplete()   ? AwardItemsState::GotAll
            : curData.isAchieved() ? AwardItemsState::Getting
                                   : AwardItemsState::NotGet;
    curData.itemState = state;
    showState(curData);
}

void AchievementItem::showState(const Achievement& shown) {
    using enum AwardItemsState;
    const bool hasGoButton = state == NotGet && growsInLevels(shown.type);
    gotAllShowObj->setActive(state == GotAll);
    progressGetText->setText(GetLocalText("UI_achieve_completed"));
    getBtn->setActive(state == Getting);
    btnText->setText(GetLocalText("UI_achievement_take_reward"));
    goBtn->setActive(hasGoButton);
    goBtn->child(0)->get<engine::Text>()->setText(GetLocalText("UI_dailytask_button"));

    progressBar->setActive(state == NotGet);
    progressFill->setFillAmount(float(shown.achievementProgress) / float(shown.target()));
    progressText->setText(engine::concat(shown.achievementProgress, "/", shown.target()));

    const ObjectRef reward = awardImg->object();
    reward->setActive(state != GotAll);
    reward->setLocalPosition({reward->localPosition().x, hasGoButton ? kRewardAboveButtonY : kRewardY, 0});
    awardNum->setText(engine::concat("X", shown.gems()));
}

void AchievementItem::showCup(int stars) {
    cup->spriteName(kCups[stars]);
    GoldCupParticleShow();
}

void AchievementItem::GoldCupParticleShow() {
    for (const ObjectRef& effect : cup->object()->children()) engine::destroy(effect);
    if (cup->spriteName() == kCups[Achievement::MAX_STAR])
        playEffect("Particles/Partical_Prefab/Achievement/goldtrophy_show", cup->object());
}

engine::Routine AchievementItem::celebrate(int stars) {
    const Picture star = starList[stars - 1];
    const engine::Vec3 place = star->object()->localPosition();
    aniStar->setActive(true);
    aniStar->setLocalPosition({place.x, cup->object()->localPosition().y, 0});
    aniStar->setLocalScale(1);
    engine::moveLocalTo(aniStar, place, 0.1);
    engine::scaleTo(aniStar, 1.5f, 0.1);
    co_await engine::seconds(0.1);

    star->spriteName("get_star");
    playEffect("Particles/Partical_Prefab/Achievement/trophystar_show", star->object());
    SoundManager::ExecuteEvent("Common_GetStar");
    co_await engine::seconds(0.1);

    aniStar->setActive(false);
    newCup_ = GameUtil::Clone(cup->object(), object(), true);
    newCup_->get<TSLibraryVestaDynamicTexture::DynamicTextureHolder>()->spriteName(kCups[stars]);
    newCup_->setLocalScale(0.2f);
    engine::scaleTo(newCup_, 1.2f, 0.2);
    GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/Achievement/trophy_shine", object(),
                                       cup->object()->localPosition(), /*scale=*/1, "PopupUI2", /*sortingOrder=*/0,
                                       /*autoDestroy=*/true);
    co_await engine::seconds(0.2);

    engine::destroy(newCup_);
    showCup(stars);
}

/// A row that scrolls out of sight shows another achievement next, which must not get this one's star.
void AchievementItem::stopCelebrating() {
    stopRoutine(celebration_);
    aniStar->setActive(false);
    engine::destroy(newCup_);
}

void AchievementItem::RefreshItemState() {
    Achievement& shown = achievement();
    if (shown.itemState != AwardItemsState::Getting) return;
    AchievementMan::getInstance()->claimReward(engine::toText(shown.id));
    ItemShow(shown, true);
}

void AchievementItem::onClickGo() {
    const Ref<PopAchievement> list = AchievementMan::getInstance()->pController;
    if (!list || !TSNative::CanClick("onAchievementClickGo", 0.5f)) return;
    if (achievement().type == EAchievementType::DISH_SENT)
        goToFood(achievement(), *list);
    else if (growsInLevels(achievement().type))
        list->leaveFor(goToNextLevel);
}

}
