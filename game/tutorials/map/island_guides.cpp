/*
 * Plays the island map's lessons: a check decides whether its step is due, then a spotlight is put
 * on a slot, button or icon and one tap is awaited. A check whose step is not due calls its
 * NextStep to move the arrival chain on; a lesson that starts ends the chain instead. Touch input
 * and the current step in GuiderMan are shared by all of them. Touch is off while a lesson
 * prepares, and awaitTap or putOffLesson turns it on again, so a new path through a lesson has to
 * reach one of the two or hand over to something that does.
 */
#include "game/config/config.h"
#include "game/config/level_config.h"
#include "game/config/world_config.h"
#include "game/foundation/input/input_manager.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/begin/level_begin_stars_controller.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/levelentry/market_icon.h"
#include "game/state/economy/energy_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/map/spotlight.h"
#include "game/ui/hud/currency_ui.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/level_view.h"
#include "game/worldmap/island/round_item.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

using enum GuiderStep;
using Guide = Ref<UserGuidPopup>;

// For analytics
constexpr int kStartReport = 601, kFirstBoxReport = 11, kUpgradeReport = 12, kSecondBoxReport = 21;
constexpr int kKeySlotReport = 31, kKeyStarReport = 32, kArrowReport = 81, kCoinReport = 82;

constexpr int kKeySlot = 11;  // the first whose key lies on the second star

Ref<GuiderMan> guider() { return GuiderMan::getInstance(); }
// CurrentGuid() reads the running step and CurrentGuid(n) sets it; putOffLesson writes -1 there.
bool isInProgress(GuiderStep step) { return guider()->CurrentGuid() == int(step); }

/// Begins the step and ends the arrival chain when it is unfinished, and either begun before or the player comes from
/// that slot, which is won. Otherwise the chain moves on.
bool begins(IslandItem* island, GuiderStep step, int slot) {
    const NextStep next(island);
    // Both halves are needed: with slot 2, a player who returns from slot 2 without having won it
    // does not start the lesson, nor does one who returns from a won slot 5.
    const auto last = GameWorld::getInstance()->LastEnterLevel();
    const bool comesFromSlot = last && last->displayId == slot && LevelHelper::isLevelPass(last->levelId);
    // A finished step is refused first, so replaying the slot later does not bring its lesson
    // back. A step that is still current starts again from any slot.
    if (guider()->isFinished(step) || !(comesFromSlot || isInProgress(step))) {
        next();
        return false;
    }
    next.end();
    guider()->CurrentGuid(int(step));
    // Stays off until the guide is ready for its tap, so that the player cannot wander off during
    // the waits and camera moves in between.
    InputManager::SetTouchEnable(false);
    return true;
}

// A missing slot gives a null marker, which gives a null guide, so callers need a single test
// before putOffLesson.
ObjectRef markerOf(const Ref<LevelItem>& slot) { return slot ? slot->object()->findDeep("guidPos") : nullptr; }

// Expects touch to be off, as begins leaves it. The step is finished inside the tap, so a guide
// that goes away untapped leaves the lesson to be played again.
void leadToBox(IslandItem* island, GuiderStep step, const std::string& slotName, int report, Spotlight look) {
    look.hand = {{90, 40, 0}};  // off the keys below the box
    reportGuideShown(report);
    const Ref<LevelItem> slot = island->GetLevelByName(slotName);
    const Guide guide = look.onIsland(markerOf(slot));
    if (!guide) return putOffLesson();
    // The slot is not null here, since a null one would have given no guide. The callback keeps
    // its own copies because it runs long after this function has returned.
    awaitTap(guide, island->object(), [=] {
        slot->ItemClick();
        hideGuide(guide);
        guider()->SetFinish(step);
        reportGuideDone(report);
    });
}

// The island is taken by value: a coroutine keeps its parameters in its frame, whereas a reference
// could dangle after the first co_await.
engine::Routine leadToStart(Ref<IslandItem> island) {
    const auto popup = MainScene::OpenLevelStartView(GameWorld::getInstance()->newestLevel, true);
    co_await engine::seconds(0.5);
    reportGuideShown(kStartReport);
    // The popup may have failed to open or been closed during the wait, so it is tested here; a
    // null button ends in putOffLesson.
    const Guide guide = Spotlight{.hand = {{125, 0, 0}}}.onButton(popup ? popup->StartBtn : nullptr);
    if (!guide) co_return putOffLesson();
    awaitTap(guide, island->object(), [=] {
        reportGuideDone(kStartReport);
        if (EnergyMan::getInstance()->isOutOfEnergy()) hideGuide(guide);  // no page switch will take it away
        engine::click(popup->StartBtn);
        guider()->SetFinish(CHOOSE_LEVEL);
    });
}

// Runs for two seconds with touch off, switched off by the tap in leadToMarket. A market view that
// is found takes over from there; without one, putOffLesson gives touch back.
engine::Routine handOverToMarket() {
    co_await engine::seconds(0.5);
    const auto market = engine::findFirst<MarketUIView>();
    co_await engine::seconds(1.5);
    // Tested after the second wait, because the view found earlier may be gone by now.
    if (market)
        market->MarketGuid();
    else
        putOffLesson();
}

// Opens the begin popup for the newest level and points at its upgrade button. A missing newest
// level, level config or popup falls through as null to the one test below.
engine::Routine leadToMarket(Ref<IslandItem> island) {
    const auto newest = GameWorld::getInstance()->newestLevel;
    const auto level = newest ? LevelHelper::getNearestLevelInfo(*newest) : nullptr;
    const auto popup = level ? LevelBeginController::createAndPop(nullptr, false) : nullptr;
    if (!popup) co_return putOffLesson();
    popup->isAutoOpen = true;
    popup->initWithLevelConfig(level, 0, newest->getMapDataConfig());
    co_await engine::seconds(0.5);
    const Guide guide = Spotlight{.text = "New_Tutorial_text_17", .textAt = {0, 100}, .hand = {{166, 0, 0}}}.onButton(
        popup ? popup->UpgradeBtn : nullptr);
    if (!guide) co_return putOffLesson();
    awaitTap(guide, island->object(), [=] {
        engine::click(popup->UpgradeBtn);
        reportGuideDone(kUpgradeReport);
        hideGuide(guide, 0);
        // awaitTap had turned touch on for this tap; it goes off again until the market takes
        // over.
        InputManager::SetTouchEnable(false);
        island->startRoutine(handOverToMarket());
    });
    // Reached only with a guide in place, so a lesson put off above sends no shown report.
    reportGuideShown(kUpgradeReport);
}

/// Shows the star that holds the key, then Start.
engine::Routine explainKeyStar(Ref<IslandItem> island) {
    // The tap on the slot has just asked for the begin popup, which is looked up after this
    // second. Touch is off from that tap until Start can be tapped: 1 + 3 + 0.2, about 4.2
    // seconds.
    co_await engine::seconds(1);
    reportGuideShown(kKeyStarReport);
    const auto popup = engine::findFirst<LevelBeginController>();
    // Index 1 is the second star, the one that holds the key in slot 11.
    const Guide guide = Spotlight{.text = "New_Tutorial_text_502", .textAt = {-222, -72}}.onButton(
        popup ? popup->_LevelBeginStarsController->spStarYellow.at(1) : nullptr);
    if (!guide) co_return putOffLesson();
    guide->_switchGuideTipType(GuideTipType::CirclePng);
    guide->SetFingerPos({140, 0, 0});
    guide->SetArrowVisible(true, true);

    co_await engine::seconds(3);
    // Popup and guide can each disappear during the three seconds. hideGuide accepts a null guide,
    // so one branch covers both cases.
    if (!popup || !guide) {
        hideGuide(guide);
        co_return putOffLesson();
    }
    // The same guide moves on to Start with an empty text instead of a second one being opened. Up
    // to here it had no tap action; awaitTap adds it.
    guide->Init(popup->StartBtn, MASKSHAPE::circle, "", {});
    guide->SetArrowVisible(true, false);
    awaitTap(guide, island->object(), [=] {
        hideGuide(guide);
        engine::click(popup->StartBtn);
        guider()->SetFinish(LEVEL_KEY_GET);
        reportGuideDone(kKeyStarReport);
    });
}

// True when the round after the current one lies on another map and another island, that map's id
// is below the limit, its first level is still shut and the box of this island's last round is
// opened. A next round on the same island makes it false.
bool isNextIslandWaiting(const IslandItem& island) {
    const auto rounds = RoundsMan::getInstance();
    const auto current = rounds->getCurrentRoundConfig(), next = rounds->getNextRoundConfig();
    // The emptiness test has to come before back(), which is undefined on an empty list.
    return current && next && current->mapId != next->mapId && current->islandId != next->islandId &&
           Util::toId(next->mapId) < Config::maxMapIndex && !LevelHelper::isLevelOpen(next->getFirstLevel()) &&
           !island.rounds.empty() && RoundItem::isBoxOpened(island.rounds.back()->roundIndex);
}

void openFirstMap(IslandItem& island) {
    if (island.maps.empty() || !island.maps.front()->Data()) return;
    const std::string mapId = island.maps.front()->Data()->mapID;
    const auto markets = MapmarketController::getInstance();
    // A map without a market entry gives no reward, but the unlocking below still goes on.
    if (MapMarketConfig* market = markets->IslandMarket.GetConfig(mapId)) market->GiveReward();

    const auto next = RoundsMan::getInstance()->getNextRoundConfig();
    // The unlocking is for a next round on this very island: with currentIndex 2, a next round on
    // island "2" is unlocked and one on island "3" ends here.
    if (!next || Util::toId(next->islandId) != island.currentIndex) return;
    storage().setMaxUnlockRoundId(Util::toId(next->id));
    storage().upgradeData.addMapUnlock(Util::toId(next->mapId));
    markets->UnlockMap(next->mapId);
    // Sent after the storage and market changes, so that listeners who read them see the new round
    // and map.
    dispatch<ROUND_REFRESHED>(Util::toId(mapId));
    engine::delay(2, &island, [] { (*MainScene::OnGuidFinished)(); });
}

}

void IslandItem::CheckChooseLevelGuid() {
    if (begins(this, CHOOSE_LEVEL, 1)) startRoutine(leadToStart(this));
}

void IslandItem::CheckOpenFragmentGuid() {
    if (begins(this, OPEN_FRAGMENT_1, 2))
        leadToBox(this, OPEN_FRAGMENT_1, "3", kFirstBoxReport, {.text = "UI_key_guide_desc_1", .textAt = {0, 120}});
}

void IslandItem::CheckOPEN_FRAGMENT_2Guid() {
    // The lesson follows a win in slot 7 and points at the next slot, 8, just as the first box
    // lesson goes from 2 to 3.
    if (begins(this, OPEN_FRAGMENT_2, 7)) leadToBox(this, OPEN_FRAGMENT_2, "8", kSecondBoxReport, {});
}

/// The first restaurant opens its market, whose own tutorial finishes the step.
void IslandItem::CheckUPGRADE_FOODGuid() {
    if (!begins(this, UPGRADE_FOOD, 4)) return;
    CurrencyUi::getInstance()->diamondUiAdd->setActive(false);
    const std::string mapId = engine::toText(GlobalConfig::firstMapID);
    MapmarketController::getInstance()->UnlockMap(mapId);
    // Init runs again on the icon's own data, after UnlockMap, so that the icon can take in the
    // unlocked state.
    if (const auto icon = GetMap(mapId)) icon->Init(icon->Data());
    startRoutine(leadToMarket(this));
}

void IslandItem::CheckLEVEL_KEY_GETGuid() {
    // Slot 11 is both the slot the player comes from and the one pointed at, unlike the box
    // lessons, which point one slot further.
    if (!begins(this, LEVEL_KEY_GET, kKeySlot)) return;
    reportGuideShown(kKeySlotReport);
    const Ref<LevelItem> slot = GetLevelByName(engine::toText(kKeySlot));
    const Guide guide = Spotlight{}.onIsland(markerOf(slot));
    if (!guide) return putOffLesson();
    awaitTap(guide, object(), [this, slot, guide] {
        reportGuideDone(kKeySlotReport);
        slot->ItemClick();
        hideGuide(guide);
        // Off again after the tap, for the waits in explainKeyStar.
        InputManager::SetTouchEnable(false);
        startRoutine(explainKeyStar(this));
    });
}

void IslandItem::CheckNextIslandGuid() {
    const NextStep next(this);
    // Does not use begins, since no single won slot leads here: the state of the rounds decides,
    // or a lesson already under way.
    if (!isInProgress(ISLAND_2) && !isNextIslandWaiting(*this)) return next();
    next.end();
    GuidNextIsland();
}

void IslandItem::GuidNextIsland() {
    // Without an arrow to the next island there is nothing to teach and touch comes on; with one
    // it stays off until the delayed part below ends in awaitTap or putOffLesson.
    InputManager::SetTouchEnable(!nextIsland);
    if (!nextIsland) return;
    // Set before the guide exists, so that CheckNextIslandGuid repeats an interrupted lesson while
    // the step is current.
    guider()->CurrentGuid(int(ISLAND_2));
    reportGuideShown(kArrowReport);
    MainScene::current()->Move2Target(nextIsland->position(), 0);
    engine::delay(0.5, this, [this] {
        const Guide guide = Spotlight{.hand = {{-129, -33, 0}}, .flipsHand = true}.onButton(nextIsland);
        if (!guide) return putOffLesson();
        awaitTap(guide, object(), [this] {
            engine::click(nextIsland);
            reportGuideDone(kArrowReport);
            guider()->SetFinish(ISLAND_2);
        });
    });
}

bool IslandItem::isClosed() const {
    const int mapId = RoundsMan::getInstance()->getFirstMapId(engine::toText(currentIndex));
    const MapMarketConfig* market = MapmarketController::getInstance()->IslandMarket.GetConfig(engine::toText(mapId));
    // Island 1 is never closed. Another island is closed while its market entry is missing or
    // locked, and also as long as the coin lesson is current, even if the market is already
    // unlocked.
    return currentIndex != 1 && (isInProgress(NEW_ISLAND_COIN) || !market || !market->isUnlock);
}

/// A new island shows its own coins, and opens its first restaurant.
void IslandItem::CheackUnlockFirstMap() {
    const NextStep next(this);
    if (!isClosed()) return next();
    next.end();

    const auto bar = CurrencyUi::getInstance();
    bar->ResetPos(false);
    guider()->CurrentGuid(int(NEW_ISLAND_COIN));
    reportGuideShown(kCoinReport);
    const Guide guide =
        Spotlight{.text = "New_Tutorial_text_44", .textAt = {0, 37}}.onMarker(bar->coinIcon->findDeep("circle"));
    // Shared by the tap and by the path without a guide, so the first map is opened either way;
    // hideGuide copes with the null guide.
    const auto tapped = [this, guide] {
        hideGuide(guide);
        reportGuideDone(kCoinReport);
        guider()->SetFinish(NEW_ISLAND_COIN);
        openFirstMap(*this);
    };
    if (!guide) {  // without the lesson the island would stay closed
        InputManager::SetTouchEnable(true);
        return tapped();
    }
    // The hole was placed by the "circle" marker; its mesh is now taken from the icon's parent
    // instead.
    guide->RefreshMesh(bar->coinIcon->parent());
    guide->SetDesScale({1.1f, 1.1f, 1.1f});
    awaitTap(guide, object(), tapped, 0);
}

/// A finger on the box, once it can be opened.
void IslandItem::CheckFragmentGuid() {
    const NextStep next(this);
    // Runs on each arrival that reaches it and neither begins nor finishes a step. The chain moves
    // on after half a second whether or not the finger appears.
    InputManager::SetTouchEnable(false);
    const auto rounds = RoundsMan::getInstance();
    const auto round = GetRound(rounds->getCurrentRoundId());
    const auto box = round && round->fragmentItem ? round->fragmentItem->levelView : nullptr;
    // Reaching the needed count is enough: with 3 fragments required, 3 show the finger and 2 do
    // not. The first round is left out.
    if (box && rounds->getCurrentRoundId() > 1 &&
        FragmentMan::getInstance()->getFragmentCount() >= rounds->getCurrentRoundConfig()->unlockFragmentCount)
        box->SetGuidFiner(true);
    next.after(0.5);
}

}
