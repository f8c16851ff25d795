#include "game/retention/achievements/achievement_man.h"

#include "game/config/map_data_config.h"
#include "game/retention/achievements/achievement_notice.h"
#include "game/retention/claim_display.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/p_base.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

constexpr int kStarReached = 1, kStarClaimed = 2, kGemSource = 8;  // for analytics

void reportStar(int action, const Achievement& achievement, int star) {
    BrightmoorHelper::Track("achievement", {action, achievement.id, engine::concat(*PBase::playingTime, "s"), star});
}

void setProgress(Achievement& achievement, int progress) {
    achievement.setProgress(progress);
    if (!achievement.isAchieved()) return;
    dispatch<ACHIEVEMENT_ACCOMPLISHED>(achievement);
    dispatch<ACHIEVEMENT_UPDATED>();
}

void add(Achievement& achievement, int delta) {
    setProgress(achievement, achievement.achievementProgress + delta);
    const int sum = AchievementData::lifetimeProgress(achievement.id);
    if (const int star = achievement.starCrossed(sum, delta)) reportStar(kStarReached, achievement, star);
    AchievementData::lifetimeProgress(achievement.id, sum + delta);
}

bool isKnown(BoostType boost) { return BoostsMan::getInstance()->isUnlockBoost(boost) || BoostGuider::isGuided(boost); }

/// The ids of the first and the last level that have a food.
struct LevelRange {
    int first, last;
};

std::vector<LevelRange> rangesOfFoods(const MapDataConfig& map, const Achievement& achievement) {
    std::vector<LevelRange> ranges;
    for (const std::string& name : achievement.arg1Arr) {
        const auto food = std::ranges::find(map.foodConfigs, name, &FoodConfig::name);
        if (food == map.foodConfigs.end() || (*food)->level.empty()) continue;
        const std::vector<std::string>& ids = (*food)->level;  // without a second one it stays on the menu
        ranges.push_back({Util::toId(ids[0]), ids.size() > 1 ? Util::toId(ids[1]) : std::numeric_limits<int>::max()});
    }
    return ranges;
}

}

void AchievementConfig::load() {
    for (const auto* row : AchievementConfigTemplateByte::Lis()) {
        Achievement achievement(*row);
        const std::string id = engine::toText(achievement.id);
        if (!achievements.contains(id)) achievements.set(id, std::move(achievement));
    }
}

Achievement* AchievementConfig::find(EAchievementType type, const engine::Any& arg1) {
    for (auto& [id, achievement] : achievements)
        if (achievement.matches(type, arg1)) return &achievement;
    return nullptr;
}

void AchievementConfig::addProgress(EAchievementType type, const engine::Any& arg1, int delta) {
    if (Achievement* achievement = find(type, arg1)) add(*achievement, delta);
}

void AchievementConfig::addProgress(int id, int delta) {
    if (Achievement* achievement = achievements.find(engine::toText(id)))
        add(*achievement, delta);
    else
        Util::addMoveTips("no this id achievement!", 1, {});
}

engine::OrderedMap<std::string, const Achievement*> AchievementConfig::getUnlockedAchievementList() const {
    engine::OrderedMap<std::string, const Achievement*> unlocked;
    for (const auto& [id, achievement] : achievements)
        if (achievement.type != EAchievementType::USE_ITEM || isKnown(BoostType(Util::toId(achievement.arg1))))
            unlocked.set(id, &achievement);
    return unlocked;
}

void AchievementMan::Initialize() {
    cfg.load();
    engine::logInfo("achievementInitialize");
}

bool AchievementMan::isUnlockAchievement() const {
    const auto islands = IslandMan::getInstance();
    const std::string highest = islands->getHighestLevelId(true);
    return !highest.empty() &&
           islands->compareLevel(highest, engine::toText(GlobalConfig::achievementUnlockLevel)) >= 0;
}

void AchievementMan::addAchievementProgress(EAchievementType type, const engine::Any& arg1, const engine::Any&,
                                            int delta) {
    cfg.addProgress(type, arg1, delta);
}

void AchievementMan::setAchievementProgress(EAchievementType type, const engine::Any& arg1, const engine::Any&,
                                            int value) {
    if (!isUnlockAchievement()) return;
    if (Achievement* achievement = cfg.find(type, arg1)) setProgress(*achievement, value);
}

const Achievement* AchievementMan::getAchievement(EAchievementType type, const engine::Any& arg1, const engine::Any&) {
    return cfg.find(type, arg1);
}

bool AchievementMan::hasCompletedAchievement() const {
    for (const auto& [id, achievement] : cfg.achievements)
        if (achievement.isAchieved()) return true;
    return false;
}

void AchievementMan::claimReward(const std::string& id) {
    Achievement* achievement = cfg.achievements.find(id);
    if (!achievement || !achievement->isAchieved()) return;
    const int gems = achievement->gems(), coins = achievement->coins();
    BrightmoorHelper::Track("getDiamond", {kGemSource, gems, GameDataManager::GetCoinNumber(CoinType::Diamond) + gems});
    if (coins > 0) CoinMan::getInstance()->addCoin(coins);  // the next arrival shows them
    reportStar(kStarClaimed, *achievement, achievement->currentStar + 1);
    payGems(gems);
    achievement->advanceStar();
    PlayerPrefsEx::Save();
    dispatch<ACHIEVEMENT_UPDATED>();
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), CoinType::Diamond,
                                           ResourcesFromType::get_achievement, gems);
}

void AchievementMan::payGems(int gems) {
    ++cfg.flyIndex;
    claim_display::showGemCounter();
    const engine::Seconds flight = CurrencyUi::getInstance()->AddDiamond(gems, /*fromPos=*/{}, /*needAnim=*/true,
                                                                         /*callback=*/{}, /*onlyAni=*/false);
    const auto landed = [this] {
        if (cfg.flyIndex == 1) claim_display::putCounterAway();
    };
    engine::delay(flight + 0.5, this, landed).onKill([self = Ref(this)] {  // also when the page ends earlier
        if (self) --self->cfg.flyIndex;
    });
}

bool AchievementMan::checkAndShowAchievementToast() {
    if (!LevelHelper::isLevelPass(engine::toText(GlobalConfig::achievementUnlockLevel))) return false;
    for (auto& [id, achievement] : cfg.achievements) {
        if (!achievement.isAchieved() || achievement.showedToast) continue;
        const auto toast = PopupWindow::PopupWindowFactory::Create<AchievementNotice>();
        if (!toast) return false;
        toast->initWith(GameUtil::GetLocalText("UI_achieve_unlocked"), GameUtil::GetLocalText(achievement.title));
        toast->Show("", false);
        toast->OnClose.add([] { dispatch<ISLAND_CHECK_NEXT>(); });
        achievement.showedToast = true;
        return true;
    }
    return false;
}

bool AchievementMan::checkIsUnlockFood(const MapDataConfig& mapCfg, const Achievement& achievement) {
    const std::vector<LevelRange> ranges = rangesOfFoods(mapCfg, achievement);
    return !ranges.empty() &&
           LevelHelper::isLevelOpen(engine::toText(std::ranges::min(ranges, {}, &LevelRange::first).first));
}

std::shared_ptr<LevelConfig> AchievementMan::getRecommendedResult(const MapDataConfig& mapCfg,
                                                                  const Achievement& achievement) {
    const std::vector<LevelRange> ranges = rangesOfFoods(mapCfg, achievement);
    const auto hasFood = [&](const std::string& levelId) {
        const int id = Util::toId(levelId);
        return std::ranges::any_of(ranges, [id](LevelRange range) { return range.first <= id && id <= range.last; });
    };
    for (const auto& level : mapCfg.levelConfigs) {
        if (!LevelHelper::isLevelOpen(level->levelId)) return nullptr;
        if (hasFood(level->levelId) && !LevelHelper::isLevelPass(level->levelId)) return level;
    }
    for (const std::string& replay : storage().reunlockLevelIds)
        if (Util::convertToMapId(replay) == mapCfg.mapId && hasFood(replay)) return mapCfg.getLevelConfig(replay);
    return nullptr;
}

}
