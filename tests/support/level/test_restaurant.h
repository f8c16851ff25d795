#pragma once
#include "game/config/item_types.h"
#include "tests/support/level/test_level.h"

namespace zr {
class MapSupplyArea;
}

/// A level in which the test itself says where the finger goes. The classes below name the areas of each restaurant;
/// their `options` begin in a level with the whole menu, unless another is asked for.
///
///     TestGame game(TestPorch::options());
///     TestPorch porch(game);
///     porch.play({TestPorch::kBatter, TestPorch::kGriddle, TestPorch::kGriddle});
class TestRestaurant : public TestLevel {
public:
    /// `upgradeLevel` is that of every item that the market sells by then.
    static TestGame::Options options(int levelId, int upgradeLevel = 0);
    static TestGame::Options withLessons(int levelId, int upgradeLevel = 0);
    /// `landing`: the pause after each tap of `play`.
    explicit TestRestaurant(TestGame& game, engine::Seconds landing = 0.45) : TestLevel(game), landing_(landing) {}

    static zr::MapSupplyArea& area(int id);
    static int foodIn(int areaId);  ///< that a tap could take from there; 0: none

    void play(const std::vector<int>& taps);  ///< each waits until its area has finished cooking
    void waitFor(int cooker);
    void waitForPhase(int cooker, int phase);
    void throwAway(int areaId);
    void restartWith(const std::vector<zr::BoostType>& boosts);
    void fillSpots();  ///< until four guests wait; their patience lasts from now on

private:
    const engine::Seconds landing_;
};

template <int WholeMenu>
struct TestRestaurantAt : TestRestaurant {
    static constexpr int kWholeMenu = WholeMenu;
    using TestRestaurant::TestRestaurant;
    static TestGame::Options options(int levelId = kWholeMenu, int upgradeLevel = 0) {
        return TestRestaurant::options(levelId, upgradeLevel);
    }
};

struct TestDiner : TestRestaurantAt<5141> {
    enum Area { kBuns = 50001, kPatties, kPlate, kPan, kSecondPlate, kSecondPan, kLettuce, kMachine, kShelf };
    explicit TestDiner(TestGame& game) : TestRestaurantAt(game, 0.25) {}
};

struct TestPorch : TestRestaurantAt<1251> {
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
    using TestRestaurantAt::TestRestaurantAt;
};

struct TestWharf : TestRestaurantAt<4361> {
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
    explicit TestWharf(TestGame& game) : TestRestaurantAt(game, 0.6) {}
    void strikeGong();
};

struct TestBakehouse : TestRestaurantAt<2401> {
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
    using TestRestaurantAt::TestRestaurantAt;
};

struct TestLagoon : TestRestaurantAt<3101> {
    enum Area { kJug = 30001, kBlender, kSecondJug, kSecondBlender, kShaver, kCup, kMango, kCherry, kBlueberry };
    using TestRestaurantAt::TestRestaurantAt;
};
