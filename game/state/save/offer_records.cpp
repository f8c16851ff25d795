/*
 * Looks up the saved entry of an offer and builds new entries from the config tables. The pointer
 * from GetSave may lead into a stored vector, so it must not be kept across an AddSave with the
 * same tag. The Generate functions store nothing, so a new entry is lost unless the caller passes
 * it on.
 */
#include "game/state/save/offer_records.h"

#include "game/config/auto_config_man.h"
#include "game/monetisation/offers/new_special_offer_man.h"
#include "game/state/util.h"

namespace zr {

namespace {
template <class Rows>
std::optional<BeginnerSaveConfig> newSave(const Rows& rows, std::string_view type, int offerId) {
    for (const auto* row : rows | std::views::reverse)
        if (row->offerType == type && row->specialOfferId == offerId)
            return BeginnerSaveConfig{.id = Util::toId(row->key), .offer = offerId};
    return std::nullopt;
}
}

BeginnerSaveConfig* Offers::GetSave(const std::string& tag, int offerId) {
    auto* entries = saves.find(tag);
    if (!entries) return nullptr;
    const auto looping = NewSpecialOfferMan::getInstance()->experts.get(NewSpecialOfferType::Unpaid);
    // Should the list hold the offer twice, the search below would return the first, so the open
    // entry is tried before it.
    if (tag == "unpaid" && looping)
        if (BeginnerSaveConfig* open = looping->getOpeningOffer(); open && open->offer == offerId) return open;
    const auto found = std::ranges::find(*entries, offerId, &BeginnerSaveConfig::offer);
    return found == entries->end() ? nullptr : &*found;
}
std::optional<BeginnerSaveConfig> Offers::GenerateBeginnerSave(int offerId) {
    return newSave(AutoConfigMan::getInstance()->getBeginnerOfferConfig(), "BeginnerGift", offerId);
}
std::optional<BeginnerSaveConfig> Offers::GenerateUnpaidSave(int offerId) {
    return newSave(AutoConfigMan::getInstance()->getLimitGigtOfferConfig(), "UnpaidGift", offerId);
}

}
