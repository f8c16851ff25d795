/*
 * Drives the store as a player does and looks at the billing service behind it. Opening a page
 * goes through the store manager, while turning tabs, buying and collecting go through taps.
 * Methods that take a product id find its card among the views of the open store, so the store
 * must be open before they are called.
 */
#include "tests/support/services/test_store.h"

#include "game/monetisation/store/boost_item_view.h"
#include "game/monetisation/store/gem_iten_view.h"
#include "game/monetisation/store/package_item_view.h"
#include "game/state/economy/game_data_manager.h"

using namespace zr;

void TestStore::open(StorePageType page, BoostType gift) {
    StoreManager::getInstance()->OpenStore(EnterStoreWay::mainSceneClick, page, gift);
    game_.advance(1.3);
}

void TestStore::turnTo(const std::string& tab) {
    game_.tap("frame/tabs/" + tab);
    game_.advance(1.3);
}

Ref<StoreMainPopupView> TestStore::view() { return engine::findFirst<StoreMainPopupView>(); }

ObjectRef TestStore::card(const std::string& productId) {
    // The three kinds of card keep their product in different places, so each kind is searched in
    // turn; the first card with the id wins.
    const ObjectRef store = view()->object();
    for (const auto& card : store->getAllInChildren<PackageItemView>())
        if (card->shopProduct->id == productId) return card->object();
    for (const auto& card : store->getAllInChildren<GemItenView>())
        if (card->Data()->id == productId) return card->object();
    for (const auto& card : store->getAllInChildren<BoostItemView>())
        if (card->Data()->id == productId) return card->object();
    return nullptr;
}

void TestStore::tapBuy(const std::string& productId) {
    const ObjectRef found = card(productId);
    if (!found) throw std::runtime_error("the store shows no card of " + productId);
    if (found->get<PackageItemView>()) {
        const ObjectRef row = found->parent();
        // Shifts the row sideways until the card stands at x 0: a card at x 7 moves the row by -7.
        // Height and depth stay as they are.
        row->setPosition(row->position() - engine::Vec3(found->position().x, 0, 0));
        game_.advance(0.6);
    }
    const ObjectRef plain = found->find("buy");
    // A card has two buttons, and the inactive one cannot be tapped; buyOffer is taken when the
    // plain one is hidden.
    game_.engine().tap(plain->isActive() ? plain : found->find("buyOffer"));
}

void TestStore::waitFor(const std::string& popup) {
    game_.until([&] { return game_.isOpen(popup); }, 5);
}

void TestStore::collect() {
    waitFor("StoreCongratulationGet");
    game_.tap("frame/confirm");
    game_.expectIdle();
    game_.advance(0.3);
}

backstage::ScriptedStage& TestStore::cashier() { return dynamic_cast<backstage::ScriptedStage&>(game_.host().stage()); }

int TestStore::finished(const std::string& sku) {
    // Counts the recorded host calls that name this product, so a purchase finished twice shows up
    // as 2.
    return int(std::ranges::count_if(game_.host().calls(), [&](const auto& call) {
        return call.method == "finishTransaction" && call.text() == sku;
    }));
}

void TestStore::tell(const std::string& message) {
    engine::sendFromHost("__IAP_MANAGER__", "Iap_Native_Callback", message);
}

int TestStore::gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
