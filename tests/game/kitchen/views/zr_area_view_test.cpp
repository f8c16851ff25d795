#include "game/kitchen/views/zr_area_view.h"

#include <sys/inotify.h>
#include <unistd.h>

#include <filesystem>

#include "game/foundation/effects/particle_util.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/food_display_node.h"
#include "game/kitchen/views/progress_bar_controller.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/sound/sound_log.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "tests/support/level/test_restaurant.h"

using namespace zr;
using enum TestDiner::Area;

namespace {

ZRAreaView& view(int areaId) { return *ZRAreaView::of(*TestLevel::fsm().map->findAreaById(areaId)); }
ObjectRef node(int areaId) { return view(areaId).getViewRect(); }
ProgressBarController& bar(int areaId) { return *view(areaId).progressController; }
bool warns(int areaId) { return bar(areaId).object()->findDeep("burnprogress_tip")->isActive(); }

/// The foods' pictures that can be seen in an object.
std::string foodsIn(const ObjectRef& object) {
    std::vector<std::string> names;
    for (const auto& picture : object->getAllInChildren<TSLibraryVestaDynamicTexture::DynamicTextureHolder>())
        names.push_back(picture->spriteName());
    return engine::joinTexts(names, " ");
}
std::string foodsOn(int areaId) { return foodsIn(node(areaId)); }
std::string foodsInFlight() { return foodsIn(TestLevel::fsm().map->EffectLayer); }

int ordersOf(int foodId) {
    int count = 0;
    for (const auto& guest : TestLevel::customers().getWaitingCustomers())
        count += int(std::ranges::count(guest->_foodList, foodId));
    return count;
}

/// Notes which files are opened below a folder.
class OpenedFiles {
public:
    explicit OpenedFiles(const std::string& folder) {
        inotify_add_watch(watch_, folder.c_str(), IN_OPEN);
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_directory()) inotify_add_watch(watch_, entry.path().c_str(), IN_OPEN);
    }
    ~OpenedFiles() { close(watch_); }

    std::string take() {
        std::string names;
        alignas(inotify_event) char buffer[1 << 14];
        for (ssize_t size; (size = read(watch_, buffer, sizeof buffer)) > 0;) {
            for (ssize_t at = 0; at < size;) {
                const auto* event = reinterpret_cast<const inotify_event*>(buffer + at);
                if (event->len > 0 && !(event->mask & IN_ISDIR)) names += std::string(event->name) + " ";
                at += ssize_t(sizeof(inotify_event) + event->len);
            }
        }
        return names;
    }

private:
    const int watch_ = inotify_init1(IN_NONBLOCK);
};

}

TEST(ZRAreaView, EveryDishOfTheDinerIsMadeAndServedByThePointer) {
    TestGame game(TestDiner::options());
    TestDiner diner(game);
    diner.fillSpots();
    const auto serve = [&](TestDiner::Area from, int foodId) {
        diner.cookUntil([&] { return ordersOf(foodId) > 0; });
        const int before = ordersOf(foodId);
        diner.tapArea(from);
        EXPECT_EQ(ordersOf(foodId), before - 1) << foodId;
    };
    EXPECT_EQ(foodsOn(kShelf), "cola cola cola");
    serve(kShelf, 5106);
    EXPECT_EQ(foodsOn(kShelf), "cola cola") << "the shelf shows what is left";

    diner.play({kBuns, kBuns, kLettuce, kPatties, kPatties});
    EXPECT_EQ(foodsOn(kPlate), "bun_lettuce");
    EXPECT_EQ(foodsOn(kSecondPlate), "bun");
    diner.waitForPhase(kSecondPan, 1);
    diner.play({kPan, kSecondPan});
    EXPECT_EQ(foodsOn(kPlate), "burger_deluxe");
    EXPECT_EQ(foodsOn(kSecondPlate), "burger");
    serve(kPlate, 5202);
    serve(kSecondPlate, 5201);
    EXPECT_EQ(foodsOn(kPlate) + foodsOn(kSecondPlate) + foodsOn(kPan), "");
}

TEST(ZRAreaView, AFoodFliesFromWhereItLayToWhereItStaysAndIsNeverSeenTwice) {
    TestGame game(TestDiner::options());
    TestDiner diner(game);
    const auto flyer = [&] { return diner.fsm().map->EffectLayer->children().back()->position(); };
    diner.tapArea(kBuns);
    for (int frame = 0; frame < 30; ++frame) {
        EXPECT_EQ(foodsInFlight() + foodsOn(kPlate), "bun") << frame;
        game.step();
    }

    diner.cookUntil([] { return ordersOf(5106) > 0; });
    const auto glasses = node(kShelf)->getAllInChildren<TSLibraryVestaDynamicTexture::DynamicTextureHolder>();
    ASSERT_EQ(glasses.size(), 3u);
    diner.tapArea(kShelf);
    EXPECT_LT((flyer() - glasses.back()->object()->position()).length(), 0.4f);

    diner.cookUntil([] { return foodsOn(kShelf).empty(); });
    game.engine().until([] { return foodsInFlight() == "cola cola cola"; }, 10);
    const auto third = glasses.back();
    engine::Vec3 last;
    while (foodsInFlight() == "cola cola cola") {
        last = flyer();
        game.step();
    }
    EXPECT_EQ(foodsOn(kShelf), "cola cola cola") << "they come as the others go";
    EXPECT_LT((last - third->object()->position()).length(), 0.3f);
}

TEST(ZRAreaView, APattyIsSeenRawDoneInDangerBurntAndGone) {
    TestGame game(TestDiner::options());
    TestDiner diner(game);
    EXPECT_FALSE(bar(kPan).object()->isActive());
    diner.tapArea(kPatties);
    EXPECT_EQ(foodsInFlight(), "patty_raw");
    EXPECT_EQ(foodsOn(kPan), "") << "it is not seen twice";
    game.advance(2.5);
    EXPECT_EQ(foodsInFlight(), "");
    EXPECT_EQ(foodsOn(kPan), "patty_raw_0_0");
    EXPECT_NEAR(bar(kPan).progressCook->fillAmount(), 0.5, 0.02);

    Timer::getInstance()->pause();
    game.advance(5);
    Timer::getInstance()->resume();
    game.step();
    EXPECT_NEAR(bar(kPan).progressCook->fillAmount(), 0.5, 0.02) << "a pause leaves the bar where it stood";

    diner.waitForPhase(kPan, 1);
    EXPECT_EQ(foodsOn(kPan), "patty_raw_1_0");
    EXPECT_TRUE(bar(kPan).ndBurn->isActive());
    game.advance(5.4);
    EXPECT_FALSE(warns(kPan));
    game.advance(0.4);
    EXPECT_TRUE(warns(kPan)) << "after 70 % of 8 s";
    diner.waitForPhase(kPan, 2);
    EXPECT_EQ(foodsOn(kPan), "patty_raw_2_0");
    EXPECT_FALSE(bar(kPan).object()->isActive());

    diner.fsm().map->switchToStartScorch();
    game.advance(1);
    EXPECT_EQ(foodsOn(kPan), "patty_raw_1_0");
    EXPECT_NEAR(bar(kPan).progressBurn->fillAmount(), 1 / 8.0, 0.02);
    EXPECT_FALSE(warns(kPan)) << "a second chance begins without the old warning";

    diner.waitForPhase(kPan, 2);
    diner.tapArea(kPan);
    diner.tapArea(kPan);
    EXPECT_EQ(foodsOn(kPan), "");
    EXPECT_TRUE(engine::find("black_smoke"));
}

TEST(ZRAreaView, EachTapBouncesAndSoundsInItsOwnFrame) {
    TestGame game(TestDiner::options());
    TestDiner diner(game);
    const auto size = [](int areaId) { return node(areaId)->findDeep("content")->localScale().x; };
    TSLibraryVestaSound::SoundGlobalSetting::Instance()->soundLog = true;
    game.engine().press(node(kPlate));  // empty: the tap can do nothing
    EXPECT_GT(size(kPlate), 1);
    EXPECT_TRUE(game.engine().hasLogged("Kitchen_Tap"));
    game.engine().press(node(kBuns), 1);
    game.engine().press(node(kPatties), 2);
    for (const int finger : {0, 1, 2}) game.engine().release(finger);
    EXPECT_EQ(foodsInFlight(), "bun patty_raw") << "fingers count while another is still down";

    for (int tap = 0; tap < 10; ++tap) {
        diner.tapArea(kSecondPlate);
        game.step();
        EXPECT_LE(size(kSecondPlate), 1.1f);
    }
    game.advance(0.3);
    EXPECT_FLOAT_EQ(size(kSecondPlate), 1);

    diner.fsm().map->_isGameOver = true;
    diner.tapArea(kBuns);
    EXPECT_FLOAT_EQ(size(kBuns), 1);
    EXPECT_EQ(foodsInFlight(), "");
}

TEST(ZRAreaView, ARestartBuildsTheCookersAnewWhenSuperCookCameOrWent) {
    TestGame game(TestDiner::options(TestDiner::kWholeMenu, 2));
    TestDiner diner(game);
    const int cookers = node(kPan)->parent()->childCount();
    for (const bool superCook : {true, false}) {
        superCook ? diner.restartWith({BoostType::SUPER_COOK}) : diner.restartWith({});
        EXPECT_TRUE(view(kPan).name.ends_with(superCook ? "/pan-super-lv2.prefab" : "/pan-lv2.prefab"));
        EXPECT_EQ(node(kPan)->name(), "50004-lv2");
        EXPECT_EQ(node(kPan)->parent()->childCount(), cookers);
        diner.play({kBuns, kPatties});
        diner.waitForPhase(kPan, 1);
        EXPECT_EQ(bar(kPan).ndSuper->isActive(), superCook);
        EXPECT_EQ(bar(kPan).ndBurn->isActive(), !superCook);
        diner.play({kPan});
        EXPECT_EQ(foodsOn(kPlate), "burger");
    }
}

TEST(MapCookContent, APanThatFriedAtARestartDoesNotKeepTheSizzleOn) {
    TestGame game(TestDiner::options());
    TestDiner diner(game);
    diner.play({kPatties, kPatties});
    ASSERT_EQ(GameUtil::getAudioCount("Kitchen_Fry"), 2);
    diner.restartWith({});
    diner.play({kPatties});
    diner.waitForPhase(kPan, 1);
    EXPECT_EQ(GameUtil::getAudioCount("Kitchen_Fry"), 0);
}

TEST(KitchenArt, NoFileIsReadInTheMiddleOfALevel) {
    const TestFolder content;  // a copy, so that other tests' reading is not seen
    std::filesystem::copy(CONTENT_FOLDER, std::string(content), std::filesystem::copy_options::recursive);
    OpenedFiles opened(content);
    TestGame::Options options = TestDiner::options(TestDiner::kWholeMenu, 1);
    options.content = content;
    TestGame::decodesAsPlayed = true;
    TestGame game(options);
    TestGame::decodesAsPlayed = false;
    TestDiner diner(game);
    ASSERT_NE(opened.take(), "") << "the watch works";

    diner.play({kPatties, kBuns});
    diner.tapArea(kPlate);
    diner.tapArea(kPlate);
    diner.waitForPhase(kPan, 2);
    diner.cookUntil([&] { return diner.customers().getCustomerSuccessCount() >= 8; });
    EXPECT_EQ(engine::replaceAll(opened.take(), "BGM_Map5.ogg ", ""), "") << "only music streams, on its own thread";
}
