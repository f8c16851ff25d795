#pragma once
#include "game/state/item_types.h"

/// What a player may have before a level or its offers, for tests and pictures.
namespace test_offers {

void setGems(int count);
void setBoosts(zr::BoostType type, int count);
void makeUnlimited(zr::BoostType type, int seconds);
void finishOfferLessons();  ///< the extension offers cost their price from now on

void makeVideosReady();          ///< at the win popup and at both extension offers
void endVideo(bool isRewarded);  ///< the one that was asked for last

}
