#include "game/retention/tasks/new_daily_task_man.h"

#include "game/activities/activity_man.h"
#include "game/activities/shared/activity_reward.h"
#include "game/config/auto_config_man.h"
#include "game/levelentry/market.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/retention/tasks/new_daily_task_config.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/native/ts_native.h"
#include "game/services/time_setting_asset.h"
#include "game/sound/sound_manager.h"
#include "game/state/analytics_names.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/storage_man.h"
#include "game/state/session_man.h"
#include "game/state/util.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {
constexpr int kClaimed = 2, kSingleTask = 1, kGemsFromTask = 9;  // for analytics
const std::string kChestRewards = "50201";

const auto kSlots = std::views::iota(0, NewDailyTaskMan::slotCount);
TaskListItem itemOf(int slot) { return storage().task.taskListItems.get(slot); }
int64_t secondsSinceDeal() {
    const int64_t now = GameUtil::GetTimeStampL();
    return now - believedTime("NewDailyTaskTask", storage().task.refresh, now);
}

// What may be dealt

bool holds(int condition) {
    using enum NewDailyTaskConditionType;
    switch (NewDailyTaskConditionType(condition)) {
        case CAN_JOIN_TEAM: return TeamMan::getInstance()->isUnlocked() && storage().teamId <= 0;
        case UNDER_MAX_LEVEL: return !IslandMan::getInstance()->isAllFragLevelsCompleted();
        case REACH_MAX_LEVEL: return IslandMan::getInstance()->isAllFragLevelsCompleted();
        case TEAM_UNLOCK: return TeamMan::getInstance()->isUnlocked();
    }
    return condition == 0;
}

bool isForSale(const MapMarketItemData& item) {
    return item.CurrentLevel() < item.kHighestLevel && LevelHelper::isLevelOpen(engine::toText(item.unlockLevelId));
}

/// Likes count only in levels that ask for them, and the open one may be the last: its win must bring enough. A market
/// can be bought empty.
bool canBeDone(const NewDailyTaskConfig& task) {
    const auto type = NewDailyTaskType(task.type);
    if (type == NewDailyTaskType::LIKE) {
        const auto level = LevelHelper::GetLevelByPassType(ELevelPassType::Happy);
        return level && level->levelPassValue >= task.count;
    }
    if (type != NewDailyTaskType::UPGRADE) return true;
    return std::ranges::any_of(MapmarketController::getInstance()->IslandMarket.mapMarkets, [](const auto& market) {
        return market.IsUnlock() && std::ranges::any_of(market.items, isForSale);
    });
}

// Jumps

std::string currentIsland() { return engine::toText(IslandMan::getInstance()->getCurrentIslandID()); }

void openLevel(const LevelHelper::Level& level) { MainScene::LeadToLevel(level, 0.3f); }

void openMarket() {
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    const auto maps = IslandMan::getInstance()->islandMap().get(currentIsland());
    const bool isHere = round && round->islandId == currentIsland();
    if (!isHere && maps.empty()) return;
    const std::string mapId = isHere ? round->mapId : maps.back()->mapId;
    IslandMan::getInstance()->setCurrentMap(mapId);
    GameMan::getInstance()->requestUpgradeScene(mapId);
}

void openChefChallenge() {
    const auto challenge = ActivityMan::getInstance()->getActivity(ActivityId::CHEF_CHALLENGE);
    if (challenge && challenge->isOpen() && challenge->islandId() != currentIsland())
        GameMan::getInstance()->startTargetIsland(challenge->islandId());
}

LevelHelper::Level findLevelForLikes() {
    if (auto level = LevelHelper::GetLevelByPassType(ELevelPassType::Happy)) return level;
    if (auto level = LevelHelper::GetMaxLevelConfig(currentIsland())) return level;
    return LevelHelper::GetlevelReopen();
}
}

void NewDailyTaskMan::Initialize() {
    inited = true;
    loadConfigs();
    for (const int slot : kSlots) refreshLastProgress(slot);
    TSNative::Instance()->OnRewardedVideoClose.add({this, &NewDailyTaskMan::onRewardedVideoClose});
}

void NewDailyTaskMan::loadConfigs() {
    for (const Config& task : AutoConfigMan::getInstance()->newDailyTaskObj) {
        taskGroup[task->tasktype].push_back(task);
        taskMap.set(Util::toId(task->key), task);
        if (task->reward.empty()) continue;
        task->activityReward = std::make_shared<ActivityReward>();
        task->activityReward->unmarshal(task->reward);
    }
}

void NewDailyTaskMan::onRewardedVideoClose(const std::string& lockKey, int rewarded, const std::string&) {
    engine::logInfo("DailyTaskGOAD=", lockKey, ",", rewarded);
    if (lockKey != "DailyTaskGoToAD" || !TSNative::Instance()->IsRewardItemUnlocked(lockKey)) return;
    const auto popup = PopupWindow::PopupWindowFactory::Create<PopupGetPower>();
    if (!popup) return;
    popup->Init(2, PopupGetPower::AwardType::DailyTaskDiamond);
    popup->Show();
}

bool NewDailyTaskMan::IsUnlock() const {
    return LevelHelper::isLevelPass(engine::toText(GlobalConfig::taskUnlockLevel));
}

int NewDailyTaskMan::getLeftTime() const { return int(std::max<int64_t>(REFRESH_SECOND - secondsSinceDeal(), 0)); }
bool NewDailyTaskMan::isTaskViewed() const { return storage().task.view; }
void NewDailyTaskMan::setTaskViewed() { storage().setTaskViewed(); }

// Dealing

void NewDailyTaskMan::onFrame() {
    if (secondsSinceDeal() <= REFRESH_SECOND || !IsUnlock()) return;
    if (TimeSettingAsset::Instance()->mayStillJump()) return;  // a deal takes what is not claimed yet
    dealAll();
    IsInitTaskData = true;
}

void NewDailyTaskMan::dealAll() {
    std::array<int, slotCount> before{};
    for (const int slot : kSlots) before[slot] = getTaskIdBySlot(slot);
    storage().clearAllTask();
    for (const int slot : kSlots) deal(slot, before[slot]);
    storage().setTaskTime(GameUtil::GetTimeStampL());
    chooseReward();
    dispatch<DAILY_TASK_RESET>();
}

void NewDailyTaskMan::deal(int slot, int excludedId) {
    std::vector<int> ids;
    std::vector<float> weights;
    for (const Config& task : taskGroup[slot + 1]) {
        const int id = Util::toId(task->key);
        if (id == excludedId || !holds(task->condition) || !canBeDone(*task)) continue;
        ids.push_back(id);
        weights.push_back(float(task->probability));
    }
    const int picked = engine::pickWeighted(weights);
    storage().setTask(slot, picked < 0 ? 0 : ids[picked]);
    refreshLastProgress(slot);
}

void NewDailyTaskMan::refreshSingleTask(int slot, bool) { deal(slot, getTaskIdBySlot(slot)); }

// A slot

int NewDailyTaskMan::getTaskIdBySlot(int slot) const { return itemOf(slot).id; }
NewDailyTaskMan::Config NewDailyTaskMan::getTaskConfigBySlot(int slot) const { return taskMap.get(itemOf(slot).id); }
int NewDailyTaskMan::getTaskProgress(int slot) const { return itemOf(slot).progress; }
bool NewDailyTaskMan::hasClaimedTask(int slot) const { return itemOf(slot).claim != 0; }

bool NewDailyTaskMan::canClaimTask(int slot) const {
    const Config task = getTaskConfigBySlot(slot);
    return task && task->count > 0 && !hasClaimedTask(slot) && getTaskProgress(slot) >= task->count;
}

bool NewDailyTaskMan::canClaimAnyTask() const {
    return std::ranges::any_of(kSlots, [this](int slot) { return canClaimTask(slot); });
}

int NewDailyTaskMan::getClaimedTaskCount() const {
    return int(std::ranges::count_if(kSlots, [this](int slot) { return hasClaimedTask(slot); }));
}

void NewDailyTaskMan::claimTask(int slot, engine::Vec3 worldPosition) {
    if (!canClaimTask(slot)) return;
    BrightmoorHelper::Track("task", {kClaimed, kSingleTask, getTaskIdBySlot(slot)});
    storage().setTaskClaim(slot);
    dispatch<DAILY_TASK_COMPLETED>(slot);
    const auto landed = [] {
        DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), CoinType::Diamond,
                                               ResourcesFromType::get_dailytask, 1);
    };
    const auto bar = CurrencyUi::getInstance();
    bar->SetActiveCurrency({.isDiamondActive = true, .isCanClick = false});
    bar->AddDiamond(1, worldPosition, /*needAnim=*/true, landed, /*onlyAni=*/false, kGemsFromTask);
}

void NewDailyTaskMan::gotoTask(int slot) {
    const Config task = getTaskConfigBySlot(slot);
    if (!task) return;
    using enum NewDailyTaskGotoType;
    switch (NewDailyTaskGotoType(task->GOTO)) {
        case FIND_LEVEL: return openLevel(GameWorld::getInstance()->newestLevel);
        case TO_UPGRADE: return openMarket();
        case REWARD_VIDEO: AdUtil::getInstance()->ShowRewardedVideo(ERewardVideoType::DailyTaskGOAD, {}, {}); return;
        case CHEF_CHALLENGE: return openChefChallenge();
        case FIND_TARGET_LIKE_LEVEL: return openLevel(findLevelForLikes());
        default: return;
    }
}

// Counting

void NewDailyTaskMan::incTaskProgress(NewDailyTaskType type, int delta) {
    if (!inited) return;
    for (const int slot : kSlots) {
        const Config task = getTaskConfigBySlot(slot);
        if (!task || task->type != int(type)) continue;
        const int progress = getTaskProgress(slot);
        storage().setTaskProgress(slot, progress + std::min(delta == 0 ? 1 : delta, task->count - progress));
    }
}

void NewDailyTaskMan::resetTaskProgress(NewDailyTaskType type) {
    for (const int slot : kSlots) {
        const Config task = getTaskConfigBySlot(slot);
        if (!task || task->type != int(type) || getTaskProgress(slot) >= task->count) continue;
        storage().setTaskProgress(slot, 0);
        dispatch<DAILY_TASK_PROGRESS>(slot);
    }
}

// The chest

void NewDailyTaskMan::chooseReward() {
    const auto rolled = RewardsMan::getInstance()->GetNewReward(kChestRewards);
    if (rolled.empty()) return storage().setTaskReward(reward_id::kGems, 1, 0);
    storage().setTaskReward(Util::toId(rolled.front().id), rolled.front().count, 0);
}

Reward NewDailyTaskMan::getReward() {
    if (storage().task.reward <= 0 || storage().task.rewardCount <= 0) chooseReward();
    return {storage().task.reward, storage().task.rewardCount};
}

bool NewDailyTaskMan::hasClaimedFinal() const { return storage().task.claim != 0; }

void NewDailyTaskMan::claimFinal(engine::Vec3 worldPosition, const Callback& callback) {
    if (isClaimingFinal || !canClaimFinal()) return;
    SoundManager::ExecuteEvent("Common_GetGift");
    isClaimingFinal = true;
    Reward reward = getReward();
    RewardsMan::getInstance()->addRewardWithAnimation(reward.getRewardCfg(), reward.count, ItemChangeReason::TASK_BONUS,
                                                      ResourcesFromType::get_dailytaskgift,
                                                      {.from = worldPosition,
                                                       .landed = [] { AdControlMan::getInstance()->taskBonusShowAd(); },
                                                       .startSound = "",
                                                       .completeSound = ""});
    isClaimingFinal = false;
    storage().setTaskClaimFinal();
    if (callback) callback();
}

// The progress bubble

bool NewDailyTaskMan::hasProgressUpdated(int slot) const {
    const int* shown = lastProgress.find(slot);
    return shown && *shown != getTaskProgress(slot);
}

void NewDailyTaskMan::refreshLastProgress(int slot) {
    if (const TaskListItem* item = storage().task.taskListItems.find(slot)) lastProgress.set(slot, item->progress);
}

}
