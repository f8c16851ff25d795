#include "game/monetisation/store/boost_item_view.h"

#include "game/foundation/input/input_manager.h"
#include "game/monetisation/store/backpack_btn.h"
#include "game/monetisation/store/buy_boost_tip.h"
#include "game/state/economy/boosts_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/services/test_store.h"

using namespace zr;

namespace {

constexpr BoostType kBoost = BoostType::SUPER_COOK;

class BoostSale : public testing::Test {
protected:
    static Ref<BoostItemView> card(const std::string& id) { return TestStore::card(id)->get<BoostItemView>(); }
    static const BoostConfig& config() { return *BoostsMan::getInstance()->getBoostConfig(kBoost); }
    static int owned() { return BoostsMan::getInstance()->getBoostCount(kBoost); }

    TestGame game{{.page = "Main", .prepare = TestIsland::wonUpTo(9)}};
    TestIsland island{game};
    TestStore store{game};
    const int before = owned();
};

TEST_F(BoostSale, LeadsToTheGemsAndThenTakesExactlyThePrice) {
    test_offers::setGems(config().costDiamond - 1);
    store.open(StorePageType::boosts);
    store.tapBuy("SUPER_COOK");
    EXPECT_EQ(store.view()->PageType(), StorePageType::diamond);
    EXPECT_EQ(owned(), before);

    test_offers::setGems(config().costDiamond);
    store.turnTo("boosts");
    store.tapBuy("SUPER_COOK");
    store.tapBuy("SUPER_COOK");  // touch is off during the flight
    game.expectIdle();
    game.step();
    EXPECT_EQ(store.view()->PageType(), StorePageType::boosts);
    EXPECT_EQ(store.gems(), 0);
    EXPECT_EQ(owned(), before + 3);
    EXPECT_EQ(config().GetUICount(), owned());
    EXPECT_FALSE(engine::findFirst<BackpackBtn>());
}

TEST_F(BoostSale, TellsWhereALockedBoostOpensAndWhatItDoes) {
    store.open(StorePageType::boosts);
    const auto locked = card("INSTANT_COOK");
    EXPECT_EQ(locked->unlockDes->text(), "Opens after level 13-1");
    EXPECT_FALSE(locked->buyBtn->isActive());
    game.engine().tap(locked->info);
    store.waitFor("BoostStoreTipController");
}

TEST_F(BoostSale, GivesTheTutorialsBundleAwayOnce) {
    for (int visit = 0; visit < 2; ++visit) {
        store.open(StorePageType::boosts, kBoost);
        game.tap("frame/close");
        game.advance(1);
        game.engine().tap(card("SUPER_COOK")->FreeBtn);
        game.until([&] { return !store.view(); }, 4);
        EXPECT_EQ(owned(), before + 3) << visit;
        EXPECT_EQ(store.gems(), 0);
        InputManager::SetTouchEnable(true);  // as the tutorial's next step does
    }
}

TEST_F(BoostSale, InItsOwnPopupWaitsBelowTheStoreForGemsAndSellsOnce) {
    PopupWindow::PopupWindowFactory::Create<BuyBoostTip>()->Init(kBoost);
    store.waitFor("BuyBoostTip");
    game.tap("frame/buy");
    game.advance(1);
    store.tapBuy("1");
    store.collect();
    game.back();
    game.advance(1);
    game.tap("frame/buy");
    game.tap("frame/buy");
    game.until([] { return BuyBoostTip::GetOpenedWindCount() == 0; }, 1);
    EXPECT_EQ(store.gems(), 100 - config().costDiamond);
    EXPECT_EQ(owned(), before + 3);
    EXPECT_EQ(config().GetUICount(), owned());
}

TEST_F(BoostSale, LeavesNoBagBehindWhenThePageEndsDuringTheFlight) {
    test_offers::setGems(100);
    store.open(StorePageType::boosts);
    store.tapBuy("SUPER_COOK");
    game.advance(0.3);
    island.enterAgain();
    game.expectIdle();
    EXPECT_FALSE(engine::findFirst<BackpackBtn>());
    EXPECT_EQ(owned(), before + 3);
}

}
