#pragma once
#include "game/monetisation/offers/offer_popup.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/ui/hud/entrance_icon.h"

namespace zr {

struct SpecialOfferReward {
    std::shared_ptr<RewardCfg> config;
    std::string count;
};

/// Sells an offer of the table.
class SpecialOfferController : public OfferPopup {
public:
    Ref<engine::Text> _label_count_1, label_infinite_time;  ///< the gems and "1 hour", for a template that wants them
    ObjectRef rootNode;
    FIELDS_OF(OfferPopup, _label_count_1, label_infinite_time, rootNode)

    SpecialOfferData _data;
    std::shared_ptr<SpecialOfferConfig> _config;
    std::vector<SpecialOfferReward> _reward_list;
    bool ignoreIfBought = false;

    void initWith(const SpecialOfferData& data, bool ignoreCBIfBought);  ///< after `Show`
    void refresh();
    void onBuy();
    void onProductUpdate();

private:
    /// The popup may be gone when the answer comes, or when the player tries again.
    static void buy(const Ref<SpecialOfferController>& self, const std::shared_ptr<SpecialOfferConfig>& offer);
};

/// The icon of the table offer that its template names; players who have paid do not see it.
class SpecialOfferEntranceController : public EntranceIcon {
public:
    ObjectRef rootNode;
    Ref<engine::Text> lbDiscount;
    SpecialOfferId _specialOfferId = SpecialOfferId::SpecialOffer;
    FIELDS_OF(EntranceIcon, rootNode, lbDiscount, _specialOfferId)

    void refresh() override;
    void onClickSpecialOffer();
    static bool isOpen();  ///< the offer `SpecialOfferId::SpecialOffer`

protected:
    void onAwake() override;
    void onClick() override { onClickSpecialOffer(); }

private:
    void findOffer();
    std::optional<SpecialOfferData> _specialOfferData;
};

}
