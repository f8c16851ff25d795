/*
 * Remembers when special offers started, ended and were shown, and how often they were opened and
 * bought. The values share one flat dictionary of doubles, under keys made of the offer's id and a
 * field name; counts are turned back into integers when read. `setOfferValue` writes a value and
 * saves the row in one step. Buy counts can be read for one offer or for the group that shares its
 * limit.
 */
#include "game/monetisation/offers/offer_save.h"

#include "game/config/auto_config_man.h"
#include "game/monetisation/billing/shop_product.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/state/save/save_row.h"

namespace zr {

// `save` is called with the name of the second row, so the two strings have to stay alike.
SaveRows<OfferSave> OfferSave::rows() {
    return {
        saveRow("ConditionOfferData", &OfferSave::conditionOfferData),
        saveRow("specialOfferData", &OfferSave::specialOfferData),
    };
}

double OfferSave::getSpecialOfferStartTime(int id) const {
    return specialOfferData.get(_getSpecialOfferKey(engine::toText(id), "start_time"));
}
void OfferSave::setSpecialOfferStartTime(int id, double time) { setOfferValue(engine::toText(id), "start_time", time); }
bool OfferSave::getSpecialOfferEndTime(int id) const {
    return specialOfferData.contains(_getSpecialOfferKey(engine::toText(id), "end_time"));
}
void OfferSave::setSpecialOfferEndTime(int id, double time) { setOfferValue(engine::toText(id), "end_time", time); }
int OfferSave::getSpecialOfferOpenCount(const std::string& id) const {
    return engine::toInt(specialOfferData.get(_getSpecialOfferKey(id, "open_count")));
}
void OfferSave::setSpecialOfferOpenCount(const std::string& id, int count) { setOfferValue(id, "open_count", count); }
// The key carries no offer id, as there is a single value for all offers.
void OfferSave::setSpecialOfferTrueId(int id) {
    specialOfferData.set("trueOfferId", id);
    save("specialOfferData");
}
// An empty result means that no time was stored, which a plain 0 could not tell apart from a
// stored 0.
std::optional<double> OfferSave::getDailyOfferShowTime(int id) const {
    const double* time = specialOfferData.find(_getSpecialOfferKey(engine::toText(id), "show_time"));
    return time ? std::optional(*time) : std::nullopt;
}
void OfferSave::setDailyOfferShowTime(int id, double time) { setOfferValue(engine::toText(id), "show_time", time); }
int OfferSave::getSingleOfferBuyCount(int id) const {
    return engine::toInt(specialOfferData.get(_getSpecialOfferKey(engine::toText(id), "buy_count")));
}
// A shared limit is measured by the highest single count, not by the sum: a group of ids 12, 13
// and 14 with counts 1, 3 and 0 gives 3. A group of -1 means that the offer shares with none, and
// its own count is used, as it is for an id without a config.
int OfferSave::getSpecialOfferBuyCount(int id) const {
    const auto offer = AutoConfigMan::getInstance()->specialOfferConfigMap.get(id);
    if (!offer || offer->shareMaxBuyCountGroup == -1) return getSingleOfferBuyCount(id);
    std::vector<int> ids;
    for (const SpecialOfferConfig* shared : getShareConfigWithGroupId(*offer)) ids.push_back(shared->id);
    return ids.empty() ? 0 : getMaxBuyCountInRange(std::ranges::min(ids), std::ranges::max(ids));
}
void OfferSave::countSpecialOfferPurchase(int id) {
    setOfferValue(engine::toText(id), "buy_count", getSingleOfferBuyCount(id) + 1);
}
// Both ends are included, so equal bounds read a single offer.
int OfferSave::getMaxBuyCountInRange(int from, int to) const {
    if (to < from) {
        engine::logError("invalid param");
        return 0;
    }
    int most = 0;
    for (int id = from; id <= to; ++id) most = std::max(most, getSingleOfferBuyCount(id));
    return most;
}
// Clears this offer's own count alone; others in its group keep theirs, so the shared count can
// stay above 0.
void OfferSave::resetRepeatableOfferBuyCount(int id) {
    if (getSingleOfferBuyCount(id) > 0) specialOfferData.set(_getSpecialOfferKey(engine::toText(id), "buy_count"), 0);
    save("specialOfferData");
}
std::vector<const SpecialOfferConfig*> OfferSave::getShareConfigWithGroupId(const SpecialOfferConfig& offer) {
    std::vector<const SpecialOfferConfig*> shared;
    for (auto& [id, other] : AutoConfigMan::getInstance()->specialOfferConfigMap) {
        // With sub-groups enabled, an offer of sub-group 2 gathers those of 2 and 0 but not of 1.
        // The test is one-sided: an offer of sub-group 0 gathers just those of 0.
        const bool sameSubGroup = !SpecialOfferMan::getInstance()->enableMaxBuySubGroup || other->maxBuySubGroup == 0 ||
                                  other->maxBuySubGroup == offer.maxBuySubGroup;
        if (other->shareMaxBuyCountGroup == offer.shareMaxBuyCountGroup && sameSubGroup) shared.push_back(other.get());
    }
    return shared;
}
std::string OfferSave::_getSpecialOfferKey(const std::string& id, std::string_view name) {
    // Id 12 and the name `start_time` give `12_start_time`.
    return engine::concat(id, "_", name);
}
void OfferSave::setOfferValue(const std::string& id, std::string_view name, double value) {
    specialOfferData.set(_getSpecialOfferKey(id, name), value);
    save("specialOfferData");
}

}
