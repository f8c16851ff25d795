#include "game/monetisation/store/gem_iten_view.h"

#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/store/store_main_popup_view.h"
#include "game/services/account/network_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

namespace {

bool wasBought(const ShopProduct& pack) {
    return StoreManager::getInstance()->storeSavedData.GetInfo(StorePageType::diamond, pack.id)->buyCount > 0;
}

std::string grouped(int count) {
    return engine::replaceAll(engine::format("{0:###,###}", count), ",", GameUtil::GetLocalText("UI_thousands_mark"));
}

/// Card and store may be gone when the answer comes, or when the player tries again.
void buy(const StoreManager::Product& pack, const Ref<GemItenView>& card, const Ref<StoreMainPopupView>& store) {
    const auto context = BMUtils::getInstance();
    context->bmPurchaseEntry = BMPurchaseEntry::store;
    context->BMGemPurchaseIsFirst = !wasBought(*pack);
    context->BMGemRecommend = pack->recommend;
    context->BMGetBoostSource(BMGetBoostSource::storePackageRewrd);
    context->purchaseKey = pack->pid;
    DunlinTrackHelper::SendBuyButtonClickEvent(pack->pid);

    const auto succeeded = [=] {
        const std::vector<RewardData> rewards = StoreManager::getInstance()->HandleGemPurchase(*pack);
        NetworkManager::getInstance()->UploadUserDataInSilently();
        StoreMainPopupView::showPurchase(store, rewards, StorePageType::diamond, pack->pid);
        if (store) store->CaculateReCommend();
        if (card) card->ReFresh();
    };
    const auto failed = [=](IapManager::IapResult) {
        StoreManager::getInstance()->ShowPurchaseFailed([=] {
            buy(pack, card, store);
            engine::logError("retry");
        });
    };
    StoreManager::getInstance()->BuyProduct(*pack, succeeded, failed);
}

}

void GemItenView::onEnable() { subscribe({on<StoreGemRefresh>(this, &GemItenView::ReFresh)}); }

void GemItenView::onDisable() { unsubscribe({on<StoreGemRefresh>(this, &GemItenView::ReFresh)}); }

void GemItenView::Data(const StoreManager::Product& product) {
    if (std::exchange(data_, product) != product) ReFresh();
}

void GemItenView::ReFresh() {
    if (!data_) return;
    showBonus();
    recommend->setActive(data_->recommend);
    if (data_->recommend) GameUtil::PlayBreathAction(recommend, 0.9f, 1);
    LoadParObj();
    icon->spriteName(data_->image);
    rewardNum->setText(grouped(data_->amount));
    priceNum->setText(data_->GetCurrentPrice());
    GameUtil::ClearClick(buyBtn);
    GameUtil::AddVestaButtonClickEvent(
        buyBtn, [this](auto&) { Buy(); }, true, "Common_GetItem");
}

void GemItenView::showBonus() {
    const bool again = wasBought(*data_);
    const std::vector<RewardData>& bonus = again ? data_->addreward : data_->additionalAmountWhenFirstBuy;
    firstBuy->setActive(!bonus.empty());
    timerNum->setText(Extensions::GetLocalizationStr(again ? "UI_store_extra" : "UI_store_firsttime"));
    const RewardData *gems = GetReward(bonus, reward_id::kGems),
                     *energy = GetReward(bonus, reward_id::kUnlimitedEnergy);
    addDiamond->parent()->setActive(gems != nullptr);
    if (gems) addDiamondNum->setText(grouped(gems->count));
    unlimitedEnergyTime->object()->parent()->setActive(energy != nullptr);
    if (energy) unlimitedEnergyTime->setText(GameUtil::CastTime(energy->count));
}

void GemItenView::LoadParObj() {
    if (parObj_) return;
    parObj_ = StoreMainPopupView::playSparkle(data_->amount > 1000 ? "Main/store_dim_flash" : "Main/store_dim_flash01",
                                              particleParent ? particleParent : ObjectRef(object()), 1);
}

void GemItenView::Buy() { buy(data_, this, view); }

}
