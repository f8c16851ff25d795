#include "game/worldmap/arrival/pop_window_info.h"

#include "game/foundation/util/ad_checks.h"

namespace zr {

size_t PopWindowInfo::draw(size_t candidates) {
    if (candidates < 2) return 0;
    const int roll = engine::random().range(0, 100);
    if (candidates == 2) return roll >= 51 ? 0 : 1;
    if (roll <= 33) return 0;
    return roll <= 66 ? 1 : 2;
}

PopWindowInfo PopWindowInfo::coinsOrGems() {
    const bool hasCoins = GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Gold);
    const bool hasGems = GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Diamond);
    const bool gems = hasCoins && hasGems ? draw(2) == 1 : hasGems;
    return {.isPopCoin = !gems, .isPopDiamond = gems, .reason = kAfterLoss};
}

}
