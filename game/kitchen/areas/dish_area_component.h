#pragma once
#include "game/kitchen/areas/basic_area_component.h"

namespace zr {

/// A stack of one food. With a `limit` it is a shelf that cookers refill. Without one it is an endless bin or, with a
/// `duration`, a batch that serves any number until its time is up.
class DishAreaComponent : public BasicAreaComponent {
public:
    DishAreaComponent(MapSupplyArea& area, std::shared_ptr<const BasicAreaConfig> dishConfig);

    int count = 0;
    int reserveCount = 0;  ///< places kept for foods in flight
    double keepTime = 0;   ///< seconds until it empties itself; 0: never
    bool paused = false;
    const DishComponentConfig& row() const { return static_cast<const DishComponentConfig&>(*config); }

    ActionList getValidActions() const override;
    bool startWork(AreaComponentAction action) override;

    int currentOutput() const override;
    bool isOutput(int foodId) const override { return foodId == row().supplyMaterial; }
    bool canAcceptFood(int foodId) const override { return isOutput(foodId) && !isFull(); }
    bool acceptFood(int foodId, BasicAreaComponent* from) override;  ///< with a giver the food flies first
    bool isClosed() const override;
    bool isFull() const;
    bool isDependInput() const { return row().limit != -1; }
    void reserveAdd();
    void reserveCommit();
    void takeOne();
    void takeAll();

    void update(float dt) override;
    void pause() override { paused = true; }
    void resume() override { paused = false; }
    void reset() override;
    void dispose() override;

private:
    bool handOver(AreaComponentAction action);
    void commitAfterFlight();
    void announceTake();

    int run_ = 0;  ///< counts restarts, so that a food that was in flight does not arrive in the next run
};

}
