#pragma once
#include <string>

#include "engine/core/math.h"
#include "engine/core/ref.h"

namespace zr {

class CookAreaComponent;
class DishAreaComponent;
class MapSupplyArea;
class SpareAreaComponent;
class TrayAreaComponent;

/// What the rules tell the view of one area, and the little they ask it. This class itself shows nothing and is never
/// hit, so a kitchen can be played without a scene. The area owns its view.
class AreaDisplay : public engine::Tracked {
public:
    virtual void init() {}   ///< the area's components exist; the board does not list the area yet
    virtual void reset() {}  ///< the level starts again; the components have been reset
    virtual void dispose(bool /*clearobject*/) {}

    // Points are in the world.
    virtual bool isHit(engine::Vec3 /*point*/) const { return false; }
    virtual engine::Vec3 getCenterPosition() const { return {}; }
    virtual engine::Vec3 getCollisionCenterPosition() const { return getCenterPosition(); }
    virtual engine::Vec3 getFoodPosition() const { return getCenterPosition(); }  ///< of the food that leaves next

    // Cookers
    virtual void onCookingPhaseChange(CookAreaComponent&, bool /*isThrow*/) {}
    virtual void onSetPhaseProgress(CookAreaComponent&, int /*phaseId*/, float /*progress*/) {}
    virtual void onResetScorchPhase(CookAreaComponent&) {}
    virtual void onResetScorchPhaseDuration(CookAreaComponent&) {}
    virtual void onResetFoodDonePhase(CookAreaComponent&) {}
    virtual void onCleanChange(CookAreaComponent&) {}

    // Stacks, trays and spare slots
    virtual void onDishCountChange(DishAreaComponent&) {}
    /// A food sets out for this stack, which counts it half a second later.
    virtual void playReceiveOutput(int /*foodId*/, engine::Vec3 /*startPosition*/) {}
    virtual void onTrayFoodChange(TrayAreaComponent&, bool /*isThrow*/) {}
    virtual void onTrayCountDown(TrayAreaComponent&) {}
    virtual void onSpareFoodChange(SpareAreaComponent&, bool /*isThrow*/) {}
    /// Another area hands a food to this tray, cooker or spare slot. The change that it makes is told directly
    /// afterwards: the rules do not wait for the flight.
    virtual void playFoodMove(int /*foodId*/, engine::Vec3 /*startPosition*/) {}

    // A worker that goes to the cookers of `area`
    virtual void onShowAreaAnim(MapSupplyArea& /*area*/, float /*cookTime*/) {}
    virtual void onStopAreaAnim(MapSupplyArea& /*area*/) {}

    virtual void playThrowSmoke(const std::string& /*particlePath*/) {}  ///< a food was thrown away here
    virtual void playUnlockAnim() {}
};

}
