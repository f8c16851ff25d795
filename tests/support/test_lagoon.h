#pragma once
#include "tests/support/test_level.h"

/// A level of Rainbow Lagoon, by default one in which every area is open and every dish is ordered.
///
///     TestGame game(TestLagoon::options());
///     TestLagoon lagoon(game);
///     lagoon.play({TestLagoon::kMango, TestLagoon::kCherry});
class TestLagoon : public TestLevel {
public:
    enum Area { kJug = 30001, kBlender, kSecondJug, kSecondBlender, kShaver, kCup, kMango, kCherry, kBlueberry };

    /// `upgradeLevel` is that of every item of the market.
    static TestGame::Options options(int levelId = 3101, int upgradeLevel = 0);
    explicit TestLagoon(TestGame& game) : TestLevel(game), game_(game) {}

    void play(const std::vector<Area>& taps);  ///< with time for each food to land; a blender is waited for
    static int foodOn(Area area);              ///< that a tap could take from there; 0: none

private:
    TestGame& game_;
};
