/*
 * Pictures the battle pass and the popups of the milestone activity. Both tours start on the main
 * page, begin an activity through test_milestones, and then create the popups directly, handing
 * them the activity or a level config instead of playing up to them. In the milestones tour the
 * popups follow one another in one game, so each is hidden before the next is shown.
 */
#include "game/activities/battlepass/battle_pass_main_controller.h"
#include "game/activities/milestone/rollback_exit_confirm_controller.h"
#include "game/activities/milestone/rollback_level_begin_controller.h"
#include "game/activities/milestone/rollback_result_popups.h"
#include "game/config/level_config.h"
#include "game/state/progress/island_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/playtest/tour.h"
#include "tests/support/events/test_milestones.h"

namespace playtest {

namespace {

using PopupWindow::PopupWindowFactory;

// Applies the pass table before the tour starts. The table is static so that it is built on the
// first call and lives until the program ends; a plain local would be destroyed on return, before
// the tour had used it. prepare() returns a callable, which is run at once.
void usePassTable() {
    static const test_milestones::PassTable table;
    table.prepare()();
}

const Tour pass("battle-pass", {.page = "Main", .prepare = usePassTable}, [](TestGame& game, const Snap& snap) {
    const auto activity = test_milestones::startPass(3);
    // The activity is changed before the popup receives it, so the picture shows score 40, the
    // double points time and one claim flag that differs from the other two.
    activity->score = 40;
    activity->doublePointsTime = 1800;
    activity->freeRewardClaimState = {false, true, true};
    const auto popup = PopupWindowFactory::Create<zr::BattlePassMainController>();
    popup->createAndPopup({}, activity);
    popup->Show();
    game.advance(1);
    snap("battle-pass");
    game.tap("frame/buy");
    game.advance(1);
    snap("battle-pass-benefits");
});

const Tour milestones("milestones", {.page = "Main"}, [](TestGame& game, const Snap& snap) {
    const auto activity = test_milestones::startMilestones(7);
    const auto level = zr::IslandMan::getInstance()->getLevelConfig(5081);
    // Shows a popup, pictures it after 2 seconds and hides it, with 0.5 more so that it is gone
    // before its successor opens. The parameter is generic because the popups passed in have
    // different types.
    const auto look = [&](const auto& popup, const char* name) {
        popup->Show();
        game.advance(2);
        snap(name);
        popup->Hide(0);
        game.advance(0.5);
    };
    const auto begin = PopupWindowFactory::Create<zr::RollbackLevelBeginController>();
    // Shown first and filled afterwards, unlike the exit, lost and won popups, which are filled
    // before look shows them. The guided popup below keeps this same order.
    begin->Show();
    begin->initWithLevelConfig(level, 7, level->getMapDataConfig());
    look(begin, "milestone-begin");
    const auto question = PopupWindowFactory::Create<zr::RollbackExitConfirmController>();
    // There is no running level to pass, because the tour stays on the main page.
    question->createAndPopup(activity, level, /*runningLevel=*/nullptr, /*isAbort=*/false, /*funClosed=*/{},
                             /*Goon=*/{});
    look(question, "milestone-exit");
    const auto lost = PopupWindowFactory::Create<zr::RollbackLevelFailController>();
    lost->createFromCCB(true, level, nullptr);
    look(lost, "milestone-lost");
    const auto won = PopupWindowFactory::Create<zr::RollbackLevelWinController>();
    won->createAndPopup(activity, level, /*endedLevel=*/nullptr, /*abort=*/false, /*funClosed=*/{}, /*Goon=*/{});
    look(won, "milestone-won");

    // A second begin popup is made because the first has been hidden. It bypasses look, since the
    // guide has to start between filling the popup and taking the picture.
    const auto guided = PopupWindowFactory::Create<zr::RollbackLevelBeginController>();
    guided->Show();
    guided->initWithLevelConfig(level, 7, level->getMapDataConfig());
    // Replaced after initWithLevelConfig, which was given the config of 5081, and before
    // startGuider, so the guide starts with this id.
    guided->levelId = "301011";
    guided->startGuider();
    game.advance(2);
    snap("milestone-combo-tip");
});

}

}
