#include "game/retention/energy/free_currency_popups.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/retention/claim_display.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

using AwardType = PopupGetPower::AwardType;

/// What differs between free gems and free coins.
struct Offer {
    AwardType award;
    CoinType currency;
    ERewardVideoType video;
    RewardAdPlaceType place;
    const char* counter;  // of the videos watched today
    // Its names in analytics
    int number;
    AdFromType page;
    const char* pageName;
    EVideoAdImp impression;
    EVideoAdClick click;
};
constexpr Offer kGems{AwardType::Diamond,        CoinType::Diamond,  ERewardVideoType::FreeDiamond,
                      RewardAdPlace::LEAVE_SHOP, "PopupFreeDiamond", 6,
                      AdFromType::vadgem2,       "vadgem2",          EVideoAdImp::Gem,
                      EVideoAdClick::Gem2};
constexpr Offer kCoins{AwardType::Coin,
                       CoinType::CoinType1,
                       ERewardVideoType::FreeCoin,
                       RewardAdPlace::LEAVE_UPGRADE_REWARD,
                       "PopupFreeCoin",
                       7,
                       AdFromType::vadcoin,
                       "vadcoin",
                       EVideoAdImp::Coin,
                       EVideoAdClick::Coin};
constexpr int kShown = 0, kAccepted = 1, kClosed = 2, kByVideo = 61;  // for analytics
constexpr int kFreeGems = 2;

const Offer& offerOf(ShowDiamondOrGold goods) { return goods == ShowDiamondOrGold::Gold ? kCoins : kGems; }
int currentIsland() { return IslandMan::getInstance()->getCurrentIslandID(); }

int amountOf(ShowDiamondOrGold goods) {
    if (goods == ShowDiamondOrGold::Diamond) return kFreeGems;
    const auto rewards = RewardsMan::getInstance()->GetNewReward("50002");
    return rewards.empty() ? 0 : rewards.front().count;
}

}

// The offer

void PopupDiamond::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    const Offer& offer = offerOf(showDiamondOrGold);
    DunlinTrackHelper::SendVideoADEvent(offer.page, AdBmState::show_button, "");
    AdJustHelper::VideoAdImp(offer.impression);
    BrightmoorHelper::Track("funcPopup", {offer.number, kShown, FreeSource});

    const bool isCoins = showDiamondOrGold == ShowDiamondOrGold::Gold;
    Coin->setActive(isCoins);
    Diamond->setActive(!isCoins);
    showIslandCoins();
    claim_display::lightVideoButton(AdButton, *_popWindowCanvas, 20);
    GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/Main/P_Diamond.prefab", isCoins ? Coin : Diamond,
                                       {0.5f, 0.5f, 0.5f}, /*scale=*/1, sortingName, _sortingOrder + 5,
                                       /*autoDestroy=*/false);
}

void PopupDiamond::showIslandCoins() {
    const std::pair<ObjectRef, int> pictures[] = {{CoinBig, 1}, {Coin1, 8}, {Coin2, 9}, {Coin3, 7}, {Coin4, 6},
                                                  {Coin5, 5},   {Coin6, 4}, {Coin7, 2}, {Coin8, 3}};
    for (const auto& [image, number] : pictures) {
        const std::string name = engine::concat("gengduojinbi00", number, "_m", currentIsland());
        GameUtil::SetDynImage(image, "UI/uioutput/common2/ui/common/Coins/MoreDiamond/" + name, name);
    }
}

void PopupDiamond::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    GameUtil::AddClickButtonEvent(Close, [tap = whenOpen([this] { refuse(); })](auto&...) { tap(); });
    GameUtil::AddClickButtonEvent(AdButton, [tap = whenOpen([this] { showVideo(); })](auto&...) { tap(); });
}

void PopupDiamond::refuse() {
    BrightmoorHelper::Track("funcPopup", {offerOf(showDiamondOrGold).number, kClosed});
    Hide();
    std::exchange(CloseCallBack, {})(false);
}

void PopupDiamond::showVideo() {
    const Offer& offer = offerOf(showDiamondOrGold);
    AdUtil::getInstance()->ShowRewardedVideo(
        offer.video, [click = offer.click](auto&) { AdJustHelper::VideoAdClick(click); },
        [goods = showDiamondOrGold, popup = Ref(this)](bool isRewarded, auto&) {
            if (isRewarded) WatchAd(goods, popup);
        });
    BrightmoorHelper::Track("funcPopup", {offer.number, kAccepted, FreeSource, kByVideo});
}

/// The video is paid also when its offer has gone meanwhile.
void PopupDiamond::WatchAd(ShowDiamondOrGold goods, const Ref<PopupDiamond>& popup) {
    const Offer& offer = offerOf(goods);
    const int amount = amountOf(goods);
    PlayerPrefsEx::SetInt(offer.counter, PlayerPrefsEx::GetInt(offer.counter) + 1);
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), offer.currency,
                                           ResourcesFromType::get_vad, amount, "", "video", offer.pageName);
    engine::Handlers<bool> waiting;
    if (popup) {
        waiting = std::exchange(popup->CloseCallBack, {});
        popup->Hide();
    }
    AdControlMan::getInstance()->onRewardedVideoFinishedJsb(offer.place);

    const auto reward = PopupWindow::PopupWindowFactory::Create<PopupGetPower>();
    if (!reward) return waiting(true);
    reward->Init(amount, offer.award);
    reward->Show();
    reward->OnClose.add([waiting] { waiting(true); });
}

// The reward

bool PopupGetPower::isGems() const {
    return _Type == AwardType::Diamond || _Type == AwardType::DailyTaskDiamond || _Type == AwardType::MainSceneDiamond;
}
bool PopupGetPower::isCoins() const {
    return _Type == AwardType::Coin || _Type == AwardType::MainSceneCoin || _Type == AwardType::upgradeCoin;
}

void PopupGetPower::Init(int index, AwardType type, CloseCall closeCall) {
    _Type = type;
    Num = index;
    closeCallback = std::move(closeCall);
    grant();
    text->setText(engine::concat("<size=80%>X</size>", Num));
    Click->setText(GameUtil::GetLocalText("UI_button_continue"));
    Award->setText(GameUtil::GetLocalText("UI_game_congradulation"));
    if (isCoins()) {
        const auto [atlas, picture] = GameUtil::GetCoinReward(currentIsland(), reward_id::kCoins);
        GameUtil::SetDynImage(Icon, atlas, picture, true);
    } else {
        GameUtil::SetDynImage(Icon, "UI/uioutput/common2/ui/common/icon", isGems() ? "diamond" : "power", true);
    }
}

/// Before the popup shows: a game that ends while it opens must not have taken the video for nothing.
void PopupGetPower::grant() const {
    if (_Type == AwardType::MainSceneDiamond || _Type == AwardType::MainSceneCoin) return;
    if (isGems())
        GameDataManager::addDiamondActual(Num);
    else if (isCoins())
        GameDataManager::addCoinActual(Num, CoinMan::getInstance()->getShownIsland());
    else if (_Type == AwardType::Power)  // a refill for gems was granted before, but up to the cap: nothing is added
        EnergyMan::getInstance()->addEnergyActual(Num);
}

PopupWindow::CurrencyState PopupGetPower::SetWindowCurrencyStates() {
    return {.isLeft = true,
            .isCoinActive = isCoins(),
            .isDiamondActive = isGems(),
            .isPowerActive = _Type == AwardType::Power,
            .isCanClick = false};
}

void PopupGetPower::onFirstFrame() {
    GameUtil::AddClickButtonEvent(close, [this](auto&...) { leave(); });
    if (_popWindowCanvas) SetBgParticle("Particles/Partical_Prefab/Common/new_show", Icon->localPosition());
}

void PopupGetPower::OnShowComplete() {
    engine::delay(0.1, this, [this] { addReward(); });
}

void PopupGetPower::addReward() {
    const auto bar = CurrencyUi::getInstance();
    if (isGems())
        bar->AddDiamond(Num);
    else if (isCoins())
        bar->AddCoin(Num, CoinType::CoinType1, /*needAnim=*/true, Icon->position());
    else if (_Type == AwardType::Power)
        bar->AddPower(Num);
    PlayerPrefsEx::Save();
    reportReward();
}

void PopupGetPower::reportReward() const {
    const auto gems = [&](int source) {
        BrightmoorHelper::Track("getDiamond", {source, Num, GameDataManager::GetCoinNumber(CoinType::Diamond)});
    };
    const auto coins = [&](int source) {
        const int balance = GameDataManager::GetCoinNumber(CoinType::CoinType1);
        BrightmoorHelper::TrackJust("getCoin", {source, Num, balance, currentIsland()});
    };
    switch (_Type) {
        case AwardType::Diamond: return gems(5);
        case AwardType::DailyTaskDiamond: return gems(11);
        case AwardType::Coin: return coins(4);
        case AwardType::MainSceneCoin: return coins(8);
        case AwardType::upgradeCoin: return coins(9);
        default: return;
    }
}

/// Even after a tap in the first frame, the half second leaves time for the reward.
void PopupGetPower::leave() {
    if (!close->activeSelf()) return;
    close->setActive(false);
    engine::delay(0.5, this, [this] { Hide(); });
    if (closeCallback) closeCallback([] {});
}

}
