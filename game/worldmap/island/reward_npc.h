#pragma once
#include "game/config/item_types.h"
#include "game/prelude.h"

namespace TSLibraryVestaDynamicTexture {
class DynamicTextureHolder;
}

namespace zr {

/// The figure beside the road that holds the next boost. While the boost is locked, a tap tells which level opens it.
class RewardNpc : public engine::Component {
public:
    /// In the order in which the figure shows them. The island has a marker for each, named like the boost.
    static constexpr std::array kBoosts{BoostType::SUPER_COOK,   BoostType::DOUBLE_PROFIT, BoostType::PUDDING,
                                        BoostType::INSTANT_COOK, BoostType::AUTO_SERVE,    BoostType::COMBO_DELAY};

    ObjectRef Init(const ObjectRef& trans, BoostType type);  ///< moves to `trans`; returns what can be tapped
    void HideView();

    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> _holder;
    ObjectRef _cickTarget, _view, _lockTip, par;
    BoostType guidType{};
    bool isInited = false;
    void fields(engine::Fields& f) override;

private:
    void showLockTip(int unlockLevel);
    engine::Tween _seq;
};

}
