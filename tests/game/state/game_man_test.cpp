#include "game/state/game_man.h"

#include "game/config/config.h"
#include "game/devtools/strategy/robot2_man.h"
#include "tests/support/test_game.h"

namespace {
using namespace zr;

TEST(GameMan, DrivesItsRobotOnlyOutsideARelease) {
    TestGame game("Main");
    EXPECT_FALSE(GameMan::getInstance()->robot2Man);
    GameMan::getInstance()->pause();

    GameMan::getInstance()->DestroySelf();
    game.step();
    *Config::s_isOpenCheatSystem = true;
    const auto manager = GameMan::getInstance();
    manager->start();
    ASSERT_TRUE(manager->robot2Man);
    manager->pause();
    EXPECT_TRUE(manager->robot2Man->bPause);
    manager->resume();
    EXPECT_FALSE(manager->robot2Man->bPause);
}

}
