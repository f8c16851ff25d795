/*
 * Builds an island plan from a few JSON members and compares the whole text of its refusal, which
 * is empty for a plan that is accepted. The facts are the same in each case, so only the market
 * and the stands decide.
 */
#include "tools/content/island/island_plan.h"

#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/data/json.h"

namespace content {

namespace {

/// Ten slots on a straight road at y -100, the first at bend 0.75, and a boost that opens with the fifth at bend 2.4.
std::string refusalOf(const std::string& members) {
    IslandFacts facts{.id = 1, .rounds = {{0, "5", 1, 10}}};
    facts.boostSlots.set("PUDDING", 5);
    try {
        // The constructor does the checking, so the plan itself is not looked at.
        const IslandPlan plan(
            engine::parseJson(engine::concat(R"({"stretches": [{"map": 5, "bends": [-100], )", members, "}]}")), facts);
        return "";
    } catch (const engine::DataError& error) { return error.what(); }
}

TEST(IslandPlan, RefusesAStandInTheWayAndAMarketOutOfSight) {
    const char* inTheWay = "the stand of slot 5 touches the road, a slot or its pin";
    // Slot 1 is at bend 0.75: a market at bend 1 is 0.25 away and passes, one at bend 3 is 2.25
    // away and is refused.
    const struct {
        const char *what, *members, *refusal;
    } cases[] = {
        {"it finds a place itself", R"("market": [1, 100])", ""},
        {"above the pins", R"("market": [1, 100], "stands": {"5": [2.4, 160]})", ""},
        {"on the road", R"("market": [1, 100], "stands": {"5": [2.6, -150]})", inTheWay},
        {"behind the next slot's pin", R"("market": [1, 100], "stands": {"5": [2.8, 60]})", inTheWay},
        {"a far market", R"("market": [3, 100])", "the market of map 5 is too far from slot 1"},
    };
    for (const auto& c : cases) EXPECT_EQ(refusalOf(c.members), c.refusal) << c.what;
}

}

}
