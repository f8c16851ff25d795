#pragma once
#include "game/config/rewards.h"
#include "game/prelude.h"
#include "game/ui/widgets/wrap_layout.h"

namespace zr {

/// The goods of an offer: gems and energy large, the others in rows below.
class NewOfferContentController : public engine::Component {
public:
    ObjectRef ndDiamond1, ndDiamond2;  ///< the gems alone, and beside the energy
    ObjectRef ndEnergy, panel;
    Ref<engine::Text> lbDiamond1, lbDiamond2, lbEnergy;
    Ref<TAMSOR::CommonUI::WrapLayout> layout;
    FIELDS_OF(engine::Component, ndDiamond1, ndDiamond2, ndEnergy, panel, lbDiamond1, lbDiamond2, lbEnergy, layout)

    void init(int diamondCount, int energyCount, const std::vector<Reward>& otherRewards);
};

/// One of the other goods. A tap on a boost explains it.
class NewOfferItemController : public engine::Component {
public:
    ObjectRef spIcon;
    Ref<engine::Text> lbCount;
    FIELDS_OF(engine::Component, spIcon, lbCount)

    Reward reward;

    void init(const Reward& shown);
};

}
