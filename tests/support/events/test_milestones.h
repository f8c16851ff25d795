#pragma once
#include "game/activities/battlepass/battle_pass_activity.h"
#include "game/activities/milestone/milestone_activity.h"
#include "game/config/tables/activities.h"
#include "tests/support/table_overlay.h"

/// The kinds of activities that no calendar starts, made by hand in a running game.
namespace test_milestones {

/// Registers it with the manager, open for an hour from now.
void enlist(const std::shared_ptr<zr::ActivityBase>& activity, int activityId);

/// Takes the diner and its island over: two branches of three milestones with five levels each and a reward. The second
/// branch opens with milestone 3. Its first `won` levels are passed.
std::shared_ptr<zr::MilestoneActivity> startMilestones(int won = 0);

/// Ten stages of 100 points. The free reward of `unreadableStage` cannot be read.
class PassTable {
public:
    explicit PassTable(int unreadableStage = 0);
    std::function<void()> prepare() const;  ///< for `TestGame::Options`

private:
    TableOverlay tables_;
};
std::shared_ptr<zr::BattlePassActivity> startPass(int stage);  ///< unlocked, without the pass

}
