#include "game/retention/piggybank/piggy_bank_man.h"

#include "game/foundation/util/game_util.h"

namespace zr {

std::string PiggyBankMan::getInstanceId() const {
    if (!_config) return "";
    return _config->instanceId.empty() ? engine::concat("piggy-bank-", _config->id) : _config->instanceId;
}

int64_t PiggyBankMan::getProgressingTimeLeft() const {
    return _config ? std::max<int64_t>(_config->unlockEndTime - GameUtil::GetTimeStampL(), 0) : 0;
}

void PiggyBankMan::onLevelStart(const std::shared_ptr<GameFSM>&) {
    lastStoredGems = storedGems;
    gemsGotThisLevel = 0;
}

void PiggyBankMan::setHasPopped() {
    hasPopped = true;
    flush();
}

void PiggyBankMan::loadServerConfig(const piggyBankServerConfig& config) {
    // TODO: take the bank's rows and its saved record.
    _config = piggyBankConfig{config.instanceId, config.localId, config.begin, config.end};
}

// TODO: keep the bank away from the islands of activities that do not go with it.
bool PiggyBankMan::canPopInIsland(const std::string&) const { return isProgressing(); }

// TODO: open the bank once its level is passed, fill it after won levels and save it.
void PiggyBankMan::Initialize() {}
void PiggyBankMan::tryToUnlock(bool) {}
void PiggyBankMan::onLevelSuccess(const LevelResult*, const LevelConfig&) {}
void PiggyBankMan::flush() {}

}
