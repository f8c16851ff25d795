#include "tools/content/island/island_plan.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/data/json.h"
#include "game/worldmap/island/reward_npc.h"

namespace content {

using engine::Any;
using engine::concat;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float kSeaAtEnds = 270;   // beside the island: the HUD's columns lie over it
constexpr float kCapeLength = 560;  // over which the land narrows to its ends
constexpr float kBendStep = 560;    // from one bend to the next
constexpr float kBendRoundness = 0.52f;
constexpr float kFirstSlot = 420;  // along the road
constexpr float kSlotStep = 232;
constexpr float kLandAfterLastSlot = 480;
constexpr float kStandOffset = 185;

int number(const Any& value) {
    return value.isText()     ? engine::tryParseInt(value.get<std::string>()).value_or(0)
           : value.isNumber() ? value.get<int>()
                              : 0;
}

const std::vector<SourceRow>& rowsOf(const Sources& tables, const std::string& name) {
    static const std::vector<SourceRow> none;
    const auto found = tables.find(name);
    return found == tables.end() ? none : found->second;
}

/// The display number of a level; 0 when no round has it.
int slotOfLevel(int level, const Sources& tables) {
    for (const SourceRow& row : rowsOf(tables, "Round")) {
        const Any::List& region = row.columns["levelRegion"].list();
        if (region.size() == 2 && level >= number(region[0]) && level <= number(region[1]))
            return number(row.columns["totalLevelCount"]) - (number(region[1]) / 10 - level / 10);
    }
    return 0;
}

}

float waves(float x, float length, int seed) {
    const float phase = x / length * 6.2832f, shift = float(seed);
    return 0.55f * std::sin(phase + shift * 1.7f) + 0.3f * std::sin(phase * 1.83f + shift * 4.1f) +
           0.15f * std::sin(phase * 3.71f + shift * 2.3f);
}

IslandFacts IslandFacts::read(int island, const Sources& tables) {
    IslandFacts facts{.id = island};
    int slots = 0;
    for (const SourceRow& row : rowsOf(tables, "Round")) {
        const int last = number(row.columns["totalLevelCount"]);
        if (number(row.columns["islandId"]) == island)
            facts.rounds.push_back({number(row.columns["key"]), concat(number(row.columns["mapId"])), slots + 1, last});
        slots = last;
    }
    for (const SourceRow& row : rowsOf(tables, "Island")) {
        if (number(row.columns["activity"]) != 0) continue;
        facts.hasPrevious |= number(row.columns["key"]) == island - 1;
        facts.hasNext |= number(row.columns["key"]) == island + 1;
    }
    for (const SourceRow& row : rowsOf(tables, "Boosts"))
        if (const auto boost = zr::BoostType(number(row.columns["key"]));
            std::ranges::count(zr::RewardNpc::kBoosts, boost))
            facts.boostSlots.set(zr::nameOf(boost), slotOfLevel(number(row.columns["unlockLevel"]), tables));
    return facts;
}

Vec2 IslandPlan::Stretch::place(const Any& at) const {
    if (!at.isList() || at.list().size() != 2) throw engine::DataError("a place is [bend, y]");
    return {firstBend + at.list()[0].get<float>() * kBendStep, at.list()[1].get<float>()};
}

IslandPlan::IslandPlan(const Any& description, IslandFacts given) : facts(std::move(given)) {
    for (const IslandFacts::Round& round : facts.rounds) {
        if (!stretches.empty() && stretches.back().map == round.map) continue;
        const Any::List& all = description["stretches"].list();
        const auto own = std::ranges::find_if(all, [&](const Any& s) { return concat(number(s["map"])) == round.map; });
        if (own == all.end() || (*own)["bends"].list().empty())
            throw engine::DataError(concat("map ", round.map, " needs a stretch with \"bends\""));
        stretches.push_back({*own, round.map});
    }
    if (stretches.empty()) throw engine::DataError(concat("no round lies on island ", facts.id));
    layRoad();
    placeBoostStands();
}

/// Each stretch goes through its bends, again and again, until its slots have room.
void IslandPlan::layRoad() {
    const int firstNumber = facts.rounds.front().firstSlot;
    const auto distanceOf = [&](int slot) { return kFirstSlot + float(slot - firstNumber) * kSlotStep; };
    zr::BezierPath curve;
    const auto addBend = [&](const Stretch& stretch, size_t bend) {
        const Any::List& heights = stretch.source["bends"].list();
        const Vec3 at{stretch.firstBend + float(bend) * kBendStep, heights[bend % heights.size()].get<float>()};
        const Vec3 handle{kBendStep * kBendRoundness, 0};
        if (!curve.points.empty()) curve.points.insert(curve.points.end(), {curve.points.back() + handle, at - handle});
        curve.points.push_back(at);
        road = zr::VertexPath(curve.splitEvenly(12, 2));
    };
    for (Stretch& stretch : stretches) {
        stretch.firstBend = curve.points.empty() ? westCape() + 60 : curve.points.back().x + kBendStep;
        int lastSlot = 0;
        for (const IslandFacts::Round& round : facts.rounds)
            if (round.map == stretch.map) lastSlot = round.lastSlot;
        const bool isLast = &stretch == &stretches.back();
        const float needed = isLast ? distanceOf(lastSlot + 1) + kLandAfterLastSlot : distanceOf(lastSlot) - kBendStep;
        size_t bend = 0;
        do addBend(stretch, bend++);
        while (road.length() < needed);
        stretch.left = &stretch == &stretches.front() ? 0 : (&stretch - 1)->right;
        stretch.right = roadAt(distanceOf(lastSlot)).x + kSlotStep / 2;
    }
    for (int slot = firstNumber; slot <= facts.rounds.back().lastSlot + 1; ++slot)
        slots.push_back({slot, distanceOf(slot), roadAt(distanceOf(slot))});
    width = std::ceil((curve.points.back().x + 60 + kSeaAtEnds) / kStripWidth) * kStripWidth;
    stretches.back().right = width;
}

/// Where the description wants the stand of that slot; otherwise beside it, on the side that has more land.
void IslandPlan::placeBoostStands() {
    for (const auto& [boost, number] : facts.boostSlots) {
        const Slot& slot = slots[size_t(std::clamp(number - slots.front().number, 0, int(slots.size()) - 2))];
        const Stretch& stretch = stretchAt(slot.at.x);
        const Any& chosen = stretch.source["stands"][concat(slot.number)];
        const Vec2 beside = besideRoad(slot.distance, slot.at.y > 0 ? -kStandOffset : kStandOffset) + Vec2(0, -55);
        boostStands.set(boost, chosen.isNone() ? beside : stretch.place(chosen));
    }
}

std::string IslandPlan::stripAtlas(int strip) const {
    return concat("HotUpdateRes/MainScene/island", facts.id, "/strip", strip);
}

const IslandPlan::Stretch& IslandPlan::stretchAt(float x) const {
    const auto found = std::ranges::find_if(stretches, [&](const Stretch& stretch) { return x < stretch.right; });
    return found == stretches.end() ? stretches.back() : *found;
}

Vec2 IslandPlan::besideRoad(float distance, float offset) const {
    const Vec2 ahead = (roadAt(distance + 10) - roadAt(distance - 10)).normalized();
    return roadAt(distance) + Vec2(-ahead.y, ahead.x) * offset;
}

float IslandPlan::distanceToRoad(Vec2 point) const {
    float nearest = 300;
    const std::vector<Vec3>& points = road.points();  // from left to right
    for (auto p = std::ranges::lower_bound(points, point.x - nearest, {}, &Vec3::x);
         p != points.end() && p->x < point.x + nearest; ++p)
        nearest = std::min(nearest, (p->xy() - point).length());
    return nearest;
}

float IslandPlan::westCape() const { return kSeaAtEnds; }
float IslandPlan::eastCape() const { return road.points().back().x + 60; }
float IslandPlan::northCoast(float x) const { return coast(x, 385 + 42 * waves(x, 1150, 1)); }
float IslandPlan::southCoast(float x) const { return coast(x, -392 + 26 * waves(x, 820, 2)); }

/// Towards both ends the coast curves in to where the road ends.
float IslandPlan::coast(float x, float height) const {
    const bool isWest = x - westCape() < eastCape() - x;
    const float rest = 1 - std::clamp((isWest ? x - westCape() : eastCape() - x) / kCapeLength, 0.f, 1.f);
    const float cape = isWest ? road.points().front().y : road.points().back().y;
    return engine::lerp(cape, height, std::pow(1 - std::pow(rest, 2.6f), 1 / 2.6f));
}

}
