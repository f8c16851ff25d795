/*
 * Turns a row from either of two level tables into a `LevelConfig` and answers questions about the
 * level that take more than one field. Both `unmarshal` overloads copy the columns first;
 * `readCommon` then derives ids and patience from them, and `addFailType` merges the single fail
 * rule into the list that `hasLevelFailType` searches. Questions about the stars of a slot go
 * through `ConfigMan` to the map's config and come out empty or false when there is none.
 */
#include "game/config/level_config.h"

#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/levels.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/progress/map_upgrade_data.h"
#include "game/state/save/storage_man.h"

namespace zr {

void LevelConfig::unmarshal(const LevelConfigTemplate& row) {
    row.fill(*this);
    readCommon(row.key, row.overlappedRangePatience);
    addFailType();

    const std::vector<std::string> items = bracketList(cookerType), levels = bracketList(cookerLevel);
    // The two lists run in parallel: types [a, b] with levels [2, 3] give a→2 and b→3. If their
    // lengths differ, no pair can be trusted and none is taken.
    if (items.size() == levels.size())
        for (size_t i = 0; i < items.size(); ++i) upgradeLevelMap.set(items[i], levels[i]);

    const std::string* weights[] = {&row.dynamicFoodweightWeight1, &row.dynamicFoodweightWeight2,
                                    &row.dynamicFoodweightWeight3};
    // Only three weight columns exist, so a fourth try time gets no weight.
    for (size_t i = 0; i < std::min(dynamicFoodweightTryTimes.size(), std::size(weights)); ++i)
        dynamicFoodweightWeights.push_back(*weights[i]);
}

void LevelConfig::unmarshal(const MapLevelConfigTemplate& row) {
    row.fill(*this);
    readCommon(row.key, row.overlappedRangePatience);
    if (row.levelFailTypes.empty()) addFailType();
}

void LevelConfig::readCommon(const std::string& key, const std::string& patienceRange) {
    levelId = key;
    // Level 12031 belongs to map 12, since the last three digits are slot and star.
    originMapId = engine::toText(intOf(levelId) / 1000);
    shuffleCustomer = shuffleTimeline != 1;
    logLevelId = refLevelId;
    minPatience = overlappedDefaultPatience;
    maxPatience = -1;
    const std::vector<std::string> ends = bracketList(patienceRange);
    // Without both ends the default patience set above stays, and the −1 keeps `getPatience` from
    // drawing.
    if (ends.size() < 2) return;
    minPatience = intOf(ends[0]);
    maxPatience = intOf(ends[1]);
}

void LevelConfig::addFailType() {  // a level without a rule has the entry "0"
    const std::string type = engine::toText(levelFailType);
    if (std::ranges::find(levelFailTypes, type) != levelFailTypes.end()) return;
    // A zero goes only into an empty list: {"1"} with type 0 stays as it is, with type 3 it
    // becomes {"1", "3"}.
    if (levelFailType != 0 || levelFailTypes.empty()) levelFailTypes.push_back(type);
}

bool LevelConfig::isReferenceLevel() const {
    return engine::tryParseInt(mapId).value_or(0) > 0 && mapId != originMapId;
}

int LevelConfig::getPatience() const {
    return maxPatience == -1 ? minPatience : engine::random().range(minPatience, maxPatience + 1);
}

bool LevelConfig::hasLevelFailType(ELevelFailedType type) const {
    return std::ranges::find(levelFailTypes, engine::toText(int(type))) != levelFailTypes.end();
}

void LevelConfig::SendTovLevelEnter() const {
    DunlinTrackHelper::Dic event = DunlinTrackHelper::GetBaseInfo(this);
    const MapUpgradeData* progress = storage().getMapUpgradeData(mapId, false);
    event.set("level_d", isHard == 1 ? "困难" : "普通");
    event.set("level_event_count", progress ? progress->GetLevelFialCount(levelId) : 0);
    const auto target = [&](const char* type, const char* key) {
        event.set("level_type", type);
        event.set(key, levelPassValue);
    };
    switch (ELevelPassType(levelPassType)) {
        case ELevelPassType::Happy: target("点赞", "like_target"); break;
        case ELevelPassType::Dish: target("盘子数", "plate_target"); break;
        case ELevelPassType::Coin: target("金币", "coin_target"); break;
        default: break;  // combos are not told apart
    }
    switch (ELevelFailedType(levelFailType)) {
        case ELevelFailedType::Drop: event.set("limited", "扔垃圾桶"); break;
        case ELevelFailedType::Leave: event.set("limited", "生气"); break;
        case ELevelFailedType::Burnt: event.set("limited", "烧焦"); break;
        default: break;
    }
    DunlinTrackHelper::TrackEvents("levelenter", event);
    // The last digit is the star, so 12032 adds to "total_enter_star_2".
    if (const int star = intOf(levelId) % 10; star >= 1 && star <= 3)
        DunlinTrackHelper::TrackUserAdd({{"total_enter_star_" + engine::toText(star), 1}});
}

std::shared_ptr<MapDataConfig> LevelConfig::getMapDataConfig() const {
    // Level ids below 1000 give the origin map "0"; for them `mapId` has to name the map.
    return ConfigMan::getInstance()->getMapDataConfig(intOf(originMapId) < 1 ? mapId : originMapId);
}

std::vector<std::shared_ptr<LevelConfig>> LevelConfig::getSubLevels() const {
    const std::shared_ptr<MapDataConfig> map = getMapDataConfig();
    return map ? map->getSubLevels(intOf(levelId) / 10) : std::vector<std::shared_ptr<LevelConfig>>();
}

bool LevelConfig::isMustPlay() const {
    // The first star with a key decides. With the key on 12032, levels 12031 and 12032 are a must
    // and 12033 is not.
    for (const std::shared_ptr<LevelConfig>& level : getSubLevels())
        if (level->unlockFragment > 0) return intOf(level->levelId) >= intOf(levelId);
    return false;
}

}
