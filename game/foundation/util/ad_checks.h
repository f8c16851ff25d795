#pragma once
#include <string>

#include "game/prelude.h"

namespace zr {

enum class BoostType;
enum class ShowDiamondOrGold { Diamond, Gold };
ENGINE_ENUM(ShowDiamondOrGold, Diamond, Gold)

/// Whether a rewarded video can be offered.
namespace GameUtil {

/// For the free reward of this key. A "no" tells the player why, and brings back the banner that the tip covers.
bool NetworkAdsCheck(const std::string& getFreeKey);
bool IsShowFreeCoinOrDiamond(ShowDiamondOrGold showDiamondOrGold);
bool IsShowFaildAd(BoostType PassType);  ///< for playing a lost level on with more customers or time

}

}
