#pragma once
#include "game/kitchen/areas/basic_area_component.h"
#include "game/kitchen/areas/map_cook_content.h"

namespace zr {

/// A pan, an oven, a machine: takes one food, runs its phases and holds the result until a tap moves it on. An area
/// may have several, one for each thing that it can cook; only one of them works at a time.
class CookAreaComponent : public BasicAreaComponent {
public:
    CookAreaComponent(MapSupplyArea& area, std::shared_ptr<const BasicAreaConfig> cookConfig);

    const std::unique_ptr<MapCookContent> cookContent;
    const CookComponentConfig& row() const { return static_cast<const CookComponentConfig&>(*config); }
    // Where it delivers; empty: anywhere.
    const AreaList& getBindDishAreas() const { return bindDishes; }
    const AreaList& getBindTrayAreas() const { return bindTrays; }

    ActionList getValidActions() const override;
    bool startWork(AreaComponentAction action) override;
    /// Empties it. `isForRecook`: it counts as no use and starts nothing; `ignoreAuto`: a machine does not start again.
    void takeOutput(bool isThrow, bool isForRecook = false, bool ignoreAuto = false);

    int currentOutput() const override;
    std::vector<int> currentAllOutputs() const { return cookContent->currentAllOutputs(); }
    bool isOutput(int foodId) const override { return cookContent->isOutput(foodId); }
    bool canAcceptFood(int foodId) const override;
    bool acceptFood(int foodId, BasicAreaComponent* from) override;
    bool isIdle() const override;
    bool isClosed() const override;
    bool isFoodDone() const { return cookContent->isFoodDone(); }
    bool isFoodScorch() const { return cookContent->isFoodScorch(); }
    virtual bool isAutoStart() const { return row().autoStart; }
    virtual bool isAutoGather() const { return getAutoGatherCount() > 0; }
    int getAutoGatherCount() const { return cookContent->getAutoGatherCount(); }
    int getGatherCount() const { return cookContent->getGatherCount(); }

    // A second cooker of the area goes on with the done food of the first.
    bool canOutputRecook() const { return cookContent->canOutputRecook(); }
    virtual bool isWaitingRecook() const { return cookContent->isWaitingRecook(); }
    bool canAutoRecook(const CookAreaComponent& waitingComponent) const;
    bool checkRecook(CookAreaComponent& waitingComponent);  ///< takes the food over if it may

    // Of the cleaning cooker
    virtual bool addAndCheckClean() { return false; }
    virtual bool needClean() const { return false; }

    void onMapInit() override;
    void update(float dt) override { cookContent->update(dt); }
    void pause() override { cookContent->pause(); }
    void resume() override { cookContent->resume(); }
    void reset() override { cookContent->reset(); }
    void dispose() override { cookContent->dispose(); }
    void onInGameUseBoosts(const std::vector<BoostType>& boosts) override { cookContent->onInGameUseBoosts(boosts); }
    void switchToScorch() override { cookContent->switchToScorch(); }
    void switchToStartScorch() override { cookContent->switchToStartScorch(); }
    void setAccelerateMultiple(int multiple) override { cookContent->setAccelerateMultiple(multiple); }
    void forceFinishCook() { cookContent->forceFinishCook(); }
    void setLimitScorched() { cookContent->setLimitScorched(); }
    void resetLimitScorched() { cookContent->resetLimitScorched(); }

protected:
    /// For the kinds of cooker that have a phase timer of their own.
    CookAreaComponent(MapSupplyArea& area, std::shared_ptr<const BasicAreaConfig> cookConfig,
                      std::unique_ptr<MapCookContent> content);

private:
    void initCookContent();
    bool _canAcceptFood(int foodId) const;
    CookAreaComponent* _findWaitingComponent() const;
    bool _canAddFood(int foodId, const CookAreaComponent* waiting) const;
    ActionList startActions() const;
    ActionList outputActions(int foodId) const;
    void throwFood();
    void placePortions(const std::function<bool(int foodId)>& place);
    void moveToSpares();
    void moveToTrays();
    void moveToDishes();
    void takeOverAndStart();
    bool checkClean();

    AreaList bindDishes, bindTrays;
};

}
