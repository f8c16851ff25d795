#include "tests/support/test_level.h"

#include "engine/draw/camera.h"
#include "game/config/map_data_config.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/popup/popup_window_base.h"

using namespace zr;
using PopupWindow::PopupWindowBase;

namespace {

constexpr engine::Seconds kLongestLevel = 600;

bool isAnyPopupOpen() {
    const auto top = PopupWindowBase::getTopWindow();
    return top && top->GetState() == PopupWindowBase::WindowState::ShowComplete;
}

/// The food itself and all that goes into it.
std::set<int> partsOf(int food) {
    std::set<int> parts{food};
    for (const std::string& part : TestLevel::fsm().foodMan->getMakeProcedureForFood(engine::toText(food)))
        parts.insert(engine::parseInt(part));
    return parts;
}

/// What is ordered, and what the kitchen has done about it so far.
struct Plan {
    std::set<int> missing;          // parts of the most urgent dish that lie on no tray
    std::map<int, int> stillToFry;  // by part

    Plan() {
        auto waiting = TestLevel::customers().getWaitingCustomers();
        std::ranges::stable_sort(waiting, {}, [](const auto& customer) { return customer->_curPatience; });
        for (const auto& customer : waiting)
            for (const int dish : customer->_foodList) {
                const std::set<int> parts = partsOf(dish);
                if (missing.empty() && parts.size() > 1) missing = parts;
                for (const int part : parts) ++stillToFry[part];
            }
        TestLevel::fsm().map->walkAllComponents([&](BasicAreaComponent& component) {
            if (const auto* cooker = dynamic_cast<CookAreaComponent*>(&component); cooker && !cooker->isIdle())
                --stillToFry[cooker->row().supplyMaterial];
            if (component.type != AreaComponentType::TRAY || !component.currentOutput()) return false;
            for (const int part : partsOf(component.currentOutput())) {
                missing.erase(part);
                --stillToFry[part];
            }
            return false;
        });
    }

    /// 0 for a tap that is of no use.
    int worth(const TriggerResult& tap) {
        const int food = tap.component->currentOutput();
        switch (tap.action) {
            case AreaComponentAction::FOOD_TO_CUSTOMER: return 5;
            case AreaComponentAction::FOOD_TO_COOKER: return stillToFry[food] > 0 ? 4 : 0;
            case AreaComponentAction::FOOD_TO_TRAY: return missing.contains(food) ? 3 : 0;
            case AreaComponentAction::THROW_FOOD: return TestLevel::fsm().foodMan->isFoodScorched(food) ? 1 : 0;
            default: return 0;
        }
    }
};

}

TestLevel::TestLevel(TestGame& game) : game_(game) { waitForPlay(); }

std::function<void()> TestLevel::reach(int levelId) {
    return [levelId] {
        const int map = levelId / 1000;
        ConfigMan::getInstance()->_Initialize();
        storage().initFromJson();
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

bool TestLevel::cookOnce() {
    Plan plan;
    std::optional<TriggerResult> best;
    for (const MapSupplyArea* area : fsm().map->areas) {
        const auto tap = Map::getWinner(area->areaComponents);
        if (tap && tap->component && plan.worth(*tap) > (best ? plan.worth(*best) : 0)) best = tap;
    }
    if (!best) return false;
    const int areaId = best->component->area->areaId;
    tapArea(areaId);
    if (best->action == AreaComponentAction::THROW_FOOD) tapArea(areaId);
    return true;
}

void TestLevel::cookUntil(const std::function<bool()>& condition, engine::Seconds pace) {
    double nextTap = 0;
    auto cook = [&] {
        if (condition() || !fsm().isInState("InGameState")) return true;
        const double now = Timer::getInstance()->elapsedTime() / 1000;
        if (now >= nextTap && isPlaying() && cookOnce()) nextTap = now + pace;
        return false;
    };
    game_.until(cook, kLongestLevel);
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
