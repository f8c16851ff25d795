#include "game/levelentry/market_icon.h"

#include "engine/draw/particles.h"
#include "engine/draw/skeleton.h"
#include "game/config/config.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/levelentry/market_unlock_pop.h"
#include "game/services/analytics/bm_utils.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/global_config.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/round_item.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {
constexpr float kUnlockSeconds = 3, kFadeSeconds = 0.5f;
}

void MapMarketItemView::fields(engine::Fields& f) {
    Component::fields(f);
    f("wasteland", wasteland)("build", build)("maxLevel", maxLevel);
    f("resunlock", resunlock)("resunlockFollower", resunlockFollower)("unlockPlayPos", unlockPlayPos);
}

void MapMarketItemView::onEnable() {
    subscribe({on<FRAGMENT_REFRESHED>(this, &MapMarketItemView::onFragmentRefreshed)});
}

void MapMarketItemView::onDisable() {
    unsubscribe({on<FRAGMENT_REFRESHED>(this, &MapMarketItemView::onFragmentRefreshed)});
    stopWatchingItems();
}

void MapMarketItemView::stopWatchingItems() {
    if (!_data || !markets_) return;
    for (MapMarketItemData& item : _data->items)
        item.OnLevelChanged.remove({this, &MapMarketItemView::onItemLevelChanged});
}

void MapMarketItemView::Data(MapMarketConfig* market) {
    stopWatchingItems();
    _data = market;
    markets_ = MapmarketController::getInstance();
    if (!market) return;
    for (MapMarketItemData& item : market->items)
        item.OnLevelChanged.add({this, &MapMarketItemView::onItemLevelChanged});
    Init(market);
}

void MapMarketItemView::Init(MapMarketConfig* market) {
    if (!market) return;
    rewardData = market->GetRewardData();
    const int mapId = Util::toId(market->mapID);
    const bool showsSite = !market->IsUnlock() && mapId != GlobalConfig::firstMapID &&
                           GuiderMan::getInstance()->isFinished(GuiderStep::UPGRADE_FOOD);
    wasteland->setActive(showsSite);
    if (showsSite) showKeyCount();
    if (market->IsUnlock()) showBuilding();
    if (mapId >= Config::maxMapIndex)
        for (const ObjectRef& form : {wasteland, build, maxLevel}) form->setActive(false);

    bind(wasteland, &MapMarketItemView::openUnlockPopup);
    bind(build, &MapMarketItemView::openMarket);
    bind(maxLevel, &MapMarketItemView::openMarket);
}

void MapMarketItemView::bind(const ObjectRef& form, void (MapMarketItemView::*open)()) {
    GameUtil::ClearClick(form);  // every new map fills all icons again
    GameUtil::AddVestaButtonClickEvent(form, [this, open](auto&) { (this->*open)(); });
}

void MapMarketItemView::showBuilding() {
    if (!_data) return;
    const bool isComplete = _data->IsAllMaxLevel();
    maxLevel->setActive(isComplete);
    build->setActive(!isComplete);
}

void MapMarketItemView::showKeyCount() {
    if (!_data) return;
    const auto keys = FragmentMan::getInstance();
    wasteland->findDeep("num")->get<engine::Text>()->setText(
        engine::concat(keys->getGrandTotalFragmentCount(), "/", keys->getTotalFragmentCount(Util::toId(_data->mapID))));
}

void MapMarketItemView::RefreshItems() {
    if (!island || !_data) return;
    RoundItems.clear();
    levels.clear();
    for (const auto& round : island->rounds) {
        if (!round->tableData || round->tableData->mapId != _data->mapID) continue;
        RoundItems.push_back(round);
        levels.insert(levels.end(), round->levels.begin(), round->levels.end());
    }
}

float MapMarketItemView::PlayUnlock() {
    wasteland->setActive(false);
    const ObjectRef figure = resunlock->object();
    for (const ObjectRef& part : {figure, resunlockFollower}) {
        part->setParent(unlockPlayPos);
        part->setActive(true);
    }
    figure->setLocalScale(50);
    figure->setLocalPosition({});
    resunlock->set(0, "aniCelebrate", false);
    const auto shine = GameUtil::playEffect("Particles/Partical_Prefab/P001_Chef/bill_win", unlockPlayPos, "Game", 72);
    if (shine)
        for (const auto& light : shine->getAllInChildren<engine::ParticleSystem>())
            engine::alphaTo(light, 0, kFadeSeconds).delay(kUnlockSeconds - kFadeSeconds);
    engine::delay(kUnlockSeconds, this, [this, figure, shine] {
        if (shine) engine::destroy(shine);  // it would go on for ever, and before the building
        figure->setActive(false);
        resunlockFollower->setActive(false);
        build->setActive(true);
    });
    return kUnlockSeconds;
}

void MapMarketItemView::OnClick() {
    if (!_data) return;
    if (_data->IsUnlock())
        openMarket();
    else
        openUnlockPopup();
}

void MapMarketItemView::openMarket() {
    const auto page = PopupWindowFactory::Create<MarketUIView>("", engine::find("PopupUI0"));
    if (!page) return;
    BMUtils::getInstance()->BMUpgradeEnterType(BMUpgradeEnterType::mainSceneClickEnter);
    page->Data(_data);
}

void MapMarketItemView::openUnlockPopup() {
    if (rewardData.empty()) return;
    if (const auto popup = PopupWindowFactory::Create<MarketUnlockPop>()) popup->Init(_data, this, false);
}

}
