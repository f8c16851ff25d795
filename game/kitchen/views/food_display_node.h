#pragma once
#include "game/prelude.h"

namespace zr {

class FoodMan;
class Map;
class TrayItem;

/// Where a food is seen on a tool, and how large.
struct FoodPlace {
    engine::Vec3 position;
    float scale = 1;
    static FoodPlace of(const ObjectRef& object) { return {object->position(), object->worldScale().x}; }
    /// Of one of a tool's portions; the tool's middle when it does not show them singly.
    static FoodPlace ofPortion(const std::vector<ObjectRef>& portions, int index, const engine::Object& tool);
};

/// Shows one food: as an icon, as a skeleton with its ingredients at hang points, or as the art of a combined order.
/// Trays, flights, customers and order frames all show their foods with it.
class FoodDisplayNode : public engine::Component {
public:
    static constexpr const char* kTemplate = "Prefabs/food.prefab";
    static constexpr const char* kIconTemplate = "Prefabs/food_icon.prefab";

    std::shared_ptr<const TrayItem> _config;  ///< null for a food that the level does not know
    bool __playing = false;                   ///< the order frame's mark of a food that is being handed over

    /// A new food object below `parent`, named by the food's id and still to be given `init`.
    static Ref<FoodDisplayNode> create(const ObjectRef& parent, int foodId);
    /// Lets a food of the board's level fly on an arc from a point of the world to a place, whose size it takes on the
    /// way. It is gone when it lands, in the frame in which a call after as many seconds shows it there.
    static void fly(Map& map, const std::string& mapId, int foodId, engine::Vec3 from, const FoodPlace& to,
                    float seconds);

    /// Builds the picture. `foodMan` is used inside this call only.
    void init(const std::string& mapId, int foodId, FoodMan& foodMan, bool isListenTouch = false, bool isOrder = false,
              bool isFly = false, bool isTutorial = false, bool isFrameLoadSprite = false);
    void setInOrder();  ///< an order's food takes its size for orders
    int getFoodId() const { return _foodId; }

private:
    void _createDisplayNode(FoodMan& foodMan);
    std::string chooseImage() const;
    ObjectRef createCombinedOrder(const std::string& image);
    ObjectRef createSkeleton(FoodMan& foodMan, const std::string& file);
    ObjectRef createIcon(const std::string& image);
    void showOrderPlate(FoodMan& foodMan, const ObjectRef& art);

    std::string _mapId;
    int _foodId = 0;
    bool _isListenTouch = false, _isOrder = false, _isFly = false, _isTutorial = false;
};

}
