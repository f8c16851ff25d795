#include "game/state/economy/energy_man.h"

#include "game/foundation/util/game_util.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

namespace {
constexpr int64_t kLongestDrift = 5;  // seconds between the date and the steady clock
int64_t now() { return GameUtil::GetTimeStampL(); }
int64_t actualEnergy() { return GameDataManager::GetCoinNumberActual(CoinType::Power); }
int64_t timeOf(const std::string& text) { return engine::tryParseInt64(text).value_or(0); }
}

PowerState EnergyMan::CheckPowerState() {
    const int64_t time = now();
    _powerUnlimitEndTime = timeOf(GameDataManager::GetPowerUnlimitedTime());
    _powerNum = GameDataManager::GetCoinNumber(CoinType::Power);
    _powerNumUpperLimit = GameDataManager::GetPowerUpperLimit();
    loadRegenerationStart(time);
    powerState = PowerState::NotStart;
    if (RefreshPowerState() == PowerState::NotSetFull)
        if (const int back = regenerate(time)) moveEnergy(back);
    return powerState;
}

PowerState EnergyMan::RefreshPowerState() {
    if (now() < _powerUnlimitEndTime)
        powerState = PowerState::Unlimited;
    else
        powerState = isEnergyFull() ? PowerState::SetFull : PowerState::NotSetFull;
    return powerState;
}

/// A start in the future comes from a clock that was corrected since; it would stop the regeneration.
void EnergyMan::loadRegenerationStart(int64_t now) {
    const int64_t start = timeOf(GameDataManager::GetPowerAutoAddTime());
    _powerAutoAddStartTime = start > 0 && start <= now ? start : now;
    const bool needed = start > 0 || !isEnergyFull();
    if (needed && _powerAutoAddStartTime != start) GameDataManager::SetPowerAutoAddTime(_powerAutoAddStartTime);
}

int EnergyMan::regenerate(int64_t now) {
    const int64_t back = (now - _powerAutoAddStartTime) / powerAddOnceSeconds;
    if (back <= 0) return 0;
    _powerAutoAddStartTime += back * powerAddOnceSeconds;
    GameDataManager::SetPowerAutoAddTime(_powerAutoAddStartTime);
    return int(std::min<int64_t>(back, _powerNumUpperLimit));
}

void EnergyMan::SetPowerNumUpperLimit(bool isPurchase) {
    GameDataManager::SetPowerUpperLimit(isPurchase);
    _powerNumUpperLimit = GameDataManager::GetPowerUpperLimit();
}

void EnergyMan::store(int64_t count, int64_t actual) {
    if (isUnlimitedEnergy()) return;
    const auto capped = [this](int64_t number) { return int(std::clamp<int64_t>(number, 0, _powerNumUpperLimit)); };
    _powerNum = capped(count);
    powerState = isEnergyFull() ? PowerState::SetFull : PowerState::NotSetFull;
    GameDataManager::SetCoinNumber(_powerNum, CoinType::Power);
    GameDataManager::SetCoinNumberActual(capped(actual), CoinType::Power);
}

void EnergyMan::changeEnergy(int number) { store(number, number); }

void EnergyMan::moveEnergy(int delta) { store(int64_t(_powerNum) + delta, actualEnergy() + delta); }

void EnergyMan::addEnergy(int deltaEnergy) {
    if (deltaEnergy < 0) return moveEnergy(deltaEnergy);
    const int64_t count = int64_t(_powerNum) + deltaEnergy;
    store(count, std::max(count, actualEnergy()));
}

void EnergyMan::decEnergy(int subNum) {
    if (powerState == PowerState::SetFull) {
        _powerAutoAddStartTime = now();
        GameDataManager::SetPowerAutoAddTime(_powerAutoAddStartTime);
    }
    moveEnergy(-subNum);
}

bool EnergyMan::costEnergy(int energy) {
    if (_powerNum < energy && !isUnlimitedEnergy()) return false;
    decEnergy(energy);
    return true;
}

void EnergyMan::addEnergyActual(int deltaEnergy) {
    const int64_t sum = actualEnergy() + deltaEnergy;
    GameDataManager::SetCoinNumberActual(int(std::clamp<int64_t>(sum, 0, _powerNumUpperLimit)), CoinType::Power);
}

void EnergyMan::setUnlimitedEnergy(int64_t seconds) {
    _powerUnlimitEndTime = std::max(now(), _powerUnlimitEndTime) + seconds;
    GameDataManager::SetPowerUnlimitedTime(_powerUnlimitEndTime);
    RefreshPowerState();
}

void EnergyMan::setUnlimitedEnergyActual(int64_t seconds) {
    const int64_t end = timeOf(GameDataManager::GetPowerUnlimitedTime());
    GameDataManager::SetPowerUnlimitedTime(std::max(now(), end) + seconds);
}
void EnergyMan::startUnlimitedEnergy(int64_t granted) {
    const int waiting = GameDataManager::GetAddPowerUnlimitedTime();
    GameDataManager::SetAddPowerUnlimitedTime(-int(std::min<int64_t>(granted, waiting)));
    setUnlimitedEnergy(granted);
}

void EnergyMan::StopUnlimitedEnergy() {
    _powerUnlimitEndTime = now();
    GameDataManager::SetPowerUnlimitedTime(_powerUnlimitEndTime);
    RefreshPowerState();
}

std::string EnergyMan::autoAddEnergy(const Callback& added) {
    const int64_t time = now();
    int64_t left = 0;
    if (isUnlimitedEnergy()) {
        if (time >= _powerUnlimitEndTime) {
            RefreshPowerState();
            return "";
        }
        left = _powerUnlimitEndTime - time;
    } else {
        if (powerState == PowerState::NotStart || isEnergyFull()) return "";
        if (_powerAutoAddStartTime > time) loadRegenerationStart(time);
        if (const int back = regenerate(time)) {
            moveEnergy(back);
            if (added) added();
            if (isEnergyFull()) return GameUtil::GetLocalText("UI_energy_full");
        }
        left = _powerAutoAddStartTime + powerAddOnceSeconds - time;
    }
    return engine::format("{0:D2}:{1:D2}", left / 60, left % 60);
}

void EnergyMan::onFrame() {
    if (++_refreshFrameCount < RefreshInterval) return;
    _refreshFrameCount = 0;
    // The date jumps when the server's arrives, and what was read by the wrong one is wrong as well.
    const int64_t gameStart = now() - int64_t(engine::clock().realSeconds);
    if (std::abs(gameStart - std::exchange(_gameStart, gameStart)) > kLongestDrift) CheckPowerState();
    dispatch<ENERGY_CHANGED>(autoAddEnergy());
}

}
