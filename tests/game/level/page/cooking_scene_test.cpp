#include "game/level/page/cooking_scene.h"

#include "engine/draw/screen.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"
#include "tests/support/level/test_level.h"

namespace zr {
namespace {

TEST(CookingScene, ANewPlayerStartsInTheFirstLevelAndWinsItByTaps) {
    TestGame game;
    TestLevel level(game);
    EXPECT_EQ(level.fsm().getLevelConfig()->levelId, "5011");
    level.win();
    EXPECT_TRUE(LevelHelper::isLevelPass("5011"));
    EXPECT_FALSE(level.hud().object()->isActive());
}

TEST(CookingScene, WhoServesNobodyLoses) {
    TestGame game({.level = "5011"});
    TestLevel(game).lose();
    EXPECT_FALSE(LevelHelper::isLevelPass("5011"));
}

TEST(CookingScene, PlaysTheLevelThatWasEnteredWithTheBarThatFitsIt) {
    for (const auto& [id, hasRule] : {std::pair{"5012", false}, {"5023", true}}) {
        TestGame game({.level = id});
        TestLevel level(game);
        EXPECT_EQ(level.fsm().getLevelConfig()->levelId, id);
        EXPECT_EQ(level.hud().name().starts_with("CookingTopbar2"), !hasRule) << id;
        EXPECT_EQ(level.hud().ndLevelFailConditionBurn->isActive(), hasRule) << id;
        EXPECT_FALSE(level.hud().ndLevelFailConditionAngry->isActive()) << id;
        EXPECT_FALSE(engine::find("Pass")) << "only developers may skip a level";
    }
}

TEST(CookingScene, TheKitchenKeepsItsSizeAndItsExitsLieBeyondTheEdgesOfEveryScreen) {
    for (const auto& [width, height] : {std::pair{2400, 1080}, {1663, 1247}}) {
        TestGame game({.level = "5011", .prepare = [w = width, h = height] { engine::screen().set(w, h); }});
        EXPECT_NEAR(engine::find("GameView")->localScale().x, 1, 0.01f);
        const float beyond = float(width) / 200 + 1.5f;
        EXPECT_NEAR(engine::find("CustomerOutRef01")->position().x, -beyond, 0.01f);
        EXPECT_NEAR(engine::find("CustomerOutRef02")->position().x, beyond, 0.01f);
        EXPECT_NEAR(engine::find("CustomerRef01")->position().x, width > 2000 ? -5.8f : -6.1f, 0.01f);
    }
}

TEST(CookingScene, WithoutEnergyTheKitchenStaysIdle) {
    auto drain = [] { EnergyMan::getInstance()->costEnergy(storage().energy); };
    TestGame game({.level = "5011", .prepare = drain});
    game.advance(5);
    const auto page = engine::findFirst<CookingScene>();
    EXPECT_FALSE(page->isStartLevelSuccess);
    EXPECT_FALSE(page->_gameStatusController->object()->isActive());
    EXPECT_FALSE(GameMan::getInstance()->fsm);
    EXPECT_TRUE(game.isOpen("PopupPower"));
}

}
}
