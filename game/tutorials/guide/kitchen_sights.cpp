/*
 * Lists rectangles of the cooking page in world coordinates, each with a weight for how much it
 * matters that a tip leaves it in sight. UserGuidPopup::keepClear converts them to its own space
 * and hands them to placeTipBox. The list is built afresh from the live board and guests on each
 * call, so nothing here has to be kept in step with them.
 */
#include "game/tutorials/guide/kitchen_sights.h"

#include "engine/draw/screen.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/customers/customer.h"
#include "game/level/page/customer_view.h"
#include "game/level/page/order_frame_controller.h"
#include "game/level/states/calculate_state.h"
#include "game/level/states/game_fsm.h"
#include "game/tutorials/guide/guide_light.h"

namespace zr {

using engine::Rect;
using engine::Vec2;

namespace {

constexpr float kOrderWeight = 20, kAreaWeight = 5, kGuestWeight = 1, kAirWeight = 0.1f, kTopBarWeight = 0.5f;
constexpr Vec2 kGuest{1.6f, 3.2f}, kTopBar{10.9f, 1.2f};
constexpr Vec2 kAir{0.2f, 0.2f};  // around an order, for the light that may grow there with its bubble

Rect around(Vec2 middle, Vec2 size) { return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}; }

}

std::vector<Sight> kitchenSights() {
    std::vector<Sight> sights;
    const auto board = engine::findFirst<Map>();
    if (!board || !board->fsm || board->fsm->isInState(CalculateState::kName)) return sights;  // nobody cooks
    // A screen height of 1080 gives 5.4, so the bar spans y from 4.2 to 5.4.
    const float top = float(engine::screen().height) / 200;
    sights.emplace_back(around({0, top - kTopBar.y / 2}, kTopBar), kTopBarWeight);
    for (const MapSupplyArea* area : board->areas) {
        const auto view = ZRAreaView::of(*area);
        const auto pictures = view && view->getViewRect() ? picturesOf(view->getViewRect()) : std::nullopt;
        if (pictures) sights.emplace_back(*pictures, kAreaWeight);
    }
    for (const auto& guest : engine::findAll<CustomerView>()) {
        const ObjectRef spot = guest->_customer ? guest->_customer->getTakeoutPos() : nullptr;
        const auto bubble = guest->_orderController;
        // States are compared by their order: a guest past Waiting no longer counts, one before it
        // does.
        if (!spot || !bubble || guest->_customer->getState() > CustomerState::Waiting) continue;
        const Vec2 feet = spot->position().xy(), middle = feet + bubble->object()->localPosition().xy();
        const Vec2 size = bubble->foodFrameSR->size;
        sights.emplace_back(around(middle, size), kOrderWeight);
        // Encloses the order's own rectangle: a bubble of 1 by 1 gets 1.4 by 1.4 here.
        sights.emplace_back(around(middle, size + kAir * 2), kAirWeight);
        sights.emplace_back(around(feet + Vec2(0, kGuest.y / 2), kGuest), kGuestWeight);
    }
    return sights;
}

}
