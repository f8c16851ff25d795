/*
 * Works out which world rectangle a guide lights for its target. A marker below the target wins,
 * then the target's own UI rectangle, and a target without one is measured by its pictures and
 * progress bar.
 */
#include "game/tutorials/guide/guide_light.h"

#include "game/kitchen/views/cooking_phases_controller.h"

namespace zr {

using engine::Rect;

namespace {

using Part = std::optional<Rect>;

Part frameOf(const ObjectRef& object) {
    // A rectangle of size zero counts as none, so a marker without extent gives way to the target
    // itself.
    if (!object || !object->rect() || object->rect()->size() == engine::Vec2()) return std::nullopt;
    const auto corners = object->rect()->worldCorners();
    const engine::Vec2 size = corners[2].xy() - corners[0].xy();
    return Rect{corners[0].x, corners[0].y, size.x, size.y};
}

}

std::optional<Rect> litPartOf(const ObjectRef& target) {
    if (const Part marked = frameOf(target->findDeep("newguide_pos"))) return marked;
    return target->rect() ? frameOf(target) : picturesOf(target);
}

std::optional<Rect> picturesOf(const ObjectRef& tool) {
    const auto cooker = tool->get<CookingPhasesController>();
    const ObjectRef bar = cooker ? cooker->progressBar() : nullptr;
    Part pictures = bar && bar->getInChildren<engine::Image>() ? frameOf(bar) : std::nullopt;
    // The first picture starts the union when there is no bar; starting from an empty rectangle
    // would drag the origin in.
    for (const auto& picture : tool->getAllInChildren<engine::SpriteRenderer>())
        pictures = pictures ? pictures->united(picture->bounds()) : picture->bounds();
    return pictures;
}

}
