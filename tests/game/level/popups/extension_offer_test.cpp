#include "game/level/popups/popup_level_task_lost_ads.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/tutorials/guide/guider_man.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"

using namespace zr;
using namespace test_offers;
using enum BoostType;

namespace {

int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
int price(BoostType type) { return BoostsMan::getInstance()->getBoostConfig(type)->oneCostDiamond; }

constexpr struct {
    int level;
    BoostType offer;
    GuiderStep lesson;
} kOffers[] = {{5062, ADD_TIME, GuiderStep::BOOST_ADD_TIME},
               {5061, ADD_CUSTOMER, GuiderStep::BOOST_ADD_CUSTOMER},
               {5053, SECOND_CHANCE, GuiderStep::BOOST_SECOND_CHANCE}};

/// A level in which nobody is served, and the answers that its offers give.
struct FailingLevel : TestGame {
    TestLevel level{*this};
    Ref<PopupLevelTaskLost> popup;
    std::string answers;

    explicit FailingLevel(int id) : TestGame({.level = engine::toText(id), .prepare = TestLevel::reach(id)}) {}
    void waitForOffer() {
        level.letRunOut();
        popup = engine::findFirst<PopupLevelTaskLost>();
        answers.clear();
        listen(popup->CloseAction, "no");
        listen(popup->DiamondAction, "yes");
        if (const auto withVideo = engine::as<PopupLevelTaskLostAds>(popup)) listen(withVideo->AdCallback, "video");
        advance(0.2);
    }
    void listen(Callback& action, const char* name) {
        action = [this, action, name] {
            answers += name;
            action();
        };
    }
    void tryEverythingElse() {
        engine::click(popup->DiamondButton);
        engine::click(popup->CloseBut);
        popup->EscapeEvent();
    }
};

}

TEST(PopupLevelTaskLost, IsFreeTheFirstTimeThenTakesABoostThenGemsAndAnswersOnce) {
    for (const auto& c : kOffers) {
        SCOPED_TRACE(c.level);
        FailingLevel game(c.level);
        setGems(100);
        setBoosts(c.offer, 1);
        const struct {
            ObjectRef PopupLevelTaskLost::*face;
            int boostsLeft, gemsLeft;
        } rounds[] = {{&PopupLevelTaskLost::Free, 1, 100},
                      {&PopupLevelTaskLost::Prop, 0, 100},
                      {&PopupLevelTaskLost::Diamond, 0, 100 - price(c.offer)}};
        for (const auto& round : rounds) {
            game.waitForOffer();
            EXPECT_TRUE((*game.popup.*round.face)->isActive());
            if (game.popup->Free->isActive()) game.back();  // the lesson cannot be skipped this way
            game.tap("frame/accept");
            game.tryEverythingElse();
            game.level.waitForPlay();
            EXPECT_EQ(game.answers, "yes");
            EXPECT_EQ(BoostsMan::getInstance()->getBoostCount(c.offer), round.boostsLeft);
            EXPECT_EQ(gems(), round.gemsLeft);
            EXPECT_TRUE(GuiderMan::getInstance()->isFinished(c.lesson));
        }
    }
}

TEST(PopupLevelTaskLost, TheFirstOfferIsReadBeforeAHandShowsWhereToTap) {
    for (const auto& c : kOffers) {
        SCOPED_TRACE(c.level);
        FailingLevel game(c.level);
        game.engine().onStep = [] {
            const auto offer = engine::findFirst<PopupLevelTaskLost>();
            EXPECT_FALSE(offer && offer->Diamond->isActive()) << "a price, if only for a moment";
        };
        game.waitForOffer();
        game.engine().onStep = {};
        game.advance(1);
        for (int sentences = c.offer == SECOND_CHANCE ? 1 : 2; sentences > 0; --sentences) {
            EXPECT_NE(TestGuide::tip(), "");
            EXPECT_FALSE(TestGuide::hand());
            TestGuide::follow(game);
            game.advance(0.5);
        }
        EXPECT_TRUE(TestGuide::hand());
        TestGuide::follow(game);
        game.level.waitForPlay();
        EXPECT_EQ(game.answers, "yes");
    }
}

TEST(PopupLevelTaskLost, ItsCookNeverStandsBehindTheShade) {
    FailingLevel game(5062);
    finishOfferLessons();
    game.engine().onStep = [] {
        const auto offer = engine::findFirst<PopupLevelTaskLost>();
        if (!offer || !offer->NPC->isActive()) return;
        EXPECT_EQ(offer->NPC->get<engine::Renderer>()->sortingLayer(),
                  offer->NPC->getInParents<engine::Canvas>()->sortingLayer());
    };
    game.waitForOffer();
    EXPECT_TRUE(game.popup->NPC->isActive());
}

TEST(PopupLevelTaskLost, NeitherBackKeyNorLostFocusDuringTheGemFlightCostsTheLevel) {
    FailingLevel game(5062);
    finishOfferLessons();
    setGems(100);
    setBoosts(ADD_TIME, 0);
    game.waitForOffer();
    game.tap("frame/accept");
    game.back();
    game.engine().app().setFocus(false);
    game.advance(0.2);
    game.engine().app().setFocus(true);
    game.level.waitForPlay();
    EXPECT_EQ(game.answers, "yes");
    EXPECT_EQ(gems(), 100 - price(ADD_TIME));
}

TEST(PopupLevelTaskLost, ARefusalIsFinalAndCostsNothing) {
    for (const auto& c : kOffers) {
        SCOPED_TRACE(c.level);
        FailingLevel game(c.level);
        finishOfferLessons();
        setGems(100);
        game.waitForOffer();
        if (c.offer == ADD_TIME)
            game.back();
        else
            game.tap("frame/close");
        game.tryEverythingElse();
        game.until([&] { return game.isOpen("PopupLevelLost"); }, 10);
        game.expectIdle();
        EXPECT_EQ(game.answers, "no");
        EXPECT_EQ(gems(), 100);
    }
}

TEST(PopupLevelTaskLost, TooFewGemsLeadToTheStoreWhichIsNoAnswer) {
    FailingLevel game(5061);
    finishOfferLessons();
    setGems(price(ADD_CUSTOMER) - 1);
    setBoosts(ADD_CUSTOMER, 0);
    game.waitForOffer();
    EXPECT_TRUE(game.popup->NoDiamond->isActive());
    game.tap("frame/accept");
    game.until([&] { return game.isOpen("StoreMainPopupView"); }, 1);
    setGems(price(ADD_CUSTOMER));
    game.back();
    game.advance(1);
    EXPECT_EQ(game.answers, "");
    EXPECT_FALSE(game.popup->NoDiamond->isActive());

    game.tap("frame/accept");
    game.level.waitForPlay();
    EXPECT_EQ(gems(), 0);
}

TEST(PopupLevelTaskLostAds, AWatchedVideoAcceptsForNothingOnceInARun) {
    FailingLevel game(5062);
    finishOfferLessons();
    makeVideosReady();
    TestAdverts adverts(game);
    setGems(100);
    game.waitForOffer();
    for (const bool watchedToTheEnd : {false, true}) {
        EXPECT_EQ(game.answers, "");
        game.tap("frame/watch");
        watchedToTheEnd ? adverts.watch() : adverts.cancel();
        makeVideosReady();
    }
    game.tryEverythingElse();
    game.level.waitForPlay();
    EXPECT_EQ(game.answers, "video");
    EXPECT_EQ(gems(), 100);

    makeVideosReady();
    game.waitForOffer();
    EXPECT_FALSE(engine::as<PopupLevelTaskLostAds>(game.popup));
}
