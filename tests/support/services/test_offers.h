#pragma once
#include "game/config/item_types.h"

/// What a player may have before a level or its offers, for tests and pictures.
namespace test_offers {

void setGems(int count);
void setBoosts(zr::BoostType type, int count);
void makeUnlimited(zr::BoostType type, int seconds);
void finishOfferLessons();  ///< the extension offers cost their price from now on

void endOfferChains();      ///< no pack is offered any more; so it is for every player who starts with levels won
void restartOfferChains();  ///< both begin with their first pack, as soon as its level is passed

void makeVideosReady();  ///< at the win popup and at both extension offers

}
