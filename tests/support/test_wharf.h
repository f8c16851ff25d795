#pragma once
#include "tests/support/test_level.h"

/// A level of Lantern Wharf.
///
///     TestGame game(TestWharf::options());
///     TestWharf wharf(game);
///     wharf.play({TestWharf::kPot, TestWharf::kPot, TestWharf::kTureen});
class TestWharf : public TestLevel {
public:
    enum Area {
        kSteamer = 40001,
        kSecondSteamer,
        kThirdSteamer,
        kBowl,
        kSecondBowl,
        kPoacher,
        kWok,
        kDrawer,
        kOtter,
        kWraps,
        kPot,
        kTureen,
        kPlatter,
        kBoiler
    };
    enum Dish { kDumpling = 4201, kSoup, kFried, kEggSoup, kHenSoup, kFeast };
    static constexpr int kWholeMenu = 4361;  ///< a level in which everything is open

    /// `upgradeLevel` is that of every item of the market.
    static TestGame::Options options(int levelId = kWholeMenu, int upgradeLevel = 0);
    explicit TestWharf(TestGame& game) : TestLevel(game), game_(game) {}

    /// Each tap waits until its area has stopped cooking, and leaves time for the food to land.
    void play(const std::vector<Area>& taps);
    void waitFor(Area cooker);
    void strikeGong();
    static int foodIn(Area area);  ///< 0: none

private:
    TestGame& game_;
};
