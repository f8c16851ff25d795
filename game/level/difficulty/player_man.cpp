/*
 * Picks the difficulty scheme for the player and passes the level questions on to it. init loads
 * the tables and enables one of the two schemes by group; scheme then chooses anew at each call,
 * so a change in validity shows at once. If neither is valid, a plain DDAManBase answers with the
 * original numbers.
 */
#include "game/level/difficulty/player_man.h"

#include "game/level/customers/customer_config.h"
#include "game/level/difficulty/dda_man.h"
#include "game/level/difficulty/dda_man2.h"
#include "game/level/difficulty/time_line_man.h"
#include "game/state/game_man.h"

namespace zr {

PlayerMan::PlayerMan()
    : ddaMan(std::make_unique<DDAMan>()),
      ddaMan2(std::make_unique<DDAMan2>()),
      unadjusted_(std::make_unique<DDAManBase>()) {}
PlayerMan::~PlayerMan() = default;

void PlayerMan::init() {
    // The tables must be loaded before the schemes are set up, since both receive this same
    // config.
    _loadConfig();
    // Groups b and d go by try counts and every other group goes by hand speed, so init never
    // enables both.
    const bool goesByTries = group == "b" || group == "d";
    ddaMan->init(config, !goesByTries);
    ddaMan2->init(config, goesByTries);
}

void PlayerMan::_loadConfig() { config = std::make_shared<DDAConfig>(DDAConfig::fromTables()); }

void PlayerMan::refreshMap() { ddaMan2->refreshMap(); }

DDAManBase* PlayerMan::getValidDDA() const {
    // Asked first, so DDAMan2 wins when both are valid, as when its developer mark is set for a
    // player of another group.
    if (ddaMan2->isValid()) return ddaMan2.get();
    return ddaMan->isValid() ? ddaMan.get() : nullptr;
}

// Never null, unlike getValidDDA, so the questions below need no test of their own.
DDAManBase& PlayerMan::scheme() const {
    DDAManBase* valid = getValidDDA();
    return valid ? *valid : *unadjusted_;
}

int PlayerMan::getSpawnMode(const LevelConfig& levelConfig, int originMode) {
    return scheme().getSpawnMode(levelConfig, originMode);
}

int PlayerMan::getComboTime(const LevelConfig& levelConfig, int originTime) {
    return scheme().getComboTime(levelConfig, originTime);
}

int PlayerMan::getScorchTime(const LevelConfig& levelConfig, int originTime) {
    return scheme().getScorchTime(levelConfig, originTime);
}

int PlayerMan::getLevelTimeOut(const LevelConfig& levelConfig) { return scheme().getLevelTimeOut(levelConfig); }

int PlayerMan::getLevelPassValue(const LevelConfig& levelConfig) {
    // Doubling depends on a valid scheme, not on whether it changed this level: a target of 20
    // becomes 40 even if the scheme left it alone. Without a valid scheme it stays 20.
    const bool likesCountTwice =
        getValidDDA() && levelConfig.passType() == ELevelPassType::Happy && GameMan::getInstance()->isNewLikeMode;
    return scheme().getLevelPassValue(levelConfig) * (likesCountTwice ? 2 : 1);
}

float PlayerMan::getCustomerPatience(const LevelConfig& levelConfig) {
    return scheme().getCustomerPatience(levelConfig);
}

std::shared_ptr<CustomerLevelConfig> PlayerMan::adjustCustomerTimes(const LevelConfig& levelConfig,
                                                                    std::shared_ptr<CustomerLevelConfig> timeline) {
    return scheme().adjustCustomerTimes(levelConfig, std::move(timeline));
}

int PlayerMan::getLevelCustomerCount(const LevelConfig& levelConfig) {
    return scheme().getLevelCustomerCount(levelConfig, getCustomerOriginCount(levelConfig));
}

// The count before any scheme: the configured number for a generated level, otherwise the length
// of the authored timeline, or 0 if there is none.
int PlayerMan::getCustomerOriginCount(const LevelConfig& levelConfig) {
    if (TimeLineMan::getInstance()->isPriorForLevel(levelConfig)) return levelConfig.customerCount;
    const auto timeline = DDAManBase::findAuthoredTimeline(levelConfig);
    return timeline ? int(timeline->customerList.size()) : 0;
}

int PlayerMan::getCustomerCountOfDynamicTimeline(const LevelConfig& levelConfig) {
    // Starts from the configured count even if the level has an authored timeline.
    return scheme().getCustomerCountOfDynamicTimeline(levelConfig, levelConfig.customerCount);
}

float PlayerMan::getLevelDifficulty(const LevelConfig& levelConfig) { return scheme().getLevelDifficulty(levelConfig); }

float PlayerMan::getLevelDifficulty2(const LevelConfig& levelConfig) {
    return scheme().getLevelDifficulty2(levelConfig);
}

bool PlayerMan::getAdjustedLevelDifficulty2(const LevelConfig& levelConfig) {
    return scheme().getAdjustedLevelDifficulty2(levelConfig);
}

std::string PlayerMan::getDescription() const { return scheme().getDescription(); }

}
