#include "game/foundation/util/ad_checks.h"

#include "game/foundation/util/game_util.h"
#include "game/services/native/ts_native.h"
#include "game/state/neighbours.h"
#include "game/tutorials/guider_step.h"
#include "game/ui/dialogs/network_tip.h"

namespace zr {

namespace {

// What the adverts' own managers will answer once they exist. Until then no video is offered.
enum class RewardPlace { FailAddCustomer = 3, LEAVE_SHOP = 9, LEAVE_UPGRADE_REWARD = 11, FailAddTime = 12 };
bool shouldShowRewardIcon(RewardPlace) { return false; }
bool hasPurchased() { return false; }
bool isBannerSmall() { return false; }
void showBannerAtBottom(bool /*small*/) {}

}

bool GameUtil::NetworkAdsCheck(const std::string& getFreeKey) {
    const bool online = TSNative::Instance()->IsNetworkAvailable();
    if (online && neighbours::isRewardedVideoReady(getFreeKey)) return true;
    using State = NetworkTip::NotworkState;
    if (const auto tip = NetworkTip::Show(online ? State::AdsNotReady : State::NoNet))
        tip->mCloseCallBack = [small = isBannerSmall()] {
            if (isBannerSmall() != small) showBannerAtBottom(small);
        };
    return false;
}

bool GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold showDiamondOrGold) {
    engine::logError("TryOpenAd:", nameOf(showDiamondOrGold));
    return neighbours::isRewardedVideoReady("") &&
           shouldShowRewardIcon(showDiamondOrGold == ShowDiamondOrGold::Diamond ? RewardPlace::LEAVE_SHOP
                                                                                : RewardPlace::LEAVE_UPGRADE_REWARD);
}

bool GameUtil::IsShowFaildAd(BoostType PassType) {
    if (hasPurchased() || GetIsShowPopupFail()) return false;
    if (PassType == BoostType::ADD_CUSTOMER)
        return neighbours::isGuideFinished(GuiderStep::BOOST_ADD_CUSTOMER) &&
               shouldShowRewardIcon(RewardPlace::FailAddCustomer);
    return PassType == BoostType::ADD_TIME && neighbours::isGuideFinished(GuiderStep::BOOST_ADD_TIME) &&
           shouldShowRewardIcon(RewardPlace::FailAddTime);
}

}
