/*
 * Stores how many boosts are owned and were bought, and the times in which they are free. A
 * changed count is first reported if wanted, then set, announced and saved.
 */
#include "game/state/economy/boost_save.h"

#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/save_row.h"

namespace zr {

SaveRows<BoostSave> BoostSave::rows() {
    // These keys are also the ones given to save below; both places must change together.
    return {
        saveRow("SaveBoostCount", &BoostSave::boostsData),
        saveRow("BoostBuyCount", &BoostSave::boostsBuyData),
        saveRow("UnlimitBoostData", &BoostSave::unlimitBoostData),
    };
}

void UnlimitBoostData::AddRealTimne(int64_t now) {
    // Running time is extended, anything else starts at now. With 300 waiting at 900, an end of
    // 1000 becomes 1300, and a time not running ends at 1200. The exchange empties the waiting
    // seconds, so they count once.
    if (!isRunning(now)) start = end = now;
    end += std::exchange(waiting2time, 0);
}

void BoostSave::setBoostData(BoostType boost, int count, bool report) {
    const int old = GetBoostDataCount(boost);
    if (report) {
        const auto config = BoostsMan::getInstance()->getBoostConfig(boost);
        const int id = int(config ? config->id : boost);
        const auto context = BMUtils::getInstance();
        if (count > old) {
            const auto source = context->BMGetBoostSource();
            std::string detail;
            if (source == BMGetBoostSource::fail2Buy) detail = engine::toText(context->getBoostLevelId);
            if (source == BMGetBoostSource::storePackageRewrd) detail = context->purchaseKey;
            if (source == BMGetBoostSource::ActivityGet) detail = context->activityId;
            BrightmoorHelper::Track("getItem", {source, count - old, count, id, detail});
        } else {
            BrightmoorHelper::Track("useItem",
                                    {context->useBoostLevelId, old - count, count, id, context->BMUseBoostSource()});
        }
    }
    // Set before the event goes out, so listeners already read the new count.
    boostsData.set(boost, count);
    dispatch<REFRESH_BOOST>();
    save("SaveBoostCount");
}
void BoostSave::addBoostBuyCount(BoostType boost, int count) {
    // Grows by purchases; using a boost lowers boostsData and leaves this alone.
    boostsBuyData[boost] += count;
    save("BoostBuyCount");
}

}
