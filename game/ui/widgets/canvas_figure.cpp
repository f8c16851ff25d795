#include "game/ui/widgets/canvas_figure.h"

namespace zr {

void CanvasFigure::follow() {
    const auto figure = get<engine::Renderer>();
    const auto canvas = getInParents<engine::Canvas>();
    if (!figure || !canvas) return;
    figure->setSortingLayer(canvas->sortingLayer());
    figure->setSortingOrder(canvas->sortingOrder() + 1);
    if (const auto group = getInParents<engine::CanvasGroup>()) figure->setColor({1, 1, 1, group->alpha});
}

}
