#pragma once
#include "game/kitchen/areas/cook_area_component.h"

namespace zr {

/// The phase timer of a cleaning run, and the count of uses that calls for one.
class MapCleanContent : public MapCookContent {
public:
    int useCount = 0;
    int _useCountMax = 0;

    bool addAndCheckClean();
    bool needClean() const { return useCount >= _useCountMax; }

    void reset() override;
    void onInGameUseBoosts(const std::vector<BoostType>& boosts) override;
    bool isOutput(int) const override { return false; }
    bool isFoodScorch() const override { return false; }

protected:
    void initExtra() override;
    void onFoodDone() override;

private:
    void clearUseCount();
};

/// Makes nothing: counts how often the other cookers of its area were emptied, and at the limit offers a cleaning
/// run, during which the area is busy.
class CookCleanComponent : public CookAreaComponent {
public:
    CookCleanComponent(MapSupplyArea& area, std::shared_ptr<const BasicAreaConfig> cookConfig);

    MapCleanContent& cleanContent() const { return static_cast<MapCleanContent&>(*cookContent); }
    bool addAndCheckClean() override { return cleanContent().addAndCheckClean(); }
    bool needClean() const override { return cleanContent().needClean(); }
    ActionList getValidActions() const override;

    int currentOutput() const override { return 0; }
    bool canAcceptFood(int) const override { return false; }
    bool acceptFood(int, BasicAreaComponent*) override { return false; }
    bool isAutoGather() const override { return false; }
    bool isWaitingRecook() const override { return false; }
    bool affectAreaClosed() const override { return false; }
    bool isClosed() const override { return false; }
    void switchToScorch() override { cookContent->switchToStartScorch(); }
};

}
