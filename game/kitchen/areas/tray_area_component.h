#pragma once
#include "game/kitchen/areas/basic_area_component.h"

namespace zr {

/// The plate on which a dish comes together. It holds one food; one that is added combines with it or is refused.
class TrayAreaComponent : public BasicAreaComponent {
public:
    TrayAreaComponent(MapSupplyArea& area, std::shared_ptr<const BasicAreaConfig> trayConfig);

    bool paused = false;
    int foodId = 0;
    int keepTime = 0;                      ///< seconds for the view to show; the tray never drops a food by itself
    std::vector<std::string> ingredients;  ///< empty, or `foodId` as text
    int _keepTimeMax = 0;
    bool _superCook = false;
    bool _superCook_indeed = false;  ///< super cook as it was when the keep time began
    AreaList bindCooks;              ///< while one of them works, the tray takes nothing
    const TrayComponentConfig& row() const { return static_cast<const TrayComponentConfig&>(*config); }

    ActionList getValidActions() const override;
    bool startWork(AreaComponentAction action) override;
    void takeOutput() { _changeFood(0, false); }

    int currentOutput() const override;
    int getChangedFood() const;  ///< what a change by hand would make
    bool isOutput(int food) const override { return lists(row().supplyMaterials, food); }
    bool canAcceptFood(int food) const override { return resultOf(food) > 0; }
    bool acceptFood(int food, BasicAreaComponent* from) override;
    bool canAcceptCombineFood(int food) const;  ///< it would join the food that lies here
    bool canPlaceFood(int food, bool needEmpty) const override;
    bool canUseFoodForCombine(int food) const;  ///< it belongs on this tray, now or later
    bool isClosed() const override { return !anyExistsInLevel(row().supplyMaterials); }
    bool needKeep() const { return _keepTimeMax > 0; }

    void onMapInit() override;
    void pause() override { paused = true; }
    void resume() override { paused = false; }
    void reset() override;
    void onInGameUseBoosts(const std::vector<BoostType>& boosts) override;
    void switchToScorch() override;

private:
    bool isBoundCookerWorking() const;
    int combine(int food) const;
    int resultOf(int food) const;  ///< what it would hold with this food; 0: refused
    void showKeepTime();
    void throwFood();
    void _changeFood(int food, bool isThrow);
};

}
