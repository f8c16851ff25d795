#include "game/worldmap/island/round_item.h"

#include "game/config/config.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/input_manager.h"
#include "game/levelentry/market.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/ui/dialogs/reward_popups.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/level_view.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

constexpr float kKeyFlightSeconds = 1.5f, kNoFlightSeconds = 0.1f;

std::string unlockKey(int roundId) { return engine::concat("round", roundId, "Unlock"); }

void popUp(LevelItem& slot) {
    const auto level = slot.Level();
    slot.TryUnlock(0);
    if (LevelHelper::isLevelOpen(level->levelId) || LevelHelper::isLevelPass(level->levelId)) return;
    slot.object()->setLocalScale(0);
    engine::scaleTo(slot.object(), 1, 0.5);
    if (LevelHelper::isNextRoundFirstLevel(level->levelId)) return;
    slot.playloadunlockPar = true;
    slot.Level(level);
}

void payGems(int gems) {
    (*CommonUI::Instance)->AddDiamond(gems, /*fromPos=*/{}, /*needAnim=*/true, /*callback=*/{}, /*onlyAni=*/false);
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), CoinType::Diamond,
                                           ResourcesFromType::get_lvbox, gems);
    BrightmoorHelper::Track(GameWorld::BMgetDiamond,
                            {2, gems, GameDataManager::GetCoinNumberActual(CoinType::Diamond)});
}

void unlockMap(const std::string& mapId, const std::string& finishedMapId) {
    const auto markets = MapmarketController::getInstance();
    markets->UnlockMap(mapId);
    storage().upgradeData.addMapUnlock(Util::toId(mapId));
    StorageMan::getInstance()->saveUpgradeDataToLocal();
    if (const int kitchen = DunlinTrackHelper::GetTovKitchenId(finishedMapId); kitchen > 0)
        AdJustHelper::ShopPassLv(kitchen);
    if (MapMarketConfig* market = markets->IslandMarket.GetConfig(mapId)) market->GiveReward();
}

}

bool RoundItem::isBoxOpened(int roundId) { return PlayerPrefsEx::GetInt(unlockKey(roundId)) == 1; }

void RoundItem::GenerateLevels(const Ref<IslandItem>& owner, bool withAni) {
    island = owner;
    const auto rounds = RoundsMan::getInstance();
    const int current = rounds->getCurrentRoundId();
    levelIds = rounds->GetLevelByRound(roundIndex);
    if (roundIndex > current || levelIds.empty()) return;

    levels.clear();
    for (const std::string& id : std::span(levelIds).first(levelIds.size() - 1)) {
        const auto slot = fillSlot(id);
        if (!slot) continue;
        levels.push_back(slot);
        if (withAni) popUp(*slot);
    }
    if (roundIndex != current || isBoxOpened(current)) return;
    fragmentItem = fillSlot(levelIds.back());
    if (fragmentItem) storage().setToClaimRoundId(engine::toText(current));
}

Ref<LevelItem> RoundItem::fillSlot(const std::string& levelId) {
    const auto level = levelId.empty() ? nullptr : IslandMan::getInstance()->getLevelConfig(Util::toId(levelId));
    const auto slot = level ? island->GetLevelByName(engine::toText(level->displayId)) : nullptr;
    if (!slot) return nullptr;
    slot->round = this;
    slot->prefab = island->levelPrefab;
    slot->object()->setActive(true);  // as the box of the round before, it has hidden itself when that was opened
    slot->Level(level);
    return slot;
}

Ref<LevelItem> RoundItem::GetNext(const Ref<LevelItem>& item) const {
    auto found = std::ranges::find(levels, item);
    return found == levels.end() || ++found == levels.end() ? nullptr : *found;
}

bool RoundItem::IsAllPassOne() const {
    return std::ranges::all_of(
        levels, [](const Ref<LevelItem>& slot) { return LevelHelper::getLevelProgress(slot->Level()->levelId) > 0; });
}

float RoundItem::PlayUnlockNewLevel(const Ref<LevelItem>& item) {
    if (!item || !item->levelView) return kNoFlightSeconds;
    item->levelView->SetNdCard(false);
    FragmentMan::getInstance()->collectingLevel.clear();
    const auto landed = [next = GetNext(item)] {
        SoundManager::ExecuteEvent("Common_KeyFly");
        FragmentMan::getInstance()->updateFragmentCount();
        if (next) next->TryUnlock(0);
    };
    if (!fragmentItem) {
        landed();
        return kNoFlightSeconds;
    }
    GameUtil::PlayObjFlyAni(item->levelView->m_ndCard, island->object(), fragmentItem->object()->position(),
                            {0.4f, 0.4f, 0.4f}, kKeyFlightSeconds, landed);
    return kKeyFlightSeconds;
}

// The box

void RoundItem::PlayunlockFragmrent() {
    if (!fragmentItem || std::exchange(isOpening_, true)) return;
    SoundManager::ExecuteEvent("Common_Button");
    SoundManager::ExecuteEvent("Common_MainBox");
    if (fragmentItem->levelView) fragmentItem->levelView->PlayQT();
    InputManager::SetTouchEnable(false);
    engine::delay(0.15, this, [this] { showReward(); });
}

void RoundItem::showReward() {
    InputManager::SetTouchEnable(true);
    const int gems = RoundsMan::getInstance()->getDiamondSum();
    const auto claim = [] {
        InputManager::SetTouchEnable(false);
        RoundsMan::getInstance()->claimBox();
        return 0.f;
    };
    const auto popup = PopupWindow::PopupWindowFactory::Create<CongratulationGet>();
    if (!popup) {
        claim();
        return unlockRound(gems);
    }
    popup->Init(popup->_image->sprite(), gems, claim);
    popup->OnClose.connect(this, [this, gems] { unlockRound(gems); });
}

void RoundItem::unlockRound(int gems) {
    payGems(gems);
    fragmentItem = nullptr;
    const auto rounds = RoundsMan::getInstance();
    const auto current = rounds->getCurrentRoundConfig(), next = rounds->getNextRoundConfig();
    const bool worldGoesOn = next && Util::toId(next->mapId) < Config::maxMapIndex;
    const bool staysOnIsland = worldGoesOn && next->islandId == current->islandId;
    const bool opensMap = staysOnIsland && next->mapId != current->mapId;
    if (opensMap) unlockMap(next->mapId, current->mapId);
    PlayerPrefsEx::SetInt(unlockKey(rounds->getCurrentRoundId()), 1);

    if (!worldGoesOn) return InputManager::SetTouchEnable(true);
    if (!staysOnIsland) return island->GuidNextIsland();
    storage().setMaxUnlockRoundId(Util::toId(next->id));
    dispatch<ROUND_REFRESHED>(opensMap ? Util::toId(next->mapId) : 0);
    if (!opensMap) engine::delay(0.6, this, [] { RoundsMan::getInstance()->runAfterUnlock(); });
    engine::delay(2, this, [] { (*MainScene::OnGuidFinished)(); });
}

}
