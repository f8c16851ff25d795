#pragma once
#include <map>
#include <string>
#include <vector>

#include "tools/content/art/art_studio.h"
#include "tools/content/island/island_plan.h"
#include "tools/content/island/island_scenery.h"

namespace content {

// SVG from places of the plan. Transparency is that of the paint: for `opacity` the renderer makes a new layer as
// large as the whole picture.
std::string xy(engine::Vec2 point);
std::string pathThrough(const Line& points);
std::string filled(std::string_view paint, float alpha = 1);  ///< attributes
std::string stroked(std::string_view paint, float width, float alpha = 1);
std::string path(std::string_view steps, std::string_view attributes);

/// The picture of a whole island, collected from the back to the front. A panel of it takes only what touches it.
class IslandSheet {
public:
    /// `variants`: pictures by name, beside those of the folder "island".
    IslandSheet(const IslandPlan& plan, const engine::Any& variants, Studio& studio, const std::string& place)
        : plan_(plan), variants_(variants), studio_(studio), place_(place) {}

    void add(std::string svg);                        ///< to every panel
    void add(float x, float reach, std::string svg);  ///< to those within reach of x
    void addLine(Line points, std::string attributes);
    void addRing(Line points, std::string attributes);
    void put(const Placed& thing);
    void put(const std::string& drawing, engine::Vec2 foot) { put(Placed::at(drawing, boxOf(drawing), foot)); }

    const engine::Rect& boxOf(const std::string& drawing);  ///< around its foot
    std::string paintOf(const char* of, const char* tone);  ///< has each stretch's own colour along it

    Picture panel(float left, float width);

private:
    struct Piece {
        float left = 0, right = 0;
        std::string svg;      ///< with `points`: only the attributes of their path
        std::string drawing;  ///< that `svg` uses
        Line points;
        bool isRing = false;
    };

    const IslandPlan& plan_;
    const engine::Any& variants_;
    Studio& studio_;
    const std::string& place_;
    std::vector<Piece> pieces_;
    std::map<std::string, std::string> gradients_;
    std::map<std::string, engine::Rect> boxes_;
};

}
