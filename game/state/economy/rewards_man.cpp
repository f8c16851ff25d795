/*
 * Turns reward texts and tables into rewards, books them, reports them to analytics and shows them
 * flying to the currency bar. Texts and ids are first resolved to their settings; AddRewardData
 * then changes the balance or stock for one reward and calls addRewardBM. Lists go through the
 * same function with isTotalBM set, which holds back one of the single reports, and addRewardBMs
 * sends that one for the whole list. The animated variants book before anything flies, so a lost
 * animation costs the player nothing. The last part draws random rewards from weighted tables.
 */
#include "game/state/economy/rewards_man.h"

#include "engine/core/faults.h"
#include "game/config/auto_config_man.h"
#include "game/config/config_man.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/p_base.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

// A name outside the table gives None. getPossibleBonusTable reads that as "not a boost" and keeps
// the row without an unlock check, so a boost missing here would be offered while still locked.
BoostType TaskRewardType::getBoostType(const std::string& type) {
    static const std::unordered_map<std::string, BoostType> boosts{
        {"super_cooker", BoostType::SUPER_COOK},    {"double_profit", BoostType::DOUBLE_PROFIT},
        {"instance_cook", BoostType::INSTANT_COOK}, {"add_more_customer", BoostType::ADD_CUSTOMER},
        {"add_more_time", BoostType::ADD_TIME},     {"small_magic_cupcake", BoostType::CUPCAKE},
        {"big_magic_pudding", BoostType::PUDDING},  {"auto_serve", BoostType::AUTO_SERVE},
        {"combo_delay", BoostType::COMBO_DELAY}};
    const auto found = boosts.find(type);
    return found == boosts.end() ? BoostType::None : found->second;
}

// Can return null, also while there is no common configuration. Callers cope in their own way:
// parsePairs leaves the entry out, sortRewards takes order 0 and AddRewardData refuses the grant.
RewardsMan::Cfg RewardsMan::getRewardCfg(const std::string& rewardId) const {
    const auto common = ConfigMan::getInstance()->getCommonConfig();
    return common ? common->rewardConfigMap.get(rewardId) : nullptr;
}

// Texts

std::vector<RewardData> RewardsMan::parsePairs(const std::string& pairs) const {
    // Reads "id,count" entries separated by "#". If 7 is a known id, "7,50#7,-1#" gives one reward
    // of 50: the negative count is logged and left out, and the empty piece after the last "#" is
    // skipped silently. A count of 0 is accepted, and fields after the second are ignored. One bad
    // entry does not stop the others.
    std::vector<RewardData> rewards;
    for (const std::string& pair : engine::split(pairs, "#")) {
        if (pair.empty()) continue;
        const auto parts = engine::split(pair, ",");
        const auto count = parts.size() < 2 ? std::nullopt : engine::tryParseInt(parts[1]);
        // The id is looked up only when the count was readable and not negative, so a null config
        // stands for every kind of bad entry below.
        const Cfg config = count && *count >= 0 ? getRewardCfg(engine::trim(parts[0])) : nullptr;
        if (config)
            rewards.push_back({config, *count});
        else
            engine::logError("left out a reward that cannot be read: ", pair);
    }
    return rewards;
}
std::vector<RewardData> RewardsMan::getRewardDataListByStr(const std::string& strReward) const {
    // Cuts off the first and the last character without looking at them: "[7,50]" becomes "7,50".
    // A text without such a frame would lose real characters, as "7,50" would become ",5". Texts
    // shorter than two characters give an empty list.
    return strReward.size() < 2 ? std::vector<RewardData>() : parsePairs(strReward.substr(1, strReward.size() - 2));
}
std::vector<Reward> RewardsMan::getRewardListByStr(const std::string& strReward) const {
    std::vector<Reward> rewards;
    for (const RewardData& data : getRewardDataListByStr(strReward))
        rewards.emplace_back(Util::toId(data.config->id), data.count);
    return rewards;
}
// Gives the first readable reward, which need not be the first entry, because unreadable ones have
// already been left out.
std::optional<Reward> RewardsMan::getRewardByStr(const std::string& strReward) const {
    const auto rewards = getRewardListByStr(strReward);
    return rewards.empty() ? std::nullopt : std::optional(rewards.front());
}
std::optional<RewardData> RewardsMan::getRewardDataByStr(const std::string& strReward) const {
    const auto rewards = getRewardDataListByStr(strReward);
    return rewards.empty() ? std::nullopt : std::optional(rewards.front());
}

void RewardsMan::sortRewards(std::vector<Reward>& rewards) {
    // Sorts by display order, then the larger count first, then the smaller id. Two rewards of the
    // same order with counts 5 and 20 come out as 20, 5. The count is widened before it is
    // negated, since the lowest int has no positive counterpart.
    std::ranges::stable_sort(rewards, {}, [](const Reward& reward) {
        const Cfg config = getInstance()->getRewardCfg(engine::toText(reward.id));
        return std::tuple(config ? config->displayOrder : 0, -int64_t(reward.count), reward.id);
    });
}

// Granting

void RewardsMan::AddRewardData(const Cfg& reward, int count, const std::string& reason, ResourcesFromType from,
                               const std::string& pid, bool isTotalBM) {
    // The caller gets no sign of the refusal, only the log does. Below, the order of booking and
    // reporting matters, because addRewardBM reads balances and the boost source.
    if (!reward) return engine::logError("a reward without settings is not granted");
    switch (RewardType(reward->type)) {
        case RewardType::DIAMOND:
            // Booked before the report, so that the event carries the balance after the grant.
            GameDataManager::addDiamondActual(count);
            addRewardBM(reward, count, reason, from, pid, isTotalBM);
            break;
        case RewardType::COIN:
            // Coins go to the island that CoinMan shows, which the caller cannot choose. The false
            // keeps the change from being dispatched, unlike the gems above.
            GameDataManager::addCoinActual(count, CoinMan::getInstance()->getShownIsland(), false);
            addRewardBM(reward, count, reason, from, "", isTotalBM);
            break;
        case RewardType::UNLIMITED_ENERGY:
            // Adds to the seconds that have not started yet; the end of the running unlimited
            // energy stays as it is, and addRewardBM relies on that.
            GameDataManager::SetAddPowerUnlimitedTime(count);
            addRewardBM(reward, count, reason, from, "", isTotalBM);
            break;
        case RewardType::BOOST: {
            // The id of a boost reward is also the number of its BoostType, so the two must stay
            // in step.
            const BoostType boost = BoostType(Util::toId(reward->id));
            // Here the report comes first, so the boost source of this grant is already set when
            // the stock changes.
            addRewardBM(reward, count, reason, from, "", isTotalBM);
            storage().setBoostData(boost, storage().GetBoostDataCount(boost) + count, true);
            break;
        }
        case RewardType::ENERGY:
            EnergyMan::getInstance()->addEnergyActual(count);
            addRewardBM(reward, count, reason, from, "", isTotalBM);
            break;
        case RewardType::UNLIMITED_BOOST:
            BoostsMan::getInstance()->AddUnlimitedBoost(BoostsMan::unlimitedBoostOf(reward->id), count);
            addRewardBM(reward, count, reason, from, "", isTotalBM);
            break;
        default: break;
    }
    // Tested by id and outside the switch, so it works whatever type the settings give this
    // reward, including types that book nothing above.
    if (reward->id == reward_id::kNoAds) AdUtil::getInstance()->RemoveAd();
}

void RewardsMan::AddRewardsData(const std::vector<RewardData>& rewards, const std::string& reason,
                                ResourcesFromType from, const std::string& pid) {
    // The true at the end holds back the resource event of each reward, which the batch report
    // below sends once for all. The other events of addRewardBM still go out one by one.
    for (const RewardData& reward : rewards) AddRewardData(reward.config, reward.count, reason, from, pid, true);
    addRewardBMs(rewards, reason, pid, from);
}

namespace {
// Rewards without settings fall out, so the result can be shorter than the input and indexes of
// the two lists must not be mixed. During a round the settings also get its island; without one
// their island is left alone.
std::vector<RewardData> asData(const std::vector<Reward>& rewards) {
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    std::vector<RewardData> data;
    for (Reward reward : rewards) {
        const auto config = reward.getRewardCfg();
        if (!config) continue;
        if (round) config->island = round->islandId;
        data.push_back({config, reward.count});
    }
    return data;
}

/// Counts the landings of several flights and then calls back, once. One that never lands is waited for three seconds.
class Landings {
public:
    // Returns one callback for each flight, in order. The callbacks and the timer share ownership
    // of the counter, so it lives until the last of them is gone and the caller need not keep it.
    static std::vector<Callback> expect(size_t flights, engine::Seconds lastStart, Callback all) {
        const auto landings = std::make_shared<Landings>();
        landings->missing_ = flights;
        landings->all_ = std::move(all);
        std::vector<Callback> landed;
        for (size_t i = 0; i < flights; ++i)
            landed.push_back([landings, done = std::make_shared<bool>(false)] {
                // Each callback has its own flag and counts once. With two flights, the first
                // landing twice still leaves one missing, and only the second brings the count to
                // 0.
                if (!std::exchange(*done, true) && --landings->missing_ == 0) landings->finish();
            });
        // Without flights the callback runs right here, before expect() returns. Otherwise the
        // timer starts from the last take-off: with a last start of 0.3 it fires after 3.3
        // seconds.
        if (flights == 0)
            landings->finish();
        else
            engine::delay(lastStart + 3, [landings] { landings->finish(); });
        return landed;
    }

private:
    // Takes the callback out before calling it. The timer also fires after a complete landing and
    // then finds nothing left to call; a callback that leads back here finds nothing either.
    void finish() {
        if (const auto all = std::exchange(all_, nullptr)) all();
    }
    size_t missing_ = 0;
    Callback all_;
};
}

void RewardsMan::AddRewardsData(const std::vector<Reward>& rewards, const std::string& reason, ResourcesFromType from,
                                const std::string& pid) {
    AddRewardsData(asData(rewards), reason, from, pid);
}

void RewardsMan::addRewardWithAnimation(const Cfg& reward, int count, const std::string& reason, ResourcesFromType from,
                                        Flight flight, bool isTotalBM) {
    // With onlyAni the reward must have been booked elsewhere, since this call then only shows it.
    if (!flight.onlyAni) AddRewardData(reward, count, reason, from, "", isTotalBM);
    // Wraps the caller's callback in the copy of the flight, so it runs once even if the view
    // lands twice or never. It may also be empty, because finish() checks it.
    flight.landed = Landings::expect(1, 0, flight.landed).front();
    fly(reward, count, 0, flight);
}

void RewardsMan::addRewardsWithAnimation(const std::vector<Reward>& rewards, const std::string& reason,
                                         ResourcesFromType from, Flight flight) {
    const std::vector<RewardData> data = asData(rewards);
    std::vector<engine::Seconds> starts;  // boosts fly one after the other
    engine::Seconds next = 0;
    for (const RewardData& reward : data) {
        starts.push_back(next);
        // Raises the start for whatever follows a boost: two boosts and a third start at 0, 0.1
        // and 0.2, leaving next at 0.3. Other types get a start too, but fly() ignores it.
        if (RewardType(reward.config->type) == RewardType::BOOST) next += 0.1;
    }
    // Counts the filtered list, not the rewards passed in: one without settings never flies, and
    // counting it would hold the callback back until the timer.
    const auto landed = Landings::expect(data.size(), next, flight.landed);
    for (size_t i = 0; i < data.size(); ++i) {
        if (!flight.onlyAni) AddRewardData(data[i].config, data[i].count, reason, from, "", true);
        flight.landed = landed[i];
        fly(data[i].config, data[i].count, starts[i], flight);
    }
    addRewardBMs(data, reason, "", from);
}

/// The balance has grown already; views only show it.
void RewardsMan::fly(const Cfg& reward, int count, engine::Seconds delay, const Flight& flight) {
    CurrencyFlights& view = CurrencyFlights::current();
    // Branches that return hand the flight, and with it the duty to call landed, to the view.
    // Branches that break have nothing to wait for and land at once at the bottom. A null reward
    // counts as None, is logged and lands too, so the other flights of a list are not held up.
    switch (reward ? RewardType(reward->type) : RewardType::None) {
        case RewardType::DIAMOND: view.AddDiamond(count, flight); return;
        case RewardType::COIN: view.AddCoin(count, flight); return;
        case RewardType::UNLIMITED_ENERGY: view.AddUnlimitedPower(count, flight); return;
        case RewardType::ENERGY: view.AddPower(count, flight); return;
        case RewardType::BOOST: {
            // Away from the main page no boost flies, and the reward counts as landed.
            if (!PBase::isMainPage()) break;
            const BoostType boost = BoostType(Util::toId(reward->id));
            // The view is looked up again when the delay is over, because another one may be
            // current by then. The lambda copies the flight, as the reference would be dead by
            // that time.
            GameUtil::DelayCall(float(delay), [=] { CurrencyFlights::current().AddBoostCount(boost, count, flight); });
            return;
        }
        case RewardType::UNLIMITED_BOOST:
            // The boost was added by AddRewardData; there is no flight to wait for, on the main
            // page or off it.
            if (PBase::isMainPage()) BoostsMan::getInstance()->AddRealUnlimitedBoost();
            break;
        default:
            engine::logError("RewardsMan.addRewardWithAnimation: Unknown RewardType:",
                             nameOf(reward ? RewardType(reward->type) : RewardType::None));
    }
    flight.landed();
}

// Reports

namespace {
/// Where a reward came from, by the reason of its grant: for the behaviour tracker, for the advert label, and as the
/// number or boost source of the analytics event. What is `none` or 0 stays as the caller says.
struct Origin {
    std::string_view reason;
    ResourcesFromType from = ResourcesFromType::none;
    AdFromType advert = AdFromType::none;
    int source = 0;
};
using enum ResourcesFromType;
using Boost = BMGetBoostSource;

// A reason listed here overrides the caller's source, so "daily_bonus" is reported as get_daily
// whatever was passed. Rows with none, such as "facebook_login", keep the caller's value and add
// only the event number.
constexpr Origin kDiamonds[] = {{"MYSTERY_CHEST", get_vad, AdFromType::vadgift, 4},
                                {"MAIN_SCENE_REWARD", get_vad, AdFromType::vadgem1, 3},
                                {"recall_daily_reward", get_vad, AdFromType::vadlogin, 10},
                                {"daily_bonus", get_daily, AdFromType::none, 10},
                                {"collection_reward", get_food_rush, AdFromType::none, 14},
                                {"marathon_Reward", get_marathon, AdFromType::none, 14},
                                {"facebook_login", none, AdFromType::none, 15},
                                {"task_bonus", none, AdFromType::none, 12},
                                {"buy_piggy_bank", none, AdFromType::none, 7}};
// The numbers differ from those of the gems for the same reason: "daily_bonus" is 10 there and 5
// here. Rows without a number send no "getCoin" event.
constexpr Origin kCoins[] = {{"mainSceneCoin", get_vad, AdFromType::vadcoin2, 0},
                             {"MYSTERY_CHEST", get_vad, AdFromType::vadgift, 3},
                             {"recall_daily_reward", get_vad, AdFromType::vadlogin, 5},
                             {"daily_bonus", get_daily, AdFromType::none, 5},
                             {"collection_reward", get_food_rush},
                             {"marathon_Reward", get_marathon},
                             {"facebook_login", none, AdFromType::none, 12}};
constexpr Origin kBoosts[] = {{"MYSTERY_CHEST", get_vad, AdFromType::vadgift, int(Boost::mysteryChest)},
                              {"MAIN_SCENE_REWARD", get_vad, AdFromType::vadgem1},
                              {"recall_daily_reward", get_vad, AdFromType::vadlogin, int(Boost::checkIn)},
                              {"daily_bonus", get_daily, AdFromType::none, int(Boost::checkIn)},
                              {"collection_reward", get_food_rush, AdFromType::none, int(Boost::ActivityGet)},
                              {"marathon_Reward", get_marathon, AdFromType::none, int(Boost::ActivityGet)},
                              {"task_bonus", none, AdFromType::none, int(Boost::DailyTaskGift)}};
constexpr Origin kUnlimitedEnergy[] = {{"collection_reward", get_food_rush, AdFromType::none, int(Boost::ActivityGet)},
                                       {"marathon_Reward", get_marathon, AdFromType::none, int(Boost::ActivityGet)},
                                       {"facebook_login", none, AdFromType::none, int(Boost::FaceBookLogin)},
                                       {"welcome_back", none, AdFromType::none, int(Boost::WelcomeBack)}};
constexpr Origin kUnlimitedBoosts[] = {{"welcome_back", none, AdFromType::none, int(Boost::WelcomeBack)}};
// Used for the report of a whole list, which has no event number, so the last field stays 0
// throughout.
constexpr Origin kBatches[] = {{"mainSceneCoin", get_vad, AdFromType::vadcoin2},
                               {"MYSTERY_CHEST", get_vad, AdFromType::vadgift},
                               {"MAIN_SCENE_REWARD", get_vad, AdFromType::vadgem1},
                               {"recall_daily_reward", get_vad, AdFromType::vadlogin},
                               {"daily_bonus", get_daily},
                               {"collection_reward", get_food_rush},
                               {"welcome_back", get_back},
                               {"marathon_Reward", get_marathon}};

// An unknown reason is no error: the result is then an empty origin with the caller's source, no
// advert and number 0.
Origin originOf(std::span<const Origin> known, const std::string& reason, ResourcesFromType from) {
    const auto found = std::ranges::find(known, std::string_view(reason), &Origin::reason);
    Origin origin = found == known.end() ? Origin() : *found;
    if (origin.from == none) origin.from = from;
    return origin;
}
/// Gems and coins also take the number itself as their reason.
Origin originOfCurrency(std::span<const Origin> known, const std::string& reason, ResourcesFromType from) {
    // A number in the reason wins over the table. The reason "21" gives source 21, "daily_bonus"
    // keeps the 10 or 5 of its row, and "0" switches the event off.
    Origin origin = originOf(known, reason, from);
    if (const auto number = engine::tryParseInt(reason)) origin.source = *number;
    return origin;
}
void setBoostSource(const Origin& origin) {
    // With 0 the source that BMUtils already holds stays in force, so a caller can set it before
    // granting. The reports read it back from there.
    if (origin.source != 0) BMUtils::getInstance()->BMGetBoostSource(Boost(origin.source));
}
std::string adType(const Origin& origin) { return origin.advert == AdFromType::none ? "" : "video"; }
std::string adLabel(const Origin& origin) { return origin.advert == AdFromType::none ? "" : nameOf(origin.advert); }
}

void RewardsMan::addRewardBM(const Cfg& reward, int count, const std::string& reason, ResourcesFromType from,
                             const std::string& pid, bool isTotalBM) {
    const auto newest = GameWorld::getInstance()->newestLevel;
    const auto context = BMUtils::getInstance();
    // Sends the single resource event, unless the source is unknown or isTotalBM says that a batch
    // report covers it. The "getDiamond", "getCoin" and "getItem" events below do not depend on
    // isTotalBM.
    const auto gained = [&](auto kind, const Origin& origin) {
        if (origin.from != none && !isTotalBM)
            DunlinTrackHelper::SendReourceGetEvent(newest.get(), kind, origin.from, count, "", adType(origin),
                                                   adLabel(origin));
    };
    switch (RewardType(reward->type)) {
        case RewardType::DIAMOND: {
            const Origin origin = originOfCurrency(kDiamonds, reason, from);
            gained(CoinType::Diamond, origin);
            // Needs a number from the table or the reason; without one only the resource event
            // above can go out. Gems are the one type whose event here carries pid.
            if (origin.source != 0)
                BrightmoorHelper::Track(
                    "getDiamond", {origin.source, count, GameDataManager::GetCoinNumberActual(CoinType::Diamond), pid});
            break;
        }
        case RewardType::COIN: {
            const Origin origin = originOfCurrency(kCoins, reason, from);
            gained(CoinType::CoinType1, origin);
            if (origin.source != 0)
                BrightmoorHelper::Track(
                    "getCoin", {origin.source, count, GameDataManager::GetCoinNumberActual(CoinType::CoinType1),
                                IslandMan::getInstance()->getCurrentIslandID()});
            break;
        }
        case RewardType::UNLIMITED_ENERGY: {
            const Origin origin = originOf(kUnlimitedEnergy, reason, from);
            // Has to come before the source is read back below, or the event would name the source
            // of an earlier grant.
            setBoostSource(origin);
            const int64_t end = engine::tryParseInt64(GameDataManager::GetPowerUnlimitedTime()).value_or(0);
            // The stored end does not contain this grant yet, so count is added on top. With 60
            // seconds left, a grant of 600 reports 660; an end that has passed counts as 0 and
            // gives 600.
            const int64_t left = std::max<int64_t>(end - TimeUtil::getStableLocalTime(), 0) + count;
            const Boost source = context->BMGetBoostSource();
            std::string detail;
            // The detail names the purchase or the activity that the source points to and stays
            // empty for other sources.
            if (source == Boost::storePackageRewrd) detail = context->purchaseKey;
            if (source == Boost::ActivityGet) detail = context->activityId;
            // The last value is in whole minutes, rounded down: 90 seconds are sent as 1.
            BrightmoorHelper::Track("getItem",
                                    {source, count, left, int(reward_id::kUnlimitedEnergy), detail, count / 60});
            gained(CoinType::Power, origin);
            break;
        }
        case RewardType::BOOST: {
            const Origin origin = originOf(kBoosts, reason, from);
            setBoostSource(origin);
            gained(BoostType(Util::toId(reward->id)), origin);
            break;
        }
        // Energy has no table of reasons, so only the caller's source counts and the advert fields
        // stay empty.
        case RewardType::ENERGY: gained(CoinType::Power, {.reason = reason, .from = from}); break;
        case RewardType::UNLIMITED_BOOST:
            // Sets the source before the event reads it. There is no single resource event for
            // this type, whatever isTotalBM says.
            setBoostSource(originOf(kUnlimitedBoosts, reason, from));
            BrightmoorHelper::Track(
                "getItem", {context->BMGetBoostSource(), count, BoostsMan::getInstance()->GetUnlimitedBoost(reward->id),
                            Util::toId(reward->id), "", count / 60});
            break;
        default: break;
    }
}

void RewardsMan::addRewardBMs(const std::vector<RewardData>& rewards, const std::string& reason, const std::string& pid,
                              ResourcesFromType from) {
    // Works on a copy, since rewards without settings were not granted and must not be reported.
    // If nothing is left of a filled list, the report is dropped; a list that came in empty goes
    // on.
    std::vector<RewardData> granted = rewards;
    std::erase_if(granted, [](const RewardData& reward) { return !reward.config; });
    if (granted.empty() && !rewards.empty()) return;
    // A list with just one energy reward, limited or unlimited, sends no batch event; together
    // with another reward it is included.
    if (granted.size() == 1 &&
        (granted[0].config->id == reward_id::kUnlimitedEnergy || granted[0].config->id == reward_id::kEnergy))
        return;
    const Origin origin = originOf(kBatches, reason, from);
    if (origin.from == none) return;
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), nameOf(origin.from), granted,
                                           pid, adType(origin), adLabel(origin));
}

// Chance

std::vector<NewReward> RewardsMan::GetNewReward(const std::string& id) const {
    const auto* row = RewardConfigTemplateByte::Tem({id});
    if (!row || row->rewardtype < 1 || row->rewardtype > 4) return {};
    // The type decides two things. Types 1 and 4 draw one entry by weight, while 2 and 3 give all;
    // types 3 and 4 roll the count, while 1 and 2 take it as written. Types outside 1 to 4 give
    // nothing.
    const bool isPick = row->rewardtype == 1 || row->rewardtype == 4;
    const bool isRandomCount = row->rewardtype >= 3;
    // Entries are "id,count", then the upper count if it is rolled, then the weight if one is
    // drawn. That makes 3, 2, 3 and 4 fields for types 1 to 4, with the weight last: for type 4,
    // "a,2,5,0.5" means a count between 2 and 5 at weight 0.5.
    const size_t fields = 2 + isPick + isRandomCount;

    std::vector<NewReward> rewards;
    std::vector<float> weights;
    for (const std::string& entry : engine::split(row->parameter, ";")) {
        const auto parts = engine::split(entry, ",");
        // Short entries and locked boosts drop out before the draw, so their weight is not a
        // chance of getting nothing but falls to the entries that remain.
        if (parts.size() < fields || !IsUnlockBoost(parts[0])) continue;
        try {
            NewReward reward{.id = parts[0], .count = engine::parseInt(parts[1])};
            if (isRandomCount) reward.count = engine::random().range(reward.count, engine::parseInt(parts[2]));
            if (isPick) reward.weight = engine::parseFloat(parts[fields - 1]);
            // Both lists grow only after every field has been parsed. A bad number therefore costs
            // just its own entry, and the picked index still fits both lists.
            weights.push_back(reward.weight);
            rewards.push_back(reward);
        } catch (const engine::ParseError& error) {
            engine::logFault("reward table ", id, ": ", entry, ": ", error.what());
        }
    }
    if (!isPick) return rewards;
    const int picked = engine::pickWeighted(weights);
    // A negative index means that nothing could be drawn and gives an empty list.
    return picked < 0 ? std::vector<NewReward>() : std::vector{rewards[picked]};
}

bool RewardsMan::IsUnlockBoost(const std::string& id) const {
    const auto* row = BoostsConfigTemplateByte::Tem({id});
    // Only an unlimited boost with an unlock level can be locked. Ids without a row, such as those
    // of other rewards, count as unlocked, so GetNewReward can ask about any id.
    if (!row || row->unlockLevel.empty() || RewardType(row->type) != RewardType::UNLIMITED_BOOST) return true;
    return LevelHelper::isLevelPass(row->unlockLevel);
}

std::vector<TaskRewardTypeResult> RewardsMan::getPossibleBonusTable() const {
    std::vector<TaskRewardTypeResult> possible;
    for (const auto* row : AutoConfigMan::getInstance()->getNewDailyTaskBonus()) {
        const BoostType boost = TaskRewardType::getBoostType(row->type);
        // A boost is left out only when it is both locked and not yet guided; either one is enough
        // to keep it.
        if (boost != BoostType::None && !BoostsMan::getInstance()->isUnlockBoost(boost) &&
            !BoostGuider::isGuided(boost))
            continue;
        // A probability of 0 is taken as 1, so such a row stays in the draw with a small weight
        // instead of dropping out. The result keeps a pointer to the row, which must outlive it.
        possible.push_back({row, row->probability == 0 ? 1 : row->probability, row->min, row->max});
    }
    return possible;
}

BonusFromListRet RewardsMan::refreshBonusFromList(const std::vector<TaskRewardTypeResult>& possibleBonus) const {
    // The weights keep the order of the input, so the picked index can be used on possibleBonus
    // directly. They need not add up to anything: with 1, 1 and 2 the last row has half of the
    // total.
    std::vector<float> weights;
    for (const TaskRewardTypeResult& bonus : possibleBonus) weights.push_back(float(bonus._probability));
    const int picked = engine::pickWeighted(weights);
    // With nothing to draw the caller gets a default result and has to recognise it.
    if (picked < 0) return {};
    const TaskRewardTypeResult& bonus = possibleBonus[picked];
    return {.id = Util::toId(bonus._config->key),
            .count = engine::random().range(bonus._min, bonus._max),
            .type = bonus._config->type,
            .rewardId = bonus._config->rewardId,
            .image = bonus._config->image};
}

}
