#include "game/services/analytics/dunlin_track_helper.h"

#include "game/config/config.h"
#include "game/foundation/util/game_util.h"
#include "game/level/difficulty/player_man.h"
#include "game/level/states/level_result.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/track_helper.h"
#include "game/services/native/ts_native.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/map_upgrade_data.h"
#include "game/state/save/storage_man.h"

namespace zr {

namespace {

using Dic = DunlinTrackHelper::Dic;
using enum BoostType;

constexpr std::pair<BoostType, const char*> DUNBoostTabe[] = {
    {SUPER_COOK, "supercooker"},     {DOUBLE_PROFIT, "doubleprofit"}, {INSTANT_COOK, "instancecook"},
    {ADD_CUSTOMER, "morecustomer"},  {ADD_TIME, "moretime"},          {PUDDING, "pudding"},
    {SECOND_CHANCE, "secondchance"}, {AUTO_SERVE, "autoserve"},       {COMBO_DELAY, "combodelay"}};
constexpr int kUnlimitedBoosts = 800;  // plus the boost's number: the reward id of its unlimited form

std::string boostName(BoostType boost) {
    for (const auto& [type, name] : DUNBoostTabe)
        if (type == boost) return name;
    return "";
}

bool isUnlimitedBoost(const std::string& id) {
    return id == "801" || id == "802" || id == "803" || id == "813" || id == "814";
}

const char* buildKind() { return *Config::s_isOpenCheatSystem ? "debug" : "release"; }
std::string now() { return engine::toText(BMUtils::GetTimeStampL()); }
std::string exitText(const std::string& exit) { return GameUtil::GetIsRetryLevel() ? "revive_" + exit : exit; }

int starOf(const LevelConfig& level) {
    return LevelHelper::isLevelReopen(level.levelId) ? 5 : LevelHelper::levelIdToSubIndex(level.levelId);
}

void append(Dic& event, const Dic& more) {
    for (const auto& [key, value] : more) event.set(key, value);
}

// Resources

Dic oneResource(const LevelConfig& level, const std::string& type, const std::string& source, int count) {
    Dic event = DunlinTrackHelper::GetLevelDic(&level);
    append(event, {{"res_source", source}, {"res_type", type}});
    event.set(type, count);
    return event;
}

Dic manyResources(const LevelConfig& level, const std::string& source, const std::vector<RewardData>& rewards) {
    Dic event = DunlinTrackHelper::GetLevelDic(&level);
    event.set("res_source", source);
    std::vector<std::string> names;
    for (const RewardData& reward : rewards) {
        const std::string name = reward.config ? DunlinTrackHelper::Cast2TovString(*reward.config) : "";
        if (name.empty() || event.contains(name)) continue;
        if (!isUnlimitedBoost(reward.config->id)) event.set(name, reward.count);  // their count is a time
        names.push_back(name);
    }
    event.set("res_type", engine::joinTexts(names, "_"));
    return event;
}

void sendUse(Dic event, int island) {
    append(event, DunlinTrackHelper::GetResourcesInfoDic(island));
    TrackHelper::TrackEvents("resuse", event);
}

void sendGet(Dic event, const std::string& purchaseId, const std::string& adsType, const std::string& page) {
    if (!purchaseId.empty()) event.set("purchase_id", purchaseId);
    if (!adsType.empty()) event.set("ads_type", adsType);
    if (!page.empty()) event.set("event_page", page);
    append(event, DunlinTrackHelper::GetResourcesInfoDic(-1));
    TrackHelper::TrackEvents("resget", event);
}

// Level results

void addFailRule(Dic& event, const LevelConfig& level) {
    switch (ELevelFailedType(level.levelFailType)) {
        case ELevelFailedType::Leave: event.set("limited_type", "生气"); break;
        case ELevelFailedType::Burnt: event.set("limited_type", "烧焦"); break;
        case ELevelFailedType::Drop: event.set("limited_type", "垃圾桶"); break;
        default: break;
    }
}

void addTarget(Dic& event, const LevelConfig& level, const LevelResult* result) {
    const auto add = [&](const char* type, const std::string& counted) {
        event.set("level_type", type);
        event.set(counted + "_target", PlayerMan::getInstance()->getLevelPassValue(level));
        if (result) event.set(counted + "_get", result->totalScore);
    };
    switch (level.passType()) {
        case ELevelPassType::Happy: add("点赞", "like"); break;
        case ELevelPassType::Dish: add("盘子", "plate"); break;
        case ELevelPassType::Coin: add("金币", "coin"); break;
        default: break;  // combos are not told apart
    }
}

}

// What all events share

int DunlinTrackHelper::GetTovKitchenId(const std::string& mapId) {
    static const std::unordered_map<std::string, int> kitchenDic{{"5", 1}, {"1", 2}, {"4", 3}, {"2", 4},
                                                                 {"3", 5}, {"6", 6}, {"7", 7}};
    const auto listed = kitchenDic.find(mapId);
    return listed == kitchenDic.end() ? engine::tryParseInt(mapId).value_or(0) : listed->second;
}

Dic DunlinTrackHelper::GetLevelDic(const LevelConfig* levelConfig) {
    if (!levelConfig) return {};
    return {{"model", 1},
            {"world_id", IslandMan::getInstance()->getCurrentIslandID()},
            {"kitchen_id", GetTovKitchenId(levelConfig->mapId)},
            {"level_id", levelConfig->displayId},
            {"star", starOf(*levelConfig)},
            {"isdebug", buildKind()}};
}

Dic DunlinTrackHelper::GetBaseInfo(const LevelConfig* levelConfig) {
    Dic event = GetLevelDic(levelConfig);
    if (levelConfig) append(event, GetResourcesInfoDic(-1));
    return event;
}

Dic DunlinTrackHelper::GetResourcesInfoDic(int island) {
    if (island == -1) {
        const int ofCoins = CoinMan::getInstance()->coinIslandId;
        island = ofCoins != 0 ? ofCoins : IslandMan::getInstance()->getCurrentIslandID();
    }
    Dic owned{{"current_coin", GameDataManager::GetCoinNumber(CoinType::CoinType1, island)},
              {"current_gem", GameDataManager::GetCoinNumber(CoinType::Diamond)}};
    for (const auto& [boost, name] : DUNBoostTabe)
        owned.set(engine::concat("current_", name), BoostsMan::getInstance()->getBoostCount(boost));
    return owned;
}

std::string DunlinTrackHelper::Cast2TovString(const RewardCfg& rewardCfg) {
    const int id = engine::tryParseInt(rewardCfg.id).value_or(0);
    if (reward_id::isGems(id)) return "gem";
    if (reward_id::isCoins(id)) return "coin";
    if (RewardType(rewardCfg.type) == RewardType::BOOST) return boostName(BoostType(id));
    return isUnlimitedBoost(rewardCfg.id) ? boostName(BoostType(id - kUnlimitedBoosts)) : "";
}

// Levels

Dic DunlinTrackHelper::GetLevelResult(const LevelConfig* levelConfig, const std::string& exit,
                                      const LevelResult* result) {
    if (!levelConfig) return {};
    Dic event = GetBaseInfo(levelConfig);
    addFailRule(event, *levelConfig);
    addTarget(event, *levelConfig, result);
    if (result && result->isTriggerFailedType) event.set("is_limited", "是");
    const MapUpgradeData* progress = storage().getMapUpgradeData(levelConfig->mapId, true);
    append(event, {{"level_event_count", progress ? progress->GetLevelFialCount(levelConfig->levelId) : 0},
                   {"level_time_used", BMUtils::getInstance()->playminigametime()},
                   {"level_d", levelConfig->isHard == 1 ? "困难" : "普通"},
                   {"level_result", exitText(exit)}});
    TrackEvents("levelresult", event);
    return event;
}

void DunlinTrackHelper::LevelReSultUserSet(const LevelConfig* levelConfig, const std::string& exit) {
    if (!levelConfig) return;
    UserSetDic("last_level_date", now());
    UserSetDic("last_world", IslandMan::getInstance()->getCurrentIslandID());
    UserSetDic("last_kitchen", GetTovKitchenId(levelConfig->mapId));
    UserSetDic("last_level", levelConfig->displayId);
    UserSetDic("last_star", starOf(*levelConfig));
    UserSetDic("last_level_result", exitText(exit));
    UserSetDic("last_gem", GameDataManager::GetCoinNumber(CoinType::Diamond));
    UserSetDic("last_coin", GameDataManager::GetCoinNumber(CoinType::CoinType1));
    static constexpr std::pair<const char*, BoostType> boosts[] = {// spelled as the service knows them
                                                                   {"last_level_supercooker", SUPER_COOK},
                                                                   {"last_level_doubleprofit", DOUBLE_PROFIT},
                                                                   {"last_evel_instancecook", INSTANT_COOK},
                                                                   {"last_level_autoserve", AUTO_SERVE},
                                                                   {"last_level_pudding", PUDDING},
                                                                   {"last_last_level_combodelay", COMBO_DELAY},
                                                                   {"last_level_secondchance", SECOND_CHANCE},
                                                                   {"last_level_morecustomer", ADD_CUSTOMER},
                                                                   {"last_level_moretime", ADD_TIME}};
    for (const auto& [key, boost] : boosts) UserSetDic(key, BoostsMan::getInstance()->getBoostCount(boost));
}

// Resources gained

void DunlinTrackHelper::SendReourceGetEvent(const LevelConfig* levelConfig, const std::string& resType,
                                            const std::string& res_source, int changeCount,
                                            const std::string& purchase_id, const std::string& ads_type,
                                            const std::string& event_page) {
    if (!levelConfig) return;
    sendGet(oneResource(*levelConfig, resType, res_source, changeCount), purchase_id, ads_type, event_page);
}

void DunlinTrackHelper::SendReourceGetEvent(const LevelConfig* levelConfig, CoinType coinType, ResourcesFromType source,
                                            int changeCount, const std::string& purchase_id,
                                            const std::string& ads_type, const std::string& event_page) {
    const auto send = [&](const std::string& type) {
        SendReourceGetEvent(levelConfig, type, nameOf(source), changeCount, purchase_id, ads_type, event_page);
    };
    if (coinType == CoinType::CoinType1) send("coin");
    if (coinType == CoinType::Diamond) send("gem");
    if (coinType == CoinType::Power) send("");  // the service has no name for energy
}

void DunlinTrackHelper::SendReourceGetEvent(const LevelConfig* levelConfig, BoostType boost, ResourcesFromType source,
                                            int changeCount, const std::string& purchase_id,
                                            const std::string& ads_type, const std::string& event_page) {
    if (const std::string name = boostName(boost); !name.empty())
        SendReourceGetEvent(levelConfig, name, nameOf(source), changeCount, purchase_id, ads_type, event_page);
}

void DunlinTrackHelper::SendReourceGetEvent(const LevelConfig* levelConfig, const std::string& res_source,
                                            const std::vector<RewardData>& rewards, const std::string& purchase_id,
                                            const std::string& ads_type, const std::string& event_page) {
    if (levelConfig) sendGet(manyResources(*levelConfig, res_source, rewards), purchase_id, ads_type, event_page);
}

// Resources spent

void DunlinTrackHelper::SendResourceUseEvent(const LevelConfig* levelConfig, const std::string& resType,
                                             const std::string& res_source, int changeCount, int island) {
    if (levelConfig) sendUse(oneResource(*levelConfig, resType, res_source, changeCount), island);
}

void DunlinTrackHelper::SendResourceUseEvent(const LevelConfig* levelConfig, CoinType coinType,
                                             ResourcesFromType source, int changeCount, int island) {
    if (coinType == CoinType::CoinType1) SendResourceUseEvent(levelConfig, "coin", nameOf(source), changeCount, island);
    if (coinType == CoinType::Diamond) SendResourceUseEvent(levelConfig, "gem", nameOf(source), changeCount, -1);
}

void DunlinTrackHelper::SendResourceUseEvent(const LevelConfig* levelConfig, BoostType boost, ResourcesFromType source,
                                             int changeCount) {
    if (const std::string name = boostName(boost); !name.empty())
        SendResourceUseEvent(levelConfig, name, nameOf(source), changeCount, -1);
}

void DunlinTrackHelper::SendResourceUseEvent(const LevelConfig* levelConfig, const std::vector<RewardData>& rewards,
                                             ResourcesFromType source) {
    if (levelConfig) sendUse(manyResources(*levelConfig, nameOf(source), rewards), -1);
}

// The player

void DunlinTrackHelper::login() {
    TrackUserSetOnce({{"is_debug", buildKind()}});
    UserSetDic("last_version", TSNative::Instance()->GetThisAppVerName());
}

void DunlinTrackHelper::SendFirstLoginData() { TrackUserSetOnce({{"first_userlogin_date", now()}}); }
void DunlinTrackHelper::SendLastLoginData() { UserSetDic("last_userlogin_date", now()); }

void DunlinTrackHelper::SendFristInstallChannel(const std::string& channel) {
    TrackUserSetOnce({{"first_install_channel", channel}});
}

void DunlinTrackHelper::_SendDeviceUID() {
    if (*Config::s_isAgreeGDPR) TrackUserSetOnce({{"gaid_idfa", TSNative::Instance()->GetDeviceUID()}});
}

void DunlinTrackHelper::SendLoginChannel(ZRAuthLoginPlatform platform) {
    TrackUserSetOnce({{"loginchannel", nameOf(platform)}});
}

void DunlinTrackHelper::SendUserLogin(const std::string& bid, ZRAuthLoginPlatform platform) {
    TrackHelper::Login(bid, nameOf(platform));
}

// Own maps

void DunlinTrackHelper::TrackEvents(const std::string& eventName, const Dic& map) {
    TrackHelper::TrackEvents(eventName, map);
}
void DunlinTrackHelper::TrackUserSetOnce(const Dic& map) { TrackHelper::TrackUserSetOnce(map); }
void DunlinTrackHelper::TrackUserSet(const Dic& map) { TrackHelper::TrackUserSet(map); }
void DunlinTrackHelper::TrackUserAdd(const Dic& map) { TrackHelper::TrackUserAdd(map); }
void DunlinTrackHelper::TrackUserAdd(const std::string& name) { TrackHelper::TrackUserAdd({{name, 1}}); }
void DunlinTrackHelper::UserSetDic(const std::string& key, const engine::Any& value) { TrackUserSet({{key, value}}); }

}
