#include <gtest/gtest.h>

#include "game/retention/backpack/boost_store_tip_controller.h"
#include "game/retention/backpack/popup_backpack.h"
#include "tests/support/island/test_gifts.h"
#include "tests/support/island/test_island.h"

namespace zr {
namespace {

struct OnMap : TestGame {
    TestIsland island{*this};
    OnMap() : TestGame({.page = "Main", .prepare = TestIsland::wonUpTo(7)}) {}

    PopupBackpack& openBag(const std::function<int(BoostType)>& count) {
        TestGifts::fillBag(count);
        TestGifts(*this).openBag();
        return *engine::findFirst<PopupBackpack>();
    }
};

TEST(PopupBackpack, HasACardForEachOwnedBoostInTheOrderOfTheirTypes) {
    OnMap game;
    EXPECT_TRUE(game.openBag([](BoostType) { return 0; }).NoItemObj->isActive());
    game.back();
    game.advance(1);

    const PopupBackpack& bag = game.openBag([](BoostType type) { return int(type) % 7 == 0 ? int(type) : 0; });
    std::vector<std::string> counts;
    for (const auto& card : bag.panel->getAllInChildren<PropsItem>()) counts.push_back(card->itemNum->text());
    EXPECT_EQ(counts, (std::vector<std::string>{"x7", "x14"}));
    EXPECT_FALSE(bag.NoItemObj->isActive());
}

TEST(PopupBackpack, ADragOnACardScrollsAndATapExplains) {
    OnMap game;
    const PopupBackpack& bag = game.openBag([](BoostType) { return 1; });
    const ObjectRef card = bag.panel->child(5);
    const float top = bag.panel->position().y;
    game.engine().drag(card, bag.panel->child(1));
    game.advance(1);
    EXPECT_GT(bag.panel->position().y, top + 1);
    EXPECT_FALSE(game.isOpen("BoostStoreTipController"));

    game.engine().tap(card);
    game.island.waitFor("BoostStoreTipController");
    EXPECT_EQ(engine::findFirst<BoostStoreTipController>()->itemName->text(), card->get<PropsItem>()->itemName->text());
}

}
}
