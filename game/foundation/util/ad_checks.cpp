/*
 * Answers whether a rewarded video may be offered in three situations. Each check combines the
 * state of the adverts with the rules of `AdControlMan` or the player's connection. Only
 * `NetworkAdsCheck` acts on a refusal: it opens a tip and arranges for the banner to return when
 * that closes.
 */
#include "game/foundation/util/ad_checks.h"

#include "game/config/item_types.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/ads/banner_util.h"
#include "game/services/native/ts_native.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/dialogs/network_tip.h"

namespace zr {

bool GameUtil::NetworkAdsCheck(const std::string& getFreeKey) {
    const bool online = TSNative::Instance()->IsNetworkAvailable();
    if (online) {
        const auto adverts = AdUtil::getInstance();
        // The shared flag takes the answer without a key, while the return value depends on the
        // answer for `getFreeKey`; the two can differ.
        adverts->isGetfreeRewardReady = adverts->IsGetFreeRewardVideoReady();
        if (adverts->IsGetFreeRewardVideoReady(false, getFreeKey)) return true;
    }
    // Read before the tip opens and captured by value, so the callback can tell whether the size
    // has changed in the meantime.
    const bool wasSmall = BannerUtil::getInstance()->isSmall;
    using State = NetworkTip::NotworkState;
    if (const auto tip = NetworkTip::Show(online ? State::AdsNotReady : State::NoNet))
        tip->mCloseCallBack = [wasSmall] {
            const auto banner = BannerUtil::getInstance();
            if (banner->isSmall != wasSmall) banner->ShowBanner(BannerAdsPosition::Bottom, wasSmall);
        };
    return false;
}

bool GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold showDiamondOrGold) {
    engine::logError("TryOpenAd:", nameOf(showDiamondOrGold));
    const auto place = showDiamondOrGold == ShowDiamondOrGold::Diamond ? RewardAdPlace::LEAVE_SHOP
                                                                       : RewardAdPlace::LEAVE_UPGRADE_REWARD;
    // The placement rule is asked only once a video is ready.
    return AdUtil::getInstance()->IsGetFreeRewardVideoReady() &&
           AdControlMan::getInstance()->shouldShowRewardIcon(place);
}

bool GameUtil::IsShowFaildAd(BoostType PassType) {
    const auto rules = AdControlMan::getInstance();
    if (rules->hasPurchased() || GetIsShowPopupFail()) return false;
    const auto guide = GuiderMan::getInstance();
    // A boost is offered only after its own guide step is finished; boosts other than these two
    // get false.
    if (PassType == BoostType::ADD_CUSTOMER)
        return guide->isFinished(GuiderStep::BOOST_ADD_CUSTOMER) &&
               rules->shouldShowRewardIcon(RewardAdPlace::FailAddCustomer);
    return PassType == BoostType::ADD_TIME && guide->isFinished(GuiderStep::BOOST_ADD_TIME) &&
           rules->shouldShowRewardIcon(RewardAdPlace::FailAddTime);
}

}
