/*
 * Turns rows of the design tables into the settings that a level's customers follow: common rules,
 * combo stages, looks and timelines. A timeline is JSON text with numbered members; `eachArrival`
 * walks them, and both `CustomerLevelConfig::unmarshal` overloads turn each member into one shared
 * `CustomerConfig`. `unmarshalMapDataConfig` does this for the rows of one map and files the
 * results by row key. Combo stages and arrivals are appended to their lists, so filling the same
 * object twice would double them.
 */
#include "game/level/customers/customer_config.h"

#include "engine/data/json.h"
#include "game/config/level_config.h"
#include "game/config/tables/customers.h"
#include "game/config/tables/world_rows.h"
#include "game/foundation/util/game_util.h"

namespace zr {

namespace {
/// A column whose list has one entry.
float onlyNumber(const std::string& list) {
    // An empty list counts as 0, and entries after the first are ignored.
    const std::vector<std::string> entries = bracketList(list);
    return entries.empty() ? 0 : GameUtil::floatParse(entries.front());
}

/// Hands over the members "1", "2", "3" … of a timeline, up to the first that is missing or the hundredth.
template <class F>
void eachArrival(const std::string& timeline, F use) {
    const engine::Any arrivals = engine::parseJson(timeline);
    // With members "1", "2" and "4" only two are handed over. A member that is there but holds
    // none is skipped without ending the walk.
    for (int n = 1; n <= 100 && arrivals.has(engine::toText(n)); ++n)
        if (const engine::Any& arrival = arrivals[engine::toText(n)]; !arrival.isNone()) use(arrival);
}
}

void CustomerCommonConfig::unmarshalCustomer(const CustomerCommonConfigTemplate& row) {
    patienceStage = bracketList(row.patientSteps);
    reducePatienceSpeed = onlyNumber(row.decPatienceSpeed);
    recoverPatience = row.servingPatience;
    tipFactor = onlyNumber(row.patienceExtraCoin);
    walkSpeed = row.customerWalkSpeed;
}

void CustomerCommonConfig::unmarshalCombo() {
    const std::vector<const ComboConfigTemplate*> stages = ComboConfigTemplateByte::Lis();
    // Only the last stage's time is kept, and it is 2 without any rows.
    comboTime = stages.empty() ? 2 : stages.back()->time;
    for (const ComboConfigTemplate* stage : stages) {
        comboCoinList.push_back(stage->score);
        comboEffectList.push_back(stage->audio);
    }
}

void CustomerAvatar::unmarshal(const CustomerAvatarTemplate& row) {
    row.fill(*this);
    // Set after `fill`, so the row key has the last word on the id.
    id = row.key;
}

void CustomerLevelConfig::unmarshal(const TimeLinesConfigTemplate& row) {
    const std::vector<std::string> hidden =
        row.NotShowNPC.empty() ? std::vector<std::string>() : engine::split(row.NotShowNPC, "#");
    eachArrival(row.timeline, [&](const engine::Any& arrival) {
        auto customer = std::make_shared<CustomerConfig>();
        // The arrival itself holds the time and foods, so it fills the nested config. In the other
        // overload it describes a whole `CustomerConfig`, looks to hide included.
        engine::assign(arrival, &customer->_timeLineConfig, engine::fieldType<TimeLineConfig>(), row.key);
        customer->NotShowNPC = hidden;
        customerList.push_back(std::move(customer));
    });
}

void CustomerLevelConfig::unmarshal(const MapTimeLineTemplate& row) {
    eachArrival(row.timeline, [&](const engine::Any& arrival) {
        auto customer = std::make_shared<CustomerConfig>();
        engine::assign(arrival, customer.get(), engine::fieldType<CustomerConfig>(), row.key);
        customerList.push_back(std::move(customer));
    });
}

void CustomerMapConfig::unmarshalMapDataConfig(const std::string& mapId) {
    forEachRow<TimeLinesConfigTemplateByte>([&](const TimeLinesConfigTemplate& row) {
        if (row.mapId != mapId) return;
        auto level = std::make_shared<CustomerLevelConfig>();
        level->unmarshal(row);
        customerLevelMap.set(row.key, std::move(level));
    });
}

}
