/*
 * Checks an offer's conditions against the player's progress, age and purchases, and its
 * visibility against the server's switch. Condition types and parameters stand in two parallel
 * lists, and the first pair that fails ends the check.
 */
#include "game/monetisation/offers/offer_conditions.h"

#include "game/monetisation/billing/store_manager.h"
#include "game/services/server_config_manager.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

namespace {

bool holds(OfferCondition condition, const std::string& parameter, int64_t now, std::string_view complaint) {
    const int number = Util::toId(parameter);
    // Dividing by 1000 brings `createTime` to the unit of `now`: 5000 and a `now` of 65 give an
    // age of 60, which meets both `OlderThan` 60 and `YoungerThan` 60.
    const int64_t age = now - int64_t(storage().createTime / 1000);
    switch (condition) {
        case OfferCondition::LevelPassed: return LevelHelper::isLevelPass(parameter);
        case OfferCondition::LevelClosed: return !LevelHelper::isLevelOpen(parameter);
        case OfferCondition::OlderThan: return age >= number;
        case OfferCondition::YoungerThan: return age <= number;
        case OfferCondition::Payer:
            if (number == 1 || number == 2)
                return (StoreManager::getInstance()->storeSavedData.purchaseCount > 0) == (number == 1);
            engine::logError(complaint);
            return true;
        default: return true;
    }
}

}

bool meetsOpenConditions(const SpecialOfferConfig& offer, int64_t now, std::string_view complaint) {
    // Entries beyond the shorter list are ignored, and an offer without conditions is open to
    // everyone.
    const size_t count = std::min(offer.openType.size(), offer.openTypeParam.size());
    for (size_t i = 0; i < count; ++i)
        if (!holds(OfferCondition(Util::toId(offer.openType[i])), offer.openTypeParam[i], now, complaint)) return false;
    return true;
}

bool isAllowedByServer(const SpecialOfferConfig& offer) {
    return !offer.serverControlVisible || ServerConfigManager::getInstance()->IsOpenGiftBag();
}

}
