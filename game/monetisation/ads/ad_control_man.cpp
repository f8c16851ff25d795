#include "game/monetisation/ads/ad_control_man.h"

#include "game/config/config.h"
#include "game/config/tables/general.h"
#include "game/config/tables/reward_rows.h"
#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/native/ts_native.h"
#include "game/services/server_config_manager.h"
#include "game/shell/p_base.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {

constexpr const char* _showLevel = "5051";        // no interstitial until it is passed
constexpr const char* _showRewardLevel = "5061";  // the same for the hint that a purchase removes them
constexpr int _isLowUserDayCount = 7;             // login days that make a regular
constexpr int _adSettingMaxCount = 100;           // interstitials a day
constexpr int UPDATE_INTERVAL = 1;
// Seconds without an interstitial: after a request, after its end, and after the start of a rewarded video
constexpr int _adsMinInterval = 5, kQuietAfterInterstitial = 10, kQuietAfterVideo = 120;

int64_t now() { return GameUtil::GetTimeStampL(); }
std::string lastVideoKey(int place) { return engine::concat("videoLastTime", place); }

template <class Config, class Row>
Config placeFrom(const Row& row) {
    Config config;
    row.fill(config);
    config.id = row.key;
    config.deltaTime = float(row.showInterval);
    return config;
}

EInterstitialType interstitialTypeOf(AdPlace::AdPlaceType place) {
    switch (place) {
        case AdPlace::ENTER_ISLAND: return EInterstitialType::Enter_Mainscene;
        case AdPlace::BACKGROUND_BACK: return EInterstitialType::Background_Game;
        case AdPlace::BACK_TO_CHOSE_SCENE: return EInterstitialType::Success_Enter_Mainscene;
        case AdPlace::DAILY_TASK_BONUS: return EInterstitialType::DailyTask;
        case AdPlace::FAIL_AND_RETRY: return EInterstitialType::Cooking_Failed;
        case AdPlace::STAGE_REWARD: return EInterstitialType::Activity_Get_Rewards;
        case AdPlace::ACTIVITY_CHOSE_SCENE: return EInterstitialType::Activity_LevelPass;
        default: return EInterstitialType::None;
    }
}

/// Free coins belong to the market that the player saw last, but never to an island that lies ahead.
std::string islandOfRewards(int place) {
    if (place != RewardAdPlace::LEAVE_UPGRADE_REWARD) return "0";
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    const std::string current = round ? round->islandId : "0";
    const int map = GameMan::getInstance()->lastEnterUpgradeMapId;
    if (map < 1) return current;
    const std::string visited = CoinMan::getInstance()->_mapToIsland(engine::toText(map));
    return Util::toId(visited) > Util::toId(current) ? current : visited;
}

void showAmount(int count, PopupGetPower::AwardType kind) {
    const auto popup = PopupWindowFactory::Create<PopupGetPower>();
    if (!popup) return;
    popup->Init(count, kind);
    popup->Show();
}

void showList(const std::vector<RewardData>& granted, const std::string& reason, Callback callback) {
    const auto popup = PopupWindowFactory::Create<StoreCongratulationGet>();
    if (!popup) return;
    std::vector<Reward> flying;
    for (const RewardData& good : granted) flying.emplace_back(Util::toId(good.config->id), good.count);
    const auto confirmed = [=] {
        if (callback) callback();
        engine::delay(0.1, [=] {
            RewardsMan::getInstance()->addRewardsWithAnimation(flying, reason, ResourcesFromType::get_vad,
                                                               {.onlyAni = true});
        });
    };
    popup->showGoods(granted, confirmed, "Common_PopupSpecial");
}

}

void AdPlaceConfig::rest() {
    deltaTime = float(showInterval);
    isReadyForShow = false;
}
void AdPlaceConfig::makeReady() {
    deltaTime = 0;
    isReadyForShow = true;
}

void AdControlMan::Initialize() {
    loadPlaces();
    dispatch<REWARD_VIDEO_NEEDCHECK>();
    _isInited = true;
    checkDailyReset();
    restInterstitialsAtLimit();
    for (auto& [place, config] : _rewadAds) {
        const int64_t last = believedTime(lastVideoKey(place), PlayerPrefsEx::GetInt(lastVideoKey(place)), now());
        config.deltaTime = last == 0 ? 0 : float(std::max<int64_t>(0, last + config.showInterval - now()));
        config.isReadyForShow = config.deltaTime == 0;
    }
    preTime = now();
    repeat(
        "update", [this] { update(); }, 0, UPDATE_INTERVAL);
}

void AdControlMan::loadPlaces() {
    for (const auto* row : SettingAdsConfigTemplateByte::Lis())
        _adSettings[intOf(row->placeId)] = placeFrom<SettingAdsConfig>(*row);
    for (const auto* row : RewardAdConfigTemplateByte::Lis()) {
        const auto config = placeFrom<AdConfig>(*row);
        _rewadAds[intOf(row->placeId)] = config;
        if (config.activity) _videosDoNotReset.push_back(intOf(row->placeId));
    }
}

// Time

void AdControlMan::update() {
    const int64_t before = std::exchange(preTime, now());
    const float passed = float(preTime - before);
    checkDailyReset();
    if (shouldShowAdsWithoutInterval())
        for (auto& [place, config] : _adSettings) {
            if (!config.isReadyForShow) config.deltaTime -= passed;
            if (config.deltaTime > 0) continue;
            config.isReadyForShow = true;
            config.deltaTime = float(config.showInterval);
        }
    if (!areVideosOpen()) return;
    bool hasNewVideo = false;
    for (auto& [place, config] : _rewadAds) {
        if (!hasVideosLeft(place)) {
            config.isReadyForShow = false;
        } else if (!config.isReadyForShow) {
            config.deltaTime -= passed;
            config.isReadyForShow = config.deltaTime <= 0;
            hasNewVideo |= config.isReadyForShow;
        }
    }
    if (hasNewVideo) dispatch<REWARD_VIDEO_NEEDCHECK>();
}

void AdControlMan::checkDailyReset() {
    constexpr int64_t kDay = 24 * 60 * 60;
    StorageData& save = storage();
    if (believedTime("SaveAdResetTime", save.adResetTime - kDay, now()) + kDay > now()) return;
    save.setAdSettingWatchCount(0);
    save.resetAdVideoWatchCount(_videosDoNotReset);
    save.resetRollbackLevel23FailCount();
    save.saveAdResetTime(Util::getTomorrowTimestamp());
    for (auto& [place, config] : _adSettings) config.makeReady();
    for (auto& [place, config] : _rewadAds) {
        config.makeReady();
        PlayerPrefsEx::SetInt(lastVideoKey(place), 0);
    }
    dispatch<DAILY_BONUS_REFRESH>();
}

bool AdControlMan::hasPurchased() const { return StoreManager::getInstance()->storeSavedData.purchaseCount > 0; }

bool AdControlMan::needShowProductAdRemoveTip() const {
    return !hasPurchased() && _isInited && LevelHelper::isLevelPass(_showRewardLevel) &&
           AdUtil::getInstance()->CanShowAd();
}

// Interstitials

bool AdControlMan::isAdReadyAtPlace(int place) const {
    const SettingAdsConfig* config = _adSettings.find(place);
    return config && config->isReadyForShow;
}

bool AdControlMan::gameSceneShowAd(bool, Callback callback) {
    return showAdAtPlace(AdPlace::ENTER_ISLAND, std::move(callback));
}
bool AdControlMan::choseSceneShowAd(Callback callback) {
    return showAdAtPlace(AdPlace::BACK_TO_CHOSE_SCENE, std::move(callback));
}
bool AdControlMan::failAndRetryShowAd(Callback callback) {
    return showAdAtPlace(AdPlace::FAIL_AND_RETRY, std::move(callback));
}
bool AdControlMan::taskBonusShowAd(Callback callback) {
    return showAdAtPlace(AdPlace::DAILY_TASK_BONUS, std::move(callback));
}
bool AdControlMan::stageRewardShowAd(Callback callback) {
    return showAdAtPlace(AdPlace::STAGE_REWARD, std::move(callback));
}
void AdControlMan::choseActivitySceneShowAd(Callback callback) {
    showAdAtPlace(AdPlace::ACTIVITY_CHOSE_SCENE, std::move(callback));
}
void AdControlMan::enterForeShowAd(Callback callback) {
    if (PBase::isMainPage()) showAdAtPlace(AdPlace::BACKGROUND_BACK, std::move(callback));
}

bool AdControlMan::shouldShowAdsWithoutInterval() {
    if (!_isInited) return false;
    if (!ServerConfigManager::getInstance()->IsOpenInterstitial()) {
        engine::logError("服务器关闭了插屏");
        return false;
    }
    checkDailyReset();
    return storage().adSettingWatchCount < _adSettingMaxCount && !hasPurchased() &&
           LevelHelper::isLevelPass(_showLevel) && !AutoplayLevelsMan::getInstance()->bStarted;
}

const char* AdControlMan::findRefusal(AdPlace::AdPlaceType place) {
    if (now() < _nextTimePlayAd) return "插屏:未到冷却时间1";
    if (TSNative::Instance()->IsAdsRemoved()) return "插屏:去广告";
    if (*Config::_GDPRPoping) return "插屏:GDPRP弹窗";
    if (!_adSettings.contains(place)) return "插屏:未找到广告点位";
    if (place == AdPlace::BACKGROUND_BACK && !*Config::enableInterstitial)
        return "插屏:兑换码弹窗或者购买弹窗，不允许播放切后台插屏";
    if (!shouldShowAdsWithoutInterval()) return "插屏:shouldShowAdsWithoutInterval false";
    if (!isAdReadyAtPlace(place)) return "插屏:return";
    if (now() - _lastAdTime < _adsMinInterval) return "插屏:未到冷却时间2";
    return nullptr;
}

bool AdControlMan::showAdAtPlace(AdPlace::AdPlaceType place, Callback callback) {
    if (const char* refusal = findRefusal(place)) {
        engine::logError(refusal);
        return false;
    }
    _lastAdTime = now();
    engine::logError("插屏:ShowInterstitial");
    AdUtil::getInstance()->ShowInterstitial(interstitialTypeOf(place), {}, [place, callback = std::move(callback)] {
        if (const auto rules = getInstance()) rules->onInterstitialClosed(place);
        if (callback) callback();
    });
    return true;
}

void AdControlMan::onInterstitialClosed(AdPlace::AdPlaceType place) {
    addAdSettingWatchCount();
    countForRemoveAdTip(place);
    if (SettingAdsConfig* config = _adSettings.find(place)) config->rest();
    dispatch<ON_INTERSTITIAL_AD_FINISHED>();
    _nextTimePlayAd = now() + kQuietAfterInterstitial;
}

void AdControlMan::addAdSettingWatchCount() {
    checkDailyReset();
    storage().setAdSettingWatchCount(storage().adSettingWatchCount + 1);
    restInterstitialsAtLimit();
}

void AdControlMan::restInterstitialsAtLimit() {
    if (storage().adSettingWatchCount < _adSettingMaxCount) return;
    for (auto& [place, config] : _adSettings) config.rest();
}

void AdControlMan::countForRemoveAdTip(AdPlace::AdPlaceType place) {
    constexpr engine::Seconds kTipLength = 6;
    const int count = storage().adWatchCount + 1;
    const int today = Util::getDayByTs(GameUtil::GetTimeStampMilliseconds());
    if (place == AdPlace::FAIL_AND_RETRY || count < GlobalConfig::noAdsPopupCycleCd ||
        today == storage().removeAdNoticeDay)
        return storage().setAdWatchCount(count);
    dispatch<ADD_MASK>();
    const auto endTip = [count, today] {
        dispatch<REMOVE_MASK>();
        if (GuiderMan::getInstance()->isExecuting) return storage().setAdWatchCount(count);
        storage().setRemoveAdTipDay(today);
        storage().setAdWatchCount(0);
    };
    repeat("removeAdTip", endTip, kTipLength);
}

// Rewarded videos

bool AdControlMan::areVideosOpen() const {
    return _isInited && ServerConfigManager::getInstance()->IsOpenRewardVideo();
}

bool AdControlMan::hasVideosLeft(int place) {
    const AdConfig* config = _rewadAds.find(place);
    if (!config) return false;
    checkDailyReset();
    const int limit = hasPurchased()                                   ? config->limitPerDayPaid
                      : storage().totalLoginDays >= _isLowUserDayCount ? config->limitPerDayLow
                                                                       : config->limitPerDay;
    return storage().adVideoWatchCount.get(engine::toText(place)) < limit;
}

bool AdControlMan::IsMainShowDiamond(int place) {
    const int level = AdUnlockLevel(place);
    return _isInited && (level == 0 || LevelHelper::isLevelPass(engine::toText(level))) && hasVideosLeft(place);
}

bool AdControlMan::shouldShowRewardIcon(int place) {
    return IsMainShowDiamond(place) && areVideosOpen() && isVideoReadyAtPlace(place) &&
           AdUtil::getInstance()->IsGetFreeRewardVideoReady(false, std::string(nameOf(RewardAdPlaceType(place))));
}

std::pair<bool, bool> AdControlMan::shouldShowRewardIcon2(int place) {
    return {shouldShowRewardIcon(place), hasVideosLeft(place)};
}

int AdControlMan::AdUnlockLevel(int place) const {
    const AdConfig* config = _rewadAds.find(place);
    return config ? config->condition : 0;
}

bool AdControlMan::isVideoReadyAtPlace(int place) const {
    const AdConfig* config = _rewadAds.find(place);
    return config && config->isReadyForShow;
}

float AdControlMan::GetRewardVideoCd(int place) const {
    const AdConfig* config = _rewadAds.find(place);
    return config ? config->deltaTime : -1;
}

void AdControlMan::onRewardStart() { _nextTimePlayAd = now() + kQuietAfterVideo; }

void AdControlMan::onRewardedVideoFinishedJsb(RewardAdPlaceType place, const std::vector<NewReward>& rewards,
                                              Callback callback) {
    _rewardAdPlacement = place;
    update();  // the seconds of the video belong to the rests that were running, not to the one that begins
    storage().addAdVideoWatchCount(place);
    if (AdConfig* config = _rewadAds.find(place)) config->rest();
    if (!rewards.empty()) giveReward(place, rewards, std::move(callback));
    PlayerPrefsEx::SetInt(lastVideoKey(place), int(now()));
}

void AdControlMan::giveReward(int place, const std::vector<NewReward>& rewards, Callback callback) {
    const auto man = RewardsMan::getInstance();
    std::vector<RewardData> goods;
    for (const NewReward& reward : rewards)
        if (const auto known = man->getRewardCfg(reward.id)) {
            goods.push_back({std::make_shared<RewardCfg>(*known), reward.count});
            goods.back().config->island = islandOfRewards(place);
        }
    if (goods.empty()) return engine::logError("refactor: no ad config for place = ", place);

    const bool isCoins = place == RewardAdPlace::LEAVE_UPGRADE_REWARD;
    const std::string reason(isCoins ? "mainSceneCoin" : nameOf(RewardAdPlaceType(place)));
    man->AddRewardsData(goods, reason, ResourcesFromType::get_vad);
    if (isCoins)
        showAmount(goods.front().count, PopupGetPower::AwardType::MainSceneCoin);
    else if (place == RewardAdPlace::MAIN_SCENE_REWARD)
        showAmount(goods.front().count, PopupGetPower::AwardType::MainSceneDiamond);
    else
        showList(goods, reason, std::move(callback));
}

}
