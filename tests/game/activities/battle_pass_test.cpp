/*
 * Checks the battle pass at two levels: the rules of BattlePassActivity on its own, and the popup
 * that shows them. The fixture's table goes into the game at its start; startPass then gives a
 * running activity, whose fields the tests set directly before they question it or open the popup.
 * Row lookups go to the first RecyclingList found, so one popup should be open at a time.
 */
#include <gtest/gtest.h>

#include "game/activities/battlepass/battle_pass_list.h"
#include "game/activities/battlepass/battle_pass_main_controller.h"
#include "game/state/save/storage_man.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/events/test_milestones.h"
#include "tests/support/test_game.h"

namespace zr {
namespace {

using test_milestones::startPass;

class BattlePass : public testing::Test {
protected:
    Ref<BattlePassMainController> open(const std::shared_ptr<BattlePassActivity>& pass) {
        const auto popup = PopupWindow::PopupWindowFactory::Create<BattlePassMainController>();
        popup->createAndPopup({}, pass);
        popup->Show();
        game.advance(0.6);
        return popup;
    }
    // Stages count from 1 and list entries from 0. A row can be had while the list shows it, so
    // scroll before asking for a later stage.
    static Ref<BattlePassItem> row(int stage) {
        return engine::as<BattlePassItem>(engine::findFirst<engine::RecyclingList>()->shown(stage - 1));
    }
    /// What the tap brings up: the words of a tip, "benefits" or "".
    std::string tap(const ObjectRef& cell) {
        game.engine().tap(cell);
        game.advance(0.6);
        const auto tip = engine::findFirst<BattlePassItemTip>();
        std::string shown = tip ? tip->label->text() : "";
        if (game.isOpen("BattlePassBenefitController")) {
            shown += "benefits";
            game.back();
        }
        // Gives the tip or popup time to go away, so that the next tap does not report it again.
        game.advance(0.6);
        return shown;
    }

    // The table has to stand before the game, whose initializer takes prepare from it.
    test_milestones::PassTable table{4};
    TestGame game{{.page = "Main", .prepare = table.prepare()}};
};

TEST_F(BattlePass, KnowsItsLastStageOnceARowSaysSo) {
    const auto pass = startPass(5);
    const auto* last = pass->stageList.back();
    // Without the row that marks the last stage the answer is 0, and that is not remembered; once
    // found, the 10 is kept even when the list is empty.
    pass->stageList.pop_back();
    EXPECT_EQ(pass->getMaxStage(), 0);
    pass->stageList.push_back(last);
    EXPECT_EQ(pass->getMaxStage(), 10);
    pass->stageList.clear();
    EXPECT_EQ(pass->getMaxStage(), 10);
    EXPECT_EQ(pass->getScoreForNextLevel(5), 0);
    EXPECT_FALSE(pass->canClaimReward(5, false, 5));
}

TEST_F(BattlePass, OffersOnlyFreeRewardsOfReachedStagesWithoutThePass) {
    const auto pass = startPass(5);
    // The state is indexed by stage, so the second entry says that stage 1 is claimed; stage 5
    // lies past the end of the list and counts as unclaimed.
    pass->freeRewardClaimState = {false, true};
    EXPECT_TRUE(pass->canClaimReward(5, false, 5));
    EXPECT_FALSE(pass->canClaimReward(1, false, 5));
    EXPECT_FALSE(pass->canClaimReward(6, false, 5));
    EXPECT_FALSE(pass->canClaimReward(5, true, 5));
    pass->passCount = 1;
    EXPECT_TRUE(pass->canClaimReward(5, true, 5));
}

TEST_F(BattlePass, DoublesPointsOnceAndNoLongerThanItRuns) {
    const auto pass = startPass(5);
    const int64_t end = pass->_endTimeInUTCSeconds = GameUtil::GetTimeStampL() + 1800;
    // An hour of double points is cut to the 1800 seconds that the activity still runs. When its
    // end is put off later, the activity opens again but the doubling does not.
    pass->doublePointsTime = 3600;
    EXPECT_TRUE(pass->isOpen());
    EXPECT_TRUE(pass->getIsOpenDoublePoints());
    EXPECT_EQ(storage().getActivityData("BattlePass")->data->endTimeDouble, end);

    engine::clock().advance(1900);
    EXPECT_FALSE(pass->isOpen());
    pass->_endTimeInUTCSeconds += 3600;
    EXPECT_TRUE(pass->isOpen());
    EXPECT_FALSE(pass->getIsOpenDoublePoints());
    EXPECT_EQ(pass->getEndTimeDoublePoints(), end);
}

TEST_F(BattlePass, CellsShowAndTellWhatTheyNeed) {
    const auto pass = startPass(3);
    // Stages 1 and 2 are claimed on both sides, and stage 3 can be claimed. Without the pass,
    // stage 1 shows no claimed mark on the pass side.
    pass->freeRewardClaimState = pass->passRewardClaimState = {false, true, true};
    open(pass);
    EXPECT_TRUE(row(3)->freeItemLight->isActive() && row(3)->freeItemGetBtn->isActive());
    EXPECT_FALSE(row(1)->passItemGot->isActive());
    EXPECT_FALSE(row(4)->passItemImg->object()->isActive() || row(4)->passItemNum->object()->isActive());
    EXPECT_TRUE(row(4)->passItemLock->isActive());

    EXPECT_EQ(tap(row(1)->passItem), "benefits");
    EXPECT_EQ(tap(row(2)->freeItem), "Collected");
    EXPECT_EQ(tap(row(3)->freeItem), "");
    EXPECT_EQ(tap(row(4)->passItem), "benefits");
    EXPECT_EQ(tap(row(5)->freeItem), "Reach this stage for Gems");
    pass->passCount = 1;
    EXPECT_EQ(tap(row(1)->passItem), "Pass owned");

    engine::findFirst<engine::RecyclingList>()->scrollTo(9);
    game.advance(0.5);
    EXPECT_EQ(row(10)->level->text(), "10") << "the rows outlive the benefit popup";
}

TEST_F(BattlePass, PassCellsHaveTheirOwnState) {
    const auto pass = startPass(3);
    pass->freeRewardClaimState = {false, true, true};
    // The free reward of stage 2 is claimed and that of stage 3 is not, yet the pass cells of both
    // must look the same and change with passCount.
    for (const int passes : {0, 1}) {
        pass->passCount = passes;
        open(pass);
        for (const int stage : {2, 3}) {
            EXPECT_EQ(row(stage)->passItemGetBtn->isActive(), passes > 0) << stage;
            EXPECT_FALSE(row(stage)->passItemGot->isActive()) << stage;
        }
        EXPECT_EQ(tap(row(3)->passItem).empty(), passes > 0) << "it says that the pass is needed";
        game.back();
        game.advance(0.6);
    }
}

TEST_F(BattlePass, HasNothingLeftToPlayForOnTheLastStage) {
    const auto pass = startPass(10);
    pass->doublePointsTime = 600;
    const auto popup = open(pass);
    EXPECT_FALSE(popup->btnPlay->isActive());
    EXPECT_EQ(popup->ndProgress->lbPercent->text(), "Max");
    EXPECT_EQ(popup->ndProgress->progressTimer->fillAmount(), 1);
    EXPECT_FALSE(popup->ndProgress->ndDoublePoint->isActive());
}

TEST_F(BattlePass, PopupLooksAtTheClockEvery31FramesAndEndsWithTheActivity) {
    const auto popup = open(startPass(5));
    const auto framesUntilRefresh = [&] {
        popup->lbTime->setText("");
        int frames = 0;
        for (; popup->lbTime->text().empty() && frames < 100; ++frames) game.step();
        return frames;
    };
    // The first count starts somewhere within a period and merely brings the test to a refresh;
    // the second then measures a whole period.
    framesUntilRefresh();
    EXPECT_EQ(framesUntilRefresh(), 31);

    storage().clearActivityDataByKey("BattlePass");
    engine::clock().advance(3700);
    game.until([&] { return !popup; }, 1);
    EXPECT_FALSE(storage().getActivityData("BattlePass")) << "stage and score are those it opened with";
}

}
}
