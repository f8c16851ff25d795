#include "game/worldmap/island/island_item.h"

#include "engine/motion/animator.h"
#include "game/config/config.h"
#include "game/config/map_data_config.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market_icon.h"
#include "game/levelentry/market_unlock_pop.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/reward_npc.h"
#include "game/worldmap/island/round_item.h"
#include "game/worldmap/page/main_scene.h"
#include "game/worldmap/popups/unlock_new_map_pop.h"
#include "game/worldmap/scenery/bg_item.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {

template <class T, class Test>
Ref<T> findFirst(const std::vector<Ref<T>>& all, Test fits) {
    const auto found = std::ranges::find_if(all, [&](const Ref<T>& one) { return fits(*one); });
    return found == all.end() ? nullptr : *found;
}

void leaveFor(int island) {
    InputManager::SetTouchEnable(false);
    IslandMan::Move2OtherIsland(island, EnterMainSceneReason::islandChange);
}

IslandMan::Recommendation recommend(const MapDataConfig& map, bool ignoreMapCompare) {
    const auto islands = IslandMan::getInstance();
    if (ignoreMapCompare || islands->getHighestMapId() == map.mapId)
        return islands->getRecommendedResult(map, {.ignoreIslandAndRound = ignoreMapCompare});
    if (FragmentMan::getInstance()->hasCollectedAllOfIsland(islands->getCurrentIslandID()))
        return {.level = islands->getPassedIslandRecommendedResult(map)};
    return {};
}

}

void IslandItem::fields(engine::Fields& f) {
    Component::fields(f);
    f("bgs", bgs)("maps", maps)("rounds", rounds)("levels", levels)("levelPrefab", levelPrefab)("_npc", _npc);
    f("nextIsland", nextIsland)("nextIslandIndex", nextIslandIndex);
    f("previouIsland", previouIsland)("previouIslandIndex", previouIslandIndex)("currentIndex", currentIndex);
}

void IslandItem::onEnable() { subscribe({on<ROUND_REFRESHED>(this, &IslandItem::OnRoundChanged)}); }
void IslandItem::onDisable() { unsubscribe({on<ROUND_REFRESHED>(this, &IslandItem::OnRoundChanged)}); }

void IslandItem::Init(const std::shared_ptr<IslandConfig>& islandConfig) {
    config = islandConfig;
    StorageMan::getInstance()->AddIslandEnterCount(currentIndex);
    StorageMan::getInstance()->AddIslandEnterVersionCount(currentIndex);
    for (MapMarketConfig& market : MapmarketController::getInstance()->IslandMarket.mapMarkets)
        for (const auto& icon : maps) {
            if (icon->name() != "market_" + market.mapID) continue;
            icon->island = this;
            icon->Data(&market);
        }
    for (const auto& round : rounds) {
        round->tableData = RoundsMan::getInstance()->getRoundConfig(round->roundIndex);
        round->GenerateLevels(this, false);
    }
    for (const auto& icon : maps) icon->RefreshItems();
    bindArrow(nextIsland, &IslandItem::Move2NextIsland);
    bindArrow(previouIsland, &IslandItem::Move2PreviouIsland);
}

// Lookups

Ref<MapMarketItemView> IslandItem::GetMap(const std::string& mapid) const {
    return findFirst(maps, [&](const MapMarketItemView& icon) { return icon.Data() && icon.Data()->mapID == mapid; });
}

Ref<RoundItem> IslandItem::GetRound(int index) const {
    return findFirst(rounds, [&](const RoundItem& round) { return round.roundIndex == index; });
}

Ref<LevelItem> IslandItem::GetLevel(const std::shared_ptr<LevelConfig>& level) const {
    return level ? GetLevel(level->displayId) : nullptr;
}

Ref<LevelItem> IslandItem::GetLevel(int displayId) const {
    return findFirst(levels,
                     [&](const LevelItem& slot) { return slot.Level() && slot.Level()->displayId == displayId; });
}

Ref<LevelItem> IslandItem::GetLevelByName(const std::string& name) const {
    return findFirst(levels, [&](const LevelItem& slot) { return slot.name() == name; });
}

// Other islands

void IslandItem::bindArrow(const ObjectRef& arrow, void (IslandItem::*move)()) {
    if (!arrow) return;
    arrow->setActive(Config::enableEnterIsland2);
    GameUtil::ClearClick(arrow);
    const auto onClick = [this, arrow, move](auto&) {
        if (const auto animator = arrow->getInChildren<engine::Animator>()) animator->setTrigger("click");
        engine::delay(0.5, this, [this, move] { (this->*move)(); });
    };
    GameUtil::AddVestaButtonClickEvent(arrow, onClick, true, "Common_Button", false);
}

void IslandItem::Move2NextIsland() {
    if (RoundItem::isBoxOpened(rounds.back()->roundIndex)) return leaveFor(nextIslandIndex);
    if (const auto popup = PopupWindowFactory::Create<UnlockNewMapPop>(true)) popup->Init(this);
}

void IslandItem::Move2PreviouIsland() {
    if (IslandMan::getInstance()->getMaxIslandId() >= previouIslandIndex) leaveFor(previouIslandIndex);
}

// A new round

void IslandItem::OnRoundChanged(int mapId) {
    if (mapId == 0) return generateLevels([this] { engine::delay(1, this, touchOn); });
    const auto market = GetMap(engine::toText(mapId));
    const auto page = MainScene::current();
    if (!market || !page) return touchOn();
    InputManager::SetTouchEnable(false);
    market->wasteland->setActive(false);
    page->Move2Target(market->object()->position(), 0.5f, [this, market] { startRoutine(celebrateMap(market)); });
}

engine::Routine IslandItem::celebrateMap(Ref<MapMarketItemView> market) {
    co_await engine::seconds(1);
    co_await engine::seconds(market->PlayUnlock());
    const auto goOn = [this] {
        InputManager::SetTouchEnable(false);
        RoundsMan::getInstance()->runAfterUnlock();
        engine::delay(0.2, this, [this] { generateLevels([this] { focusNewestLevel(); }); });
    };
    if (const auto popup = PopupWindowFactory::Create<MarketUnlockPop>()) {
        popup->Init(market->Data(), market, true);
        popup->OnClose.connect(this, goOn);
        touchOn();
    } else {
        goOn();
    }
}

void IslandItem::generateLevels(Callback then) {
    FragmentMan::getInstance()->updateFragmentCount();
    const auto round = GetRound(RoundsMan::getInstance()->getCurrentRoundId());
    if (!round) return touchOn();
    round->GenerateLevels(this, true);
    engine::delay(std::max(int(round->levels.size()) - 1, 0) * 0.3, this, std::move(then));
}

void IslandItem::focusNewestLevel() {
    const auto newest = GameWorld::getInstance()->newestLevel;
    if (!newest) return touchOn();
    const auto open = [this, newest] {
        for (const auto& icon : maps) {
            icon->Init(icon->Data());
            icon->RefreshItems();
        }
        MainScene::OpenLevelStartView(newest, true);
    };
    if (const auto slot = GetLevelByName(engine::toText(newest->displayId)))
        MainScene::current()->Move2Target(slot->object()->position(), 0.1f, open);
    else
        open();
}

bool IslandItem::tryShowRecommendResult(const MapDataConfig& mapDataConfig, bool ignoreMapCompare) {
    const auto page = MainScene::current();
    const IslandMan::Recommendation result = recommend(mapDataConfig, ignoreMapCompare);
    if (result.level) {
        MainScene::LeadToLevel(result.level);
        return true;
    }
    if (!result.tag.empty()) dispatch<ISLAND_CHECK_KILL>();
    if (result.tag == "new-round") {
        const std::string last = RoundsMan::getInstance()->getCurrentRoundConfig()->getLastLevel();
        page->Move2Level(mapDataConfig.getLevelConfig(last), 0.2f);
    } else if (result.tag == "new-world") {
        IslandMan::Move2OtherIsland(IslandMan::getInstance()->getMaxIslandId(), EnterMainSceneReason::islandChange);
    }
    return false;
}

}
