#pragma once
#include "game/prelude.h"

namespace zr {

class BasicAreaComponent;
class DishAreaComponent;
class Map;

/// On the art of a stack: shows its food while there is any. Every sprite named "item…" or "itemAlwaysShow…" gets the
/// food's picture plus the rest of its own name: "item_1" of a stack of buns shows "bun_1".
class DishCountController : public engine::Component {
public:
    static constexpr std::string_view DishItemVarNamePattern = "item";
    static constexpr std::string_view DishItemAlwaysShowVarNamePattern = "itemAlwaysShow";

    /// For a shelf whose portions can be counted: the first shows from one portion on, the second from two, …
    std::vector<ObjectRef> portions;
    ObjectRef dwindles;  ///< for a food that keeps only a while: shrinks as its time runs out
    int currentCount = 0;

    void init(BasicAreaComponent& component);
    void onItemCountUpdate(DishAreaComponent& component);
    void playFlyAction(Map& mapView, engine::Vec3 beginPosition, int foodId, float flyDuration);
    FIELDS_OF(engine::Component, portions, dwindles)

protected:
    void onFrame() override { showKeepTime(); }

private:
    using SpritesBySuffix = engine::OrderedMap<std::string, std::vector<ObjectRef>>;

    void collectFoodSprite();
    void refreshByItemCount(int count);
    void refreshItemImage(bool isShow, const std::string& imageName, bool inited);
    void showPortions();
    void showKeepTime();
    bool shows(int count) const { return count > 0 || (limit <= 0 && duration <= 0); }
    std::string imageName() const;

    Ref<DishAreaComponent> component;
    int limit = 0, duration = 0;
    std::string mapId;
    SpritesBySuffix foodSprite, foodSpriteAlwaysShow;
};

}
