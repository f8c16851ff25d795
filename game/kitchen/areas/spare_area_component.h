#pragma once
#include "game/kitchen/areas/basic_area_component.h"

namespace zr {

/// Keeps one finished food aside until a customer or a cooker wants it.
class SpareAreaComponent : public BasicAreaComponent {
public:
    SpareAreaComponent(MapSupplyArea& area, std::shared_ptr<const BasicAreaConfig> spareConfig);

    int foodId = 0;
    std::vector<int> ingredients;  ///< empty, or `foodId`
    const SpareComponentConfig& row() const { return static_cast<const SpareComponentConfig&>(*config); }

    ActionList getValidActions() const override;
    bool startWork(AreaComponentAction action) override;
    void takeOutput() { _changeFood(0, false); }

    int currentOutput() const override { return foodId; }
    bool isOutput(int food) const override { return lists(row().supplyMaterials, food); }
    bool canAcceptFood(int food) const override { return foodId <= 0 && isOutput(food); }
    bool acceptFood(int food, BasicAreaComponent* from) override;
    bool isClosed() const override { return !anyExistsInLevel(row().supplyMaterials); }
    void reset() override;

private:
    void throwFood();
    void _changeFood(int food, bool isThrow);
};

}
