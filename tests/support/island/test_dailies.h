#pragma once
#include "game/retention/tasks/new_task_controller.h"
#include "game/retention/tasks/new_task_item_controller.h"
#include "game/retention/wheel/turn_table_ui_view.h"
#include "tests/support/test_game.h"

/// A player who comes back for the lucky wheel, the daily tasks and the piggy bank. All is done by taps, from the idle
/// map.
///
///     TestGame game(TestDailies::regular());
///     TestIsland island(game);
///     TestDailies dailies(game);
///     dailies.spinFreeWheel();
class TestDailies {
public:
    explicit TestDailies(TestGame& game) : game_(game) {}

    /// On the map, with all three open and their lesson done; `prepare` runs last.
    static TestGame::Options regular(Callback prepare = {}, int slots = 24);

    // Whole errands, which end on the idle map again
    bool spinFreeWheel();  ///< false when there is no free spin
    struct Claimed {
        int tasks = 0;
        bool chest = false;
    };
    Claimed claimTasks();  ///< all that is finished, then the chest

    // The wheel
    zr::TurnTableUIView& openWheel();
    void waitForPrize();  ///< until the reward popup is open
    void takePrize();     ///< waits for it, confirms, and waits until the wheel can be used again

    // The tasks
    static void forgetLesson();
    zr::NewTaskController& openTasks();
    static zr::NewTaskItemController& row(int slot);
    static void deal(std::array<int, 4> ids, std::array<int, 4> progress = {});  ///< straight into the save; 0: none
    static void finish(int slot);                                                ///< counts what its task asks for

    void openPiggyBank();
    void close();  ///< the popup on top, and waits for the HUD

private:
    void open(const ObjectRef& button, const std::string& popup);
    TestGame& game_;
};
