#include "game/activities/activity_man.h"
#include "game/config/tables/activities.h"
#include "game/foundation/input/input_manager.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/ads/no_ads_main_ui_controller.h"
#include "game/monetisation/offers/new_offer_controller.h"
#include "game/monetisation/offers/new_special_offer_man.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/dailybonus/daily_bonus_controller.h"
#include "game/retention/piggybank/piggy_bank_main_ui_controller.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/services/account/network_manager.h"
#include "game/services/native/ts_native.h"
#include "game/services/server_config_manager.h"
#include "game/shell/p_base.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/offer_records.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/session_man.h"
#include "game/ui/dialogs/rate_us_popups.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/island/island_item.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {

constexpr const char* kSpecialSound = "Common_PopupSpecial";

bool hasWon() { return GameWorld::getInstance()->enterMainSceneReason == EnterMainSceneReason::success; }
bool isPassed(int levelId) { return LevelHelper::isLevelPass(engine::toText(levelId)); }

bool wasPlayedLast(const std::string& levelId) {
    const auto level = GameWorld::getInstance()->LastEnterLevel();
    return level && level->levelId == levelId;
}

/// A chain of offers, the level after which it first shows itself, and the look of its popup.
struct Pack {
    NewSpecialOfferType chain;
    int level;
    const char* popup;
};
constexpr Pack kBeginnerGift{NewSpecialOfferType::Beginner, GlobalConfig::beginnerGiftLevel,
                             "Prefabs/PopupWindows/PopupNewOffer.prefab"};
constexpr Pack kTimeLimited{NewSpecialOfferType::Unpaid, GlobalConfig::limitedPackLevel,
                            "Prefabs/PopupWindows/PopupNewOffer02.prefab"};

bool isTimeFor(const Pack& pack) {
    constexpr int kReturnsPerOffer = 10;
    const int returns = GameWorld::getInstance()->packagePopCount;
    if (returns != 0 && returns % kReturnsPerOffer == 0) return true;
    const std::string level = engine::toText(pack.level);
    return LevelHelper::isLevelPass(level) && (*PBase::s_lastGameNumber != PageNumber::P001 || wasPlayedLast(level));
}

/// True when the pack was due and its popup is open.
bool showIfDue(const Pack& pack) {
    const auto expert = NewSpecialOfferMan::getInstance()->experts.get(pack.chain);
    const BeginnerSaveConfig* opening = expert && expert->isOpen(false) ? expert->getOpeningOffer() : nullptr;
    if (!opening) return false;
    const std::string offerId = engine::toText(opening->offer);
    if (!isTimeFor(pack) && expert->getPopup(offerId) != 0) return false;

    const BeginnerSaveConfig* data = expert->getOfferData(offerId);
    const auto popup = data ? PopupWindowFactory::Create<NewOfferController>(std::string(pack.popup)) : nullptr;
    if (!popup) return false;
    expert->setPopup(offerId);
    popup->Show("", true, kSpecialSound);
    popup->init(expert, *data, expert->getOfferCCB(*data), false);
    return true;
}

/// True once: when the piggy bank's level was just passed.
bool takeFirstPiggyBank() {
    const auto* row =
        ActivityMan::getInstance()->findCommonConfig("", ActivityId::PIGGY_BANK_2, GlobalConfig::beginnerPiggyBankId);
    if (!row || PlayerPrefsEx::GetInt("isPiggyFirstOpen", 1) != 1 || !isPassed(row->openLevel)) return false;
    PlayerPrefsEx::SetInt("isPiggyFirstOpen", 0);
    return true;
}

bool hasNews(const PiggyBankMan& bank) {
    const std::string id = bank.getInstanceId();
    if (!bank.isProgressing() || !bank.canPopInIsland(engine::toText(IslandMan::getInstance()->getCurrentIslandID())))
        return false;
    if (bank.isUnlockInThisSession) return true;
    return isPassed(GlobalConfig::piggyBankLevel) &&
           (!SessionMan::getInstance()->isActivityPopForInstanceId(id) || bank.buyStateChanged);
}

bool mayAskForRating() {
    engine::logInfo("popupRateUsOpenLevel:", GlobalConfig::rateUsOpenLevel);
    if (!isPassed(GlobalConfig::rateUsOpenLevel) || !hasWon()) return false;
    const std::string askedAt = PlayerPrefsEx::GetString("RateUsOptime", "0");  // "-1": the player has rated
    engine::logInfo("popupRateUsHasPass:", askedAt);
    if (askedAt == "-1") return false;
    InputManager::SetTouchEnable(true);
    const int64_t now = GameUtil::GetTimeStampL();
    const auto asked = int64_t(engine::tryParseDouble(askedAt).value_or(0));
    return now - believedTime("RateUsOptime", asked, now) > GlobalConfig::rateUsRejectCd;
}

}

// Adverts

void IslandItem::CheckPlayInterstitialVideo() {
    const NextStep next(this);
    const auto world = GameWorld::getInstance();
    const bool sawVideo = std::exchange(world->IsADDoubleCoin, false);
    if (!AdUtil::getInstance()->CanShowAd()) return next();
    if (hasWon() && !sawVideo) AdControlMan::getInstance()->choseSceneShowAd();
    if (world->enterMainSceneReason == EnterMainSceneReason::islandChange &&
        StorageMan::getInstance()->GetIslandEnterCount(currentIndex) != 1)
        AdControlMan::getInstance()->gameSceneShowAd(true);
    next();
}

void IslandItem::CheckNoAdsPop() {
    constexpr int kAdvertsBeforeOffer = 3;
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    AdCountSave& today = AdUtil::getInstance()->adSave;
    today.RefreshTime();
    const bool sawFirstAdvert = wasPlayedLast(AdUtil::kUnlockLevel) && hasWon() && today.succeBackMainPlayed;
    const bool sawEnough = today.interstitialVideoRealPlayCount == kAdvertsBeforeOffer && !today.showadPopToday;
    if (!AdUtil::getInstance()->CanShowAd() || !(sawFirstAdvert || sawEnough)) return next();

    const auto popup = PopupWindowFactory::Create<NoAdsMainUIController>();
    if (!popup) return;
    today.showadPopToday = true;
    InputManager::SetTouchEnable(true);
    popup->Show("", true, kSpecialSound);
    popup->Init();
    popup->closeBtnAction = next;
    StorageMan::getInstance()->SaveAdCountData(today);
}

// Offers

void IslandItem::CheckBeginnerGiftWindow() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    if (!showIfDue(kBeginnerGift)) return next();
    isbeginnerShowed = true;
    next.leaveToPopup();
}

void IslandItem::CheckTimeLimitPackage() {
    const NextStep next(this);
    if (isbeginnerShowed || !showIfDue(kTimeLimited)) return next();
    next.leaveToPopup();
}

void IslandItem::checkPiggybankActivity() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const bool isFirst = takeFirstPiggyBank();
    if (const auto hud = *CommonUI::Instance) hud->TestCreatePiggyBank(isFirst);
    const auto bank = PiggyBankMan::getInstance();
    if (!hasNews(*bank)) return next();

    bank->resetIsUnlockInThisSession();
    bank->resetBuyStateChanged();
    bank->setHasPopped();
    SessionMan::getInstance()->setActivityPopForInstanceId(bank->getInstanceId());
    if (!TSNative::Instance()->IsNetworkAvailable()) return next();
    const auto popup = PopupWindowFactory::Create<PiggyBankMainUIController>();
    if (!popup) return;
    popup->Show("", true, kSpecialSound);
    next.leaveToPopup();
}

// Prompts

void IslandItem::checkDailyBonusPopup() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    if (GlobalConfig::dailyBonusGroup != 1 || !GameMan::getInstance()->canClaimDailyBonusToday()) return next();
    const bool isFirst = PlayerPrefsEx::GetInt("DailyBonusFirstEnter", 1) == 1;
    if (!isFirst && !AdControlMan::getInstance()->shouldShowRewardIcon(RewardAdPlace::DAILY_BONUS)) return next();

    const auto popup = PopupWindowFactory::Create<DailyBonusController>();
    if (!popup) return;
    popup->OnClose.add([next] { next(); });
    InputManager::SetTouchEnable(true);
    popup->Show("", true, "Common_PopupNormal");
}

void IslandItem::popupRateUs() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    if (!mayAskForRating()) return next();
    if (ServerConfigManager::getInstance()->IsRecommendRate()) {
        const auto popup = PopupWindowFactory::Create<PopupAssessHappy>();
        if (!popup) return;
        popup->OnClose.add([next] { next(); });
        popup->Show();
    } else if (const auto popup = PopupWindowFactory::Create<PopupAssess>()) {
        popup->Show();
        next.leaveToPopup();
    }
}

void IslandItem::checkAchievement() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    if (!AchievementMan::getInstance()->checkAndShowAchievementToast()) return next();
    next.leaveToPopup();
}

bool IslandItem::isTimeToSignIn() {
    constexpr int kSlot = 10;
    const auto level = GameWorld::getInstance()->LastEnterLevel();
    return level && level->displayId == kSlot && LevelHelper::levelIdToSubIndex(level->levelId) == 1 && hasWon() &&
           !ZRAuthSystem::getInstance()->IsLogin();
}

void IslandItem::CheckFaceBookPop() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    if (!isTimeToSignIn()) return next();
    next.leaveToPopup();
    NetworkManager::getInstance()->ShowAutoLoginRewardDialog(ZRAuthLoginPlatform::FaceBook);
}

}
