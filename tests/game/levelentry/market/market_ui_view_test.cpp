#include <gtest/gtest.h>

#include "engine/ui/layout.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/foundation/input/input_manager.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/market/market_item_upgrade_view_popup.h"
#include "game/levelentry/market/market_not_enough_coin.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"

namespace {
using namespace zr;

int coins() { return GameDataManager::GetCoinNumberActual(CoinType::CoinType1); }
int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
std::string pictureOf(const ObjectRef& image) {
    return image->get<TSLibraryVestaDynamicTexture::DynamicTextureHolder>()->spriteName();
}

/// What the upgrade popup tells: "pan_0 *-- Cooking time 5 4 for 100"
std::string offer() {
    const auto popup = engine::findFirst<MarketItemUpgradeViewPopup>();
    std::string text = pictureOf(popup->_itemImage) + " ";
    for (const auto& star : popup->_stars) text += star->spriteName() == popup->star1 ? "*" : "-";
    for (const auto& label : popup->_desParnet->getAllInChildren<engine::Text>()) text += " " + label->text();
    return popup->_buttonBuy->activeSelf() ? text + " for " + popup->_priceNum->text() : text;
}

/// The pan costs 100 coins, then 400.
class MarketUIViewTest : public testing::Test {
protected:
    explicit MarketUIViewTest(int slots = 7) : game({.page = "Main", .prepare = TestIsland::wonUpTo(slots)}) {}
    int panLevel() const { return market.item("pan").CurrentLevel(); }
    void leave() {
        game.back();
        game.until([] { return !TestMarket::page(); }, 2);
    }

    TestGame game;
    TestIsland island{game};
    TestMarket market{game};
};

class MarketUIViewEarly : public MarketUIViewTest {
protected:
    MarketUIViewEarly() : MarketUIViewTest(4) {}
};

class MarketUIViewLate : public MarketUIViewTest {
protected:
    MarketUIViewLate() : MarketUIViewTest(24) {}  // there are daily tasks
};

TEST_F(MarketUIViewTest, AnUpgradeIsSeenAndFeltInTheNextLevel) {
    market.have(250, 0);
    market.enter();
    market.buy("pan");
    market.buy("patty");
    EXPECT_EQ(coins(), 50);
    leave();
    island.tapSlot(7);
    island.waitFor("LevelBeginController");
    game.advance(1.2);
    game.tap("frame/start");
    game.until([] { return TestGame::page() == "P001_Chef"; }, 15);
    TestLevel level(game);

    constexpr int kPattyBin = 50002, kPan = 50004, kSecondPan = 50006, kPatty = 5103, kBun = 5101;
    const auto& kitchen = *level.fsm().map;
    EXPECT_NE(ZRAreaView::of(*kitchen.findAreaById(kPan))->name.find("pan-lv1"), std::string::npos);
    EXPECT_EQ(ZRAreaView::of(*kitchen.findAreaById(kSecondPan))->name.find("lv1"), std::string::npos);
    EXPECT_EQ(level.fsm().foodMan->getFoodPrice(kPatty), 12);
    EXPECT_EQ(level.fsm().foodMan->getFoodPrice(kBun), 10);
    level.tapArea(kPattyBin);
    game.advance(0.2);
    level.tapArea(kPattyBin);
    game.advance(4.3);
    EXPECT_TRUE(kitchen.findAreaById(kPan)->cookers().front()->isFoodDone());
    EXPECT_FALSE(kitchen.findAreaById(kSecondPan)->cookers().front()->isFoodDone());
}

TEST_F(MarketUIViewTest, ShowsWhatEachLevelChangesUpToTheHighest) {
    market.have(2000, 0);
    market.enter();
    const std::pair<const char*, const char*> purchases[] = {{"pan", "pan_0 *-- Cooking time 5 4 for 100"},
                                                             {"pan", "pan_1 **- Cooking time 4 3 for 400"},
                                                             {"bun", "bun_0 *-- Price 10 12 for 150"}};
    for (const auto& [name, shown] : purchases) {
        market.look(name);
        EXPECT_EQ(offer(), shown);
        game.tap("frame/buy");
        game.tap("frame/buy");
        market.waitForShelves();
    }
    EXPECT_EQ(coins(), 2000 - 650) << "a second tap buys nothing";
    EXPECT_EQ(market.view("bun")._priceNum->text(), "500");
    EXPECT_EQ(pictureOf(market.view("pan")._item), "pan_2");
    EXPECT_TRUE(market.view("pan")._finishedObj->activeSelf());
    EXPECT_FALSE(market.view("pan")._notFinishedObj->activeSelf());

    market.look("pan");
    EXPECT_EQ(offer(), "pan_2 *** Cooking time 3");
    game.tap("frame/done");
    market.waitForShelves();
    game.kill();
    EXPECT_EQ(panLevel(), 2);
    EXPECT_EQ(coins(), 2000 - 650);
}

TEST_F(MarketUIViewEarly, TheRecommendationMovesOnWithAPurchase) {
    const auto marked = [&] {
        std::string names;
        for (const auto& view : market.page()->items)
            if (view->_recommend->activeSelf()) names += view->Data()->name;
        return names;
    };
    market.have(100, 0);
    market.enter();
    EXPECT_EQ(marked(), "pan");
    market.buy("pan");
    EXPECT_NE(marked(), "pan");
    EXPECT_EQ(marked(), market.data().GetRecommendItem()->name);
}

TEST_F(MarketUIViewEarly, ALockedItemTellsItsLevelAndOpensWithIt) {
    market.item("cola").unlockLevelId = 5061;
    market.enter();
    EXPECT_FALSE(market.view("pan")._lock->activeSelf());
    EXPECT_TRUE(market.view("cola")._lock->activeSelf());
    game.engine().tap(market.view("cola").object());
    game.advance(1);
    const ObjectRef tip = market.page()->_unlocktip->object();
    EXPECT_EQ(tip->getInChildren<engine::Text>()->text(), "Opens at level 6-1");
    EXPECT_EQ(MarketUIView::getTopWindow(), market.page());
    game.advance(1);
    EXPECT_FALSE(tip->activeSelf());

    leave();
    island.storeWin("5051");
    market.enter();
    EXPECT_TRUE(market.item("cola").IsUnlock());
    market.look("cola");
}

TEST_F(MarketUIViewTest, MissingCoinsArePaidInGems) {
    market.enter();
    const struct {
        int coins, gemsAsked;
    } cases[] = {{49, 2}, {0, 8}};
    for (const auto& c : cases) {
        const int level = panLevel();
        market.have(c.coins, 10);
        market.askForGems("pan");
        const auto popup = engine::findFirst<MarketNotEnoughCoin>();
        EXPECT_EQ(popup->_coinCount->text(), engine::toText(c.coins));
        EXPECT_EQ(popup->_diaCount->text(), engine::toText(c.gemsAsked));
        game.tap("frame/buy");
        dispatch<GiveOutRewardFinish>();  // must not offer the next level while this one is being paid
        game.tap("frame/buy");
        market.waitForShelves();
        EXPECT_EQ(panLevel(), level + 1);
        EXPECT_EQ(coins(), 0);
        EXPECT_EQ(gems(), 10 - c.gemsAsked);
        EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), gems());
    }
}

TEST_F(MarketUIViewTest, TooFewGemsLeadToTheStoreAndBack) {
    market.have(10, 1);
    market.enter();
    market.askForGems("pan");
    const auto popup = engine::findFirst<MarketNotEnoughCoin>();
    EXPECT_FALSE(popup->_levelupObj->activeSelf());
    EXPECT_EQ(popup->_diaCount->color(), engine::Color::bytes(0xFF, 0x0C, 0x04));
    game.tap("frame/store/btn");
    market.waitFor("StoreMainPopupView");
    market.have(10, 2);
    GameWorld::getInstance()->marketUIClosePopCoin = false;  // as a purchase in the store does
    game.back();
    game.advance(1);
    EXPECT_TRUE(popup->_levelupObj->activeSelf());
    EXPECT_FALSE(popup->_canNotlevelupObj->activeSelf());

    game.back();
    market.waitForShelves();
    EXPECT_FALSE(GameWorld::getInstance()->marketUIClosePopCoin);
    market.askForGems("pan");
    game.back();
    market.waitForShelves();
    EXPECT_TRUE(GameWorld::getInstance()->marketUIClosePopCoin) << "closed without a visit to the store";
    EXPECT_EQ(panLevel(), 0);
}

TEST_F(MarketUIViewTest, AnInterruptedPurchasePaysAllOrNothing) {
    std::set<int> outcomes;
    for (const bool byPageSwitch : {true, false})
        for (const int had : {100, 60, 0})
            for (const double seconds : {0.0, 0.5, 1.1, 1.5}) {
                SCOPED_TRACE(engine::concat(byPageSwitch ? "page switch" : "back key", ", ", had, " coins, ", seconds));
                market.item("pan").CurrentLevel(0);
                market.have(had, 5);
                market.enter();
                if (had == 100)
                    market.look("pan");
                else
                    market.askForGems("pan");
                game.tap("frame/buy");
                game.advance(seconds);
                if (byPageSwitch) island.enterAgain();
                island.closePopups();

                outcomes.insert(panLevel());
                EXPECT_TRUE(byPageSwitch || panLevel() == 1);
                EXPECT_EQ(coins(), panLevel() ? 0 : had);
                EXPECT_EQ(gems(), panLevel() ? 5 - gemsForShortfall(100, had) : 5);
                EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::CoinType1), coins());
                game.expectIdle();
            }
    EXPECT_EQ(outcomes, (std::set{0, 1}));
}

TEST(MarketItemUpgradeViewPopup, WritesSecondsInThePlayersLanguage) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(30), .language = engine::SystemLanguage::German});
    TestIsland island(game);
    TestMarket market(game, "1");
    market.enter();
    market.look("griddle");
    EXPECT_EQ(offer(), "griddle_0 *-- Zubereitung 2,5 2 for 400");
}

TEST_F(MarketUIViewTest, APopupStaysUntilItsCoinsHaveLanded) {
    market.have(1000, 0);
    market.enter();
    market.look("pan");
    game.tap("frame/buy");
    game.back();
    game.tap("frame/close");
    market.waitFor("MarketItemUpgradeViewPopup");
    EXPECT_EQ(panLevel(), 0) << "from the shelves it could now be bought twice for 100";
    market.waitForShelves();
    EXPECT_EQ(panLevel(), 1);
}

TEST_F(MarketUIViewTest, FillsItsShelvesEvenly) {
    const struct {
        size_t items;
        const char* perRow;
        float spacing;
    } cases[] = {{1, "100", -500}, {2, "110", -500},  {6, "222", -500},
                 {7, "331", -350}, {10, "442", -250}, {13, "553", -160}};
    UpgradeConfigTemplate placed = *market.item("pan").tableConfig;
    placed.viewPosition = "120;-40";
    placed.showPriority = 0;
    const auto open = [&](MapMarketConfig& goods) {
        const auto page = PopupWindow::PopupWindowFactory::Create<MarketUIView>();
        page->Data(&goods);
        market.waitForShelves();
        return page;
    };
    for (const auto& c : cases) {
        MapMarketConfig goods{};
        goods.items.assign(c.items, market.item("pan"));
        const auto page = open(goods);
        std::string perRow;
        for (const auto& row : {page->row1, page->row2, page->row3})
            perRow += engine::toText(row->object()->children().size());
        EXPECT_EQ(perRow, c.perRow);
        EXPECT_EQ(page->row3->spacing, c.spacing);
        leave();
    }

    MapMarketConfig goods{};
    goods.items = {market.item("bun"), market.item("pan")};
    goods.items[1].tableConfig = &placed;
    const auto page = open(goods);
    const ObjectRef first = page->items.front()->object();
    EXPECT_EQ(first->name(), "pan") << "sorted by priority";
    EXPECT_EQ(first->parent(), page->rowParent);
    EXPECT_EQ(first->localPosition(), engine::Vec3(120, -40, 0));
    leave();
}

TEST_F(MarketUIViewTest, OffersCoinsForAVideoWhileOneIsReady) {
    market.enter();
    EXPECT_FALSE(market.page()->object()->find("frame/video")->activeSelf());
    leave();
    EXPECT_FALSE(MarketUIView::getTopWindow());

    market.makeVideoReady();
    market.enter();
    TestAdverts adverts(game);
    game.tap("frame/video");
    adverts.cancel();
    game.advance(1.5);
    EXPECT_EQ(MarketUIView::getTopWindow(), market.page());
    game.tap("frame/video");
    adverts.watch();
    market.waitFor("PopupGetPower");
    EXPECT_EQ(engine::findFirst<PopupGetPower>()->Num, 150);
    game.back();
    market.waitForShelves();

    market.makeVideoReady();
    leave();
    market.waitFor("PopupDiamond");
    EXPECT_EQ(engine::findFirst<PopupDiamond>()->showDiamondOrGold, ShowDiamondOrGold::Gold);
}

TEST_F(MarketUIViewLate, TheOfferOfFreeCoinsComesNotAboveALevelThatWasTappedMeanwhile) {
    constexpr int kUpgrade = 7;
    for (const double pause : {0.1, 1.65}) {  // the second popup is still to open when the offer is due
        TestDailies::deal({0, 0, kUpgrade, 0});
        market.makeVideoReady();
        market.enter();
        NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType::UPGRADE, 1);
        leave();  // the bubble of the task comes first
        game.advance(pause);
        island.tapSlot(25);
        game.advance(4);
        EXPECT_EQ(MarketUIView::getTopWindow()->Name(), "LevelBeginController") << pause;
        EXPECT_EQ(MarketUIView::GetOpenedWindCount(), 1) << pause;
        EXPECT_TRUE(std::exchange(GameWorld::getInstance()->backPopCoin, false)) << "the next arrival brings it";
        game.back();
        game.advance(1);
    }
}

TEST_F(MarketUIViewEarly, OffersNoFreeCoinsOnClosingToABeginner) {
    market.makeVideoReady();
    market.enter();
    GameWorld::getInstance()->marketUIClosePopCoin = false;
    leave();
    EXPECT_TRUE(GameWorld::getInstance()->marketUIClosePopCoin);
    market.enter();
    leave();
    EXPECT_FALSE(MarketUIView::getTopWindow());
}

TEST_F(MarketUIViewEarly, TheTutorialBuysOneItemAndPointsAtTheNext) {
    const auto tapHole = [&] {
        game.advance(0.1);
        game.until([] { return InputManager::GetTouchEnable(); }, 5);
        for (const auto& guide : engine::findAll<UserGuidPopup>(true))
            if (const FilterAction tap = std::exchange(guide->filterAction, {}); tap.action) {
                tap.action(tap.target, tap.parameter);
                return tap.target->name();
            }
        return std::string("no guide");
    };
    game.engine().onStep = [] {
        const bool isUpgradeOpen = bool(engine::findFirst<MarketItemUpgradeViewPopup>());
        for (const auto& guide : engine::findAll<UserGuidPopup>())
            if (const ObjectRef& target = guide->filterAction.target; target && target->name() == "patty")
                EXPECT_FALSE(isUpgradeOpen) << "the hand points at nothing";
    };
    const auto guider = GuiderMan::getInstance();
    std::erase(storage().guiderStepArray, GuiderStep::UPGRADE_FOOD);
    market.have(100, 0);
    market.enter();
    guider->CurrentGuid(int(GuiderStep::UPGRADE_FOOD));
    InputManager::SetTouchEnable(false);  // as the tutorial on the map leaves it
    market.page()->MarketGuid();
    for (const char* target : {"pan", "buy", "patty"}) ASSERT_EQ(tapHole(), target);
    market.waitFor("MarketItemUpgradeViewPopup");
    EXPECT_EQ(offer(), "patty_0 *-- Price 10 12 for 100");
    EXPECT_EQ(panLevel(), 1);
    EXPECT_EQ(guider->CurrentGuid(), -1);
    game.back();
    market.waitForShelves();

    market.item("patty").CurrentLevel(1);
    guider->CurrentGuid(int(GuiderStep::UPGRADE_FOOD));
    market.page()->MarketGuid();
    EXPECT_EQ(guider->CurrentGuid(), -1) << "nothing is left to point at";
    game.expectIdle();
}

TEST_F(MarketUIViewTest, TheLevelPopupDropsItsHintWhenNothingIsLeftToRecommend) {
    for (MapMarketItemData& item : market.data().items) item.CurrentLevel(item.name == "pan" ? 0 : 2);
    market.have(500, 0);
    island.tapSlot(7);
    island.waitFor("LevelBeginController");
    game.advance(1);
    const ObjectRef hint = engine::findFirst<LevelBeginController>()->object()->find("frame/hint");
    EXPECT_TRUE(hint->activeSelf());
    game.tap("frame/upgrade");
    market.waitForShelves();
    market.buy("pan");
    market.buy("pan");
    leave();
    EXPECT_FALSE(hint->activeSelf());
    game.tap("frame/start");
    game.until([] { return TestGame::page() == "P001_Chef"; }, 15);
}

TEST(MarketUIViewAfterLoss, SellsForTheCoinsJustEarnedAndLeadsBackToTheMap) {
    TestGame game({.level = "5061", .prepare = TestLevel::reach(5061)});
    TestLevel level(game);
    TestMarket market(game);
    GuiderMan::getInstance()->saveStep(GuiderStep::UPGRADE_FOOD);
    test_offers::finishOfferLessons();
    level.lose();
    game.advance(1);
    market.have(0, 0);
    GameDataManager::addCoinActual(130);
    CoinMan::getInstance()->setCoinAndIslandIdForLastLevel(130, 1);
    game.tap("frame/upgrade");
    market.waitForShelves();
    market.buy("pan");
    game.back();
    game.until([] { return TestGame::page() == "Main"; }, 15);
    game.waitForPage();
    TestIsland island(game);
    EXPECT_EQ(market.item("pan").CurrentLevel(), 1);
    EXPECT_EQ(coins(), 30);
    EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::CoinType1), 30);
}

}
