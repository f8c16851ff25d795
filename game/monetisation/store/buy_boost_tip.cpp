#include "game/monetisation/store/buy_boost_tip.h"

#include "game/state/economy/boosts_man.h"

namespace zr {

void BuyBoostTip::Init(BoostType type) { Init(BoostsMan::getInstance()->getBoostConfig(type)); }

// TODO: show the boost with its price, and sell it.
void BuyBoostTip::Init(const std::shared_ptr<BoostConfig>&) {
    BindCloseButton("close");
    Show("", true, "common_popup");
}

}
