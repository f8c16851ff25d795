#pragma once
#include "game/state/item_types.h"
#include "tests/support/test_level.h"

/// A level of the diner in which every area is open and every dish is ordered.
///
///     TestGame game(TestDiner::options());
///     TestDiner diner(game);
///     diner.play({TestDiner::kBuns, TestDiner::kPatties});
class TestDiner : public TestLevel {
public:
    enum Area { kBuns = 50001, kPatties, kPlate, kPan, kSecondPlate, kSecondPan, kLettuce, kMachine, kShelf };

    /// `upgradeLevel` is that of every item of the market.
    static TestGame::Options options(int upgradeLevel = 0);
    explicit TestDiner(TestGame& game) : TestLevel(game), game_(game) {}

    void play(std::initializer_list<Area> taps);  ///< with time for each food to land
    void restartWith(std::initializer_list<zr::BoostType> boosts);
    void waitForPhase(Area cooker, int phase);
    void fillSpots();  ///< until four guests wait; their patience lasts from now on

private:
    TestGame& game_;
};
