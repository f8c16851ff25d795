#include <gtest/gtest.h>

#include "game/activities/activity_man.h"
#include "game/activities/activity_window_factory.h"
#include "game/activities/milestone/milestone_markers.h"
#include "game/activities/milestone/rollback_exit_confirm_controller.h"
#include "game/activities/milestone/rollback_result_popups.h"
#include "game/activities/trucks/truck_activities.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_result.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/test_adverts.h"
#include "tests/support/test_level.h"
#include "tests/support/test_milestones.h"

namespace zr {
namespace {

using PopupWindow::PopupWindowFactory;
using test_milestones::startMilestones;

std::shared_ptr<LevelConfig> level(int number) { return IslandMan::getInstance()->getLevelConfig(5001 + number * 10); }

/// Of the levels 5 to 10: 'x' passed, 'o' open, '-' closed.
std::string progress() {
    std::string marks;
    for (int n = 5; n <= 10; ++n) {
        const std::string& id = level(n)->levelId;
        marks += LevelHelper::isLevelPass(id) ? 'x' : MapHelper::isLevelOpen(id) ? 'o' : '-';
    }
    return marks;
}

std::string slots(const RollbackProgressController& strip) {
    std::string text;
    for (const auto& slot : strip.level_progress_items) text += slot->_label_index->text() + slot->state[0] + " ";
    return text;
}

TEST(MilestoneActivity, CountsThroughItsBranchesAndKeepsItsClaims) {
    TestGame game("Main");
    const auto activity = startMilestones(5);
    EXPECT_EQ(activity->getBranchLocation(4), (MilestoneLocation{1, 0}));
    EXPECT_FALSE(activity->getBranchLocation(7));
    EXPECT_EQ(activity->claimedCountOfBranches.keys(), (std::vector{0, 1}));
    EXPECT_EQ(activity->getPassedMilestoneCount(), 0);

    activity->onLevelPassed(*level(5), {});
    EXPECT_FALSE(activity->isMileRewardClaimed(1)) << "a reward waits for the player";
    activity->branches[0][0].reward.reset();
    activity->onLevelPassed(*level(6), {});
    storage().load("ActivityData");
    activity->onStorageDataReady();
    EXPECT_TRUE(activity->isMileRewardClaimed(1));
    EXPECT_TRUE(activity->isMilestoneUnlocked(2));
    EXPECT_FALSE(activity->isMilestoneUnlocked(4));
}

TEST(MilestoneActivity, ALossStartsTheMilestoneAgain) {
    const struct {
        int lost;
        bool noRollback;
        const char* left;
        int counted;
    } cases[] = {{7, false, "xo----", 1}, {10, false, "xo----", 0}, {8, true, "xxx---", 0}};
    for (const auto& c : cases) {
        TestGame game("Main");
        const auto activity = startMilestones(c.lost - 1);
        activity->_noRollback = c.noRollback;
        activity->onLevelFailed(*level(c.lost), false, {});
        EXPECT_EQ(progress(), c.left) << c.lost;
        EXPECT_EQ(storage().rollbackLevel23FailCount, c.counted) << c.lost;
    }
}

TEST(TruckActivity, ReadsItsMilestonesFromAUsableRow) {
    std::vector<TruckGeneralConfigTemplate> rows(3);
    for (int i = 0; i < 3; ++i) {
        rows[i].key = engine::toText(rows[i].id = i + 1);
        rows[i].activityId = ActivityId::TRUCK;
        rows[i].mapId = 5;
        rows[i].alterMapId = -1;
        rows[i].levels = "[5051,5101,5151,5201,5251]";
        rows[i].boxAvatars = "[1,1]";
        rows[i].reward4 = "101,4";
    }
    rows[0].levels = "[";
    rows[1].boxAvatars = "";
    TableOverlay tables;
    tables.write<TruckGeneralConfigTemplateByte>(rows);
    TestGame game({.page = "Main", .prepare = [&] { tables.use(); }});

    TruckActivity truck;
    for (const int unusable : {1, 2, 4}) {
        truck._localId = unusable;
        EXPECT_TRUE(truck.loadLocalConfig({}));
        EXPECT_EQ(truck.getMilestoneCount(), 0);
    }
    truck._localId = 3;
    ASSERT_FALSE(truck.loadLocalConfig({}));
    EXPECT_EQ(truck.getOwnedMilestone(5061)->boxAvatar, 1);
    EXPECT_EQ(truck.getMilestoneById(3)->boxAvatar, 0);
    EXPECT_EQ(truck.getMilestoneById(4)->reward->rewards.size(), 1u);
    EXPECT_TRUE(truck.getMilestoneById(5)->reward->rewards.empty());
}

TEST(TruckActivity, TheComboTruckGoesFirstAndABeginnersEndsWithItsTime) {
    TestGame game("Main");
    const auto beginner = std::make_shared<BeginnerTruckActivity>();
    const auto combo = std::make_shared<ComboTruckActivity>();
    beginner->branches = combo->branches = {{Milestone()}};
    test_milestones::enlist(beginner, ActivityId::TRUCK);
    EXPECT_EQ(beginner->getFinishTime(), beginner->getEndUTCSeconds());
    EXPECT_TRUE(beginner->isOpen());
    test_milestones::enlist(combo, ActivityId::COMBO_TRUCK);
    EXPECT_TRUE(combo->isOpen());
    EXPECT_FALSE(beginner->isOpen());
}

TEST(RollbackExitConfirmController, AsksFromTheSecondLevelOfAGroupAndOffersAVideoEarly) {
    TestGame game("Main");
    TestAdverts adverts(game);
    AdConfig& place = AdControlMan::getInstance()->_rewadAds[RewardAdPlace::KEEP_PROGRESS];
    place.limitPerDay = 3;
    place.makeReady();
    const auto activity = startMilestones(5);
    for (int number = 6; number <= 10; ++number) {
        std::vector<bool> answers;
        ActivityWindowFactory::ShowActivityExitConfirmWindows(activity->getExitConfirmController(false), activity,
                                                              level(number), nullptr, false,
                                                              [&](bool playsOn) { answers.push_back(playsOn); }, {});
        game.advance(0.5);
        const auto popup = engine::findFirst<RollbackExitConfirmController>();
        ASSERT_EQ(bool(popup), number != 6);
        if (popup) {
            EXPECT_EQ(popup->_faiil_confirm_content->text(), "You fall back to level 6");
            EXPECT_EQ(popup->ndWatch->isActive(), number <= 8) << number;
            EXPECT_NE(popup->ndPay->isActive(), popup->ndWatch->isActive());
            if (number == 8) { EXPECT_EQ(slots(*popup->_progress_node), "6p 7p 8c 9d 10d "); }
            game.back();
            game.advance(0.5);
        }
        EXPECT_EQ(answers, std::vector{number != 6});
    }
}

TEST(RollbackExitConfirmController, EveryChoiceMovesThePausedLevelOn) {
    const struct {
        const char *button, *left;
        bool ends;
    } cases[] = {{"stay", "xxx---", false}, {"leave", "xo----", true}, {"pay", "xxx---", true}};
    for (const auto& c : cases) {
        TestGame game({.level = "5081", .prepare = TestLevel::reach(5081)});
        TestLevel kitchen(game);
        const auto activity = startMilestones(7);
        const auto running = GameMan::getInstance()->fsm;
        storage().setBoostData(BoostType::KEEP_PROGRESS, 1, false);
        Timer::getInstance()->pause();
        ActivityWindowFactory::ShowActivityExitConfirmWindows(activity->getExitConfirmController(true), activity,
                                                              level(8), running, true, {}, {});
        game.advance(0.5);
        game.tap(std::string("frame/") + c.button);
        game.until([] { return !engine::findFirst<RollbackExitConfirmController>(); }, 1);
        EXPECT_EQ(progress(), c.left) << c.button;
        EXPECT_EQ(running->disposed, c.ends) << c.button;
        EXPECT_EQ(TestLevel::isPlaying(), !c.ends) << c.button;
    }
}

TEST(RollbackLevelWinController, MovesTheMarkerOnExceptAfterTheFifthLevel) {
    TestGame game("Main");
    const auto activity = startMilestones(10);
    for (const int number : {8, 10}) {
        const auto popup = PopupWindowFactory::Create<RollbackLevelWinController>();
        popup->createAndPopup(activity, level(number), nullptr, false, {}, {});
        popup->Show();
        const ObjectRef marker = popup->_progress_node->_icon_current;
        const float before = marker->localPosition().x;
        game.advance(4);
        EXPECT_EQ(marker->localPosition().x > before, number == 8);
        EXPECT_EQ(popup->_button_label->text(), number == 8 ? "Continue" : "Great!");
    }
}

TEST(MilestoneRewardBoxController, HearsOnlyItsActivityAndIsGoneOnceClaimed) {
    TestGame game("Main");
    const auto activity = startMilestones(5);
    const auto box = PopupWindowFactory::Create<MilestoneRewardBoxController>();
    box->initWithMilestoneId(activity, 1);
    box->Show();
    int masks = 0;
    EventDispatcher::getInstance()->addEventListener(ADD_MASK, [&](const engine::Any&) { ++masks; });
    dispatch(MILESTONE_BOX_OPEN, int(ActivityId::COMBO_TRUCK));
    EXPECT_EQ(masks, 0);
    dispatch(MILESTONE_BOX_OPEN, int(ActivityId::TRUCK));
    EXPECT_EQ(masks, 1);
    EXPECT_TRUE(box->rootNode->activeSelf());

    activity->finishMilestone(box->milestone);
    dispatch(MILESTONE_SHOW_NEXT_GIFT);
    EXPECT_FALSE(box->rootNode->activeSelf());
}

}
}
