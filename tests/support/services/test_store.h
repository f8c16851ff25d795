#pragma once
#include "game/monetisation/store/store_main_popup_view.h"
#include "tests/support/test_game.h"

/// A player in the store, and the billing service behind it.
class TestStore {
public:
    explicit TestStore(TestGame& game) : game_(game) {}

    void open(zr::StorePageType page, zr::BoostType gift = zr::BoostType::None);  ///< and waits for its cards
    void turnTo(const std::string& tab);                                          ///< "packages", "gems", "boosts"
    static Ref<zr::StoreMainPopupView> view();
    static ObjectRef card(const std::string& productId);  ///< on the open page; null when there is none
    void tapBuy(const std::string& productId);            ///< scrolls to its card first
    void waitFor(const std::string& popup);
    void collect();  ///< confirms the reward popup and waits until all has landed

    backstage::ScriptedStage& cashier();           ///< confirms or cancels purchases, at once or later
    int finished(const std::string& sku);          ///< how often the game told the service to finish it
    static void tell(const std::string& message);  ///< as the service

    static int gems();  ///< owned

private:
    TestGame& game_;
};
