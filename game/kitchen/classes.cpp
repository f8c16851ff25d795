/*
 * Enters the kitchen's board and view classes in the engine's registry, one call for each class
 * and all in a single function.
 */
#include "game/game.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/board/map_display.h"
#include "game/kitchen/views/cooking_anim_controller.h"
#include "game/kitchen/views/cooking_phases_controller.h"
#include "game/kitchen/views/dish_count_controller.h"
#include "game/kitchen/views/food_display_node.h"
#include "game/kitchen/views/map_view.h"
#include "game/kitchen/views/progress_bar_controller.h"
#include "game/kitchen/views/skeleton_controller.h"
#include "game/kitchen/views/spare_controller.h"
#include "game/kitchen/views/tap_answer.h"
#include "game/kitchen/views/tray_controller.h"

namespace zr {

// Each class is passed together with engine::Component as the second type. A further kitchen
// component needs its header above and a line of its own here; the entries do not use one
// another's results, since each call stands alone on r.
void registerKitchen(engine::Registry& r) {
    r.add<Map, engine::Component>();
    r.add<MapDisplay, engine::Component>();
    r.add<CookingAnimController, engine::Component>();
    r.add<CookingPhasesController, engine::Component>();
    r.add<DishCountController, engine::Component>();
    r.add<FoodDisplayNode, engine::Component>();
    r.add<MapView, engine::Component>();
    r.add<ProgressBarController, engine::Component>();
    r.add<SkeletonController, engine::Component>();
    r.add<SpareController, engine::Component>();
    r.add<TapAnswer, engine::Component>();
    r.add<TrayController, engine::Component>();
}

}
