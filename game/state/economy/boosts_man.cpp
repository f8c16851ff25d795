/*
 * Runs the life of a boost: its config, buying, free time, the choice for a level and its use.
 * Counts and free times live in the storage, while the choice and the effects of an activity are
 * held in maps here that clearBoostInUse empties. Free time is first granted as waiting seconds
 * and runs only after AddRealUnlimitedBoost. Chosen boosts end up in checkAndUseBoost, which
 * decides between free and paid use. The classes at the end answer the kitchen and the tutorials
 * from the same data.
 */
#include "game/state/economy/boosts_man.h"

#include "game/activities/activity_man.h"
#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/config/auto_config_man.h"
#include "game/config/config.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"
#include "game/monetisation/billing/shop_product.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/state/economy/coin_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/guider_step.h"
#include "game/tutorials/level/fte_man.h"

namespace zr {

namespace {
/// The boosts that can be free for a while.
constexpr BoostType kUnlimitedKinds[] = {BoostType::AUTO_SERVE, BoostType::INSTANT_COOK, BoostType::SUPER_COOK,
                                         BoostType::COMBO_DELAY, BoostType::DOUBLE_PROFIT};
constexpr int kFirstUnlimitedId = 800;  // the reward ids of unlimited boosts are 800 + boost

int unlimitedId(BoostType boost) {
    // A kind outside the table is given the id of SUPER_COOK. The way back, unlimitedBoostOf,
    // answers None for unknown ids instead.
    const bool known = std::ranges::find(kUnlimitedKinds, boost) != std::end(kUnlimitedKinds);
    return kFirstUnlimitedId + int(known ? boost : BoostType::SUPER_COOK);
}

/// The present by the clock that a boost's free time began with, which may have been ahead.
int64_t clockOf(BoostType boost, const UnlimitBoostData& time) {
    const int64_t now = TimeUtil::getStableLocalTime();
    // Shifts now by as much as the start was ahead of the believed time. With a start of 1000
    // believed to be 940 and now at 950, the answer is 1010: ten seconds have passed on either
    // clock, and start and end can be compared without being rewritten. If the start is believed
    // as it stands, this is plain now.
    return now + time.start - believedTime(engine::concat("UnlimitBoostData_", nameOf(boost)), time.start, now);
}
}

void BoostsMan::reloadData() {
    for (const auto* row : AutoConfigMan::getInstance()->getBoostsConfig()) {
        const auto boost = std::make_shared<BoostConfig>();
        boost->unmarshal(*row);
        boostConfigList.push_back(boost);
        boostConfigMap.set(boost->id, boost);
        // A boost that can't be bought stays out of this list, so GetStoreProduct answers null for
        // it.
        if (boost->canBuy > 0) boostShopList.push_back(boost->getShopProduct());
    }
}

bool BoostsMan::isUnlockBoost(BoostType boost) const {
    const auto config = getBoostConfig(boost);
    // Without a config the boost counts as locked, unlike in BoostGuider::isUnlocked, which falls
    // back on a default level.
    return config && LevelHelper::isLevelPass(config->unlockLevel);
}
std::string BoostsMan::getBoostUnlockLevelWithType(BoostType boost) const {
    const auto config = getBoostConfig(boost);
    return config ? config->unlockLevel : "";
}
std::shared_ptr<ShopProduct> BoostsMan::GetStoreProduct(BoostType boost) const {
    const auto found = std::ranges::find_if(boostShopList, [&](auto& product) { return product->boostType == boost; });
    return found == boostShopList.end() ? nullptr : *found;
}

// Owned ones

const DictionaryEx<BoostType, int>& BoostsMan::getBoostsData() const { return storage().boostsData; }
int BoostsMan::getBoostCount(BoostType boost) const { return storage().GetBoostDataCount(boost); }
int BoostsMan::getBoostBuyCount(BoostType boost) const { return storage().boostsBuyData.get(boost); }
void BoostsMan::addBoost(BoostType boost, int count, bool silent) {
    storage().setBoostData(boost, getBoostCount(boost) + count, true);
    if (!silent) dispatch<REFRESH_BOOST>();
    dispatch<BOOST_ADDED>();
}
void BoostsMan::tryAddFirstBoost(BoostType boost, int count) {
    // Asks whether an entry exists, not whether the count is above 0, so a player who has used up
    // the first gift doesn't get it again. Analytics aren't told.
    if (!storage().hasBoostInStorageData(boost)) storage().setBoostData(boost, count, false);
}
void BoostsMan::syncBoostInfo() const { dispatch<REFRESH_BOOST>(); }
bool BoostsMan::BuyBoost(BoostType boost, const std::string& /*entrance*/, bool isSingle) {
    const auto config = getBoostConfig(boost);
    // The config is tested first, so nothing is charged for an unknown boost. A failed payment
    // ends here too, before any count changes.
    if (!config || !DiamondMan::getInstance()->CostDiamond(isSingle ? config->oneCostDiamond : config->costDiamond))
        return false;
    // The single price buys one piece, the normal price a pack of buyCount.
    const int count = isSingle ? 1 : config->buyCount;
    storage().addBoostBuyCount(boost, count);
    addBoost(boost, count, true);
    return true;
}

// Those that cost nothing for a while

BoostType BoostsMan::unlimitedBoostOf(const std::string& rewardId) {
    // An id of 800 + n is cut back to n. Anything that isn't one of the free kinds becomes None,
    // which AddUnlimitedBoost ignores.
    const BoostType boost = BoostType(Util::toId(rewardId) - kFirstUnlimitedId);
    const bool known = std::ranges::find(kUnlimitedKinds, boost) != std::end(kUnlimitedKinds);
    return known ? boost : BoostType::None;
}
void BoostsMan::AddUnlimitedBoost(BoostType boost, int64_t seconds) {
    if (boost == BoostType::None) return;
    // Grants add up while they wait: 600 and then 300 seconds make 900, and none of it runs down
    // yet.
    storage().unlimitBoostData[boost].waiting2time += seconds;
    StorageMan::getInstance()->saveUnlimitBoostData();
}
void BoostsMan::AddRealUnlimitedBoost() {
    for (const BoostType boost : kUnlimitedKinds)
        if (UnlimitBoostData* time = storage().getUnlimitBoostData(boost)) time->AddRealTimne(clockOf(boost, *time));
    StorageMan::getInstance()->saveUnlimitBoostData();
}
bool BoostsMan::isBoostUnlimited(BoostType boost) const {
    // A cached true answers before the clock is asked, so the boost stays free even if its time
    // ends meanwhile. A cached false decides nothing.
    if (unlimitedCache.get(boost)) return true;
    const UnlimitBoostData* time = storage().getUnlimitBoostData(boost);
    return time && time->isRunning(clockOf(boost, *time));
}
int64_t BoostsMan::getFreeSeconds(BoostType boost) const {
    const UnlimitBoostData* time = storage().getUnlimitBoostData(boost);
    // With an end of 1300 and a clock at 1010 this gives 290; after the end it stays at 0. Waiting
    // seconds are left out.
    return time ? std::max<int64_t>(time->end - clockOf(boost, *time), 0) : 0;
}
int64_t BoostsMan::GetUnlimitedBoost(const std::string& rewardId) const {
    const BoostType boost = unlimitedBoostOf(rewardId);
    const UnlimitBoostData* time = storage().getUnlimitBoostData(boost);
    // Running and waiting time together: 290 left and 600 waiting give 890.
    return time ? getFreeSeconds(boost) + time->waiting2time : 0;
}
void BoostsMan::cacheUnlimitedBoosts() {
    for (const BoostType boost : kUnlimitedKinds) unlimitedCache.set(boost, isBoostUnlimited(boost));
}
engine::OrderedMap<BoostType, std::string> BoostsMan::getBoostStatusData() const {
    engine::OrderedMap<BoostType, std::string> running;
    // Asks the clock alone and not the cache, so a boost drops out as soon as its time is over.
    for (auto& [boost, time] : storage().unlimitBoostData)
        if (time.isRunning(clockOf(boost, time))) running.set(boost, BOOST_STATUS::BOOST_OFFER);
    return running;
}

// The choice for the next or running level

void BoostsMan::setBoostInUse(BoostType boost, bool use) {
    boostUseMap.set(boost, use);
    // Notes whether the boost is free at the moment of choosing; this entry doesn't change when
    // the free time ends later.
    unlimitedMap.set(boost, isBoostUnlimited(boost));
}
std::vector<BoostType> BoostsMan::getGameUsedBoosts() const {
    std::vector<BoostType> used;
    for (auto& [boost, inUse] : boostUseMap)
        if (inUse) used.push_back(boost);
    return used;
}
void BoostsMan::clearBoostInUse() {
    boostUseMap.clear();
    unlimitedMap.clear();
    boostLimitedEffectMap.clear();
}
bool BoostsMan::checkAndUseBoost(BoostType boost, bool isNonConsume) {
    // Being free at the choice or being free now is enough. Otherwise at least one must be owned,
    // and a refusal comes before any progress or report.
    const bool isFree = isUnlimitedWhenUse(boost) || isBoostUnlimited(boost);
    if (!isFree && getBoostCount(boost) <= 0) return false;
    AdJustHelper::UseAct(EUseAct::Boost);
    // The flag leaves out achievements and daily tasks only; what the use costs depends on isFree.
    if (!isNonConsume) {
        AchievementMan::getInstance()->addAchievementProgress(EAchievementType::USE_ITEM, boost, {}, 1);
        NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType::BOOST, 1);
        if (boost == BoostType::CUPCAKE)
            NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType::USE_CUPCAKE, 1);
    }
    // Free use returns before the stored count is touched. It is reported with 0 pieces, the
    // seconds left and the id from unlimitedId, so that it can be told from paid use.
    if (isFree) {
        const UnlimitBoostData* time = storage().getUnlimitBoostData(boost);
        const auto context = BMUtils::getInstance();
        BrightmoorHelper::Track("useItem", {context->useBoostLevelId, 0, time ? time->end - clockOf(boost, *time) : 0,
                                            unlimitedId(boost), context->BMUseBoostSource()});
        return true;
    }
    // With reporting on, setBoostData sends the "useItem" record itself, so none is sent here.
    storage().setBoostData(boost, getBoostCount(boost) - 1, true);
    // The count is read again after the change, so the config gets the lowered number.
    if (const auto config = getBoostConfig(boost)) config->SetUICount(getBoostCount(boost));
    dispatch<REFRESH_BOOST>();
    return true;
}
void BoostsMan::checkAndUsePreChooseBoosts() { checkAndUseInGameChooseBoosts(getGameUsedBoosts()); }
void BoostsMan::checkAndUseInGameChooseBoosts(const std::vector<BoostType>& boosts) {
    // Results are ignored: a boost that has run out is skipped and the others are still used.
    for (const BoostType boost : boosts) checkAndUseBoost(boost);
}

// Free boosts of an activity

void BoostsMan::saveBoostLimitedEffect(const std::string& levelId) {
    // Cleared before the checks, so a level without the activity doesn't inherit the effects of
    // the one before.
    boostLimitedEffectMap.clear();
    const auto streak = ActivityMan::getInstance()->getActivity<BoostsWinActivity>(ActivityId::BOOSTS_WIN);
    if (!streak || !streak->isOpen() || !streak->isActivityLevelEx(levelId)) return;
    const int seconds = streak->getCurrentStepBoostsTime();
    // An entry of 0 would still count as in effect at time 0, since the test below includes the
    // end.
    if (seconds <= 0) return;
    for (const BoostType boost : streak->getCurrentStepBoosts()) boostLimitedEffectMap.set(boost, float(seconds));
}
bool BoostsMan::isBoostInLimitedEffect(BoostType boost, float time) const {
    const float* end = boostLimitedEffectMap.find(boost);
    // The end itself belongs to the effect: with 30 seconds, 30 is inside and 30.5 is not. A boost
    // without an entry is never in effect.
    return end && time <= *end;
}

GuiderStep BoostsMan::getBootGuidStep(BoostType boost) { return BoostGuider::getBoostGuiderStep(boost); }

const std::vector<CRecommendMap> BoostsMan::recommendMap = [] {
    using enum ELevelPassType;
    using enum BoostType;
    using Failure = ELevelFailedType;
    std::vector<CRecommendMap> rows;
    // Four targets with four rows each, and one more below, make 17. Coin, for example, recommends
    // DOUBLE_PROFIT after None, Leave and Drop, but SUPER_COOK after Burnt.
    for (const auto& [target, boost] : {std::pair(Coin, DOUBLE_PROFIT), std::pair(Happy, INSTANT_COOK),
                                        std::pair(Dish, INSTANT_COOK), std::pair(Combo, DOUBLE_PROFIT)}) {
        for (const Failure failure : {Failure::None, Failure::Leave, Failure::Drop})
            rows.push_back({target, failure, boost});
        rows.push_back({target, Failure::Burnt, SUPER_COOK});
    }
    // ComboCount has a row for Burnt alone; its other failures find no match and recommend None.
    rows.push_back({ComboCount, Failure::Burnt, SUPER_COOK});
    return rows;
}();
BoostType BoostsMan::recommendBoost(ELevelPassType target, ELevelFailedType failure) {
    for (const CRecommendMap& row : recommendMap)
        if (row.passType == target && row.failType == failure) return row.recommand;
    return BoostType::None;
}

// What the kitchen asks

namespace {
float levelTime(float time) {
    // NaN stands for the present moment of the level. It needs isnan, as NaN is unequal even to
    // itself.
    if (!std::isnan(time)) return time;
    const auto& level = GameMan::getInstance()->fsm;
    // With no level or no customers the time is 0, so any effect saved for the level counts as on.
    return level && level->customerMan ? level->customerMan->getRealTotalElapseTime() : 0;
}
}
bool BoostManZRImp::isUnlockBoost(BoostType boost) { return BoostsMan::getInstance()->isUnlockBoost(boost); }
bool BoostManZRImp::isBoostInUse(BoostType boost) { return BoostsMan::getInstance()->isBoostInUse(boost); }
bool BoostManZRImp::isUnlimitedWhenUse(BoostType boost) { return BoostsMan::getInstance()->isUnlimitedWhenUse(boost); }
float BoostManZRImp::getBoostTotalLimitedEffectTime(BoostType boost) {
    return BoostsMan::getInstance()->getBoostLimitedEffectTime(boost);
}
engine::OrderedMap<BoostType, std::string> BoostManZRImp::getBoostStatusData() {
    return BoostsMan::getInstance()->getBoostStatusData();
}
bool BoostManZRImp::isBoostInLimitedEffect(BoostType boost, float time) {
    return BoostsMan::getInstance()->isBoostInLimitedEffect(boost, levelTime(time));
}
bool BoostManZRImp::isBoostInEffect(BoostType boost, float time) {
    return BoostsMan::getInstance()->isBoostInEffect(boost, levelTime(time));
}
bool BoostManZRImp::checkIsFinishBoostGuide(BoostType boost) {
    // Saves created before this guide existed count as having finished it. After that only
    // ADD_TIME and ADD_CUSTOMER depend on a step; other boosts are always finished.
    if (storage().createVersion < CreateVersion::BUY_BOOST_GUIDE) return true;
    if (boost == BoostType::ADD_TIME) return GuiderMan::getInstance()->isFinished(GuiderStep::BOOST_ADD_TIME);
    if (boost == BoostType::ADD_CUSTOMER) return GuiderMan::getInstance()->isFinished(GuiderStep::BOOST_ADD_CUSTOMER);
    return true;
}

// Tutorials

GuiderStep BoostGuider::getBoostGuiderStep(BoostType boost) {
    switch (boost) {
        case BoostType::SUPER_COOK: return GuiderStep::SUPER_COOK_BOOST;
        case BoostType::DOUBLE_PROFIT: return GuiderStep::DOUBLE_PROFIT_BOOST;
        case BoostType::INSTANT_COOK: return GuiderStep::INSTANCE_COOK_BOOST;
        case BoostType::PUDDING: return GuiderStep::PUDDING_BOOST;
        case BoostType::AUTO_SERVE: return GuiderStep::AUTO_SERVE_BOOST;
        case BoostType::COMBO_DELAY: return GuiderStep::BOOSTS_COMBO_DELAY_GUIDE;
        // NONE means no tutorial step, and isGuided then answers false rather than true.
        default: return GuiderStep::NONE;
    }
}
int BoostGuider::getGuideLevel(BoostType boost) {
    const auto config = BoostsMan::getInstance()->getBoostConfig(boost);
    // 0 means no guide level, and canShowBoostGuider then doesn't tie the tutorial to a level.
    return config ? Util::toId(config->guideLevel) : 0;
}
std::string BoostGuider::getUnlockLevel(BoostType boost) {
    const auto config = BoostsMan::getInstance()->getBoostConfig(boost);
    return config ? config->unlockLevel : engine::toText(GlobalConfig::firstUnlockLevelId);
}
bool BoostGuider::isUnlocked(BoostType boost) { return LevelHelper::isLevelPass(getUnlockLevel(boost)); }
bool BoostGuider::isGuided(BoostType boost) {
    // PUDDING is decided by FTEMan; its step in the switch above isn't asked here.
    if (boost == BoostType::PUDDING) return FTEMan::getInstance()->hasFinishedPudding();
    const GuiderStep step = getBoostGuiderStep(boost);
    return step != GuiderStep::NONE && GuiderMan::getInstance()->isFinished(step);
}
bool BoostGuider::canShowBoostGuider(BoostType boost, const std::string& levelId) {
    const int guideLevel = getGuideLevel(boost);
    // COMBO_DELAY can be made up for: once its guide level is passed without the tutorial, it may
    // show in any level.
    const bool missed = boost == BoostType::COMBO_DELAY && guideLevel > 0 && !isGuided(boost) &&
                        LevelHelper::isLevelPass(engine::toText(guideLevel));
    // The late tutorial also needs at least one owned boost, which the normal path doesn't ask
    // for.
    if (missed) return isUnlocked(boost) && BoostsMan::getInstance()->getBoostCount(boost) > 0;
    // With a guide level of 12, level "12" goes on to the last test and "13" is refused.
    if (guideLevel > 0 && Util::toId(levelId) != guideLevel) return false;
    return isUnlocked(boost) && !isGuided(boost);
}

}
