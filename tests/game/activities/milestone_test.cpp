#include <gtest/gtest.h>

#include "game/activities/activity_man.h"
#include "game/activities/activity_window_factory.h"
#include "game/activities/milestone/milestone_markers.h"
#include "game/activities/milestone/rollback_exit_confirm_controller.h"
#include "game/activities/milestone/rollback_level_begin_controller.h"
#include "game/activities/milestone/rollback_result_popups.h"
#include "game/activities/shared/activity_tags.h"
#include "game/activities/trucks/truck_activities.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_result.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/events/test_milestones.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"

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
        EXPECT_FALSE(truck.loadLocalConfig({}));
        EXPECT_EQ(truck.getMilestoneCount(), 0);
    }
    truck._localId = 3;
    ASSERT_TRUE(truck.loadLocalConfig({}));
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

TEST(TruckActivity, MovesToItsOtherMapOnceWhenThePlayerCooksNearItsOwn) {
    const struct {
        const char* range;
        bool entered;
        int firstLevel;
    } cases[] = {{"-1,1", false, 1011}, {"1,2", false, 5011}, {"0", false, 5011}, {"-1,1", true, 5011}};
    TestGame game("Main");
    for (const auto& c : cases) {
        storage().clearActivityDataByKey("truck");
        storage().setActivityMapData("truck", "5");
        if (c.entered) storage().getActivityMapUpgradeData("truck")->addLastEnterTime("5011");
        for (const char* range : {c.range, ""}) {  // the second truck has only the saved choice
            TruckActivity truck;
            truck._instanceId = "truck";
            truck._localId = 1;
            ASSERT_TRUE(truck.loadLocalConfig({}));
            truck.alterMapId = 1;
            truck.mapOrderRange = range;
            truck.onStorageDataReady();
            EXPECT_EQ(truck.getMilestoneById(1)->startLevel, c.firstLevel) << c.range;
            EXPECT_EQ(truck.getLevelDisplayIndex(truck.getMilestoneById(3)->endLevel), 15) << c.range;
        }
    }
}

TEST(BeginnerTruckActivity, UnlocksOnceAfterItsLevelAndTheActivityBeforeIt) {
    TestGame game("Main");
    storage().beginnerActivitiesAll = false;
    const auto activities = ActivityMan::getInstance();
    BeginnerTruckActivity truck;
    truck._activityId = ActivityId::TRUCK;
    truck._duration = 600;
    truck.openLevel = 5251;
    truck.onInit();
    EXPECT_FALSE(truck.canUnlock()) << "its level is not passed";
    truck.openLevel = -1;
    truck.preActivity = ActivityId::MARATHON;
    truck.tryToUnlock("");
    EXPECT_FALSE(activities->hasUnlockedBeginnerActivity(ActivityId::TRUCK));

    activities->unlockBeginnerActivity(ActivityId::MARATHON);
    activities->coolDownBeginnerActivity(ActivityId::MARATHON);
    truck.tryToUnlock("");
    EXPECT_TRUE(activities->hasUnlockedBeginnerActivity(ActivityId::TRUCK));
    EXPECT_EQ(truck.getLeftTime(), 600);
    engine::clock().advance(100);
    truck.tryToUnlock("");
    EXPECT_EQ(truck.getLeftTime(), 500);
}

TEST(RollbackLevelBeginController, ExplainsEachComboTargetOnce) {
    TestGame game("Main");
    startMilestones();
    const std::pair<const char*, bool> visits[] = {
        {"5011", false}, {"301011", true}, {"301011", false}, {"300011", true}};
    for (const auto& [levelId, explains] : visits) {
        const auto popup = PopupWindowFactory::Create<RollbackLevelBeginController>();
        popup->Show();
        popup->initWithLevelConfig(level(1), 0, level(1)->getMapDataConfig());
        popup->levelId = levelId;
        popup->startGuider();
        game.advance(1);
        EXPECT_EQ(TestGuide::tip().find("combo") != std::string::npos, explains) << levelId;
        EXPECT_FALSE(TestGuide::hand());
        if (explains) { EXPECT_TRUE(TestGuide::follow(game)); }
        game.advance(0.5);
        EXPECT_FALSE(TestGuide::isDark());
        game.tap("frame/continue");
        game.until([&] { return !popup; }, 1);
    }
}

TEST(RollbackExitConfirmController, AsksFromTheSecondLevelOfAGroupAndOffersAVideoEarly) {
    TestGame game("Main");
    TestAdverts adverts(game);
    const auto activity = startMilestones(5);
    for (int number = 6; number <= 10; ++number) {
        std::vector<bool> answers;
        ActivityWindowFactory::ShowActivityExitConfirmWindows(
            activity->getExitConfirmController(false), activity, level(number), /*fsm=*/nullptr, /*abort=*/false,
            [&](bool playsOn) { answers.push_back(playsOn); }, /*GoOn=*/{});
        game.advance(0.5);
        const auto popup = engine::findFirst<RollbackExitConfirmController>();
        ASSERT_EQ(bool(popup), number != 6);
        if (popup) {
            EXPECT_EQ(popup->_faiil_confirm_content->text(), "You fall back to level 6");
            EXPECT_EQ(popup->ndWatch->isActive(), number <= 8) << number;
            EXPECT_NE(popup->ndPay->isActive(), popup->ndWatch->isActive());
            EXPECT_FLOAT_EQ(popup->_progress_node->loadingObj->fillAmount(), std::min(float(number - 5) / 4, 1.f));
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
                                                              level(8), running, /*abort=*/true, /*cb=*/{},
                                                              /*GoOn=*/{});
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
        popup->createAndPopup(activity, level(number), /*endedLevel=*/nullptr, /*abort=*/false, /*funClosed=*/{},
                              /*Goon=*/{});
        popup->Show();
        const ObjectRef marker = popup->_progress_node->_icon_current;
        const float before = marker->localPosition().x;
        game.advance(4);
        EXPECT_EQ(marker->localPosition().x > before, number == 8);
        EXPECT_EQ(popup->_button_label->text(), number == 8 ? "Continue" : "Great!");
    }
}

TEST(RollbackLevelWinController, ShowsTheTagOfAnotherActivityWhenAsked) {
    struct Tagged : ActivityBase {
        bool isBeginnerVisible() const override { return true; }
        std::string getIconPath() const override { return "UI/uioutput/common2/ui/common/icon"; }
        std::string getIconPic() const override { return "diamond"; }
        bool isPassedActivityLevel(const std::string& levelId) const override { return levelId == "5081"; }
    };
    TestGame game("Main");
    test_milestones::enlist(std::make_shared<Tagged>(), ActivityId::COMBO_TRUCK);
    const auto popup = PopupWindowFactory::Create<RollbackLevelWinController>();
    popup->createAndPopup(startMilestones(8), level(8), /*endedLevel=*/nullptr, /*abort=*/false, /*funClosed=*/{},
                          /*Goon=*/{});
    popup->Show();
    EXPECT_FALSE(popup->ndCommonCollection->root->isActive());
    popup->showTag();
    EXPECT_TRUE(popup->ndCommonCollection->root->isActive());
}

TEST(RollbackResultPopup, EveryButtonLeadsToTheIslandWithTheResultNoted) {
    const struct {
        const char* button;
        bool won, gaveUp;
    } cases[] = {{"continue", true, false}, {"map", false, false}, {"continue", false, true}};
    for (const auto& c : cases) {
        TestGame game({.level = "5081", .prepare = TestLevel::reach(5081)});
        TestLevel kitchen(game);
        const auto activity = startMilestones(7);
        const auto running = GameMan::getInstance()->fsm;
        if (c.won) {
            const auto popup = PopupWindowFactory::Create<RollbackLevelWinController>();
            popup->createAndPopup(activity, level(8), running, /*abort=*/false, /*funClosed=*/{}, /*Goon=*/{});
            popup->Show();
        } else {
            const auto popup = PopupWindowFactory::Create<RollbackLevelFailController>();
            popup->createFromCCB(!c.gaveUp, level(8), running);
            popup->Show();
        }
        game.advance(0.5);
        GameMan::getInstance()->lastLevelIsSuccess = !c.won;
        game.tap(std::string("frame/") + c.button);
        EXPECT_EQ(GameMan::getInstance()->lastLevelId, "5081");
        EXPECT_EQ(GameMan::getInstance()->lastLevelIsSuccess, c.won);
        game.until([] { return TestGame::page() == "Main"; }, 15);
    }
}

TEST(MilestoneSignController, StandsAtALockedMilestoneThatIsNotHiddenAndHasThePlainBox) {
    TestGame game("Main");
    const auto activity = startMilestones(5);
    activity->branches[0][2].hiddenBeforeUnlock = 1;
    activity->branches[1][0].boxAvatar = 1;
    const auto sign = PopupWindowFactory::Create<MilestoneSignController>();
    sign->Show();
    for (const int id : {1, 3, 4, 2}) {
        sign->initWithMilestoneId(activity, id);
        EXPECT_EQ(sign->rootNode->activeSelf(), id == 2) << id;
    }
    activity->finishMilestone(activity->getMilestoneById(1));
    dispatch<MILESTONE_SHOW_NEXT_GIFT>();
    EXPECT_FALSE(sign->rootNode->activeSelf());
}

TEST(MilestoneRewardBoxController, HearsOnlyItsActivityAndIsGoneOnceClaimed) {
    TestGame game("Main");
    const auto activity = startMilestones(5);
    const auto box = PopupWindowFactory::Create<MilestoneRewardBoxController>();
    box->initWithMilestoneId(activity, 1);
    box->Show();
    int masks = 0;
    subscribe({on<ADD_MASK>([&] { ++masks; })});
    dispatch<MILESTONE_BOX_OPEN>(int(ActivityId::COMBO_TRUCK));
    EXPECT_EQ(masks, 0);
    dispatch<MILESTONE_BOX_OPEN>(int(ActivityId::TRUCK));
    EXPECT_EQ(masks, 1);
    EXPECT_TRUE(box->rootNode->activeSelf());

    activity->finishMilestone(box->milestone);
    dispatch<MILESTONE_SHOW_NEXT_GIFT>();
    EXPECT_FALSE(box->rootNode->activeSelf());
}

}
}
