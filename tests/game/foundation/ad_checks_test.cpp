/*
 * Switches the conditions for reward videos on one by one: first the places that have a video,
 * then a saved tutorial step, at last a purchase. They build on each other, so the order of the
 * blocks matters.
 */
#include "game/foundation/util/ad_checks.h"

#include "game/config/item_types.h"
#include "game/tutorials/guide/guider_man.h"
#include "tests/support/test_features.h"
#include "tests/support/test_game.h"

namespace {
using namespace zr;

TEST(AdChecks, OfferAVideoOnlyWhereTheRulesHaveOne) {
    TestGame game("Main");
    EXPECT_FALSE(GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Diamond));
    // Both fail places get a video, so the two boosts can differ below only by their tutorial
    // steps.
    offerVideos({RewardAdPlace::LEAVE_SHOP, RewardAdPlace::FailAddTime, RewardAdPlace::FailAddCustomer});
    EXPECT_TRUE(GameUtil::NetworkAdsCheck(""));
    EXPECT_TRUE(GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Diamond));
    EXPECT_FALSE(GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Gold));

    GuiderMan::getInstance()->saveStep(GuiderStep::BOOST_ADD_TIME);
    EXPECT_TRUE(GameUtil::IsShowFaildAd(BoostType::ADD_TIME));
    EXPECT_FALSE(GameUtil::IsShowFaildAd(BoostType::ADD_CUSTOMER)) << "its tutorial comes first";
    StoreManager::getInstance()->storeSavedData.purchaseCount = 1;
    EXPECT_FALSE(GameUtil::IsShowFaildAd(BoostType::ADD_TIME)) << "who has paid sees none";
}

}
