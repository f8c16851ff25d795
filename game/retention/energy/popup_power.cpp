#include "game/retention/energy/popup_power.h"

#include "game/config/config.h"
#include "game/config/tables/reward_rows.h"
#include "game/foundation/input/touch_binding.h"
#include "game/kitchen/board/map.h"
#include "game/level/states/game_fsm.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/store/package_item_view.h"
#include "game/retention/claim_display.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/loading_scene.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

using GameUtil::GetLocalText;
using PopupWindow::PopupWindowFactory;

constexpr auto kPlace = RewardAdPlace::ADS_POWER;

// For analytics
constexpr int kPopup = 5, kGemsForEnergy = 2;
enum class Way { Gems = 51, Video, Package };
int source() { return int(BMUtils::getInstance()->BMPowerSource()); }
void reportShown() { BrightmoorHelper::Track("funcPopup", {kPopup, 0, source()}); }
void reportChosen(Way way) { BrightmoorHelper::Track("funcPopup", {kPopup, 1, source(), int(way)}); }
void reportClosed() { BrightmoorHelper::Track("funcPopup", {kPopup, 2}); }

int energy() { return GameDataManager::GetCoinNumber(CoinType::Power); }
int gems() { return GameDataManager::GetCoinNumber(CoinType::Diamond); }
const LevelConfig* newestLevel() { return GameWorld::getInstance()->newestLevel.get(); }
auto currentLevel() { return IslandMan::getInstance()->getLevelConfig(GameMan::getInstance()->levelId); }

void reportRefill(int amount, int price) {
    reportChosen(Way::Gems);
    BrightmoorHelper::Track("useDiamond", {kGemsForEnergy, price, gems()});
    DunlinTrackHelper::SendReourceGetEvent(newestLevel(), CoinType::Power, ResourcesFromType::use_lifes, amount);
    DunlinTrackHelper::SendResourceUseEvent(newestLevel(), CoinType::Diamond, ResourcesFromType::use_lifes, amount, -1);
    AdJustHelper::UseAct(EUseAct::UsegemsLives);
}

void setCounterTappable(bool isTappable) {
    if (const Ref<CurrencyUi> bar = *CurrencyUi::Instance) bar->powerUiListener->setEnabled(isTappable);
}

/// A video or a purchase may pay when the player is cooking again: that level must not begin anew.
bool isLevelRunning() {
    const auto& level = GameMan::getInstance()->fsm;
    return level && !level->isLevelEnded();
}

void returnToLevel() {
    if (!PBase::isKitchenPage()) return;
    PBase::SetSceneTouchEnable(true);
    if (currentLevel() && !isLevelRunning()) dispatch<SHOW_LEVEL_TARGET_POPUP>();
}

void returnToLevelAfterPackage() {
    const auto board = PBase::isKitchenPage() && !isLevelRunning() ? engine::findFirst<Map>() : nullptr;
    if (const auto level = board ? currentLevel() : nullptr)
        board->showLevelBegin(level, 0, IslandMan::getInstance()->currentMap, true);
}

void showReward(int amount, Callback closed) {
    const auto popup = PopupWindowFactory::Create<PopupGetPower>();
    if (!popup) return closed();
    popup->Init(amount, PopupGetPower::AwardType::Power, [closed = std::move(closed)](auto&&) { closed(); });
    popup->Show();
}

}

int PopupPower::PowerUp() { return EnergyMan::getInstance()->getMaxEnergy(); }

PopupWindow::CurrencyState PopupPower::SetWindowCurrencyStates() {
    return {.isLeft = true, .isDiamondActive = true, .isPowerActive = true, .isCanClick = false};
}

void PopupPower::onEnable() { *Config::enableInterstitial = false; }
void PopupPower::onDisable() { *Config::enableInterstitial = true; }

void PopupPower::onAwake() {
    PowerUpTip->setActive(false);
    besideVideo_ = GetPowerButton->parent()->localPosition();
    besidePackage_ = CloseBut->parent()->localPosition();
    bind(CloseBut, &PopupPower::leave);
    bind(NotEnoughButton, &PopupPower::openGemStore);
    bind(GetPowerButton, &PopupPower::refillForGems);
    bind(AdButton, &PopupPower::showVideo);
    bind(Challenge, &PopupPower::playNewestLevel);
    DiamondCount = BoostsConfigTemplateByte::Tem({std::string(reward_id::kEnergy)})->costDiamond;
    showOffers();

    subscribe({on<ENERGY_CHANGED>(this, &PopupPower::RefreshPowerState),
               on<GiveOutRewardFinish>(this, &PopupPower::showOffers),
               on<PackageRefresh>(this, &PopupPower::showPackage)});
    if (packageSku_.empty()) return;
    BMUtils::getInstance()->bmPurchaseEntry = BMPurchaseEntry::outOfEnergy;
    IapManager::purchaseFinishDelegate->connect(this, [this](const std::string& sku, auto result, auto) {
        if (result == IapManager::IapResult::Success && sku == packageSku_) Hide();
    });
}

void PopupPower::bind(const ObjectRef& button, void (PopupPower::*action)()) {
    GameUtil::AddClickButtonEvent(button, [this, action](auto&...) {
        if (_state == WindowState::ShowComplete && !isPaying_) (this->*action)();
    });
}

void PopupPower::OnBeginShow() {
    PopupWidnowWithBgParticle::OnBeginShow();
    reportShown();
    claim_display::lightVideoButton(AdButton, *_popWindowCanvas, 20);
}

// What it shows

void PopupPower::showOffers() {
    engine::logError("powerInit");
    setCounterTappable(false);
    showEnergy(EnergyMan::getInstance()->autoAddEnergy());
    NextPowerText->setText(GetLocalText("UI_time_to_next_energy_text"));
    FullText->setText(GetLocalText("I_energy_full_text"));
    for (const auto& label : {GetPowerButtonText, NotEnoughText})
        label->setText(GetLocalText("UI_store_energy_btn3_text"));
    for (const auto& label : {DiamondNum, DiamondNotEnough}) label->setText(engine::toText(DiamondCount));

    const bool isFull = energy() >= PowerUp();
    const bool hasVideo = !isFull && AdControlMan::getInstance()->shouldShowRewardIcon(kPlace);
    const ObjectRef gemGroup = GetPowerButton->parent();
    countTime->object()->parent()->setActive(!isFull);
    FullText->object()->parent()->setActive(isFull);
    Challenge->setActive(isFull);
    Challenge->setLocalPosition(pos->localPosition());
    AdButton->setActive(hasVideo);
    gemGroup->setActive(!isFull && gems() >= DiamondCount);
    NotEnoughButton->setActive(!isFull && gems() < DiamondCount);
    for (const ObjectRef& button : {gemGroup, NotEnoughButton})
        button->setLocalPosition(hasVideo ? besideVideo_ : pos->localPosition());
    if (hasVideo) {
        DunlinTrackHelper::SendVideoADEvent(AdFromType::vadlife, AdBmState::show_button, "");
        AdJustHelper::VideoAdImp(EVideoAdImp::Life);
    }
    showPackage();
}

void PopupPower::showPackage() {
    const auto package = StoreManager::getInstance()->addpowerRecommendProduct();
    store->setActive(bool(package));
    CloseBut->parent()->setLocalPosition(package ? besidePackage_ : engine::Vec3());
    packageSku_ = package ? package->product.front()->pid : "";
    if (!package) return;
    const auto card = store->get<PackageItemView>();
    card->ReFresh(*package, "", STORE_TYPE_VIP, 0);
    card->powerviewcall = [popup = Ref(this)](bool isBought) {
        if (!isBought) return;
        reportChosen(Way::Package);
        if (popup) popup->Hide();
    };
    card->powerviewcall2 = returnToLevelAfterPackage;
}

void PopupPower::showEnergy(const std::string& countdown) {
    PowerText->setText(engine::toText(energy()));
    if (!countdown.empty() && energy() < PowerUp()) countTime->setText("00:" + countdown);
}

void PopupPower::RefreshPowerState(const std::string& countdown) {
    if (_state != WindowState::ShowComplete || isPaying_) return;
    showEnergy(countdown);
    // Unlimited energy comes from the store above this popup, which has to close first.
    const bool isUnlimited = EnergyMan::getInstance()->isUnlimitedEnergy() && getTopWindow() == Ref(this);
    if (energy() < PowerUp() && !isUnlimited) return;
    Hide();
    returnToLevel();
}

// Refills

void PopupPower::refillForGems() {
    const int amount = PowerUp() - energy();
    if (amount <= 0) return;  // the last one came back a moment ago
    isPaying_ = true;
    NeedFreeDimand = false;
    PBase::SetSceneTouchEnable(false);
    EnergyMan::getInstance()->addEnergyActual(amount);
    CurrencyUi::getInstance()->SubDiamond(DiamondCount, GetPowerButton->position(), true,
                                          [popup = Ref(this), amount, price = DiamondCount] {
                                              reportRefill(amount, price);
                                              PBase::SetSceneTouchEnable(true);
                                              if (popup) popup->finishRefill(amount);
                                          });
    PlayerPrefsEx::Save();
}

void PopupPower::finishRefill(int amount) {
    if (!PBase::isKitchenPage()) {
        IsPopupGetPowerOn = true;
        GameDataManager::SetCoinNumber(PowerUp(), CoinType::Power);
        showReward(amount, [] {
            PBase::SetSceneTouchEnable(true);
            setCounterTappable(true);
        });
    } else if (currentLevel()) {
        CurrencyUi::getInstance()->AddPower(amount, {}, false);
        returnToLevel();
    }
    Hide();
}

void PopupPower::showVideo() {
    reportChosen(Way::Video);
    NeedFreeDimand = false;
    AdUtil::getInstance()->ShowRewardedVideo(
        ERewardVideoType::GetPower, [](auto&) { AdJustHelper::VideoAdClick(EVideoAdClick::Life); },
        [popup = Ref(this)](bool isRewarded, auto&) {
            if (isRewarded) WatchAD(popup);
        });
}

/// The popup may have closed by itself while the video ran.
void PopupPower::WatchAD(const Ref<PopupPower>& popup) {
    if (popup) popup->Hide();
    showReward(1, returnToLevel);
    PlayerPrefsEx::SetInt("PopupPowerWatchAdTimes", PlayerPrefsEx::GetInt("PopupPowerWatchAdTimes") + 1);
    DunlinTrackHelper::SendReourceGetEvent(newestLevel(), CoinType::Power, ResourcesFromType::get_vad, 1, "", "video",
                                           "vadlife");
    AdControlMan::getInstance()->onRewardedVideoFinishedJsb(kPlace);
}

void PopupPower::openGemStore() {
    StoreManager::getInstance()->OpenStore(EnterStoreWay::diamondNotEnoughforPower, StorePageType::diamond);
}

// Ways out

void PopupPower::playNewestLevel() {
    const auto level = GameWorld::getInstance()->newestLevel;
    if (!level) return;
    MainScene::OpenLevelStartView(level, false);
    Hide();
}

void PopupPower::leave() {
    if (!PBase::isKitchenPage()) return Hide();
    LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000));
    reportClosed();
}

void PopupPower::EscapeEvent() {
    if (_state != WindowState::ShowComplete || isPaying_) return;
    if (PBase::isKitchenPage()) PBase::SetSceneTouchEnable(false);
    leave();
}

void PopupPower::OnBeginHide() {
    PopupWidnowWithBgParticle::OnBeginHide();
    if (!IsPopupGetPowerOn) setCounterTappable(true);
}

void PopupPower::OnHideComplete() {
    reportClosed();
    if (!NeedFreeDimand || !GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Diamond)) return;
    if (const auto offer = PopupWindowFactory::Create<PopupDiamond>()) {
        offer->showDiamondOrGold = ShowDiamondOrGold::Diamond;
        offer->Show();
    }
}

}
