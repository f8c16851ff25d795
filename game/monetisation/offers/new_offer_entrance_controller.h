#pragma once
#include "game/monetisation/offers/base_offer_expert.h"
#include "game/state/save/offer_records.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/hud/entrance_icon.h"

namespace zr {

/// A chain offer's icon in the HUD, with its discount and countdown. It ends with the offer.
class NewOfferEntranceController : public EntranceIcon {
public:
    Ref<engine::Text> lbDiscount;
    ObjectRef rootNode, label;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> spIcon;
    FIELDS_OF(EntranceIcon, lbDiscount, rootNode, label, spIcon)

    std::shared_ptr<BaseOfferExpert> expert;
    BeginnerSaveConfig data;  ///< a copy of the chain's entry
    NewSpecialOfferType id = NewSpecialOfferType::Beginner;
    bool _sleep = false;  ///< no open offer belongs to it

    void show(const std::shared_ptr<BaseOfferExpert>& chain, const BeginnerSaveConfig& entry, NewSpecialOfferType slot);
    void refresh() override;

protected:
    void onFirstFrame() override;
    void onClick() override;

private:
    void init();
    void takeOfferOfTag();
};

}
