#include "tests/support/test_island.h"

#include "game/config/map_data_config.h"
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
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/test_offers.h"

using namespace zr;

void TestIsland::storeWin(const std::string& levelId) {
    const std::string map = engine::toText(Util::convertToMapId(levelId));
    storage().getMapUpgradeData(map, false);  // the first level of a map makes its record
    storage().setLevelResultForMapUpgradeData(map, Util::toId(levelId), true);
    GameWorld::getInstance()->LastEnterLevel(IslandMan::getInstance()->getLevelConfig(Util::toId(levelId)));
}

std::function<void()> TestIsland::wonUpTo(int slots) {
    return [slots] {
        const auto config = ConfigMan::getInstance();
        config->_Initialize();
        config->loadIslandLevelConfigsByIslands(config->isLandList);
        storage().initFromJson();
        test_offers::endOfferChains();
        for (const auto& first : IslandMan::getInstance()->getTotalLevelList("1")) {
            if (first->displayId > slots) break;
            const auto round = RoundsMan::getInstance()->getRoundConfig(first->levelId);
            if (const int id = Util::toId(round->id); id > storage().maxUnlockRoundId) {
                PlayerPrefsEx::SetInt(engine::concat("round", id - 1, "Unlock"), 1);
                storage().setMaxUnlockRoundId(id);
                storage().updateMapUnlockOrderForUpgradeData(round->mapId);
            }
            if (first->displayId >= 4) MapmarketController::getInstance()->UnlockMap(round->mapId);
            for (const auto& star : first->getSubLevels())
                if (star->isMustPlay()) storeWin(star->levelId);
        }
        FragmentMan::getInstance()->updateFragmentCount();
    };
}

TestIsland::TestIsland(TestGame& game) : game_(game) { closePopups(); }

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

void TestIsland::returnFromWin(const std::string& levelId) {
    storeWin(levelId);
    const auto level = IslandMan::getInstance()->getLevelConfig(Util::toId(levelId));
    if (level->unlockFragment > 0) FragmentMan::getInstance()->collectingLevel = levelId;
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::success;
    const Ref<MainScene> old = MainScene::current();
    LoadingScene::GotoScene("Main");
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
