/*
 * Puts gems, boosts, guide steps and offers into a wanted state by writing straight to the game's
 * managers, without any tap. These functions need the managers of a running game or of its
 * preparation.
 */
#include "tests/support/services/test_offers.h"

#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "tests/support/test_features.h"

namespace test_offers {

using namespace zr;

void setGems(int count) {
    // Two counts are kept, and TestStore::gems reads the actual one; setting just one would leave
    // them apart.
    GameDataManager::SetCoinNumber(count, CoinType::Diamond);
    GameDataManager::SetCoinNumberActual(count, CoinType::Diamond);
}

void setBoosts(BoostType type, int count) { storage().setBoostData(type, count, true); }

void makeUnlimited(BoostType type, int seconds) {
    BoostsMan::getInstance()->AddUnlimitedBoost(type, seconds);
    BoostsMan::getInstance()->AddRealUnlimitedBoost();
}

void finishOfferLessons() {
    for (const auto step :
         {GuiderStep::BOOST_ADD_TIME, GuiderStep::BOOST_ADD_CUSTOMER, GuiderStep::BOOST_SECOND_CHANCE})
        GuiderMan::getInstance()->saveStep(step);
}

void endOfferChains() {
    Offers& offers = StoreManager::getInstance()->storeSavedData.offers;
    offers.beginnerFinish = true;
    offers.saves["unpaid"] = {BeginnerSaveConfig()};  // a step that no row continues
    StoreManager::getInstance()->SaveData();
}

void restartOfferChains() {
    // The emptied save is written first, so that tryOpenOffers no longer meets the beginnerFinish
    // flag and the saved step that endOfferChains leaves behind.
    StoreManager::getInstance()->storeSavedData.offers = {};
    StoreManager::getInstance()->SaveData();
    NewSpecialOfferMan::getInstance()->tryOpenOffers();
}

void makeVideosReady() {
    offerVideos({RewardAdPlace::LEVEL_WIN_REWARD, RewardAdPlace::FailAddTime, RewardAdPlace::FailAddCustomer});
}

}
