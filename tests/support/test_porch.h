#pragma once
#include "tests/support/test_level.h"

/// A level of Sunrise Porch.
///
///     TestGame game(TestPorch::options());
///     TestPorch porch(game);
///     porch.play({TestPorch::kBatter, TestPorch::kGriddle, TestPorch::kGriddle});
class TestPorch : public TestLevel {
public:
    enum Area {
        kUrn = 10001,
        kPlate,
        kSecondPlate,
        kGriddle,
        kSecondGriddle,
        kSkillet,
        kBerries,
        kSyrup,
        kCream,
        kBatter,
        kCheese
    };
    static constexpr int kWholeMenu = 1251;  ///< a level in which everything is open

    /// `upgradeLevel` is that of every item of the market.
    static TestGame::Options options(int levelId = kWholeMenu, int upgradeLevel = 0);
    explicit TestPorch(TestGame& game) : TestLevel(game), game_(game) {}

    /// Each tap waits until its area has finished cooking, and leaves time for the food to land.
    void play(const std::vector<Area>& taps);
    void waitFor(Area cooker);
    static int foodIn(Area area);  ///< 0: none

private:
    TestGame& game_;
};
