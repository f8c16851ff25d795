#pragma once
#include "game/kitchen/views/food_display_node.h"
#include "game/prelude.h"

namespace zr {

class BasicAreaComponent;
class Map;
class TrayAreaComponent;

/// On the art of a tray: shows its food at "refPos" and squashes "scaleRoot" when the food changes. The marks
/// "emptyNode0", "emptyNode1", … show while the tray is empty.
class TrayController : public engine::Component {
public:
    static constexpr int MAX_NODE_COUNT = 10;

    int food = 0;  ///< what is shown; 0: nothing
    Ref<FoodDisplayNode> foodSprite;

    void init(BasicAreaComponent& component);
    void onTrayFoodChange(TrayAreaComponent& component, bool isThrow);
    FoodPlace placeOfFood() const { return FoodPlace::of(ui_foodRoot ? ui_foodRoot : ObjectRef(object())); }
    void playFlyAction(Map& mapView, engine::Vec3 beginPosition, int foodId, float flyDuration);

private:
    void findNodes();
    void playEntrance(const TrayAreaComponent& tray, bool isChange);

    std::vector<ObjectRef> emptyNodes;
    int64_t lastHaveFoodTime = 0;
    Ref<BasicAreaComponent> component;
    ObjectRef ui_foodRoot;
};

}
