#pragma once
#include "game/monetisation/billing/shop_product.h"
#include "game/prelude.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

/// Lets a tap on `item` open the description of the boost. Other goods take no taps.
void explainBoostOnClick(const ObjectRef& item, const RewardCfg& good);

/// One good with its count or its time. `Extensions::AddRewardChild` makes and fills one.
class RewardDataView : public engine::Component {
public:
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> holder;
    Ref<engine::Text> numbertext;
    ObjectRef infinite;  ///< the mark of unlimited boosts; may be absent
    FIELDS_OF(engine::Component, holder, numbertext, infinite)

    RewardData data;

    virtual void InitData(const RewardData& shown);

protected:
    virtual void SetBoostClic();
    virtual void SetDynImg();
    virtual void SetInfinite();
    virtual void SetNumberText();
};

class RewardDataViewNoadsBig : public RewardDataView {
public:
    void InitData(const RewardData& shown) override;
};

/// Counts everything, also seconds: "X3".
class RewardDataViewNormal : public RewardDataView {
public:
    void InitData(const RewardData& shown) override;
};

}
