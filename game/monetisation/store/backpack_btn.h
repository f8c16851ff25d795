#pragma once
#include "game/prelude.h"

namespace zr {

/// The bag that rises at the foot of the screen to catch boosts. `StoreManager::GetBackpack` makes it.
class BackpackBtn : public engine::Component {
public:
    void MoveIn(Callback call = {});   ///< ignored, with its callback, while the bag moves
    void MoveOut(Callback call = {});  ///< the bag ends afterwards
    void Setlayer(const std::string& layername, int order);
    void raiseAbovePopups();
    engine::Vec3 restingPlace() const { return inPos_; }  ///< where flights aim, also while it still rises

protected:
    void onAwake() override;

private:
    bool ismoving_ = false;
    engine::Vec3 outPos_, inPos_;
};

}
