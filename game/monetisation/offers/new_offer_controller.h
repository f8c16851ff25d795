#pragma once
#include "engine/motion/animator.h"
#include "game/monetisation/offers/offer_popup.h"
#include "game/state/save/offer_records.h"

namespace zr {

/// Sells the offer that a chain has open, and closes when its time is over. It moves the arrival chain on once: when it
/// closes, or after a purchase when the goods have landed.
class NewOfferController : public OfferPopup {
public:
    ObjectRef particlePos;
    Ref<engine::Animator> ani;  ///< of the buy button
    FIELDS_OF(OfferPopup, particlePos, ani)

    BeginnerSaveConfig data;  ///< a copy of the chain's entry
    SpecialOfferConfig config;
    std::string _cb;
    bool ignoreCBIfBought = false;
    bool isClose = true;  ///< the arrival chain has not been moved on or handed over yet

    /// After `Show`.
    void init(const std::shared_ptr<BaseOfferExpert>& chain, const BeginnerSaveConfig& entry, const std::string& cb,
              bool ignoreIfBought);
    void refresh();
    void onBuy();
    void onBuySuccess();  ///< for an entry that was marked as bought elsewhere, without its goods
    void onProductUpdate() { showPrices(config.GetCurrentPrice(), config.GetOriginalPrice()); }

    void OnBeginShow() override;
    void OnHideComplete() override;

protected:
    void onEnable() override;
    void onDisable() override;

private:
    bool isSold() const;
    void closeIfSold();
    /// The popup may be gone when the answer comes, or when the player tries again.
    static void buy(const Ref<NewOfferController>& self, const std::shared_ptr<BaseOfferExpert>& chain,
                    const BeginnerSaveConfig& entry, const SpecialOfferConfig& offer);
    Callback leaveAfterPurchase();  ///< hides; returns what moves the arrival chain on in the popup's place
};

}
