#include "tools/content/island/island_template.h"

#include "engine/core/text.h"
#include "engine/data/json.h"

namespace content {

using engine::Any;
using engine::concat;
using engine::Vec2;
using List = Any::List;
using Map = Any::Map;

namespace {

constexpr const char* kParts = "Prefabs/MainScene/";

Any rectAt(Vec2 at, Vec2 size = {}) {
    const List leftMiddle{0, 0.5f};
    return Map{{"min", leftMiddle},
               {"max", leftMiddle},
               {"pos", List{std::round(at.x), std::round(at.y)}},
               {"size", List{size.x, size.y}}};
}

Map part(const std::string& prefab, const std::string& name, Vec2 at, Vec2 size = {}) {
    return {{"use", kParts + prefab}, {"name", name}, {"rect", rectAt(at, size)}};
}

Any group(const std::string& name, List children, List components = {}) {
    return Map{{"name", name}, {"rect", rectAt({})}, {"components", components}, {"children", children}};
}

List canvas(int order) {
    return {Map{{"type", "Canvas"}, {"overrideSorting", true}, {"sortingLayer", "Game"}, {"sortingOrder", order}},
            Map{{"type", "Raycaster"}}};
}

List references(const std::string& groupName, const List& objects) {
    List all;
    for (const Any& object : objects) all.emplace_back(concat("#", groupName, "/", object["name"].get<std::string>()));
    return all;
}

List strips(const IslandPlan& plan) {
    List all;
    for (int strip = 0; strip < plan.stripCount(); ++strip) {
        const float x = (float(strip) + 0.5f) * kStripWidth;
        const List components{Map{{"type", "Image"}, {"color", plan.stretchAt(x).source["ground"]["middle"]}},
                              Map{{"type", "BgItem"}, {"_path", plan.stripAtlas(strip)}, {"bgName", "strip"}}};
        all.emplace_back(Map{{"name", concat("strip", strip)},
                             {"rect", rectAt({x, 0}, {kStripWidth, kIslandHeight})},
                             {"components", components}});
    }
    return all;
}

List life(const IslandPlan& plan) {
    List all;
    for (const IslandPlan::Stretch& stretch : plan.stretches)
        for (const Any& thing : stretch.source["things"].list()) {
            const bool isFigure = thing.has("figure");
            if (!isFigure && !thing.has("life")) continue;
            const std::string name = thing[isFigure ? "figure" : "life"].get<std::string>();
            Map object = part(isFigure ? "Life/Figure" : "Life/" + name, name, stretch.place(thing["at"]));
            if (isFigure)
                object["set"] =
                    Map{{"holder/figure", Map{{"Skeleton.data", concat("Skeletons/Island/", name, ".skel")}}}};
            if (thing.has("mirror")) object["scale"] = List{-1, 1, 1};
            all.emplace_back(std::move(object));
        }
    return all;
}

List markets(const IslandPlan& plan) {
    List all;
    for (const IslandPlan::Stretch& stretch : plan.stretches) {
        const std::string name = "market_" + stretch.map;
        const Map usual{{"Image.sprite", "UI/Map#" + name}}, best{{"Image.sprite", "UI/Map#" + name + "_best"}};
        Map market = part("Market", name, stretch.place(stretch.source["market"]));
        const Map site{{"Image.sprite", stretch.source.has("afloat") ? "UI/Map#site_afloat" : "UI/Map#site"}};
        market["set"] = Map{{"wasteland", site}, {"build", usual}, {"unlock/building", usual}, {"maxLevel", best}};
        all.emplace_back(std::move(market));
    }
    return all;
}

}

std::string islandTemplatePath(int island) { return concat(kParts, island, "_Island_UI.prefab"); }

std::string islandTemplate(const IslandPlan& plan) {
    List slots, rounds, markers;
    for (const IslandPlan::Slot& slot : plan.slots) slots.emplace_back(part("LevelSlot", concat(slot.number), slot.at));
    for (const IslandFacts::Round& round : plan.facts.rounds)
        rounds.push_back(group(concat("round", round.id), {}, {Map{{"type", "RoundItem"}, {"roundIndex", round.id}}}));
    for (const auto& [boost, at] : plan.boostStands) markers.emplace_back(Map{{"name", boost}, {"rect", rectAt(at)}});
    const List tiles = strips(plan), buildings = markets(plan);

    const int id = plan.facts.id;
    Map island{{"type", "IslandItem"},
               {"currentIndex", id},
               {"bgs", references("Picture", tiles)},
               {"maps", references("Markets", buildings)},
               {"rounds", references("Rounds", rounds)},
               {"levels", references("Levels", slots)},
               {"levelPrefab", concat(kParts, "LevelFace")},
               {"_npc", "#BoostStand"}};
    Map alive = part("IslandLife", "Life", {});
    alive["children"] = life(plan);
    List children{group("Picture", tiles, canvas(0)),
                  alive,
                  group("Markets", buildings),
                  group("Markers", markers),
                  part("BoostStand", "BoostStand", {}),
                  group("Rounds", rounds),
                  group("Levels", slots)};

    const Vec2 arrowSize{150, 150}, above{0, 30};
    if (plan.facts.hasNext) {
        children.emplace_back(part("IslandArrow", "next", plan.roadAt(plan.road.length() - 30) + above, arrowSize));
        island["nextIsland"] = "#next";
        island["nextIslandIndex"] = id + 1;
    }
    if (plan.facts.hasPrevious) {
        Map arrow = part("IslandArrow", "previous", plan.roadAt(30) + above, arrowSize);
        arrow["scale"] = List{-1, 1, 1};
        children.emplace_back(std::move(arrow));
        island["previouIsland"] = "#previous";
        island["previouIslandIndex"] = id - 1;
    }

    List components = canvas(30);
    components.emplace_back(std::move(island));
    return engine::writeJsonPretty(Map{{"name", concat(id, "_Island_UI")},
                                       {"rect", Map{{"pivot", List{0, 0.5f}}, {"size", List{plan.width, 1080}}}},
                                       {"components", components},
                                       {"children", children}});
}

}
