#include "tests/support/events/test_milestones.h"

#include "game/activities/activity_man.h"
#include "game/foundation/util/game_util.h"
#include "game/state/save/storage_man.h"

namespace test_milestones {

using namespace zr;

void enlist(const std::shared_ptr<ActivityBase>& activity, int activityId) {
    activity->_activityId = activityId;
    activity->_beginTimeInUTCSeconds = GameUtil::GetTimeStampL();
    activity->_endTimeInUTCSeconds = activity->_beginTimeInUTCSeconds + 3600;
    activity->onInit();
    ActivityMan::getInstance()->allActivities.push_back(activity);
    ActivityMan::getInstance()->activitiesMap.set(activityId, activity);
}

std::shared_ptr<MilestoneActivity> startMilestones(int won) {
    const auto activity = std::make_shared<MilestoneActivity>();
    activity->_instanceId = "milestones";
    activity->_mapId = "5";
    activity->_islandId = "1";
    activity->branches.resize(2);
    for (int id = 1; id <= 6; ++id) {
        Milestone& milestone = activity->branches[id > 3].emplace_back();
        milestone.id = id;
        milestone.startLevel = activity->toLevelId(id * 5 - 4);
        milestone.endLevel = activity->toLevelId(id * 5);
        milestone.reward.emplace().unmarshal("101,5");
    }
    activity->branches[1][0].precondition = {3};
    enlist(activity, ActivityId::TRUCK);
    storage().setActivityMapData("milestones", "5");
    activity->onStorageDataReady();
    for (int n = 1; n <= won; ++n) storage().setLevelResultForActivityMap("milestones", activity->toLevelId(n), true);
    return activity;
}

PassTable::PassTable(int unreadableStage) {
    constexpr std::array kPassRewards{13, 101, 1, 302, 2};
    std::vector<BattlepassRewardConfigTemplate> rows(10);
    int level = 0;
    for (auto& row : rows) {
        row.level = ++level;
        row.key = engine::toText(level);
        row.localId = 4;
        row.pointToNextLevel = level == 10 ? -1 : 100;
        row.freeReward = level == unreadableStage ? "[]" : engine::concat("[101,", level, "]");
        row.freeRewardTips = "Boost_name_101";
        const int paid = kPassRewards[size_t(level) % kPassRewards.size()];
        row.passReward = engine::concat("[", paid, ",", level, "]");
        row.passRewardTips = engine::concat("Boost_name_", paid);
    }
    tables_.write<BattlepassRewardConfigTemplateByte>(rows);
}

std::function<void()> PassTable::prepare() const {
    return [this] { tables_.use(); };
}

std::shared_ptr<BattlePassActivity> startPass(int stage) {
    const auto pass = std::make_shared<BattlePassActivity>();
    pass->stageList = BattlepassRewardConfigTemplateByte::Lis();
    pass->benefitConfig = BattlePassBenefitConfigTemplateByte::Lis().front();
    pass->titleTheme = "UI_battle_pass_benefit_name";
    pass->pointId = 101;
    pass->pointName = "Boost_name_101";
    pass->unlock = 1;
    pass->stage = pass->lastOpenStage = stage;
    enlist(pass, ActivityId::BATTLE_PASS);
    return pass;
}

}
