#include "game/ui/hud/currency_ui.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/data_manager.h"
#include "game/foundation/util/extensions.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/energy/popup_power.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/native/ts_native.h"
#include "game/shell/p_base.h"
#include "game/shell/resources_manager.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using engine::Vec3;
using Shortcuts = DataManagerShortcuts;

namespace {
constexpr float kStartX = -433.9f, kSpacing = 277.8f;  // of the counters at the left
constexpr Vec3 kLeftPlace{582, -70, 0};
constexpr float kRestY = -70, kOutside = 170;
const std::string kMove = "UIMoveCurrency";

ObjectRef gameUi() { return engine::find("GameUI"); }
int currentIsland() { return IslandMan::getInstance()->getCurrentIslandID(); }

void toSavedPlace(const ObjectRef& part) { part->setLocalPosition(Shortcuts::GetSavedLocalPositon(part)); }
}

// Making and ending

Ref<CurrencyUi> CurrencyUi::getInstance() { return *Instance ? *Instance : Create(false); }

Ref<CurrencyUi> CurrencyUi::Create(bool isFromCommonUI) {
    if (*Instance) return *Instance;
    const ObjectRef ui = gameUi();
    const ObjectRef place = ui ? ui->find(isFromCommonUI ? "Screen_Top" : "Screen_TopLeft") : nullptr;
    const auto prefab = ResourcesManager::Load<engine::Template>("Prefabs/CommonUI/CurrencyUI.prefab");
    if (!place || !prefab) return nullptr;
    const ObjectRef bar = engine::instantiate(prefab, place);
    *Instance = bar->get<CurrencyUi>();
    (*Instance)->isLeft = !isFromCommonUI;
    bar->setLocalPosition(isFromCommonUI ? Vec3{0, kRestY, 0} : kLeftPlace);
    return *Instance;
}

bool CurrencyUi::isMapFree() { return PBase::isMainPage() && *PopupWindow::PopupWindowBase::openedWindowNums == 0; }

void CurrencyUi::deliverPaid() {
    if (const Ref<CurrencyUi> bar = *Instance) bar->landPaid();
}

void CurrencyUi::onAwake() {
    if (!*Instance) *Instance = this;
    showIsland(currentIsland());

    const ObjectRef gems = diamondUiCanvas->object(), energy = powerUiCanvas->object();
    GameUtil::AddClickEvent(gems, [this](auto&, auto&) { onGemsTapped(); });
    diamondUiListener = EventTriggerListener::Get(gems);
    GameUtil::AddClickEvent(
        energy, [this](auto&, auto&) { onEnergyTapped(); }, true, "");
    powerUiListener = EventTriggerListener::Get(energy);

    Shortcuts::SaveCurrentLocalPosition(powerUiTime->object());
    Shortcuts::SaveCurrentLocalPosition(diamondUiNum->object());
    showBalance(CoinType::Diamond);
    EnergyMan::getInstance()->CheckPowerState();
    CheckPowerState();
    for (const auto& counter : {coinUiCanvas, diamondUiCanvas, powerUiCanvas})
        Shortcuts::SaveCurrentLocalPosition(counter->object());

    const ObjectRef ui = gameUi();
    if (const ObjectRef height = ui ? ui->findDeep("CurrencyPos") : nullptr) currencyImgPosY = height->position().y;
    engine::logInfo("currencyImgPosY:", currencyImgPosY);
    subscribe({on<ENERGY_CHANGED>(this, &CurrencyUi::RefreshPowerState)});
    takeRewards();
}

void CurrencyUi::onEnable() { subscribe({on<COIN_OR_POWERCHANGE>(this, &CurrencyUi::OnCoinOrPowerChang)}); }
void CurrencyUi::onDisable() {
    if (isDestroying()) {
        isRemoved_ = true;
        landPaid();
    }
    unsubscribe({on<COIN_OR_POWERCHANGE>(this, &CurrencyUi::OnCoinOrPowerChang)});
}
void CurrencyUi::onDestroy() {
    engine::logInfo("Power destroy");
    rewards_ = nullptr;
}

/// Only the main page has a bar without a popup. What still flies is landed first: its page goes on, so what was paid
/// for has to arrive. A landing may open a popup that wants the bar; then it stays.
bool CurrencyUi::removeOffMainPage() {
    if (PBase::isMainPage()) return false;
    landAll();
    if (isLeft || std::exchange(isRemoved_, true)) return true;
    rewards_->release();
    engine::destroy(object());
    *Instance = nullptr;
    landAll();  // what those landings have started
    return true;
}

// Numbers

void CurrencyUi::SetNum(CoinType type, int count) {
    const int shown = counters_[type].shown = std::clamp(count, 0, GameDataManager::MAX_COIN);
    if (const auto& label = type == CoinType::Diamond ? diamondUiNum : coinUiNum) label->setText(engine::toText(shown));
}
void CurrencyUi::SetChangingNum(CoinType type, float number) {
    if (std::abs(number - float(counters_[type].shown)) >= 1) SetNum(type, int(std::min(number, 1e9f)));
}
void CurrencyUi::showBalance(CoinType type) {
    if (type == CoinType::Diamond) SetDiamondNum(GameDataManager::GetCoinNumber(type));
    if (type == CoinType::CoinType1)
        SetCoinNum(GameDataManager::GetCoinNumber(type, CoinMan::getInstance()->getShownIsland()));
}

/// The label counts up or down meanwhile, and the landing shows the balance.
void CurrencyUi::OnCoinOrPowerChang(CoinType changed) {
    if (isFlying(changed, true))
        counters_[changed].isBehind = true;
    else
        showBalance(changed);
}

void CurrencyUi::showIsland(int island) {
    const auto [atlas, picture] = GameUtil::GetCoinReward(island, reward_id::kCoins);
    GameUtil::SetDynImage(coinIcon, atlas, picture);
    const std::string name = engine::concat("coins_02_m", island);
    GameUtil::SetDynImage(coinUiImg, "UI/uioutput/common2/ui/common/Coins/MainCoinsIcon/" + name, name);
    CoinMan::getInstance()->coinIslandId = island;
    counters_[CoinType::CoinType1].counting.kill();
    showBalance(CoinType::CoinType1);
}

// Energy

void CurrencyUi::CheckPowerState() {
    if (!powerUiTime) return;
    const auto energy = EnergyMan::getInstance();
    const ObjectRef time = powerUiTime->object();
    if (!Shortcuts::ContainsSavedLocalPositon(time)) Shortcuts::SaveCurrentLocalPosition(time);

    const bool isUnlimited = energy->isUnlimitedEnergy();
    if (powerUiImg) powerUiImg->spriteName(isUnlimited ? "power_03" : "power_02");
    if (powerUiNum) powerUiNum->object()->setActive(!isUnlimited);
    bool canBuy = false;
    if (!isUnlimited) {
        if (powerUiNum) powerUiNum->setText(engine::toText(energy->getEnergy()));
        powerUiTime->setColor(engine::Color());
        canBuy = energy->getPowerState() == PowerState::NotSetFull && powerUiListener && powerUiListener->enabled();
        if (!canBuy) SetPowerTime(GameUtil::GetLocalText("UI_energy_full"));
    }
    if (powerUiAdd) powerUiAdd->setActive(canBuy);
    shiftLabel(powerUiTime, !canBuy);
}

void CurrencyUi::RefreshPowerState(const std::string& text) {
    CheckPowerState();
    if (!text.empty()) SetPowerTime(text);
}

void CurrencyUi::SetPowerTime(const std::string& text) {
    if (powerUiTime) powerUiTime->setText(text);
}
void CurrencyUi::UpdatePowerNumUpperLimit(bool isPurchase) {
    EnergyMan::getInstance()->SetPowerNumUpperLimit(isPurchase);
}
void CurrencyUi::SubPower(int subNum) {
    EnergyMan::getInstance()->decEnergy(subNum);
    CheckPowerState();
}

// Places

const Ref<engine::Canvas>& CurrencyUi::canvasOf(CoinType type) const {
    return type == CoinType::Diamond ? diamondUiCanvas : type == CoinType::Power ? powerUiCanvas : coinUiCanvas;
}
void CurrencyUi::setLayer(CoinType type, const std::string& layer) {
    counters_[type].layer = layer;
    canvasOf(type)->setSortingLayer(layer);
}
void CurrencyUi::setTappable(CoinType type, bool tappable) {
    counters_[type].tapsPaused = false;
    (type == CoinType::Diamond ? diamondUiListener : powerUiListener)->setEnabled(tappable);
}
void CurrencyUi::shiftLabel(const Ref<engine::Text>& label, bool shifted) {
    const Vec3 place = Shortcuts::GetSavedLocalPositon(label->object());
    label->object()->setLocalPosition(place + Vec3{shifted ? powerUiOffsetX : 0, 0, 0});
}
void CurrencyUi::standAt(std::string_view anchor, Vec3 place) {
    if (const ObjectRef ui = gameUi()) object()->setParent(ui->find(anchor));
    object()->setLocalPosition(place);
}

void CurrencyUi::SetActiveCurrency(bool isCoinActive, bool isDiamondActive, bool isPowerActive, bool isUIMove,
                                   bool isEnableClick, bool isForcePos, int islandId) {
    showIsland(islandId == 0 ? currentIsland() : islandId);
    engine::killTweens(kMove);
    SetCoinActive(isCoinActive);
    SetDiamondActive(isDiamondActive);
    SetPowerActive(isPowerActive);
    using PopupWindow::PopupWindowBase;
    Extensions::SetSortingLayer(object(), PopupWindowBase::sortingName, *PopupWindowBase::curMaxSortingOrder + 200,
                                true);

    std::vector<CoinType> types;
    if (isPowerActive) types.push_back(CoinType::Power);
    if (isCoinActive) types.push_back(CoinType::CoinType1);
    if (isDiamondActive) types.push_back(CoinType::Diamond);
    if (!isUIMove) return LeftPos(types, isEnableClick, isForcePos);
    LeaveScreen(0, [=, this] {
        LeftPos(types, isEnableClick, false);
        EnterScreen(0.3f);
    });
}

/// What still flies when its popup closes lands on a free map.
void CurrencyUi::SetActiveCurrency(const PopupWindow::CurrencyState& state) {
    if (isMapFree()) {
        showIsland(state.islandId == 0 ? currentIsland() : state.islandId);
        return ResetPos(false);
    }
    SetActiveCurrency(state.isCoinActive, state.isDiamondActive, state.isPowerActive, state.isUIMove, state.isCanClick,
                      /*isForcePos=*/!state.isUIMove, state.islandId);
}

void CurrencyUi::LeftPos(const std::vector<CoinType>& types, bool isEnableClick, bool isForcePos) {
    if (isRemoved_) return;
    isLeft = true;
    standAt("Screen_TopLeft", {kLeftPlace.x, isForcePos ? kLeftPlace.y : object()->localPosition().y, 0});
    float x = kStartX;
    for (const CoinType type : types) {
        if (type == CoinType::Diamond) {
            shiftLabel(diamondUiNum, !isEnableClick);
            diamondUiAdd->setActive(isEnableClick);
            setTappable(type, isEnableClick);
        }
        if (type == CoinType::Power) {
            if (!isEnableClick || EnergyMan::getInstance()->getPowerState() == PowerState::NotSetFull) {
                shiftLabel(powerUiTime, !isEnableClick);
                powerUiAdd->setActive(isEnableClick);
            }
            setTappable(type, isEnableClick);
        }
        setLayer(type, "PopupUI2");
        canvasOf(type)->object()->setLocalPosition({x, 0, 0});
        x += kSpacing;
    }
}

void CurrencyUi::ResetPosX() {
    engine::killTweens(kMove);
    isLeft = false;
    showIsland(currentIsland());
    if (removeOffMainPage()) return;
    const bool isCovered = *PopupWindow::PopupWindowBase::openedWindowNums > 0;
    standAt("Screen_Top", {0, isCovered ? kRestY + kOutside : object()->localPosition().y, 0});
    for (const CoinType type : {CoinType::Power, CoinType::CoinType1, CoinType::Diamond}) {
        const ObjectRef counter = canvasOf(type)->object();
        if (Shortcuts::ContainsSavedLocalPositon(counter)) toSavedPlace(counter);
        setLayer(type, "GameUI");
    }
    SetAllActive(true);
}

void CurrencyUi::ResetPos(bool withAni) {
    engine::killTweens(kMove);
    isLeft = false;
    if (removeOffMainPage()) return;
    standAt("Screen_Top", {0, withAni ? object()->localPosition().y + kOutside : kRestY, 0});
    if (withAni) EnterScreen(0.3f);
    for (const CoinType type : {CoinType::Power, CoinType::CoinType1, CoinType::Diamond}) {
        toSavedPlace(canvasOf(type)->object());
        setLayer(type, "GameUI");
    }
    SetAllActive(true);
}

void CurrencyUi::SetAllActive(bool isActive) {
    int order = 0;
    for (const CoinType type : {CoinType::Power, CoinType::CoinType1, CoinType::Diamond}) {
        canvasOf(type)->object()->setActive(isActive);
        canvasOf(type)->setSortingOrder(order++);
    }
    setTappable(CoinType::Diamond, true);
    setTappable(CoinType::Power, true);
    shiftLabel(diamondUiNum, false);
    diamondUiAdd->setActive(true);
}

void CurrencyUi::LeaveScreen(float time, Callback callback) {
    engine::killTweensOf(object());
    if (time > 0) {
        engine::anchorYTo(object(), kRestY + kOutside, time).id(kMove).onComplete(std::move(callback));
        return;
    }
    engine::UiRect& rect = *object()->rect();
    rect.setAnchoredPosition({rect.anchoredPosition().x, kRestY + kOutside});
    if (callback) callback();
}
void CurrencyUi::EnterScreen(float time) {
    engine::killTweensOf(object());
    engine::anchorYTo(object(), kRestY, time).ease(engine::Ease::OutBack).id(kMove);
}
void CurrencyUi::SmallUI(float scale, float posX) {
    panel->setLocalScale(scale);
    panel->setLocalPosition({posX, panel->localPosition().y, 0});
}

// Taps

void CurrencyUi::onGemsTapped() {
    if (TSNative::CanClick("clickDiamondBtn", 0.5f))
        StoreManager::getInstance()->OpenStore(EnterStoreWay::diamondClickAdd, StorePageType::diamond);
}

void CurrencyUi::onEnergyTapped() {
    const auto energy = EnergyMan::getInstance();
    if (!TSNative::CanClick("clickPowerBtn", 0.5f) || energy->isEnergyFull() || energy->isAutoAddEnergyTime()) return;
    BMUtils::getInstance()->BMPowerSource(BMPowerSource::UI);  // the popup reports it
    const auto popup = PopupWindow::PopupWindowFactory::Create<PopupPower>();
    if (!popup) return;
    popup->Show();
    powerUiListener->setEnabled(false);  // until the bar is laid out again, so that it does not open twice
    SoundManager::ExecuteEvent("Common_Button");
}

}
