/*
 * Puts a player's progress at a chosen point by writing the saved state directly, then drives the
 * main page with taps and jumps of the clock. The static functions that store wins and lessons
 * need no page. wonUpTo and justWon only return closures: nothing is written until the closure
 * runs, and wonUpTo builds on the state that justWon leaves behind. The methods that look at slots
 * or tap them go through the current MainScene, so they need the main page to be there. Stored
 * wins do not refresh that page; returnFromWin and enterAgain load the scene anew.
 */
#include "tests/support/island/test_island.h"

#include "game/config/map_data_config.h"
#include "game/config/tables/reward_rows.h"
#include "game/foundation/input/input_manager.h"
#include "game/levelentry/market.h"
#include "game/shell/loading_scene.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/services/test_offers.h"

using namespace zr;

namespace {

// Leaves LastEnterLevel alone, so unlockBoosts can store many wins without moving the player's
// last level.
void storeResult(const std::string& levelId) {
    const std::string map = engine::toText(Util::convertToMapId(levelId));
    storage().getMapUpgradeData(map, false);  // the first level of a map makes its record
    storage().setLevelResultForMapUpgradeData(map, Util::toId(levelId), true);
}

// Goes through storeWin, so LastEnterLevel ends up on the last must-play star, or stays where it
// was if the slot has none.
void winKeyOf(const LevelConfig& slot) {
    for (const auto& star : slot.getSubLevels())
        if (star->isMustPlay()) TestIsland::storeWin(star->levelId);
}

}

void TestIsland::storeWin(const std::string& levelId) {
    storeResult(levelId);
    GameWorld::getInstance()->LastEnterLevel(IslandMan::getInstance()->getLevelConfig(Util::toId(levelId)));
}

// The comparison is strict: the lesson of `beforeSlot` itself is still to come. With 8, the steps
// of slots 1, 2, 4 and 7 are saved, but SUPER_COOK_BOOST of slot 8 is not.
void TestIsland::finishMapLessons(int beforeSlot) {
    using enum GuiderStep;
    constexpr std::pair<int, GuiderStep> lessons[] = {
        {1, CHOOSE_LEVEL},         {2, OPEN_FRAGMENT_1},           {4, UPGRADE_FOOD},
        {7, OPEN_FRAGMENT_2},      {8, SUPER_COOK_BOOST},          {11, LEVEL_KEY_GET},
        {13, INSTANCE_COOK_BOOST}, {17, DOUBLE_PROFIT_BOOST},      {20, AUTO_SERVE_BOOST},
        {24, NEW_TASK_GUIDE},      {27, BOOSTS_COMBO_DELAY_GUIDE}, {32, PUDDING_BOOST}};
    for (const auto& [slot, step] : lessons)
        if (slot < beforeSlot) GuiderMan::getInstance()->saveStep(step);
    // These two lessons are remembered as preferences and not as guider steps, so they stand
    // outside the table but follow the same strict rule.
    if (beforeSlot > 5) PlayerPrefsEx::SetInt("boostGiveSECOND_CHANCE", 1);
    if (beforeSlot > 24) PlayerPrefsEx::SetInt("NewTaskItemControllerGuider", 1);
}

// Rows whose unlock level does not read as a positive number are skipped, as there is no win to
// store for them.
void TestIsland::unlockBoosts() {
    for (const auto* row : BoostsConfigTemplateByte::Lis())
        if (Util::toId(row->unlockLevel) > 0) storeResult(row->unlockLevel);
    finishMapLessons();
}

std::function<void()> TestIsland::wonUpTo(int slots) {
    return [slots] {
        using enum GuiderStep;
        justWon(slots)();
        // justWon stores the first star of the last slot last, so LastEnterLevel still points at
        // that slot here. With no slots won, the check on `slots` keeps a leftover level from
        // being given its keys.
        if (const auto last = GameWorld::getInstance()->LastEnterLevel(); last && slots > 0) winKeyOf(*last);
        // Counted again, because the keys just won came after the count in justWon.
        FragmentMan::getInstance()->updateFragmentCount();
        finishMapLessons(slots + 1);
        // These steps are saved whatever the slot. After wonUpTo(3), for example, the table alone
        // would leave OPEN_FRAGMENT_2 and LEVEL_KEY_GET open.
        for (const GuiderStep step : {CHOOSE_LEVEL, OPEN_FRAGMENT_1, OPEN_FRAGMENT_2, LEVEL_KEY_GET})
            GuiderMan::getInstance()->saveStep(step);
    };
}

std::function<void()> TestIsland::justWon(int slots) {
    return [slots] {
        const auto config = ConfigMan::getInstance();
        config->_Initialize();
        config->loadIslandLevelConfigsByIslands(config->isLandList);
        storage().initFromJson();
        test_offers::endOfferChains();
        // The slots of both islands form one list. The loop stops at the first number above
        // `slots`, so it relies on the list being in rising order.
        auto firstStars = IslandMan::getInstance()->getTotalLevelList("1");
        std::ranges::copy(IslandMan::getInstance()->getTotalLevelList("2"), std::back_inserter(firstStars));
        for (const auto& first : firstStars) {
            if (first->displayId > slots) break;
            const auto round = RoundsMan::getInstance()->getRoundConfig(first->levelId);
            IslandMan::getInstance()->setCurrentIslandID(Util::toId(round->islandId));
            // Rounds only ever move up: several slots of one round unlock it once. Reaching round
            // 3 with 2 as the highest sets "round2Unlock" and makes 3 the new highest.
            if (const int id = Util::toId(round->id); id > storage().maxUnlockRoundId) {
                PlayerPrefsEx::SetInt(engine::concat("round", id - 1, "Unlock"), 1);
                storage().setMaxUnlockRoundId(id);
                storage().updateMapUnlockOrderForUpgradeData(round->mapId);
            }
            if (first->displayId >= 4) MapmarketController::getInstance()->UnlockMap(round->mapId);
            storeWin(first->levelId);
            // The last slot is left without its keys, which also keeps LastEnterLevel on its first
            // star for wonUpTo.
            if (first->displayId < slots) winKeyOf(*first);
        }
        FragmentMan::getInstance()->updateFragmentCount();
        finishMapLessons(slots);
    };
}

TestIsland::TestIsland(TestGame& game) : game_(game) { closePopups(); }

// A box is looked for before the level number, so a slot that shows its box reports nothing of the
// level. Each active child of the star node adds its own name.
std::string TestIsland::face(int number) {
    const Ref<LevelView> view = slot(number).levelView;
    if (!view || !view->object()->isActive()) return "";
    if (view->m_fragment->activeSelf()) return "box " + view->m_fragCount->text();
    if (!view->m_level->activeSelf()) return "";
    std::string text = view->m_num->text() + " " + view->m_color->spriteName();
    for (const ObjectRef& stars : view->m_star->children())
        if (stars->activeSelf()) text += " stars:" + stars->name();
    return view->m_ndCard->activeSelf() ? text + " key" : text;
}

void TestIsland::lookAt(int number) {
    page().Move2Target(slot(number).object()->position(), 0);
    game_.advance(0.1);
}

void TestIsland::tapSlot(int number) {
    lookAt(number);
    game_.engine().tap(slot(number).object());
}

void TestIsland::waitFor(const std::string& popup) {
    game_.until([&] { return TestGame::isOpen(popup); }, 10);
}

// Popups can come one after another, so one clear moment is not enough: three checks in a row, a
// second apart, must find no popup and touch enabled. Either of the two sets the count back to 0,
// but only a popup is answered with back. After 60 tries the loop ends in any case.
void TestIsland::closePopups() {
    for (int quietSeconds = 0, tries = 0; quietSeconds < 3 && tries < 60; ++tries) {
        const bool isCovered = bool(PopupWindow::PopupWindowBase::getTopWindow());
        if (isCovered) game_.back();
        quietSeconds = isCovered || !InputManager::GetTouchEnable() ? 0 : quietSeconds + 1;
        game_.advance(1);
    }
}

void TestIsland::enterAgain() {
    LoadingScene::GotoScene("Main");
    game_.advance(0.5);
    game_.waitForPage();
}

// The win, the fragment to collect and the reason for entering are all set before the scene
// changes, so that they are in place when the new page arrives.
void TestIsland::returnFromWin(const std::string& levelId) {
    storeWin(levelId);
    const auto level = IslandMan::getInstance()->getLevelConfig(Util::toId(levelId));
    if (level->unlockFragment > 0) FragmentMan::getInstance()->collectingLevel = levelId;
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::success;
    const Ref<MainScene> old = MainScene::current();
    LoadingScene::GotoScene("Main");
    // First the old page has to be gone. Otherwise MainScene::current() in the wait below could
    // still be the page that is being left.
    game_.until([&] { return !old; }, 5);
    *PBase::s_lastGameNumber = PageNumber::P001;
    game_.until([] { return MainScene::current() && !*LoadingScene::IsLoading; }, 15);
}

void TestIsland::openBox(int number) {
    tapSlot(number);
    waitFor("CongratulationGet");
    game_.tap("frame/confirm");
    game_.advance(1);
    game_.expectIdle();
}
