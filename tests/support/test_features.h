#pragma once
#include "game/activities/activity_base.h"
#include "game/activities/activity_man.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/new_special_offer_man.h"

// Activities, offers and videos in a state that the test decides, put into the game's real managers.

template <class Kind = zr::ActivityBase>
struct TestActivity : Kind {
    bool open = true, hasReward = false, wasQuit = false, hasPopup = false, showsOnlyWhenOpen = true;
    int askedForPopup = 0;
    Callback onIconShown;

    static std::shared_ptr<TestActivity> add(int id, int localId = 0) {
        auto activity = std::make_shared<TestActivity>();
        activity->_activityId = id;
        activity->_localId = localId;
        // The list and the map must both know the activity, since the manager can look in either.
        // Adding an id twice replaces the map entry but leaves both in the list.
        zr::ActivityMan::getInstance()->allActivities.push_back(activity);
        zr::ActivityMan::getInstance()->activitiesMap[id] = activity;
        return activity;
    }

    bool isOpen() override { return open; }
    bool checkPopupNotice() const override { return hasReward; }
    bool ForceQuit() const override { return wasQuit; }
    bool isEntranceVisibleOnlyWhenOpen() const override { return showsOnlyWhenOpen; }
    void SetIconShow() override {
        if (onIconShown) onIconShown();
    }
    bool autoPopup(Callback, const std::string&) override {
        ++askedForPopup;
        // A popup is offered once: with hasPopup set, the first request returns true and later
        // ones false, until the test sets it again. The counter rises on each request, whatever
        // the answer.
        return std::exchange(hasPopup, false);
    }
};

/// A chain that sells one offer of the table.
struct TestOffer : zr::BaseOfferExpert {
    bool open = true;
    int offer = 0;

    static std::shared_ptr<TestOffer> add(zr::NewSpecialOfferType chain) {
        auto expert = std::make_shared<TestOffer>();
        const bool isBeginner = chain == zr::NewSpecialOfferType::Beginner;
        // The key and the offer belong together: the beginner chain uses offer 1 under its own
        // key, and any other chain uses offer 4 under unpaid.
        expert->storageKey = isBeginner ? "beginner" : "unpaid";
        expert->offer = isBeginner ? 1 : 4;
        // The saved step starts at the present moment, so the offer has its full time ahead.
        // Earlier steps under the same key are replaced.
        zr::StoreManager::getInstance()->storeSavedData.offers.saves[expert->storageKey] = {
            {.offer = expert->offer, .startTime = zr::GameUtil::GetTimeStampL()}};
        // Takes the place of the expert that the manager held for this chain.
        zr::NewSpecialOfferMan::getInstance()->experts[chain] = expert;
        return expert;
    }

protected:
    bool _isOpen() override { return open; }
    bool _isOfferOpen(const zr::BeginnerSaveConfig&) const override { return open; }
    // Finds the saved step by its offer number as text, so offer must still match what add stored.
    // A closed chain has no opening offer.
    zr::BeginnerSaveConfig* _getOpeningOffer() override { return open ? getOfferData(engine::toText(offer)) : nullptr; }
};

/// A video is ready at these places, and at no other.
inline void offerVideos(const std::vector<zr::RewardAdPlaceType>& places) {
    zr::AdUtil::getInstance()->isGetfreeRewardReady = true;
    // Places that are not in the list lose their entry here, which is what keeps them without a
    // video.
    zr::AdControlMan::getInstance()->_rewadAds.clear();
    for (const int place : places) {
        zr::AdConfig& config = zr::AdControlMan::getInstance()->_rewadAds[place];
        // All three limits get the same value, so the places behave alike whichever limit applies
        // to the player.
        config.limitPerDay = config.limitPerDayLow = config.limitPerDayPaid = 10;
        config.makeReady();
    }
}
