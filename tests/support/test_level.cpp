#include "tests/support/test_level.h"

#include "engine/draw/camera.h"
#include "game/config/map_data_config.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/test_cook.h"
#include "tests/support/test_offers.h"

using namespace zr;
using PopupWindow::PopupWindowBase;

namespace {

constexpr engine::Seconds kLongestLevel = 600;
constexpr engine::Seconds kGlance = 0.2;  // between two looks at a kitchen in which nothing is to do

bool isAnyPopupOpen() {
    const auto top = PopupWindowBase::getTopWindow();
    return top && top->GetState() == PopupWindowBase::WindowState::ShowComplete;
}

}

TestLevel::TestLevel(TestGame& game) : game_(game) { waitForPlay(); }

std::function<void()> TestLevel::reach(int levelId) {
    return [levelId] {
        const int map = levelId / 1000;
        ConfigMan::getInstance()->_Initialize();
        storage().initFromJson();
        test_offers::endOfferChains();
        storage().getMapUpgradeData(engine::toText(map), false);
        for (int id = map * 1000; id < levelId; ++id)
            if (IslandMan::getInstance()->getLevelConfig(id))
                storage().setLevelResultForMapUpgradeData(engine::toText(map), id, true);
    };
}

GameFSM& TestLevel::fsm() {
    if (!GameMan::getInstance()->fsm) throw std::runtime_error("no level is running");
    return *GameMan::getInstance()->fsm;
}
CookingTaskController& TestLevel::hud() { return *fsm().map->getGameStatusController(); }
bool TestLevel::isPlaying() {
    return GameMan::getInstance()->fsm && fsm().isInState("InGameState") && !Timer::getInstance()->getPaused();
}

void TestLevel::waitForPlay() {
    game_.until([] { return TestGame::isIdle() && isPlaying(); }, 15);
}
void TestLevel::waitForOrders(int count) {
    game_.until([&] { return int(customers().getWaitingCustomers().size()) >= count; }, 60);
}

void TestLevel::tapArea(int areaId) {
    const engine::Vec3 middle = fsm().map->findAreaById(areaId)->view().getCollisionCenterPosition();
    game_.engine().tap(engine::Camera::main()->worldToScreen(middle));
}

void TestLevel::cookUntil(const std::function<bool()>& condition, engine::Seconds pace) {
    const TestCook cook(fsm(), pace);
    double nextLook = 0;
    auto play = [&] {
        if (condition() || !fsm().isInState("InGameState")) return true;
        const double now = Timer::getInstance()->elapsedTime() / 1000;
        if (now < nextLook || !isPlaying()) return false;
        const auto tap = cook.nextTap();
        nextLook = now + (tap ? pace * tap->times : kGlance);
        if (tap && tap->shortcut)
            game_.engine().tap(tap->shortcut);
        else
            for (int i = 0; tap && i < tap->times; ++i) tapArea(tap->areaId);
        return false;
    };
    game_.until(play, kLongestLevel);
}

void TestLevel::win() {
    cookUntil([] { return false; });
    game_.until([] { return TestGame::isOpen("PopupBillWin") || TestGame::isOpen("PopupBillWinActivity"); }, 15);
}

void TestLevel::letRunOut() {
    game_.until([] { return !fsm().isInState("InGameState") && isAnyPopupOpen(); }, kLongestLevel);
}

void TestLevel::lose() {
    letRunOut();
    for (int offers = 0; offers < 4 && !TestGame::isOpen("PopupLevelLost"); ++offers) {
        const auto offer = PopupWindowBase::getTopWindow();
        game_.back();
        game_.until([&] { return !offer && isAnyPopupOpen(); }, 15);
    }
    EXPECT_TRUE(TestGame::isOpen("PopupLevelLost"));
}
