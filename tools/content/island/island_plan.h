#pragma once
#include <string>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/math.h"
#include "game/worldmap/scenery/bezier_path.h"
#include "tools/content/tables/tables.h"

/// An island page is made from a short description (content/art/README.md) and the rounds of the tables. Places are
/// pixels: x from the island's left end, y upwards from the middle of the screen.
namespace content {

constexpr float kIslandHeight = 1250;
constexpr float kStripWidth = 128;  ///< the picture is cut into strips so narrow that loading one is not felt
constexpr float kSlotStep = 232;    ///< along the road
constexpr float kBlend = 320;       ///< so far from their border two stretches mix

/// What the tables say about an island.
struct IslandFacts {
    struct Round {
        int id = 0;
        std::string map;
        int firstSlot = 0, lastSlot = 0;  ///< display numbers
    };
    int id = 0;
    std::vector<Round> rounds;
    bool hasPrevious = false, hasNext = false;
    engine::OrderedMap<std::string, int> boostSlots;  ///< where each boost opens, by its name

    static IslandFacts read(int island, const Sources& tables);
};

/// Where everything of an island lies that the game must find, and the shape of its land.
class IslandPlan {
public:
    /// The part of one map.
    struct Stretch {
        engine::Any source;
        std::string map;
        float firstBend = 0, left = 0, right = 0;  ///< x of its first bend and of its borders
        float roadFrom = 0, roadTo = 0;            ///< distances along the road

        engine::Vec2 place(const engine::Any& at) const;  ///< [bend, y]; bends count from 0 and may be fractions
        std::string color(const char* of, const char* tone) const;
    };
    struct Slot {
        int number = 0;
        float distance = 0;  ///< along the road
        engine::Vec2 at;
    };

    /// Throws DataError when the description does not fit the rounds.
    IslandPlan(const engine::Any& description, IslandFacts facts);

    IslandFacts facts;
    std::vector<Stretch> stretches;
    zr::VertexPath road{{}};
    std::vector<Slot> slots;  ///< one more than levels: the last box
    engine::OrderedMap<std::string, engine::Vec2> boostStands;
    float width = 0;

    int stripCount() const { return int(width / kStripWidth); }
    std::string stripAtlas(int strip) const;
    const Stretch& stretchAt(float x) const;
    engine::Vec2 roadAt(float distance) const { return road.GetPointAtDistance(distance).xy(); }
    engine::Vec2 besideRoad(float distance, float offset) const;  ///< to its north; a negative offset to its south
    float distanceToRoad(engine::Vec2 point) const;               ///< exact while it is less than 300

    // The edge of the grass. It reaches from `westCape` to `eastCape`.
    float westCape() const;
    float eastCape() const;
    float northCoast(float x) const;
    float southCoast(float x) const;
    float cliffAt(float x) const;  ///< its height above the beach

    static constexpr float kBeach = 40;          ///< width, about
    static float bayAt(engine::Vec2 coast);      ///< how much wider it is there, as a factor
    float shoreAt(float x, bool isNorth) const;  ///< where the beach ends in the sea

private:
    void layRoad();
    void checkMarkets() const;
    void placeBoostStands();
    bool hasRoomForStand(engine::Vec2 foot) const;
    float coast(float x, float height) const;
};

engine::Vec2 pairOf(const engine::Any& numbers);  ///< throws DataError unless it is a list of two
bool overlap(const engine::Rect& a, const engine::Rect& b);
engine::Rect around(engine::Vec2 middle, engine::Vec2 size);

/// Smooth and without a pattern that the eye finds, from -1 to 1. `length`: about that of one wave.
float waves(float x, float length, int seed);

}
