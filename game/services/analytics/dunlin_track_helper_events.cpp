// The events of adverts, store, activities and support.
#include "game/activities/activity_id.h"
#include "game/activities/activity_man.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"

namespace zr {

namespace {

using Dic = DunlinTrackHelper::Dic;

// Countdowns are divided by this as whole numbers, so a food rush with 7199 seconds left reports 1
// and one with 3599 reports 0.
constexpr int64_t kHour = 3600;
constexpr int kPaid = 0, kCancelled = 1, kNotVerified = -5;  // codes of the billing service

// May be null. GetLevelDic and GetBaseInfo turn that into an empty map, but code that reads the
// level directly has to check first.
const LevelConfig* newestLevel() { return GameWorld::getInstance()->newestLevel.get(); }
Dic levelMap() { return DunlinTrackHelper::GetLevelDic(newestLevel()); }
Dic baseMap() { return DunlinTrackHelper::GetBaseInfo(newestLevel()); }

/// Without a level the shared map is empty, and nothing is sent.
void send(const std::string& name, Dic shared, const Dic& own) {
    // The emptiness test must come before the event's own values are added, since afterwards the
    // map would no longer be empty. The map is taken by value, so the caller's copy stays as it
    // was.
    if (shared.empty()) return;
    for (const auto& [key, value] : own) shared.set(key, value);
    DunlinTrackHelper::TrackEvents(name, shared);
}

// The three coin pages are told apart by place: FreeCoin is vadcoin, the fixed coins of the main
// scene are vadcoin2 and those of the upgrade scene vadcoin3.
AdFromType pageOf(ERewardVideoType kind) {
    using enum AdFromType;
    switch (kind) {
        case ERewardVideoType::MainScene: return vadgem1;
        case ERewardVideoType::MysteryChest: return vadgift;
        case ERewardVideoType::FreeDiamond: return vadgem2;
        case ERewardVideoType::FreeCoin: return vadcoin;
        case ERewardVideoType::BillWinDoubleCoin: return vaddouble;
        case ERewardVideoType::GetPower: return vadlife;
        case ERewardVideoType::DailyBonus: return vadlogin;
        case ERewardVideoType::DailyTaskRefreshTask: return vaddailytask;
        case ERewardVideoType::CookFailedAddCustomer: return vadcustomer;
        case ERewardVideoType::CookFailedAddTime: return vadtime;
        case ERewardVideoType::MainSceneFixedCoin: return vadcoin2;
        case ERewardVideoType::UpgradeSceneFixedCoin: return vadcoin3;
        case ERewardVideoType::TurnTableAd: return vadwheel;
        // A kind that is added without a case ends up here and goes unreported without any error
        // line.
        default: return none;
    }
}

// Any code other than the three known ones is reported as "failed", so a new code of the billing
// service needs no change here to be sent.
const char* handleName(int handle) {
    switch (handle) {
        case kPaid: return "success";
        case kCancelled: return "quit";
        case kNotVerified: return "verify_failed";
        default: return "failed";
    }
}

// Takes the finished purchase event so that world and purchase type are the same values that were
// just sent with it.
void setFirstPurchase(const PelgarVerifyResult& result, const Dic& event) {
    const LevelConfig* level = newestLevel();
    // The time is read from the store's saved data, so the store must have recorded this payment
    // before the event is sent.
    Dic first{{"first_purcharse_date", StoreManager::getInstance()->storeSavedData.lastPaymentAt},
              {"first_purcharse_world", event.get("world_id")},
              {"first_purcharse_kitchen", level ? DunlinTrackHelper::GetTovKitchenId(level->mapId) : 0},
              {"first_purcharse_level", level ? level->displayId : 0},
              {"first_purcharse_id", result.purchase_id},
              {"first_purcharse_idollar", result.dollar}};
    // The type is missing from the event when it was negative, and is then left out here as well
    // instead of being sent as a made-up value.
    if (const engine::Any* type = event.find("purchase_type")) first.set("first_purchase_type", *type);
    DunlinTrackHelper::TrackUserSetOnce(first);
}

}

// Adverts

void DunlinTrackHelper::SendVideoADEvent(AdFromType page, AdBmState state, const std::string& platform) {
    // Adverts carry only where the player is; the store events below use baseMap, which adds what
    // the player owns.
    send("video_ad", levelMap(),
         {{"event_page", nameOf(page)}, {"ads_status", nameOf(state)}, {"ads_platform", platform}});
}

void DunlinTrackHelper::SendVideoADEvent(ERewardVideoType kind, AdBmState state, const std::string& platform) {
    // Calls the overload for pages, not itself, because the argument is now an AdFromType.
    if (const AdFromType page = pageOf(kind); page != AdFromType::none) SendVideoADEvent(page, state, platform);
}

void DunlinTrackHelper::SendVideoInterstitialEvent(const std::string& platform) {
    send("screcreen", levelMap(), {{"ads_platform", platform}});
}

// The store

void DunlinTrackHelper::SendShopClickEvent(const std::string& shopSource) {
    send("shopclick", baseMap(), {{"shop_source", shopSource}});
}

void DunlinTrackHelper::SendBuyButtonClickEvent(const std::string& purchase_id) {
    send("buybuttonclick", baseMap(), {{"purchase_id", purchase_id}});
}

// Builds its map by hand instead of using send, which would drop the event when there is no level.
// A purchase has to go out even then, with just its own values.
void DunlinTrackHelper::SendPurchaseEvent(const PelgarVerifyResult& result) {
    // On the cooking page the level being played counts, which may be an older one than the
    // newest. Elsewhere, or when no level was entered, the newest level is used.
    const bool isCooking = GameDataManager::GetRunPageName() == GameUtil::GetPageName(PageNumber::P001);
    const auto entered = isCooking ? GameWorld::getInstance()->LastEnterLevel() : nullptr;
    Dic event = GetLevelDic(entered ? entered.get() : newestLevel());
    event.set("purchase_id", result.purchase_id);
    event.set("purchase_handle", handleName(result.purchase_handle));
    event.set("dollar", result.dollar);
    event.set("purchase_price", result.purchase_price);
    event.set("purchase_currency", result.purchase_currency);
    if (result.success) event.set("purchase_order_id", result.purchase_order_id);
    // Zero is a valid type and is sent; a negative one means that there is none to report.
    if (result.success && result.purchase_type >= 0) event.set("purchase_type", result.purchase_type);
    TrackEvents("purchase", event);

    // Other outcomes end here: a cancelled purchase, code 1, has been sent as "quit" and leaves
    // the totals and the first purchase alone.
    if (result.purchase_handle != kPaid) return;
    // The count must already include this purchase. If it were raised only afterwards, the first
    // one would be seen as 0 and the second would be recorded as the first.
    if (StoreManager::getInstance()->storeSavedData.purchaseCount == 1) setFirstPurchase(result, event);
    TrackUserAdd("total_pur_cnt");
    TrackUserAdd(Dic{{"total_pur_dollar", result.dollar}});
    AdJustHelper::PaySuccessCount();
}

// Activities and support

void DunlinTrackHelper::SendFoodRushEvent(int localId, int stage, int64_t leftTime) {
    // Fixed here, unlike the marathon, which supplies its own activity id. A local id of 0 is sent
    // as 1.
    constexpr int kCollection = 10;
    send("food_rush", levelMap(),
         {{"activity_id", kCollection},
          {"local_id", localId == 0 ? 1 : localId},
          {"stage", stage},
          {"countdown", leftTime / kHour}});
}

void DunlinTrackHelper::SendMarathon(const LevelConfig* levelConfig, const std::string& progressSelect) {
    if (!levelConfig) return engine::logError("MarathonLevel Is Null    ----------------");
    const auto marathon = ActivityMan::getInstance()->getActivity<MarathonActivity>(ActivityId::MARATHON);
    // Without a marathon activity there is no stage or countdown to report, so the call ends
    // silently.
    if (!marathon) return;
    send("marathon", GetBaseInfo(levelConfig),
         {{"activity_id", marathon->getActivityId()},
          {"local_id", marathon->getActivityLocalId()},
          {"stage", marathon->getCurrentStepDUNL()},
          {"countdown", marathon->getLeftTime() / kHour},
          {"progress_select", progressSelect}});
}

void DunlinTrackHelper::SendAIHelpShow(EAiHelpEntrance entrance) {
    // The values sent are Chinese for "account blocking system", "review prompt" and "settings
    // screen"; contactBtn takes the last.
    const char* from = entrance == EAiHelpEntrance::blockAccount ? "封号系统"
                       : entrance == EAiHelpEntrance::rateUs     ? "评论引导"
                                                                 : "设置界面";
    Dic shared = levelMap();
    // Has to be removed from the shared map before send, which passes on whatever the map still
    // holds.
    shared.erase("isdebug");
    send("aIhelp", std::move(shared), {{"alhelp_from", from}});
}

}
