// The kinds of art that the diner does not use: foods at hang points, animated cookers, workers and decorations.
#include "engine/data/files.h"
#include "engine/draw/skeleton.h"
#include "game/foundation/input/custom_event_trigger_listener.h"
#include "game/kitchen/views/cooking_anim_controller.h"
#include "game/kitchen/views/food_display_node.h"
#include "game/kitchen/views/kitchen_art.h"
#include "game/kitchen/views/map_view.h"
#include "game/kitchen/views/zr_area_tool_man.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "tests/game/kitchen/test_kitchen.h"
#include "tests/support/test_folder.h"

using namespace zr;
using engine::concat;
using engine::toText;

namespace {

/// A test kitchen with real views. An area is drawn from the template of its own name, or not at all; pictures come
/// from the diner's atlas.
class SeenKitchen : public TestKitchen {
public:
    SeenKitchen() {
        for (const char* name : {"Cookers", "DecorationParent"}) engine::create(name);
        layout_.cookerParentName = "Cookers";
        std::string moves = R"({"name": "toss", "length": 1}, {"name": "wait", "length": 1})";
        for (int i = 1; i <= 5; ++i) moves += concat(R"(, {"name": "aniLevel0)", i, R"(", "length": 0.4})");
        engine::files::write(folder_ / "figure.skel", concat(R"({"type": "SkeletonData", "bones": [{"name": "root"}],
            "skins": [{"name": "plain"}, {"name": "fine"}], "animations": [)",
                                                             moves, "]}"));
    }

    void art(const std::string& name, const std::string& components, const std::string& children = "") {
        engine::files::write(folder_ / KitchenArt::prefabPath("5", name + ".prefab"),
                             concat(R"({"name": ")", name, R"(", "components": [{"type": "BoxCollider2D"})",
                                    components.empty() ? "" : ",", components, R"(], "children": [)", children, "]}"));
        layout_.decorationInfo[name] = {{-3, 2, 0}, {1, 1, 1}, {}};
    }
    void show() {
        engine::resources().addRoot(folder_, true);
        rows().mapConfig->mapId = "5";
        for (const auto& area : rows().mapConfig->supplyAreas) {
            const Place& place = placeOf(area->areaId);
            area->mapId = "5";
            area->zorder = 100 * area->areaId;
            if (engine::resources().exists<engine::Asset>(KitchenArt::prefabPath("5", place.name + ".prefab")))
                area->ccbName = place.name;
            for (const char* level : {"", "-lv1"})
                layout_.areaInfo[concat(area->areaId, level)] = {{place.x, 0, 0}, {1, 1, 1}, {}};
        }
        for (const auto& row : rows().menu->foods) {
            row->scaleInTray = 1;
            row->cookingCcbUpgradeId = 1;
        }
        ZRAreaToolMan::getInstance()->toolData = layout_;
        const ObjectRef board = engine::create("Map");
        board->add<MapView>();
        open(board);
    }
    ObjectRef node(const std::string& name) { return ZRAreaView::of(area(name))->getViewRect(); }

private:
    TestFolder folder_;
    ZRToolData layout_;
};

const std::string kCooker = R"({"type": "CookingPhasesController", "workNode": "#work")";
const std::string kFigure = R"({"type": "Skeleton", "data": "figure.skel", "sortingOrder": 5})";

std::string sprite(const std::string& name) {
    return concat(R"({"name": ")", name, R"(", "components": [{"type": "SpriteRenderer"}]})");
}
std::string group(const std::string& name, const std::string& children, const std::string& component = "") {
    return concat(R"({"name": ")", name, R"(", "components": [)", component, R"(], "children": [)", children, "]}");
}

/// "object:picture" of all foods that can be seen in an object.
std::string foodsIn(const ObjectRef& object) {
    std::vector<std::string> names;
    for (const auto& picture : object->getAllInChildren<TSLibraryVestaDynamicTexture::DynamicTextureHolder>())
        names.push_back(picture->name() + ":" + picture->spriteName());
    return engine::joinTexts(names, " ");
}

}

TEST(SkeletonController, OneTemplateShowsEachStageOfADishOnTrayAndInOven) {
    SeenKitchen k;
    for (const auto& [name, picture] : {std::pair{"base", "#bun"}, {"sauce", "#lettuce"}, {"ham", "#patty"}}) {
        k.food(name).image = {picture};
        k.food(name).hungPoint = name;
        k.bin(name);
        k.art(name, "");
    }
    for (const char* name : {"sauced", "raw"}) k.food(name).image = {"pizza.prefab"};
    k.formula("base + sauce = sauced");
    k.formula("sauced + ham = raw");
    k.tray("board", "base sauced raw");
    k.cooker("oven", "raw > baked");
    const std::string points = concat(sprite("base"), ",", sprite("sauce"), ",", sprite("ham"), ",", sprite("rim"));
    k.art("pizza", R"({"type": "SkeletonController", "not_hideobj_list": ["#rim"]})", points);
    k.art("board", R"({"type": "TrayController"})",
          group("scaleRoot", group("refPos", "")) + "," + sprite("emptyNode0"));
    k.art("oven", kCooker + "}",
          group("work", sprite("replacable_0_0") + "," +
                            group("replacableCCB_0_0", points, R"({"type": "SkeletonController"})")));
    k.show();

    k.play("base sauce");
    EXPECT_EQ(foodsIn(k.node("board")), "base:bun sauce:lettuce") << "the base is found inside its formula";
    EXPECT_TRUE(k.node("board")->findDeep("rim")->isActive());
    EXPECT_FALSE(k.node("board")->findDeep("ham")->isActive());
    EXPECT_FALSE(k.node("board")->findDeep("emptyNode0")->isActive());
    k.play("ham board");
    EXPECT_EQ(foodsIn(k.node("oven")), "base:bun sauce:lettuce ham:patty");
    EXPECT_FALSE(k.node("oven")->findDeep("replacable_0_0")->isActive());
    EXPECT_EQ(foodsIn(k.node("board")), "");
    EXPECT_TRUE(k.node("board")->findDeep("emptyNode0")->isActive());
}

TEST(FoodDisplayNode, ChoosesItsPictureByWhereItIsShown) {
    SeenKitchen k;
    FoodConfig& soup = k.food("soup");
    soup.image = {"#bun"};
    soup.orderImage = {"#burger"};
    soup.transitionImage = {"#patty"};
    soup.tutorialImage = {"#lettuce"};
    soup.orderCombineFoodPrefab = "bowl.prefab";
    soup.combinePoint = "inside";
    soup.orderPlateImage = {"#cola", "#cola_lemon"};
    k.cooker("pot", "> soup");
    k.upgrade("pot", 2);
    soup.orderPlateAreaId = 1;
    k.art("bowl", "", sprite("inside") + "," + sprite("plate"));
    k.show();
    const struct {
        bool order, fly, tutorial;
        const char* shown;
    } cases[] = {{false, false, false, "food_icon:bun"},
                 {false, true, false, "food_icon:patty"},
                 {false, false, true, "food_icon:lettuce"},
                 {true, false, false, "inside:burger plate:cola_lemon"}};
    for (const auto& c : cases) {
        const auto food = FoodDisplayNode::create(engine::create("frame"), k.id("soup"));
        food->init("5", k.id("soup"), *k.fsm().foodMan, false, c.order, c.fly, c.tutorial);
        EXPECT_EQ(foodsIn(food->object()), c.shown);
    }
}

TEST(CookingPhasesController, TimesItsAnimationToTheCookingAndKeepsItThroughAPause) {
    const struct {
        const char *idleAniName, *atFirst;
        float speed;
    } cases[] = {{"toss", "toss", 0.5f}, {"wait#toss", "wait", 1}, {"#toss", "", 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.idleAniName);
        SeenKitchen k;
        k.food("noodles").cookingCCB = {"#tossing"};
        k.cooker("wok", "noodles > fried");
        k.art("tossing", kFigure);
        k.art("wok", concat(kCooker, R"(, "idleNode": "#idle", "idleAniName": ")", c.idleAniName, R"("})"),
              group("idle", "") + "," + group("work", group("animCCB_0_0", "")));
        k.show();
        k.map().provideFoodToCookArea(k.id("noodles"));
        const auto figure = k.node("wok")->getInChildren<engine::Skeleton>();
        ASSERT_TRUE(figure);
        EXPECT_EQ(figure->current(0)->name, c.atFirst);
        k.game.advance(0.5);
        Timer::getInstance()->pause();
        k.game.advance(3);
        Timer::getInstance()->resume();
        EXPECT_FLOAT_EQ(figure->timeScale, c.speed);
        k.game.advance(TestKitchen::kCookSeconds - 0.5 - 0.1);
        EXPECT_EQ(figure->current(0)->name, "toss");
        EXPECT_NEAR(figure->current(0)->time, 1 - 0.1 * c.speed, 0.04) << "it is about to end, as the cooking is";
    }
}

TEST(CookingPhasesController, ASlotThatFollowsTheAnimationSurvivesAnotherFoodsArt) {
    SeenKitchen k;
    for (const auto& [name, picture] : {std::pair{"meat", "#patty_raw"}, {"juice", "#cola"}}) {
        k.food(name).image = {picture};
        k.food(name).cookingCCB = {concat(name, "_art")};
        k.cooker("pan", concat(name, " > done_", name));
        k.art(concat(name, "_art"), "", group("hand", ""));
    }
    k.art("pan", kCooker + R"(, "replacableFollowAnimName": ["replacable_0_0#hand"]})",
          group("work", group("animCCB_0_0", "") + "," + sprite("replacable_0_0")));
    k.show();
    k.map().provideFoodToCookArea(k.id("juice"));
    k.game.advance(0.1);
    EXPECT_EQ(foodsIn(k.node("pan")->findDeep("hand")), "replacable_0_0:cola_0_0");
}

TEST(CookingPhasesController, ShowsACookerThatSharesItsAreaWithATray) {
    SeenKitchen k;
    k.food("bun").image = {"#bun"};
    k.bin("bun");
    k.art("bun", "");
    k.tray("stove", "bun");
    k.cooker("stove", "> soup");
    k.art("stove", kCooker + R"(}, {"type": "TrayController"})", group("work", "") + "," + group("refPos", ""));
    k.show();
    k.tap("bun");
    k.cookerOf("stove").cookContent->startCook();  // while the bun is in the air
    k.game.advance(0.5);
    EXPECT_TRUE(k.node("stove")->findDeep("work")->isActive());
    EXPECT_EQ(foodsIn(k.node("stove")), "food_icon:bun");
}

TEST(CookingAnimController, VisitsCookersInTurnHurriesWhenThreeWaitAndGoesHome) {
    SeenKitchen k;
    for (const char* pot : {"a", "b", "c"}) {
        k.cooker(pot, concat("> soup_", pot));
        k.art(pot, kCooker + R"(, "AnimNodePosition": "#work"})", group("work", ""));
    }
    k.worker("cook", "a b c");
    auto& row = static_cast<AnimComponentConfig&>(*k.rows().mapDataConfig->areaConfigs.back());
    row.animTimes = {"0.4", "1", "0.4"};
    row.halfAnim = row.adjustZOrder = true;
    row.zOrderOffset = 1;
    k.art("cook",
          R"({"type": "CookingAnimController", "idleNode": "#idle", "animNode": "#busy", "ani": "#busy:Skeleton"})",
          group("idle", "") + "," + group("busy", "", kFigure));
    k.show();
    const auto cook = k.node("cook")->get<CookingAnimController>();
    const auto doing = [&] {
        if (cook->idleNode->isActive()) return concat("home ", cook->ani->sortingOrder());
        const int at = int(std::lround(cook->animNode->position().x / 100));
        return concat(k.placeOf(at).name, " ", cook->ani->current(0)->name, " ", cook->ani->sortingOrder());
    };
    const auto story = [&](double seconds) {  // sampled between the walks
        std::vector<std::string> steps;
        for (double time = 0; time < seconds; time += 0.05) {
            const float before = cook->animNode->position().x;
            k.game.advance(0.05);
            if (cook->animNode->position().x == before && (steps.empty() || steps.back() != doing()))
                if (!steps.empty() || time > 0.1) steps.push_back(doing());
        }
        return engine::joinTexts(steps, ", ");
    };

    k.tap("b");
    EXPECT_EQ(story(3), "b aniLevel01 201, b aniLevel02 201, b aniLevel03 201, home 5");
    k.restart();
    for (const char* pot : {"a", "b", "c"}) k.tap(pot);
    const std::string hurried = story(4);
    for (const char* step : {"a aniLevel04 101", "a aniLevel05", "b aniLevel04 201", "c aniLevel05 301, home 5"})
        EXPECT_NE(hurried.find(step), std::string::npos) << hurried;
}

TEST(MapView, ShowsDecorationsByTheirLimitsAndBindings) {
    using Limit = MapDecorationLimitType;
    using Bind = MapDecorationBindType;
    const struct {
        Limit limit;
        int limitValue;
        Bind bind;
        std::vector<std::string> bindValue;
        const char* shown;  // "-": it is not even made
    } cases[] = {
        {Limit::LevelBeyond, TestKitchen::kLevel, Bind::None, {}, "first"},
        {Limit::LevelBeyond, TestKitchen::kLevel + 1, Bind::None, {}, "-"},
        {Limit::LevelBehind, TestKitchen::kLevel, Bind::None, {}, "-"},
        {Limit::BindArea, 1, Bind::AreaSuper, {}, "second"},
        {Limit::BindAreaWithZOrder, 9, Bind::None, {}, "-"},
        {Limit::BindAreaInverse, 1, Bind::None, {}, "-"},
        {Limit::BindAreaInverse, 9, Bind::None, {}, "first"},
        {Limit::BindAreaInverse, 9, Bind::LevelBeyond, {"1"}, "-"},
        {Limit::None, 0, Bind::AreaUpgrade, {"9", "1"}, "second"},
        {Limit::None, 0, Bind::AreaUpgrade, {"2"}, "first"},  // level 2 has no source
        {Limit::None, 0, Bind::AreaUpgrade, {"9"}, ""},
        {Limit::None, 0, Bind::Food, {"1001"}, "first"},
        {Limit::None, 0, Bind::SideCurtain, {}, ""},
        {Limit::None, 0, Bind::LevelBeyond, {"5021"}, "first"},
        {Limit::None, 0, Bind::LevelBeyond, {"5022"}, ""},
        {Limit::None, 0, Bind(77), {}, ""},
    };
    SeenKitchen k;
    k.cooker("urn", "> tea");
    k.cooker("pot", "> soup");
    k.upgrade("urn", 1);
    k.upgrade("pot", 2);
    k.useBoost(BoostType::SUPER_COOK);
    for (const char* name : {"first", "second", "pot", "pot-lv1"}) k.art(name, "");
    int id = 700;
    for (const auto& c : cases) {
        k.rows().mapConfig->decorationList.push_back(
            std::make_shared<MapDecorationConfig>(MapDecorationConfig{++id, {"first.prefab", "second.prefab"}}));
        k.rows().mapDataConfig->mapDecorationBindConfigs[id] = std::make_shared<MapDecorationBindConfig>(
            MapDecorationBindConfig{id, c.limit, c.limitValue, c.bind, c.bindValue, 0});
    }
    k.show();
    id = 700;
    for (const auto& c : cases) {
        const ObjectRef node = engine::find("DecorationParent")->find(toText(++id));
        EXPECT_EQ(!node ? "-" : node->childCount() ? node->child(0)->name() : "", c.shown) << "row " << id - 700;
    }
    EXPECT_EQ(k.node("pot")->name(), "2-lv1") << "an area without art of its level takes the next lower one";

    k.fsm().dispose(true);
    k.game.step();
    EXPECT_EQ(engine::find("DecorationParent")->childCount() + engine::find("Cookers")->childCount(), 0);
}

TEST(ZRMapDecorationView, PassesATapToTheFirstAreaWhereItIsOfUse) {
    SeenKitchen k;
    k.dishes("tea soup");
    k.cooker("urn", "> tea").throwable = true;
    k.cooker("pot", "> soup").throwable = true;
    for (const char* name : {"urn", "pot", "gong"}) k.art(name, "");
    k.rows().mapConfig->decorationList.push_back(
        std::make_shared<MapDecorationConfig>(MapDecorationConfig{7, {"gong.prefab"}}));
    k.rows().mapDataConfig->mapDecorationBindConfigs[7] = std::make_shared<MapDecorationBindConfig>(
        MapDecorationBindConfig{7, MapDecorationLimitType::None, 0, MapDecorationBindType::ClickArea, {"1", "2"}, 0});
    k.show();
    const auto strike = [&] {
        const ObjectRef gong = engine::find("gong");
        engine::PointerEvent touch;
        CustomMultiTouchEventTriggerListener::Get(gong)->OnPointerBegin(touch);
        return k.state();
    };
    EXPECT_EQ(strike(), "urn:busy");
    EXPECT_EQ(strike(), "urn:busy pot:busy");
    k.play("3");
    for (int quickTaps = 0; quickTaps < 3; ++quickTaps) EXPECT_EQ(strike(), "urn:tea pot:soup") << "never thrown away";
    k.play("?soup");
    EXPECT_EQ(strike(), "urn:tea");
}
