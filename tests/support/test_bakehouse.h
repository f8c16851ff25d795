#pragma once
#include "game/state/item_types.h"
#include "tests/support/test_level.h"

/// A level of Ember Hill, by default one in which every area is open and every dish is ordered.
///
///     TestGame game(TestBakehouse::options());
///     TestBakehouse bakehouse(game);
///     bakehouse.play({TestBakehouse::kDough, TestBakehouse::kBoard});
class TestBakehouse : public TestLevel {
public:
    enum Area {
        kGlasses = 20001,
        kBoard,
        kSecondBoard,
        kOven,
        kSecondOven,
        kPlate,
        kSecondPlate,
        kBasil,
        kFountain,
        kDough,
        kOil,
        kSauce,
        kCheese,
        kMushrooms,
        kHam
    };

    /// `upgradeLevel` is that of every item of the market.
    static TestGame::Options options(int levelId = 2401, int upgradeLevel = 0);
    explicit TestBakehouse(TestGame& game) : TestLevel(game), game_(game) {}

    void play(const std::vector<Area>& taps);  ///< with time for each food to land; an oven is waited for
    static int foodOn(Area area);              ///< that a tap could take from there; 0: none

private:
    TestGame& game_;
};
