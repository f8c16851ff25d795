#include "game/monetisation/store/store_main_popup_view.h"

#include "game/config/config.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/market/market_not_enough_coin.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/ads/reward_video_controller.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/p_base.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using PopupWindow::PopupWindowFactory;
using Product = StoreManager::Product;

namespace {

constexpr int kLeavingTheStore = 61;  // where a video was offered, for analytics

std::vector<Product> sortedProducts(StoreType type) {
    std::vector<Product> products = StoreManager::getInstance()->GetProductList(type);
    std::ranges::stable_sort(products, {}, &ShopProduct::order);
    return products;
}

std::vector<PackageProduct> inPairs(const std::vector<Product>& products, int type) {
    std::vector<PackageProduct> pairs;
    for (size_t i = 0; i < products.size(); ++i) {
        if (i % 2 == 0) pairs.push_back({.type = type});
        pairs.back().product.push_back(products[i]);
    }
    return pairs;
}

bool isBought(const Product& pack) {
    return StoreManager::getInstance()->storeSavedData.GetInfo(StorePageType::diamond, pack->id)->buyCount > 0;
}

/// Marks the first pack of the group that was never bought. False when there is none.
bool TryReCommend(const std::vector<Product>& group) {
    const auto pack = std::ranges::find_if_not(group, isBought);
    if (pack == group.end()) return false;
    (*pack)->recommend = true;
    return true;
}

void ReCommendAll(const std::vector<Product>& group, bool force) {
    for (const Product& pack : group)
        if (force || !isBought(pack)) pack->recommend = true;
}

void offerMysteryChest() {
    if (!AdControlMan::getInstance()->shouldShowRewardIcon(RewardAdPlace::MYSTERY_CHEST)) return;
    const auto chest = PopupWindowFactory::Create<RewardVideoController>();
    if (!chest) return;
    chest->FreeSource = kLeavingTheStore;
    chest->createFromCCB({}, RewardAdPlace::MYSTERY_CHEST);
    InputManager::SetTouchEnable(true);
    chest->Show();
}

}

Subscriptions StoreMainPopupView::listeners() {
    return {on<StoreBuySuccess>(this, &StoreMainPopupView::PackageBuySuccess),
            on<PackageRefresh>(this, &StoreMainPopupView::PackageBuySuccess)};
}

void StoreMainPopupView::onEnable() {
    subscribe(listeners());
    AdUtil::getInstance()->OnAdRemove.add({this, &StoreMainPopupView::OnAdRemoved});
    *Config::enableInterstitial = false;
}

void StoreMainPopupView::onDisable() {
    unsubscribe(listeners());
    if (const auto ads = AdUtil::getInstance()) ads->OnAdRemove.remove({this, &StoreMainPopupView::OnAdRemoved});
    *Config::enableInterstitial = true;
}

void StoreMainPopupView::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    BrightmoorHelper::Track("enter", {3});
    GameWorld::getInstance()->lastenterStoreTime = GameUtil::GetTimeStampL();
    adTip->setActive(AdUtil::getInstance()->CanShowAd());
}

// Pages

void StoreMainPopupView::PageType(StorePageType page) {
    if (page == page_) return;
    if (page_ != StorePageType::none) {
        const bool lacksGems = page_ == StorePageType::boosts && std::exchange(sendDiamond, false);
        const auto way = lacksGems ? EnterStoreWay::diamondNotEnough : EnterStoreWay::storeWindowSwitch;
        BrightmoorHelper::Track("shop", {int(page), int(way)});
        if (lacksGems) DunlinTrackHelper::SendShopClickEvent("购买道具钻石不足时");
    }
    page_ = page;
    Setpage(page);
}

void StoreMainPopupView::Init() {
    diamondPanel->Init(GetDiamondProductList(), this);
    packagePanel->Init(StoreManager::getInstance()->GetAllStoreProductList(), this);
    boostsPanel->Init(GetAllBoostProductList(), this);
    GameUtil::AddVestaButtonClickEvent(closeBtn, [this](auto&) { Hide(); });
    GameUtil::AddVestaButtonClickEvent(switchPackage, [this](auto&) { PageType(StorePageType::package); });
    GameUtil::AddVestaButtonClickEvent(switchDiamond, [this](auto&) { PageType(StorePageType::diamond); });
    GameUtil::AddVestaButtonClickEvent(switchBoosts, [this](auto&) { PageType(StorePageType::boosts); });
}

void StoreMainPopupView::Setpage(StorePageType page) {
    if (!std::exchange(inited_, true)) Init();
    if (page < StorePageType::package || page > StorePageType::boosts) return;
    SetWictch(page);
    for (const auto& panel : {packagePanel, diamondPanel, boostsPanel})
        if (panel->curType == page)
            panel->Show();
        else
            panel->Hide();
}

void StoreMainPopupView::SetWictch(StorePageType page) {
    const auto choose = [](const ObjectRef& tab, bool isChosen) {
        tab->find("enable")->setActive(isChosen);
        tab->find("disable")->setActive(!isChosen);
    };
    choose(switchPackage, page == StorePageType::package);
    choose(switchDiamond, page == StorePageType::diamond);
    choose(switchBoosts, page == StorePageType::boosts);
}

void StoreMainPopupView::PackageBuySuccess() {
    packagePanel->Init(StoreManager::getInstance()->GetAllStoreProductList(), this);
    CaculateReCommend();  // the gem packs, too: the first purchase of each has a bonus of its own
}

// Cards

std::vector<PackageProduct> StoreMainPopupView::GetDiamondProductList() {
    gemProductList_ = sortedProducts(STORE_TYPE_GEMS);
    CaculateReCommend();
    return inPairs(gemProductList_, 2);
}

std::vector<PackageProduct> StoreMainPopupView::GetAllBoostProductList() {
    return inPairs(sortedProducts(STORE_TYPE_BOOST), 1);
}

/// Two packs, and first those that still have their first-purchase bonus: a small and a large one where it can.
void StoreMainPopupView::CaculateReCommend() {
    const std::vector<Product>& packs = gemProductList_;
    if (packs.size() < 6) return;
    const auto marked = [&] { return std::ranges::count(packs, true, &ShopProduct::recommend); };
    for (const Product& pack : packs) pack->recommend = false;
    const bool small = TryReCommend({packs[1], packs[2]});
    const bool large = TryReCommend({packs[3], packs[4]});
    if (!small || !large) TryReCommend({packs[0], packs[5]});
    if (marked() <= 1) ReCommendAll(packs, false);
    if (marked() == 0) ReCommendAll({packs[4], packs[5]}, true);
    if (marked() == 1) packs[5]->recommend = true;
    dispatch<StoreGemRefresh>();
}

float StoreMainPopupView::ItemShow(const Ref<engine::CanvasGroup>& can, const Ref<engine::Curve>& aniCurve) {
    constexpr float kSeconds = 0.3f;
    const ObjectRef card = can->object();
    engine::killTweensOf(card, true);  // after quick page changes its present scale would be one on the way
    engine::killTweensOf(can);
    DataManagerShortcuts::SaveCurrentLocalScale(card);
    card->setLocalScale(card->localScale() * 0.5f);
    can->interactable = false;
    can->alpha = 0;
    engine::scaleTo(card, DataManagerShortcuts::GetSavedLocalScale(card), kSeconds).ease(aniCurve);
    engine::alphaTo(can, 1, kSeconds).onComplete([can] { can->interactable = true; });
    return kSeconds;
}

ObjectRef StoreMainPopupView::playSparkle(const std::string& effect, const ObjectRef& parent, float scale) {
    const auto popup = parent->getInParents<PopupWindowBase>(true);
    const bool isShown = popup && popup->GetState() != WindowState::None;
    const int order = isShown ? popup->getLocalZOrder() : *curMaxSortingOrder;
    return GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/" + effect, parent, {0.5f, 0.5f, 0.5f}, scale,
                                              sortingName, order + 5, /*autoDestroy=*/true);
}

void StoreMainPopupView::showPurchase(const Ref<StoreMainPopupView>& store, const std::vector<RewardData>& rewards,
                                      StorePageType page, const std::string& sku, Callback landedAbovePopup) {
    const PageNumber where = *PBase::s_curRunGameNumber;
    const bool inStore = store && store->GetState() <= WindowState::ShowComplete;
    const bool toHud = !inStore && where == PageNumber::P000 && !engine::findFirst<LevelBeginController>();
    const auto landed = [=] {
        InputManager::SetTouchEnable(true);
        if (toHud) return;
        if (!inStore && where == PageNumber::P001 && landedAbovePopup) landedAbovePopup();
        if (const auto bar = *CurrencyUi::Instance)
            bar->SetActiveCurrency({.isDiamondActive = inStore, .isCanClick = false});
    };
    StoreManager::getInstance()->ShowRewardPopup(rewards, page, sku, toHud, landed, /*isquit=*/false, /*tattleStr=*/"",
                                                 /*DesStr=*/"", "Common_PopupSpecial");
}

// Leaving

void StoreMainPopupView::Hide(float delay, bool isHideMask, bool isPlaySound) {
    if (_state != WindowState::ShowComplete) return;
    const auto world = GameWorld::getInstance();
    if (GameUtil::GetTimeStampL() - world->lastenterStoreTime > 30) AdJustHelper::Stay30sStoreActImp();
    if (boostGuid == BoostType::None) {
        const bool hasPaid = StoreManager::getInstance()->storeSavedData.lastPaymentAt >= world->lastenterStoreTime;
        if (!hasPaid && GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Diamond)) offerFreeGems();
        if (hasPaid && dynamic_cast<MarketNotEnoughCoin*>(previousWindow.get())) world->marketUIClosePopCoin = false;
    }
    PopupWindowBase::Hide(delay, isHideMask, isPlaySound);
}

void StoreMainPopupView::offerFreeGems() {
    const auto offer = PopupWindowFactory::Create<PopupDiamond>();
    if (!offer) return;
    opendia_ = true;
    callDownOnReuse = false;
    offer->showDiamondOrGold = ShowDiamondOrGold::Diamond;
    offer->FreeSource = kLeavingTheStore;
    offer->CloseCallBack.add([](bool watched) {
        if (!watched) offerMysteryChest();
    });
    offer->Show();
}

PopupWindow::CurrencyState StoreMainPopupView::SetWindowCurrencyStates() {
    return {.isLeft = true, .isDiamondActive = true, .isCanClick = false};
}

void StoreMainPopupView::ResetWindowCurrencyState() {
    if (!opendia_) return PopupWindowBase::ResetWindowCurrencyState();
    if (!windowCurrencyStates->empty()) windowCurrencyStates->pop_back();
}

}
