#pragma once
#include "game/prelude.h"

namespace zr {

/// Which goods are offered for a video on this arrival. The steps that offer them hand it on.
struct PopWindowInfo {
    static constexpr int kAfterLoss = 62, kAfterWin = 63, kAfterMarket = 71;

    bool isPopMysteryChest = false, isPopCoin = false, isPopDiamond = false;
    int reason = 0;  ///< where the offer was made, for analytics

    bool offersAny() const { return isPopMysteryChest || isPopCoin || isPopDiamond; }
    static PopWindowInfo coinsOrGems();     ///< after a loss: one of the two, drawn when both may be offered
    static size_t draw(size_t candidates);  ///< one of 1 to 3, nearly evenly
};

}
