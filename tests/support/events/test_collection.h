#pragma once
#include "game/activities/collection/common_collection_activity.h"
#include "tests/support/events/test_events.h"
#include "tests/support/island/test_island.h"

/// A settled player on the main page, with a collection that runs for three days. Its goals are 30, 80 and 150.
struct TestCollection {
    static constexpr const char* kPopup = "CommonCollectionMainController";

    static TestGame::Options options(int localId = 7);
    static zr::CommonCollectionActivity& activity() { return *zr::CommonCollectionActivity::find(); }
    static void openPopup(TestGame& game);      ///< taps the icon; the popup still holds touch off
    static void takeGift(TestGame& game);       ///< waits for the list of goods, and confirms it
    static bool hasChainEnded(TestGame& game);  ///< the last arrival has come to its last step
    static void enterLevel(TestGame& game, int slot);
};
