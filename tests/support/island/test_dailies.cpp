#include "tests/support/island/test_dailies.h"

#include "game/retention/piggybank/piggy_bank_entrance_controller.h"
#include "game/retention/tasks/new_daily_task_config.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/retention/tasks/new_task_step_controller.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guider_step.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/island/test_island.h"

using namespace zr;

namespace {
CommonUI& hud() { return **CommonUI::Instance; }
}

TestGame::Options TestDailies::regular(Callback prepare, int slots) {
    return {.page = "Main", .prepare = [prepare, slots] {
                TestIsland::wonUpTo(slots)();
                if (prepare) prepare();
            }};
}

void TestDailies::open(const ObjectRef& button, const std::string& popup) {
    game_.engine().tap(button);
    game_.until([&] { return TestGame::isOpen(popup); }, 3);
    game_.advance(0.2);
}

void TestDailies::close() {
    game_.tap("frame/close");
    game_.advance(1);
}

void TestDailies::openPiggyBank() { open(hud().piggyControl->object(), "PiggyBankMainUIController"); }

// The wheel

TurnTableUIView& TestDailies::openWheel() {
    open(hud().turnTableBtn, "TurnTableUIView");
    return *engine::findFirst<TurnTableUIView>();
}

void TestDailies::waitForPrize() {
    game_.until([] { return TestGame::isOpen("StoreCongratulationGet"); }, 10);
}

void TestDailies::takePrize() {
    waitForPrize();
    game_.tap("frame/confirm");
    const auto wheel = engine::findFirst<TurnTableUIView>()->get<engine::CanvasGroup>();
    game_.until([&] { return wheel->interactable; }, 5);
    game_.advance(1);
}

bool TestDailies::spinFreeWheel() {
    if (!hud().turnTableBtn->isActive() || StorageMan::getInstance()->getTurnTableData().isFreeUse) return false;
    game_.engine().tap(openWheel().freePlayBtn);
    takePrize();
    close();
    return true;
}

// The tasks

void TestDailies::forgetLesson() {
    PlayerPrefsEx::SetInt(NewTaskController::kGuideDoneKey, 0);
    std::erase(storage().guiderStepArray, GuiderStep::NEW_TASK_GUIDE);
}

NewTaskController& TestDailies::openTasks() {
    open(hud().dailyTaskBtn, "NewTaskController");
    return *engine::findFirst<NewTaskController>();
}

NewTaskItemController& TestDailies::row(int slot) { return *engine::findFirst<NewTaskController>()->items.at(slot); }

void TestDailies::deal(std::array<int, 4> ids, std::array<int, 4> progress) {
    for (int slot = 0; slot < NewDailyTaskMan::slotCount; ++slot) {
        storage().setTask(slot, ids[slot]);
        if (ids[slot] != 0) storage().setTaskProgress(slot, progress[slot]);
        NewDailyTaskMan::getInstance()->refreshLastProgress(slot);
    }
}

void TestDailies::finish(int slot) {
    const auto task = NewDailyTaskMan::getInstance()->getTaskConfigBySlot(slot);
    NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType(task->type), task->count);
}

TestDailies::Claimed TestDailies::claimTasks() {
    Claimed claimed;
    const auto tasks = NewDailyTaskMan::getInstance();
    if (!hud().dailyTaskBtn->isActive() || (!tasks->canClaimAnyTask() && !tasks->canClaimFinal())) return claimed;
    const NewTaskController& popup = openTasks();
    for (const auto& item : popup.items) {
        if (!item->ndCollect->isActive()) continue;
        game_.engine().tap(item->ndCollect);
        game_.advance(1);
        claimed.tasks += tasks->hasClaimedTask(item->slotId);
    }
    if (tasks->canClaimFinal()) {
        game_.engine().tap(popup.steps->Icon);
        game_.advance(5);
        claimed.chest = tasks->hasClaimedFinal();
    }
    close();
    return claimed;
}
