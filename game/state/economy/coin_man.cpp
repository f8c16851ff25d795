#include "game/state/economy/coin_man.h"

#include "game/config/auto_config_man.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"

namespace zr {

int CoinMan::getShownIsland() const {
    return coinIslandId != 0 ? coinIslandId : IslandMan::getInstance()->getCurrentIslandID();
}
int CoinMan::getCoin() const { return GameDataManager::GetCoinNumber(CoinType::CoinType1); }
void CoinMan::addCoin(int change) {
    if (change <= 0) return;
    GameDataManager::addCoinActual(change);
    NewDailyTaskMan::getInstance()->incTaskProgress(NewDailyTaskType::COIN, change);
}
void CoinMan::setCoinAndIslandIdForLastLevel(int coins, int islandId) {
    nCoinForLastLevel += coins;
    nIslandIdForLastLevel = islandId;
}
void CoinMan::clearCoinForLastLevel() { nCoinForLastLevel = nIslandIdForLastLevel = 0; }

std::string CoinMan::_mapToIsland(const std::string& mapId) const {
    const auto island = IslandMan::getInstance()->getIslandConfigByMapId(mapId);
    return island && island->activity == 0 ? island->islandId : engine::toText(GlobalConfig::firstIslandId);
}
std::string CoinMan::_getCurIslandId() const {
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    return round ? round->islandId : engine::toText(GlobalConfig::firstIslandId);
}
CoinMan::Picture CoinMan::_getCoinSpriteFrame(const std::string& islandId) const {
    return {"UI/uioutput/common2/ui/common/icon", "coins_m" + (islandId.empty() ? _getCurIslandId() : islandId)};
}
CoinMan::Picture CoinMan::getCommonSpriteFrameByMap(const std::string& mapId) const {
    return _getCoinSpriteFrame(_mapToIsland(mapId));
}
std::string CoinMan::_getCoinSpriteFrameName(const std::string& islandId, bool useBigImage) const {
    const std::string island = isUsingDifferentCoins() ? islandId : engine::toText(GlobalConfig::firstIslandId);
    return engine::concat(useBigImage ? "reward_coin_" : "common_icon_coin_", island, ".png");
}

std::optional<std::string> CoinMan::getBaseName(const std::string& srcImageName) {
    static const std::unordered_map<std::string, std::string> baseNames{
        {"daily_bouns_coin_day1_0.png", "daily_bouns_coin_day1_"},
        {"daily_bouns_coin_day3_0.png", "daily_bouns_coin_day3_"},
        {"popup_reward_coins.png", "popup_reward_coins"},
        {"vale2_reward_video_coin0.png", "vale2_reward_video_coin"}};
    const auto baseName = baseNames.find(srcImageName);
    return baseName == baseNames.end() ? std::nullopt : std::optional(baseName->second);
}
std::optional<std::string> CoinMan::getFitEffectSpriteName(const std::string& srcImageName, int island) const {
    const auto baseName = getBaseName(srcImageName);
    return baseName ? std::optional(_getCoinEffectName(*baseName, island)) : std::nullopt;
}
std::string CoinMan::_getCoinEffectName(const std::string& baseName, int island) const {
    int variant = 0;
    if (isUsingDifferentCoins()) {
        const auto world = IslandMan::getInstance();
        const int id = island > 0 ? island : world->getCurrentIslandID();
        const auto config = world->getIslandConfig(id);
        if (config && config->coinEffect > 0)
            variant = config->coinEffect;
        else
            engine::logError("not proper island config or coin effect undefined -> island:", id);
    }
    return engine::concat(baseName, variant, ".png");
}
bool CoinMan::isUsingDifferentCoins() const { return storage().useCoinOfIslands; }
bool CoinMan::canTryDifferentCoins() const { return _getCurIslandId() == engine::toText(GlobalConfig::firstIslandId); }

int DiamondMan::getDiammond() const { return GameDataManager::GetCoinNumber(CoinType::Diamond); }
void DiamondMan::addDiamond(int delta) { GameDataManager::addDiamondActual(delta); }
bool DiamondMan::CostDiamond(int delta) {
    if (GameDataManager::GetCoinNumberActual(CoinType::Diamond) < delta) return false;
    // Gems that are not shown yet stay so, as far as the displayed ones can pay.
    GameDataManager::SetCoinNumber(std::max(getDiammond() - delta, 0), CoinType::Diamond);
    GameDataManager::addDiamondActual(-delta);
    return true;
}

}
