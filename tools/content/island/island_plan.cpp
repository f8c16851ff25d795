#include "tools/content/island/island_plan.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/data/json.h"
#include "game/worldmap/island/reward_npc.h"

namespace content {

using engine::Any;
using engine::concat;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float kSeaAtEnds = 270;       // beside the island: the HUD's columns lie over it
constexpr float kSeaAtWorldsEnd = 700;  // room for the next restaurant, which is being built there
constexpr float kCapeLength = 560;      // over which the land narrows to its ends
constexpr float kBendStep = 560;        // from one bend to the next
constexpr float kBendRoundness = 0.52f;
constexpr float kFirstSlot = 420;  // along the road
constexpr float kLandAfterLastSlot = 480;
constexpr float kMarketReach = 800;  // from its first slot: half of the narrowest screen
constexpr float kStandReach = 420;   // from its slot: both are on the screen together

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

Vec2 pairOf(const Any& numbers) {
    if (!numbers.isList() || numbers.list().size() != 2)
        throw engine::DataError("a place is [bend, y], a size or a step [x, y]");
    return {numbers.list()[0].get<float>(), numbers.list()[1].get<float>()};
}

bool overlap(const Rect& a, const Rect& b) {
    return a.x < b.right() && b.x < a.right() && a.y < b.top() && b.y < a.top();
}

Rect around(Vec2 middle, Vec2 size) { return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}; }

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

Vec2 IslandPlan::Stretch::place(const Any& at) const { return Vec2(firstBend, 0) + pairOf(at) * Vec2(kBendStep, 1); }

std::string IslandPlan::Stretch::color(const char* of, const char* tone) const {
    const Any& color = source[of][tone];
    if (!color.isText()) throw engine::DataError(engine::format(R"(the "{0}" of map {1} needs "{2}")", of, map, tone));
    return color.get<std::string>();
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
    checkMarkets();
    placeBoostStands();
}

/// Each stretch goes through all its bends, and through them again while its slots need more room.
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
        while (bend < stretch.source["bends"].list().size() || road.length() < needed);
        stretch.roadFrom = &stretch == &stretches.front() ? 0 : (&stretch - 1)->roadTo;
        stretch.roadTo = isLast ? road.length() : distanceOf(lastSlot) + kSlotStep / 2;
    }
    // Only now: the last slots of a stretch may lie beyond its last bend.
    for (Stretch& stretch : stretches) {
        stretch.left = stretch.roadFrom > 0 ? roadAt(stretch.roadFrom).x : 0;
        stretch.right = roadAt(stretch.roadTo).x;
    }
    for (int slot = firstNumber; slot <= facts.rounds.back().lastSlot + 1; ++slot)
        slots.push_back({slot, distanceOf(slot), roadAt(distanceOf(slot))});
    const float eastSea = facts.hasNext ? kSeaAtEnds : kSeaAtWorldsEnd;
    width = std::ceil((eastCape() + eastSea) / kStripWidth) * kStripWidth;
    stretches.back().right = width;
}

/// The page makes only the slots near its view: it would open a restaurant before it knows the first level.
void IslandPlan::checkMarkets() const {
    for (const Stretch& stretch : stretches) {
        const Slot& first = *std::ranges::upper_bound(slots, stretch.roadFrom, {}, &Slot::distance);
        if (std::abs(stretch.place(stretch.source["market"]).x - first.at.x) > kMarketReach)
            throw engine::DataError(concat("the market of map ", stretch.map, " is too far from slot ", first.number));
    }
}

/// Where the description wants the stand of that slot; otherwise at the nearest place that has room.
void IslandPlan::placeBoostStands() {
    for (const auto& [boost, number] : facts.boostSlots) {
        const Slot& slot = slots[size_t(std::clamp(number - slots.front().number, 0, int(slots.size()) - 2))];
        const Stretch& stretch = stretchAt(slot.at.x);
        std::vector<Vec2> places;
        if (const Any& chosen = stretch.source["stands"][concat(slot.number)]; !chosen.isNone())
            places.push_back(stretch.place(chosen));
        else
            for (float away = 120; away < kStandReach; away += 15)
                for (int step = 0; step < 36; ++step) {
                    const float angle = float(step) / 36 * 6.2832f;
                    places.push_back(slot.at + Vec2(std::cos(angle), std::sin(angle)) * away - Vec2(0, 70));
                }
        const auto free = std::ranges::find_if(places, [this](Vec2 foot) { return hasRoomForStand(foot); });
        if (free == places.end())
            throw engine::DataError(concat("the stand of slot ", slot.number, " touches the road, a slot or its pin"));
        boostStands.set(boost, *free);
    }
}

bool IslandPlan::hasRoomForStand(Vec2 foot) const {
    const Rect stand = around(foot + Vec2(0, 68), {150, 170});
    const auto isCovered = [&](const Slot& slot) {
        const Rect faceWithStars = around(slot.at - Vec2(0, 8), {156, 156});
        const Rect pin = around(slot.at + Vec2(0, 145), {124, 170});
        return overlap(stand, faceWithStars) || overlap(stand, pin);
    };
    const auto isOnMarket = [&](const Stretch& stretch) {
        return overlap(stand, around(stretch.place(stretch.source["market"]) + Vec2(0, 126), {400, 360}));
    };
    return foot.y > southCoast(foot.x) + 30 && foot.y < northCoast(foot.x) - 100 &&
           distanceToRoad(stand.center()) > 150 && std::ranges::none_of(slots, isCovered) &&
           std::ranges::none_of(stretches, isOnMarket);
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

float IslandPlan::cliffAt(float x) const {
    const auto heightAt = [this](float where) { return stretchAt(where).source["coast"]["height"].get<float>(); };
    const Stretch& own = stretchAt(x);
    const float border = x - own.left < own.right - x ? own.left : own.right;
    return engine::lerp(heightAt(border - 1), heightAt(border + 1),
                        std::clamp((x - border) / kBlend / 2 + 0.5f, 0.f, 1.f));
}

float IslandPlan::bayAt(Vec2 coast) { return 1 + 0.45f * waves(coast.x + coast.y, 640, 6); }

float IslandPlan::shoreAt(float x, bool isNorth) const {
    const Vec2 coast(x, isNorth ? northCoast(x) : southCoast(x));
    return coast.y + (isNorth ? 1.f : -1.f) * kBeach * bayAt(coast) - cliffAt(x);
}

/// Towards both ends the coast curves in to where the road ends.
float IslandPlan::coast(float x, float height) const {
    const bool isWest = x - westCape() < eastCape() - x;
    const float rest = 1 - std::clamp((isWest ? x - westCape() : eastCape() - x) / kCapeLength, 0.f, 1.f);
    const float cape = isWest ? road.points().front().y : road.points().back().y;
    return engine::lerp(cape, height, std::pow(1 - std::pow(rest, 2.6f), 1 / 2.6f));
}

}
