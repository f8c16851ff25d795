/*
 * Decides which offers of the config table are open and how many seconds each has left.
 * `Initialize` tests each row with `isOpen` and passes those that succeed to `takeSecondsLeft`,
 * which may begin a new run and save its start. The results stay in `_openDataList`, which the
 * popup and the icon query by id. Start times and counts of runs live in the save, so a run goes
 * on across sessions. In the config fields tested here, -1 means that the limit is not set.
 */
#include "game/monetisation/offers/special_offer_man.h"

#include "game/config/auto_config_man.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/offers/offer_conditions.h"
#include "game/services/native/ts_native.h"
#include "game/services/server_config_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/save/storage_man.h"

namespace zr {

namespace {

constexpr int kNone = -1;

template <class Value>
const SpecialOfferConfig* findOffer(Value SpecialOfferConfig::*column, const Value& wanted) {
    // A linear search in the order of the map, so when several rows share a value the first one
    // wins. The result still belongs to the config map.
    for (const auto& [id, offer] : AutoConfigMan::getInstance()->specialOfferConfigMap)
        if ((*offer).*column == wanted) return offer.get();
    return nullptr;
}

void takeServerTimes(SpecialOfferConfig& offer) {
    const auto entry = ServerConfigManager::getInstance()->GetServerGiftBagConfig(offer.id);
    if (!entry) return;
    offer.startTime = entry->startTime;
    offer.endTime = entry->endTime;
    // The duration follows from the server's two times and replaces the one in the table: 1000 to
    // 4600 gives 3600 seconds.
    offer.duration = int(entry->endTime - entry->startTime);
}

// Runs: an activity offer opens again after each cool-down, as often as its row allows.

bool isActivity(const SpecialOfferConfig& offer) { return offer.offerType == SpecialOfferType::Activity; }

// The key under which runs are counted. Offers of group 7 all use "group7" and so use up one
// common allowance, while an offer without a group counts under its own id.
std::string runCounterOf(const SpecialOfferConfig& offer) {
    return offer.shareMaxBuyCountGroup == kNone ? engine::toText(offer.id)
                                                : engine::concat("group", offer.shareMaxBuyCountGroup);
}

bool hasRunsLeft(const SpecialOfferConfig& offer) {
    return offer.maxOfferCount == kNone ||
           storage().getSpecialOfferOpenCount(runCounterOf(offer)) < offer.maxOfferCount;
}

/// None when the offer has never started, or its next run is due.
std::optional<int64_t> findRunStart(const SpecialOfferConfig& offer, int64_t now) {
    double start = storage().getSpecialOfferStartTime(offer.id);
    // In a group the latest start of any member counts, so a run of one offer also holds back the
    // others.
    if (isActivity(offer) && offer.shareMaxBuyCountGroup != kNone)
        for (const SpecialOfferConfig* shared : StorageData::getShareConfigWithGroupId(offer))
            start = std::max(start, storage().getSpecialOfferStartTime(shared->id));
    // With a start of 1000, a duration of 600 and a cool-down of 300, the next run is due from
    // 1901 on, because the comparison is strict. Once the runs are used up nothing is due any more
    // and the old start is returned.
    const bool isDue = isActivity(offer) && int64_t(start) + offer.duration + offer.cdTime < now && hasRunsLeft(offer);
    return start == 0 || isDue ? std::nullopt : std::optional(int64_t(start));
}

void _refreshOpenCountAndStartTime(const SpecialOfferConfig& offer, int64_t now) {
    // With no runs left the save stays untouched: neither the counter nor the start time moves.
    if (!hasRunsLeft(offer)) return;
    const std::string counter = runCounterOf(offer);
    storage().setSpecialOfferOpenCount(counter, storage().getSpecialOfferOpenCount(counter) + 1);
    storage().setSpecialOfferStartTime(offer.id, double(now));
    storage().setSpecialOfferTrueId(0);
}

/// Begins a run when one is due.
int64_t takeSecondsLeft(const SpecialOfferConfig& offer, int64_t now) {
    const bool hasEnd = offer.endTime != kNone;
    const int64_t untilEnd = hasEnd ? offer.endTime - now : kNone;
    // Offers without a duration, and packages with a fixed end, simply run until that end and save
    // no start. Without an end the result is -1, which means no limit.
    if (offer.duration <= 0 || (hasEnd && !isActivity(offer))) return untilEnd;
    if (const auto start = findRunStart(offer, now)) {
        // Started at 1000 for 600 seconds, an offer has 400 left at 1200 and 0 during the
        // cool-down after 1600. `untilEnd` caps this and must not be negative, as `std::clamp`
        // needs ordered bounds; `isOpen` has already turned away offers past their end.
        if (hasEnd) return std::clamp<int64_t>(*start + offer.duration - now, 0, untilEnd);
        // Without an end the duration repeats from the saved start. With a start of 1000 and a
        // duration of 600, at 2500 the remainder is 300, so 300 seconds are left; the result is at
        // least 1.
        return offer.duration - (now - *start) % offer.duration;
    }
    if (isActivity(offer))
        _refreshOpenCountAndStartTime(offer, now);
    else
        storage().setSpecialOfferStartTime(offer.id, double(now));
    return hasEnd ? untilEnd : offer.duration;
}

}

void SpecialOfferMan::Initialize() {
    const int64_t now = GameUtil::GetTimeStampL();
    for (const auto& [id, offer] : AutoConfigMan::getInstance()->specialOfferConfigMap) {
        _totalDataList.push_back({offer});
        // `isOpen` must go first: it may write the server's times into the config that
        // `takeSecondsLeft` then reads. Closed offers never reach the second call, so they do not
        // use up a run.
        if (isOpen(*offer)) _openDataList.push_back({offer, int(takeSecondsLeft(*offer, now))});
    }
}

bool SpecialOfferMan::isOpen(SpecialOfferConfig& config) const {
    if (!TSNative::Instance()->IsNetworkAvailable()) return false;
    if (config.offerType != SpecialOfferType::Package && !isActivity(config)) return false;
    if (!isAllowedByServer(config)) return false;
    if (config.serverControlTime) takeServerTimes(config);

    const int64_t now = GameUtil::GetTimeStampL();
    if (config.startTime != kNone && now < config.startTime) return false;
    if (config.endTime != kNone && now > config.endTime) return false;
    // Without a fixed start or a duration the row's open conditions decide. Otherwise the window
    // does: a start of 1000 and a duration of 600 close the offer after 1600, unless `loop` is 1.
    if (config.startTime == 0 || config.duration == kNone) {
        if (!meetsOpenConditions(config, now, "SpecialOffer openParam error: openType  ")) return false;
    } else if (config.loop != 1 && now - config.startTime > config.duration) {
        return false;
    }
    return config.maxBuyCount == kNone || storage().getSpecialOfferBuyCount(config.id) < config.maxBuyCount;
}

const SpecialOfferData* SpecialOfferMan::getOpenSpecialOfferById(int id) const {
    const auto found = std::ranges::find(_openDataList, id, [](auto& data) { return data.config->id; });
    // Points into `_openDataList`, so it holds only as long as that list does not change; callers
    // that keep the data should copy it.
    return found == _openDataList.end() ? nullptr : &*found;
}

const SpecialOfferConfig* SpecialOfferMan::getSpecialOfferConfigWithSpecialOfferId(int id) const {
    return findOffer(&SpecialOfferConfig::id, id);
}
const SpecialOfferConfig* SpecialOfferMan::getSpecialOfferConfigWithShopItemId(int shopItemId) const {
    return findOffer(&SpecialOfferConfig::shopItemId, shopItemId);
}
const SpecialOfferConfig* SpecialOfferMan::getSpecialOfferConfigWithIapid(const std::string& iapID) const {
    return findOffer(&SpecialOfferConfig::iapid, iapID);
}

std::vector<RewardData> SpecialOfferMan::getRewardListFromConfigData(const SpecialOfferConfig& config) {
    std::vector<RewardData> goods;
    for (size_t i = 0; i < config.rewardItemList.size(); ++i)
        goods.push_back({RewardsMan::getInstance()->getRewardCfg(config.rewardItemList[i]),
                         intOf(config.rewardItemCountList.at(i))});
    return goods;
}

std::string SpecialOfferMan::discountText(const SpecialOfferConfig& config) {
    // The table holds a fraction as text: "0.6" becomes "60%".
    return GameUtil::floatToString(GameUtil::floatParse(config.discountDisplay) * 100) + "%";
}

double SpecialOfferMan::GetRemainingTime(const SpecialOfferConfig& config) {
    // Never negative; an offer without an end, with -1 here, also gives 0.
    return double(std::max<int64_t>(0, config.endTime - GameUtil::GetTimeStampL()));
}

bool SpecialOfferMan::isNewOpenTypeOfActivity(const SpecialOfferConfig* config) {
    return config && isActivity(*config);
}

}
