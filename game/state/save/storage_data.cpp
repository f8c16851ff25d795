#include "game/state/save/storage_data.h"

#include "game/activities/activity_man.h"
#include "game/config/auto_config_man.h"
#include "game/config/config.h"
#include "game/config/level_config.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/shop_product.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/dailybonus/daily_bonus.h"
#include "game/retention/tasks/new_daily_task_config.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/time_setting_asset.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"

namespace zr {

// Records

void UnlimitBoostData::AddRealTimne(int64_t now) {
    if (!isRunning(now)) start = end = now;
    end += std::exchange(waiting2time, 0);
}

void AdCountSave::RefreshTime() {
    const int64_t now = GameUtil::GetLocalSystemTimeNow();
    constexpr int64_t kDay = 86400;
    if (now / kDay == lastplayTime / kDay) return;
    *this = AdCountSave();
    lastplayTime = now;
}

void ActivityData::initMapData(const std::string& mapId) {
    if (!mapUpgradeData) mapUpgradeData.emplace(mapId);
}

// Maps and levels

void StorageData::setToClaimRoundId(const std::string& roundId) {
    toClaimRoundId = roundId;
    save("toClaimRoundId");
}
void StorageData::setMaxUnlockRoundId(int roundId) {
    maxUnlockRoundId = roundId;
    save("MaxUnlockRoundId");
}
void StorageData::setLastLevel(const std::string& levelId, const std::string& displayId) {
    lastLevel = levelId;
    lastDisplayId = displayId;
    save("SaveLastLevel");
    save("SaveLastDisplayId");
}
void StorageData::setReunlockLevel(std::vector<std::string> levelIds, double expireTime) {
    reunlockLevelIds = std::move(levelIds);
    reunlockExpireTime = expireTime;
    save("ReunlockLevelIds");
    save("ReunlockExpireTime");
}

MapUpgradeData* StorageData::getMapUpgradeData(const std::string& mapId, bool nonAutoCreate) {
    const auto activity = ActivityMan::getInstance()->getActivityByMapId(mapId);
    if (activity && !activity->isMapDataAsCommon()) return getActivityMapUpgradeData(activity->getStorageKey());
    MapUpgradeData* map = upgradeData.getMapUpgradeData(mapId, nonAutoCreate);
    if (map && map->upgradeLevels.empty()) map->reloadUpgradeLevels();
    return map;
}
MapUpgradeData* StorageData::getActivityMapUpgradeData(const std::string& instanceId) {
    ActivityData* activity = getActivityData(instanceId);
    return activity ? activity->getMapUpgradeData() : nullptr;
}
void StorageData::setLevelResultForMapUpgradeData(const std::string& mapId, int levelId, bool passed) {
    MapUpgradeData* map = getMapUpgradeData(mapId, true);
    if (!map) return;
    map->setLevelProgressInData(engine::toText(levelId), passed);
    save("mapUpgradeData");
}
void StorageData::setLevelResultForActivityMap(const std::string& instanceId, int levelId, bool passed) {
    MapUpgradeData* map = getActivityMapUpgradeData(instanceId);
    if (!map) return;
    map->setLevelProgressInData(engine::toText(levelId), passed);
    save("mapUpgradeData");
}
void StorageData::setFoodGuidedForMapUpgradeData(const std::string& mapId, const std::string& foodId) {
    if (MapUpgradeData* map = getMapUpgradeData(mapId, true)) map->setFoodGuided(foodId);
}
void StorageData::addLevelEnterTimeForMapUpgradeData(const std::string& mapId, const std::string& levelId) {
    if (MapUpgradeData* map = getMapUpgradeData(mapId, true)) map->addLastEnterTime(levelId);
}
void StorageData::updateMapUnlockOrderForUpgradeData(const std::string& mapId) {
    upgradeData.addMapUnlock(Util::toId(mapId));
}

void StorageData::initMapTryTimes(int mapId) {
    if (mapTryTimes.contains(mapId)) return;
    mapTryTimes.set(mapId, 0);
    save("SaveMapTryTimes");
}
void StorageData::addMapTryTimes(const LevelConfig& level) {
    if (!level.isMustPlay() || LevelHelper::isLevelReopen(level.levelId)) return;
    int* tries = mapTryTimes.find(Util::toId(level.originMapId));
    if (!tries || *tries > 0) return;
    --*tries;
    save("SaveMapTryTimes");
}
void StorageData::finishMapTryTimes(int mapId) {
    int* tries = mapTryTimes.find(mapId);
    if (!tries || *tries >= 0) return;
    *tries = -*tries;
    save("SaveMapTryTimes");
}

void StorageData::checkInitUnlockAreaAnim(const std::string& instanceId, const std::string& levelId) {
    C_UnlockAreaAnim& shown = unlockAreaAnim[instanceId];
    const int mapId = Util::convertToMapId(levelId);
    const bool isNewMap = shown.mapId == 0 || IslandMan::getInstance()->compareMap(mapId, shown.mapId) > 0;
    if (!isNewMap) return;
    shown = {.mapId = mapId, .levelId = levelId, .areaList = {}};
    save("UnlockAreaAnimData");
}
C_UnlockAreaAnim& StorageData::getUnlockAreaAnim(const std::string& instanceId, const std::string& levelId) {
    checkInitUnlockAreaAnim(instanceId, levelId);
    return unlockAreaAnim[instanceId];
}
void StorageData::updateUnlockAreaAnim(const std::string& instanceId, const std::string& levelId,
                                       const std::vector<int>& areaIds) {
    if (areaIds.empty()) return;
    C_UnlockAreaAnim& shown = getUnlockAreaAnim(instanceId, levelId);
    shown.levelId = levelId;
    for (const int area : areaIds)
        if (std::ranges::find(shown.areaList, area) == shown.areaList.end()) shown.areaList.push_back(area);
    save("UnlockAreaAnimData");
}

// Boosts

void StorageData::setBoostData(BoostType boost, int count, bool report) {
    const int old = GetBoostDataCount(boost);
    if (report) {
        const auto config = BoostsMan::getInstance()->getBoostConfig(boost);
        const int id = int(config ? config->id : boost);
        const auto context = BMUtils::getInstance();
        if (count > old) {
            const auto source = context->BMGetBoostSource();
            std::string detail;
            if (source == BMGetBoostSource::fail2Buy) detail = engine::toText(context->getBoostLevelId);
            if (source == BMGetBoostSource::storePackageRewrd) detail = context->purchaseKey;
            if (source == BMGetBoostSource::ActivityGet) detail = context->activityId;
            BrightmoorHelper::Track("getItem", {source, count - old, count, id, detail});
        } else {
            BrightmoorHelper::Track("useItem",
                                    {context->useBoostLevelId, old - count, count, id, context->BMUseBoostSource()});
        }
    }
    boostsData.set(boost, count);
    dispatch<REFRESH_BOOST>();
    save("SaveBoostCount");
}
void StorageData::addBoostBuyCount(BoostType boost, int count) {
    boostsBuyData[boost] += count;
    save("BoostBuyCount");
}

// Days

int StorageData::checkConsecutiveLoginDay() {
    if (TimeSettingAsset::Instance()->mayStillJump()) return consecutiveLoginDays;  // a wrong day would end the row
    const int today = Util::getDayByTs2(GameUtil::GetTimeStampL());
    const int days = today - lastLoginDay;
    if (days < 0)
        engine::logError(
            "consecutive login day error, today is smaller than lastLoginDay, maybe you have adjust the time.");
    if (days > 1) {
        consecutiveLoginDays = 1;
        const auto* welcomeBack = GlobalConfigTemplateByte::Tem({"WelcomeBack_time"});
        if (welcomeBack && Util::toId(welcomeBack->Goobal_num) < days && lastLoginDay != 0)
            PlayerPrefsEx::SetInt("is7DayBack", 1);
    } else if (lastLoginDay == DailyBonus::lastClaimDay()) {
        consecutiveLoginDays += std::max(days, 0);
    } else if (lastLoginDay - DailyBonus::lastClaimDay() > 1) {
        consecutiveLoginDays = 1;
    }
    if (days > 0) {
        ++totalLoginDays;
        AdJustHelper::JudgeSendLoginDays(totalLoginDays);
        addUnpaidDay();
    }
    consecutiveLoginDays = std::max(consecutiveLoginDays, 1);
    const auto achievements = AchievementMan::getInstance();
    if (days > 0) achievements->addAchievementProgress(EAchievementType::PLAY_FOR_N_TOTAL_DAYS, {}, {}, 1);
    const Achievement* inARow = achievements->getAchievement(EAchievementType::PLAY_FOR_N_DAYS);
    if (!inARow || inARow->achievementProgress < consecutiveLoginDays)
        achievements->setAchievementProgress(EAchievementType::PLAY_FOR_N_DAYS, {}, {}, consecutiveLoginDays);
    lastLoginDay = today;
    save("ConsecutiveLoginDays");
    save("LastLoginDay");
    save("TotalLoginDays");
    return consecutiveLoginDays;
}
void StorageData::setLastClaimDailyBonusDay(int day) {
    lastClaimDailyBonusDay = day;
    save("LastClaimDailyBonusDay");
}
void StorageData::addUnpaidDay() {
    ++unpaidDay;
    save("UnpaidDay");
}
void StorageData::setDailyBonusDouble(int day) {
    dailyBonusDouble.set(day, 1);
    save("DailyBonusDouble");
}
void StorageData::clearDailyBonusDouble() {
    dailyBonusDouble.clear();
    save("DailyBonusDouble");
}
std::string StorageData::getTodayUTCStr() {
    return engine::formatDate(engine::dateOf(GameUtil::GetLocalSystemTimeNow()), "yyyy-MM-dd");
}
void StorageData::addTodayPlay() {
    const std::string today = getTodayUTCStr();
    if (today_play.date != today) today_play = {.number = 0, .date = today};
    ++today_play.number;
    save("SaveTodayPlayData");
}

// Tutorials and difficulty

void StorageData::setFteDataValue(const std::string& name, bool value) {
    fteData.set(name, value);
    save("SaveFteData");
}
void StorageData::setLevelDifficulty(float difficulty) {
    extensionInfo.levelDifficulty = difficulty;
    save("SaveExtensionInfo");
}
void StorageData::addRollbackLevel23FailCount() {
    ++rollbackLevel23FailCount;
    save("SaveRollbackLevel23FailCount");
}
void StorageData::resetRollbackLevel23FailCount() {
    rollbackLevel23FailCount = 0;
    save("SaveRollbackLevel23FailCount");
}

// Live activities

void StorageData::setActivityData(const std::string& instanceId, const std::optional<ActivityDataJson>& data) {
    ActivityData* activity = getActivityData(instanceId);
    if (!activity) activity = &activityData.set(instanceId, ActivityData(instanceId));
    if (data) activity->unmarshalData(*data);
    save("ActivityData");
}
void StorageData::setActivityMapData(const std::string& instanceId, const std::string& mapId) {
    ActivityData* activity = getActivityData(instanceId);
    if (!activity) activity = &activityData.set(instanceId, ActivityData(instanceId));
    activity->initMapData(mapId);
}
void StorageData::clearActivityDataByKey(const std::string& instanceId) {
    activityData.erase(instanceId);
    save("ActivityData");
}
void StorageData::clearActivityData(const std::vector<std::string>& keep) {
    for (const std::string& id : activityData.keys())
        if (std::ranges::find(keep, id) == keep.end()) activityData.erase(id);
    save("ActivityData");
}

void StorageData::finishBeginnerActivities() {
    beginnerActivitiesAll = true;
    save("beginnerActivitiesAll");
}
void StorageData::unlockBeginnerActivity(int id) {
    if (beginnerActivitiesAll) return engine::logError("beginner activity has finished all");
    if (beginnerActivities.contains(engine::toText(id))) return;
    beginnerActivities.set(engine::toText(id), 0);
    save("beginnerActivities");
}
void StorageData::coolDownBeginnerActivity(int id) {
    if (beginnerActivitiesAll) return engine::logError("beginner activity has finished all");
    int* state = beginnerActivities.find(engine::toText(id));
    if (!state) return;
    *state = 1;
    save("beginnerActivities");
}
void StorageData::setBeginnerActivityNoticeAutoPop(int id) {
    if (beginnerActivitiesAll) return;
    beginnerActivities.set(engine::concat("notice", id), 1);
    save("beginnerActivities");
}
bool StorageData::canAutoPopBeginnerActivityNotice(int id) const {
    return !beginnerActivitiesAll && beginnerActivities.get(engine::concat("notice", id)) != 1;
}

// Piggy bank

void StorageData::updatePiggyBankData(const std::string& instanceId, const zr::piggyBankData& data) {
    piggyBankData.set(instanceId, data);
    save("PiggyBankData");
}
void StorageData::clearOtherPiggyBankData(const std::string& instanceId) {
    for (const std::string& id : piggyBankData.keys()) {
        if (id == instanceId) continue;
        piggyBankDataPatch = piggyBankData.get(id).storedGems;
        piggyBankData.erase(id);
        save("PiggyBankDataPatch");
    }
}
void StorageData::resetPiggyBankDataPatch() {
    piggyBankDataPatch = -1;
    save("PiggyBankDataPatch");
}
void StorageData::setBeginnerPiggyBeginTime(int64_t time) {
    piggyBegginerTimeBegin = time;
    save("piggyBegginerTimeBegin");
}
void StorageData::setBeginnerPiggyFinishTime(int64_t time) {
    piggyBegginerTimeEnd = time;
    save("piggyBegginerTimeEnd");
}

// Daily tasks

TaskListItem& StorageData::taskInSlot(int slot) { return task.taskListItems[slot]; }
void StorageData::setTask(int slot, int taskId) {
    task.taskListItems.set(slot, {.id = taskId});
    BrightmoorHelper::Track("task", {0, 1, taskId});
    saveTask();
}
void StorageData::setTaskProgress(int slot, int progress) {
    TaskListItem& item = taskInSlot(slot);
    item.progress = progress;
    const auto config = NewDailyTaskMan::getInstance()->getTaskConfigBySlot(slot);
    if (!config) return engine::logError("can't getTaskConfigBySlot:", item.id);
    if (progress == config->count && !item.IsSendBM) {
        item.IsSendBM = true;
        BrightmoorHelper::Track("task", {1, 1, item.id});
    }
    saveTask();
}
void StorageData::setTaskTime(int time) {
    task.refresh = time;
    saveTask();
}
void StorageData::setTaskClaim(int slot) {
    taskInSlot(slot).claim = 1;
    saveTask();
}
void StorageData::setTaskClaimFinal() {
    task.claim = 1;
    saveTask();
}
void StorageData::setTaskReward(int reward, int count, int bonusId) {
    task.reward = reward;
    task.rewardCount = count;
    task.bonusId = bonusId;
    saveTask();
}
void StorageData::setTaskViewed() {
    if (std::exchange(task.view, true)) return;
    saveTask();
}
void StorageData::clearAllTask() {
    engine::logError("clearAllTask");
    task = Task();
}

// Adverts and offers

void StorageData::addAdVideoWatchCount(int place) {
    if (place == -1) return;
    ++adVideoWatchCount[engine::toText(place)];
    save("SaveAdVideoWatchCount");
}
void StorageData::resetAdVideoWatchCount(const std::vector<int>& except) {
    for (const std::string& place : adVideoWatchCount.keys())
        if (std::ranges::find(except, Util::toId(place)) == except.end()) adVideoWatchCount.erase(place);
    save("SaveAdVideoWatchCount");
}
void StorageData::setAdSettingWatchCount(int count) {
    adSettingWatchCount = count;
    save("SaveAdSettingWatchCount");
}
void StorageData::saveAdResetTime(int64_t time) {
    adResetTime = time;
    save("SaveAdResetTime");
}
void StorageData::setAdWatchCount(int count) {
    adWatchCount = count;
    save("adWatchCount");
}
void StorageData::setRemoveAdTipDay(int day) {
    removeAdNoticeDay = day;
    save("removeAdNoticeDay");
}

std::string StorageData::_getSpecialOfferKey(const std::string& id, std::string_view name) {
    return engine::concat(id, "_", name);
}
void StorageData::setOfferValue(const std::string& id, std::string_view name, double value) {
    specialOfferData.set(_getSpecialOfferKey(id, name), value);
    save("specialOfferData");
}
double StorageData::getSpecialOfferStartTime(int id) const {
    return specialOfferData.get(_getSpecialOfferKey(engine::toText(id), "start_time"));
}
void StorageData::setSpecialOfferStartTime(int id, double time) {
    setOfferValue(engine::toText(id), "start_time", time);
}
bool StorageData::getSpecialOfferEndTime(int id) const {
    return specialOfferData.contains(_getSpecialOfferKey(engine::toText(id), "end_time"));
}
void StorageData::setSpecialOfferEndTime(int id, double time) { setOfferValue(engine::toText(id), "end_time", time); }
int StorageData::getSpecialOfferOpenCount(const std::string& id) const {
    return engine::toInt(specialOfferData.get(_getSpecialOfferKey(id, "open_count")));
}
void StorageData::setSpecialOfferOpenCount(const std::string& id, int count) { setOfferValue(id, "open_count", count); }
void StorageData::setSpecialOfferTrueId(int id) {
    specialOfferData.set("trueOfferId", id);
    save("specialOfferData");
}
std::optional<double> StorageData::getDailyOfferShowTime(int id) const {
    const double* time = specialOfferData.find(_getSpecialOfferKey(engine::toText(id), "show_time"));
    return time ? std::optional(*time) : std::nullopt;
}
void StorageData::setDailyOfferShowTime(int id, double time) { setOfferValue(engine::toText(id), "show_time", time); }
int StorageData::getSingleOfferBuyCount(int id) const {
    return engine::toInt(specialOfferData.get(_getSpecialOfferKey(engine::toText(id), "buy_count")));
}
int StorageData::getSpecialOfferBuyCount(int id) const {
    const auto offer = AutoConfigMan::getInstance()->specialOfferConfigMap.get(id);
    if (!offer || offer->shareMaxBuyCountGroup == -1) return getSingleOfferBuyCount(id);
    std::vector<int> ids;
    for (const SpecialOfferConfig* shared : getShareConfigWithGroupId(*offer)) ids.push_back(shared->id);
    return ids.empty() ? 0 : getMaxBuyCountInRange(std::ranges::min(ids), std::ranges::max(ids));
}
void StorageData::countSpecialOfferPurchase(int id) {
    setOfferValue(engine::toText(id), "buy_count", getSingleOfferBuyCount(id) + 1);
}
int StorageData::getMaxBuyCountInRange(int from, int to) const {
    if (to < from) {
        engine::logError("invalid param");
        return 0;
    }
    int most = 0;
    for (int id = from; id <= to; ++id) most = std::max(most, getSingleOfferBuyCount(id));
    return most;
}
void StorageData::resetRepeatableOfferBuyCount(int id) {
    if (getSingleOfferBuyCount(id) > 0) specialOfferData.set(_getSpecialOfferKey(engine::toText(id), "buy_count"), 0);
    save("specialOfferData");
}
std::vector<const SpecialOfferConfig*> StorageData::getShareConfigWithGroupId(const SpecialOfferConfig& offer) {
    std::vector<const SpecialOfferConfig*> shared;
    for (auto& [id, other] : AutoConfigMan::getInstance()->specialOfferConfigMap) {
        const bool sameSubGroup = !SpecialOfferMan::getInstance()->enableMaxBuySubGroup || other->maxBuySubGroup == 0 ||
                                  other->maxBuySubGroup == offer.maxBuySubGroup;
        if (other->shareMaxBuyCountGroup == offer.shareMaxBuyCountGroup && sameSubGroup) shared.push_back(other.get());
    }
    return shared;
}

// Kept for saves of earlier versions

void StorageData::setUseCoinOfIslands(bool use) {
    useCoinOfIslands = use;
    save("UseCoinOfIslands");
}
void StorageData::setLastTaskSlotContent(int slot, int taskId) {
    lastTaskSlotContent.set(slot, taskId);
    save("lastTaskSlotContentDirty");
}
void StorageData::refreshLastTask(int slot, int progress, bool rewarded, int taskId) {
    lastTaskSlotContent.set(slot, taskId);
    lastTaskSlotProgress.set(slot, progress);
    lastTaskSlotRewardFetched.set(slot, rewarded);
}

}
