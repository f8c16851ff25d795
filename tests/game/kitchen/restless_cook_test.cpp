// The restaurants under a finger that follows no recipe.
#include <random>
#include <set>

#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/hud/trash_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/energy_man.h"
#include "game/tutorials/level/fte_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_restaurant.h"
#include "tests/support/services/test_offers.h"

using namespace zr;
using PopupWindow::PopupWindowBase;

namespace {

// The boosts that someBoosts() draws from. PUDDING is not among them; it is tapped in the level by
// tapFurniture().
constexpr BoostType kBoosts[] = {BoostType::SUPER_COOK, BoostType::DOUBLE_PROFIT, BoostType::INSTANT_COOK,
                                 BoostType::AUTO_SERVE, BoostType::COMBO_DELAY};

/// Taps anything, also twice; pauses and picks boosts; takes or refuses offers, and tries a lost level again.
class RestlessCook {
public:
    // chance_ has to be ready before game_, since the prepare step made by wealthy() draws boosts
    // from it.
    RestlessCook(TestGame::Options start, int seed) : chance_(seed), game_(wealthy(std::move(start), seed)) {
        EnergyMan::getInstance()->setUnlimitedEnergy(3600);
    }

    void fidget(int moves) {
        // Stops early once the level is won, as there is nothing left to tap.
        while (moves-- > 0 && !isWon()) {
            // Windows and lessons are answered in only about half of the moves, so that taps also
            // fall while a lesson still waits for its own.
            if (!TestLevel::isPlaying() || TestGuide::isDark()) {
                if (oneIn(2)) answer();
            } else if (oneIn(40)) {
                tapIfShown(TestLevel::hud().pauseBtn);
            } else if (oneIn(20)) {
                tapFurniture();
            }
            // Sampled at each move and kept once true, because the lesson may be over by the time
            // the test asks.
            hasMetLesson |= FTEMan::getInstance()->inDoing();
            if (!PopupWindowBase::getTopWindow()) tapAnyArea();
            // Mostly waits 0 to 29 frames of 1/60 s, less than half a second. One move in thirty
            // waits 6 s, long enough for food to finish or burn.
            game_.advance(oneIn(30) ? 6 : double(chance_() % 30) / 60);
        }
        // Leaves any window that is still open, so the caller goes on with a running or a won
        // level. It has 60 tries of 0.5 s, or 30 s.
        for (int tries = 0; tries < 60 && !TestLevel::isPlaying() && !isWon(); ++tries) {
            answer();
            game_.advance(0.5);
        }
        // ASSERT leaves this method alone, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop
        // as well.
        ASSERT_TRUE(TestLevel::isPlaying() || isWon()) << "the level does not go on";
    }

    void replay() { kitchen_.restartWith(someBoosts()); }
    bool hasMetLesson = false;

    /// Three quick taps all round, with a tap on each bin between, free every place sooner or later.
    void expectNothingStuck() {
        // Starts with all areas and strikes off each one that is seen free. The places need not be
        // free at the same moment.
        std::set<int> stuck;
        for (const MapSupplyArea* area : board().areas) stuck.insert(area->areaId);
        for (int rounds = 0; rounds < 20 && !stuck.empty(); ++rounds) {
            for (const MapSupplyArea* area : board().areas) {
                // Struck off without a look: the areas of this type are not asked for food.
                if (area->getComponentType() == AreaComponentType::ANIM) stuck.erase(area->areaId);
                // One tap on a DISH area, which isFree() lets pass whatever it holds; three
                // elsewhere, to throw food away.
                for (int taps = area->getComponentType() == AreaComponentType::DISH ? 1 : 3; taps > 0; --taps) {
                    // The level may end under these taps; then nothing is judged.
                    if (!TestLevel::isPlaying()) return;
                    kitchen_.tapArea(area->areaId);
                    // Checked after every tap, since a place may be free for just a moment before
                    // another tap fills it.
                    std::erase_if(stuck, isFree);
                }
            }
            // Four looks 0.4 s apart give cookers time to finish, and catch a place that empties
            // in between.
            for (int glances = 0; glances < 4; ++glances) {
                game_.advance(0.4);
                std::erase_if(stuck, isFree);
            }
        }
        EXPECT_EQ(stuck, std::set<int>());
    }

    /// A tidy cook takes over: the lesson ends, and so does the level.
    void expectAnEnd() {
        kitchen_.cookUntil([] { return !FTEMan::getInstance()->inDoing(); });
        EXPECT_FALSE(FTEMan::getInstance()->inDoing());
        // The condition is never met, so the cook goes on until cookUntil() gives up by itself.
        kitchen_.cookUntil([] { return false; });
        kitchen_.letRunOut();
    }

private:
    // Wraps the prepare step of the options. It is called while game_ is being initialised, so
    // neither it nor the lambda may touch game_ or kitchen_.
    TestGame::Options wealthy(TestGame::Options start, int seed) {
        start.seed = seed;
        // Some boosts are opened by wins on the porch, which would be wins of its lessons' levels.
        start.prepare = [this, reach = start.prepare, hasBoosts = !start.lessons || !start.level.starts_with('1')] {
            // The level's own progress is set first, and the extras are laid on top.
            reach();
            if (hasBoosts) TestIsland::unlockBoosts();
            test_offers::finishOfferLessons();
            test_offers::setGems(5000);
            for (const BoostType boost : kBoosts) test_offers::setBoosts(boost, 9);
            test_offers::setBoosts(BoostType::PUDDING, 9);
            for (const BoostType boost : someBoosts()) BoostsMan::getInstance()->setBoostInUse(boost, true);
        };
        return start;
    }
    static Map& board() { return *TestLevel::fsm().map; }
    static bool isWon() { return board()._isGameOver; }

    /// A dish in a cooker only waits for its guest, and a machine that starts by itself is never empty.
    static bool isFree(int areaId) {
        // An area can hold several components, and one occupied component is enough to make it
        // count as not free.
        return std::ranges::all_of(TestRestaurant::area(areaId).areaComponents, [](const BasicAreaComponent* place) {
            const auto* cooker = dynamic_cast<const CookAreaComponent*>(place);
            if (!cooker) return place->type == AreaComponentType::DISH || place->currentOutput() == 0;
            // Three ways to be free: not cooking, self-starting with no input, or holding a dish
            // that a guest can take.
            return !cooker->cookContent->cooking || (cooker->row().autoStart && cooker->cookContent->noInput()) ||
                   TestLevel::fsm().foodMan->canServeCustomer(cooker->currentOutput());
        });
    }

    // The generator is fixed by the standard and the remainder adds nothing of the library's own,
    // so a seed leads to the same draws everywhere. An additional draw shifts all that follow.
    bool oneIn(unsigned times) { return chance_() % times == 0; }
    std::vector<BoostType> someBoosts() {
        std::vector<BoostType> boosts;
        // Each boost is drawn on its own with a chance of one in three, so the list may be empty
        // or hold all five.
        std::ranges::copy_if(kBoosts, std::back_inserter(boosts), [this](BoostType) { return oneIn(3); });
        return boosts;
    }
    void tapIfShown(const ObjectRef& object) {
        // Null, inactive and shrunken objects are passed over, so callers can hand in whatever a
        // search returned.
        if (object && object->isActive() && object->worldScale().x > 0) game_.engine().tap(object);
    }
    void tapAnyArea() {
        const int areaId = board().areas[chance_() % board().areas.size()]->areaId;
        // One time in four the tap is doubled without a pause, which is how food gets thrown away
        // by chance.
        for (int taps = oneIn(4) ? 2 : 1; taps > 0; --taps) kitchen_.tapArea(areaId);
    }
    void tapFurniture() {
        tapIfShown(engine::find("DecorationParent")->findDeep("gong"));
        if (oneIn(3)) tapIfShown(TestLevel::hud().object()->findDeep("pudding"));
        if (const auto trash = engine::findFirst<TrashController>()) tapIfShown(trash->object());
    }

    void answer() {
        const auto top = PopupWindowBase::getTopWindow();
        // A dark screen or the lack of a window is left to the guide. Any other window must have a
        // frame and be open, or nothing is done in this move.
        if (TestGuide::isDark() || !top) {
            TestGuide::follow(game_);
        } else if (const ObjectRef frame = top->object()->find("frame"); frame && TestGame::isOpen(top->Name())) {
            if (const ObjectRef boosts = frame->find("boosts"); boosts && oneIn(2))
                tapIfShown(boosts->children()[chance_() % boosts->children().size()]);
            // Takes the first button that the window has, in this order. Where there is an
            // "accept", each button found is pressed with a chance of one half; otherwise the
            // window is left with back().
            for (const char* button : {"start", "retry", "continue", "accept"})
                if (frame->find(button) && (!frame->find("accept") || oneIn(2))) return tapIfShown(frame->find(button));
            game_.back();
        }
    }

    // Keep the three members in this order: the options of game_ use chance_, and kitchen_ takes
    // game_.
    std::mt19937 chance_;
    TestGame game_;
    TestRestaurant kitchen_{game_};
};

struct Restaurant {
    const char* name;
    std::vector<int> levels;  ///< without a rule, timed, and with two of the rules
    std::vector<int> lessons;
};
// GoogleTest finds this by the type of its argument and prints the name instead of raw bytes.
void PrintTo(const Restaurant& restaurant, std::ostream* out) { *out << restaurant.name; }

const Restaurant kRestaurants[] = {
    {"Porch", {1251, 1252, 1233, 1243}, {1011, 1021, 1031, 1061, 1101, 1141, 1191, 1221}},
    {"Wharf", {4361, 4262, 4353, 4363}, {4011, 4031, 4081, 4131, 4181, 4231, 4281, 4331}},
    {"EmberHill", {2401, 2152, 2353, 2363}, {2011, 2041, 2081, 2141, 2201, 2271, 2341}},
    {"Lagoon", {3101, 3052, 3083, 3093}, {3011, 3041, 3071}}};

// Shuffled runs start at a hundred times the random seed. Each level adds 1, and no list has a
// hundred levels, so the runs share no seeds.
class RestlessCookTest : public testing::TestWithParam<Restaurant> {
protected:
    /// With `--gtest_shuffle --gtest_repeat=N`, other seeds each time.
    int seed = GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() * 100 : 0;
};

}

TEST_P(RestlessCookTest, LeavesNoFoodStuckAndTheLevelComesToAnEnd) {
    for (const int level : GetParam().levels) {
        // Raises the seed before the lines below use it. The trace names level and seed, which are
        // what it takes to repeat a failure.
        SCOPED_TRACE(engine::concat("level ", level, ", seed ", ++seed));
        RestlessCook cook(TestRestaurant::options(level, seed % 3), seed);
        for (int tries = 0; tries < 2; ++tries) {
            if (tries > 0) cook.replay();
            ASSERT_NO_FATAL_FAILURE(cook.fidget(70));
            cook.expectNothingStuck();
            ASSERT_NO_FATAL_FAILURE(cook.fidget(30));
            // After a win there is no level to replay.
            if (!TestLevel::isPlaying()) break;
        }
        cook.expectAnEnd();
    }
}

TEST_P(RestlessCookTest, IsTrappedByNoLesson) {
    for (const int level : GetParam().lessons) {
        SCOPED_TRACE(engine::concat("level ", level, ", seed ", ++seed));
        RestlessCook cook(TestRestaurant::withLessons(level, seed % 3), seed);
        ASSERT_NO_FATAL_FAILURE(cook.fidget(60));
        // Without this, a level that starts no lesson would pass and prove nothing.
        EXPECT_TRUE(cook.hasMetLesson);
        cook.expectAnEnd();
    }
}

INSTANTIATE_TEST_SUITE_P(, RestlessCookTest, testing::ValuesIn(kRestaurants),
                         [](const auto& info) { return info.param.name; });
