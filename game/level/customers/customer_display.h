#pragma once
#include "game/prelude.h"

namespace zr {

class Customer;
class CustomerView;
class MapSupplyArea;

enum class CustomerDirection { Left = 0, Right = 1 };

/// What a customer tells its view. The customer decides and keeps the time, walking included; the view only shows.
///
/// `CustomerMan` makes "Prefabs/Customer.prefab" for each customer when the board has a customer layer, calls `init` on
/// the component that implements this, and destroys the object when the customer has left.
class CustomerDisplay {
public:
    static CustomerDisplay none;  ///< in force for a customer without a view

    virtual ~CustomerDisplay() = default;
    virtual void init(Customer&) {}  ///< its look and its manager are set
    virtual Ref<CustomerView> asView() { return nullptr; }
    virtual void pause() {}  ///< with the level clock
    virtual void resume() {}

    // The figure
    virtual void setPosition(engine::Vec3 /*world*/) {}  ///< in every frame of a walk
    virtual void setDirection(CustomerDirection) {}
    virtual void showWalk() {}
    virtual void showWalk(bool /*isHappyWalk*/) {}
    virtual void showIdle() {}
    virtual void startGreeting() {}  ///< greets now, and again after every ten seconds of standing idle
    virtual void showHappyIdle() {}
    virtual float showHappy() { return 1; }  ///< seconds that the cheer lasts
    virtual void showAngryEffect() {}
    virtual void removeAngryEffect() {}

    // The order bubble
    virtual void showOrder(const std::vector<int>& /*foodIdList*/) {}
    virtual void hideOrder(bool /*isFinished*/) {}
    /// `factor`: the share of patience left. Below `angryFactor` the like is in danger.
    virtual void setPatience(float /*factor*/, int /*stage*/, float /*angryFactor*/) {}
    virtual void showComboCoin(int /*comboStage*/, int /*comboCoin*/) {}
    virtual void showNormalAni() {}
    virtual void hideFreshBignessAni() {}
    virtual void setPatienceRainBow(bool /*isShow*/) {}
    virtual void showCupcakeAppearAnim() {}

    // Effects
    virtual void provideFood(int /*foodId*/, MapSupplyArea* /*from*/) {}  ///< the food has 0.2 s to fly into the bubble
    virtual void playEffectFinished() {}
    virtual void PlayCutomerHeartParticle() {}
    virtual void PlayCustomerBlingParticle() {}
};

inline CustomerDisplay CustomerDisplay::none;

}
