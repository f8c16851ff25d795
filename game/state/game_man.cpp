#include "game/state/game_man.h"

#include "game/activities/activity_man.h"
#include "game/config/bonus_level.h"
#include "game/config/config.h"
#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/devtools/strategy/robot2_man.h"
#include "game/foundation/util/game_util.h"
#include "game/level/difficulty/player_man.h"
#include "game/level/states/game_fsm.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/retention/dailybonus/daily_bonus.h"
#include "game/retention/energy/popup_power.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/services/analytics/bm_utils.h"
#include "game/shell/loading_scene.h"
#include "game/state/economy/energy_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/session_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void GameMan::start() {
    if (std::exchange(bStarted, true)) return GuiderMan::getInstance()->stop();
    PlayerMan::getInstance()->init();
    if (Config::isRelease()) return;
    robot2Man = std::make_shared<Robot2Man>();
    robot2Man->start();
}
void GameMan::stop() {
    if (robot2Man) robot2Man->stop();
}
void GameMan::pause() {
    if (robot2Man) robot2Man->pause();
}
void GameMan::resume() {
    if (robot2Man) robot2Man->resume();
}
void GameMan::onGameReady() { StorageMan::getInstance()->tryFixClientTime(); }

// Into a level

bool GameMan::checkLevelEnergy(const std::string&) {
    if (EnergyMan::getInstance()->isUnlimitedEnergy() || storage().energy >= GlobalConfig::costEnergyPerLevel)
        return true;
    Util::addMoveTips("EnergyAddController", 1, {});
    return false;
}
void GameMan::requestStartLevel(const std::string& levelId) {
    isBonusLevel = BonusLevelMan::getInstance()->isBonusLevel(levelId);
}
bool GameMan::validateEnterGame(const std::string&) {
    levelCostEnergy = 0;
    if (isBonusLevel) return false;
    if (const auto session = SessionMan::getInstance(); session->hasMark(SessionMan::kNextLevelIsFree)) {
        session->clearMark(SessionMan::kNextLevelIsFree);
        return true;
    }
    const auto energy = EnergyMan::getInstance();
    if (energy->isUnlimitedEnergy()) return true;
    if (!energy->costEnergy(GlobalConfig::costEnergyPerLevel)) {
        BMUtils::getInstance()->BMPowerSource(BMPowerSource::Retry);
        if (const auto popup = PopupWindow::PopupWindowFactory::Create<PopupPower>()) popup->Show();
        engine::logError("EnergyAddController");
        return false;
    }
    levelCostEnergy = GlobalConfig::costEnergyPerLevel;
    Util::cacheLocalData("boostsInGame", {{reward_id::kEnergy, 1}});
    return true;
}

bool GameMan::startLevel(const std::string& id, const Ref<Map>& board) {
    const auto config = ConfigMan::getInstance()->getLevelGameConfig(id);
    if (!config || !config->levelConfig) {
        engine::logError("there is no level ", id);
        return false;
    }
    levelId = Util::toId(id);  // also of a level that is refused: `exitLevel` gives its map back its own kitchen
    if (!validateEnterGame(id)) return false;
    storage().setLastLevel(id, "None:" + IslandMan::getInstance()->getDisplayId(id));
    setPlayingLevelId(id);
    startGameLevel(config, board);
    return true;
}

void GameMan::startGameLevel(const std::shared_ptr<GameFSMConfig>& config, const Ref<Map>& board) {
    disposeLevel(true);
    const auto clock = Timer::getInstance();
    env = {clock};
    clock->removeUpdateHandler(this);
    clock->addUpdateHandler(this);
    clock->start();
    const MapUpgradeData* map = storage().getMapUpgradeData(config->levelConfig->mapId, true);
    auto level = std::make_shared<GameFSM>();
    level->start(config, map ? LevelMap(map->upgradeLevels) : LevelMap(), board);
    fsm = std::move(level);
    announceLevelStart();
    if (!Config::isRelease() && _robot2Opening && robot2Man) robot2Man->onLevelBegin(fsm);
}

void GameMan::announceLevelStart() {
    ActivityMan::getInstance()->onLevelStart(fsm);
    PiggyBankMan::getInstance()->onLevelStart(fsm);
}

bool GameMan::restartLevel() {
    if (!fsm) {  // the level never began, for lack of energy: the page starts it as if it were entered anew
        LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P001));
        return true;
    }
    const std::string id = engine::toText(levelId);
    if (!validateEnterGame(id)) return false;
    setPlayingLevelId(id);
    dispatch<BACKGAME_ENBALE_EVENT>(false);
    storage().addTodayPlay();
    Timer::getInstance()->start();
    fsm->restart();
    announceLevelStart();
    return true;
}

void GameMan::setPlayingLevelId(const std::string& id) {
    if (id.empty()) PlayerPrefsEx::SetString("boostsInGame", "");
    PlayerPrefsEx::SetString("playingLevelId", id);
}
void GameMan::update(double, double dtMs) {
    if (fsm) fsm->update(dtMs / 1000);
}

// Out of it

void GameMan::disposeLevel(bool clear) {
    if (const auto level = std::exchange(fsm, nullptr)) {
        level->dispose(clear);
        engine::retire(level);  // its own methods may be the callers
    }
}
void GameMan::exitLevel() {
    disposeLevel(true);
    // A level that was played in another map's kitchen has lent it to its own map.
    if (const auto map = IslandMan::getInstance()->getMapInfo(engine::toText(levelId / 1000))) map->restoreOwn();
    levelId = -1;
}
void GameMan::switchToIslandScene() {
    disposeLevel(false);
    GuiderMan::getInstance()->hideAll();
    const auto world = IslandMan::getInstance();
    const auto island = world->getCurrentIslandConfig();
    const bool isActivity = island && island->activity != 0;
    if (!isActivity && world->getCurrentIslandID() > world->getMaxIslandId())
        world->setCurrentIslandID(world->getMaxIslandId());
    LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000));
}
void GameMan::startTargetIsland(const std::string& islandId) {
    IslandMan::getInstance()->setCurrentIslandID(Util::toId(islandId));
    lastLevelIsSuccess = willStartNextLeveWhenUpgrade = false;
}
Ref<MarketUIView> GameMan::requestUpgradeScene(const std::string& mapId) {
    currentRequestingMapId = mapId;
    return MarketUIView::open(mapId);
}

// Failures

void GameMan::setLevelFailData(const std::string& id, bool isTriggerFailedType,
                               const LevelStatisticsData_boosts& boosts, ELevelFailedType failedType) {
    FailData& failure = storage().levelFailData[id];
    failure.count = std::max(failure.count, 0) + 1;
    failure.failedType = failedType == ELevelFailedType::None ? -1 : int(failedType);
    failure.boostsData = boosts;
    failure.isTriggerFailedType = isTriggerFailedType;
    failure.hasShowed = false;
    StorageMan::getInstance()->saveLevelFailData();
}
void GameMan::clearLevelFailData(const std::string& id) {
    storage().levelFailData.erase(id);
    StorageMan::getInstance()->saveLevelFailData();
}
void GameMan::addContinuousFailCount(int, bool) { ++continuousFailCount; }

bool GameMan::canClaimDailyBonusToday() {
    const bool isOpen = LevelHelper::isLevelPass(engine::toText(GlobalConfig::dailyBonusOpenLevel));
    storage().checkConsecutiveLoginDay();
    if (DailyBonus::isClaimedToday()) return false;
    const int64_t now = GameUtil::GetTimeStampL();
    const int lastClaimTime = PlayerPrefsEx::GetInt("daily_bonus_boot_secs");
    if (lastClaimTime > now) PlayerPrefsEx::SetInt("daily_bonus_boot_secs", 0);  // the clock was set back
    const int64_t since = now - lastClaimTime;
    return isOpen && (since <= 0 || since >= 600);
}
bool GameMan::getTribleClickMode() const { return PlayerPrefsEx::GetString("TribleClickMode", "0") == "1"; }
void GameMan::setTipGroup(int id) {
    const auto level = IslandMan::getInstance()->getLevelConfig(id);
    const bool isFirstGroup = level && (level->levelPassType == 0 || level->levelPassType >= 3);
    tipGroup = isFirstGroup ? 1 : 0;
}

}
