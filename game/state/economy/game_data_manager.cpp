/*
 * Keeps balances, energy times and a few settings as single values in the preferences, so nothing
 * is cached here and a later read sees what was written last. Displayed and actual balances share
 * the same helpers and differ only in the word that key() puts into the preference name. Changes
 * go one way: read through balance(), add with sum(), limit with within(), store. The actual
 * setter also reports spent gems and tells listeners. Overloads without an island look it up with
 * islandOf() and pass it on.
 */
#include "game/state/economy/game_data_manager.h"

#include "game/foundation/util/game_util.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

namespace {
// Written together by SetPowerUnlimitedTime; the getter needs both, because it works with the
// distance between them.
constexpr const char *kUnlimitedEnd = "PowerUnlimitedTime", *kUnlimitedSetAt = "PowerUnlimitedSetAt";

/// Only coins belong to an island.
int islandOf(CoinType type) { return type == CoinType::CoinType1 ? IslandMan::getInstance()->getCurrentIslandID() : 0; }

// The displayed coins of island 3 are under "GameCoinIsland3" and the actual ones under
// "GameCoinIslandActual3". Other currencies put the name of their type last and ignore the island.
// Changing any part of these names would orphan stored balances.
std::string key(std::string_view counter, CoinType type, int island) {
    if (type == CoinType::CoinType1) return engine::concat("GameCoinIsland", counter, island);
    return engine::concat("GameCoin", counter, nameOf(type));
}
// Energy that was never stored starts full at the upper limit, other currencies at 0. While
// isRobot2Open() holds, energy reads as MAX_COIN whatever is stored.
int balance(std::string_view counter, CoinType type, int island) {
    if (type == CoinType::Power && GameMan::getInstance()->isRobot2Open()) return GameDataManager::MAX_COIN;
    return PlayerPrefsEx::GetInt(key(counter, type, island),
                                 type == CoinType::Power ? GameDataManager::GetPowerUpperLimit() : 0);
}
// Limits energy when it is written, not when it is read: with a limit of 5, writing 7 stores 5 and
// writing -1 stores 0. Other currencies pass unchanged.
int within(int number, CoinType type) {
    return type == CoinType::Power ? std::clamp(number, 0, GameDataManager::GetPowerUpperLimit()) : number;
}
// Adds in 64 bits and then cuts to the range of int, so 2147483000 + 1000 gives 2147483647 instead
// of wrapping to a negative number.
int sum(int balance, int delta) {  // a grant can never turn a balance into a debt
    return int(std::clamp<int64_t>(int64_t(balance) + delta, INT32_MIN, INT32_MAX));
}
}

int GameDataManager::GetCoinNumber(CoinType type) { return GetCoinNumber(type, islandOf(type)); }
int GameDataManager::GetCoinNumber(CoinType type, int island) { return balance("", type, island); }
void GameDataManager::SetCoinNumber(int number, CoinType type) { SetCoinNumber(number, type, islandOf(type)); }
void GameDataManager::SetCoinNumber(int number, CoinType type, int island) {
    PlayerPrefsEx::SetInt(key("", type, island), within(number, type));
}
void GameDataManager::addDiamond(int delta) {
    SetCoinNumber(sum(GetCoinNumber(CoinType::Diamond), delta), CoinType::Diamond);
}
void GameDataManager::addCoin(int delta) { addCoin(delta, islandOf(CoinType::CoinType1)); }
void GameDataManager::addCoin(int delta, int island) {
    SetCoinNumber(sum(GetCoinNumber(CoinType::CoinType1, island), delta), CoinType::CoinType1, island);
}

int GameDataManager::GetCoinNumberActual(CoinType type) { return GetCoinNumberActual(type, islandOf(type)); }
int GameDataManager::GetCoinNumberActual(CoinType type, int island) { return balance("Actual", type, island); }
void GameDataManager::SetCoinNumberActual(int number, CoinType type, bool dispatch) {
    SetCoinNumberActual(number, type, islandOf(type), dispatch);
}
void GameDataManager::SetCoinNumberActual(int number, CoinType type, int island, bool dispatch) {
    if (type == CoinType::Diamond) {
        // Must run before the new number is stored, since it compares with the old one. Going from
        // 50 gems to 30 reports 20; a grant gives a negative difference and reports nothing.
        const int spent = GetCoinNumberActual(type) - number;
        if (spent > 0) AdJustHelper::JudgeSendUseGems(spent);
    }
    PlayerPrefsEx::SetInt(key("Actual", type, island), within(number, type));
    // Comes after the write, so a listener that reads the balance gets the new one.
    if (dispatch) zr::dispatch<COIN_OR_POWERCHANGE>(type);
}
void GameDataManager::addDiamondActual(int delta) {
    SetCoinNumberActual(sum(GetCoinNumberActual(CoinType::Diamond), delta), CoinType::Diamond);
}
void GameDataManager::addCoinActual(int delta) { addCoinActual(delta, islandOf(CoinType::CoinType1)); }
void GameDataManager::addCoinActual(int delta, int island, bool dispatch) {
    SetCoinNumberActual(sum(GetCoinNumberActual(CoinType::CoinType1, island), delta), CoinType::CoinType1, island,
                        dispatch);
}

int GameDataManager::GetPowerUpperLimit() { return PlayerPrefsEx::GetInt("PowerUpperLimit", 5); }
void GameDataManager::SetPowerUpperLimit(bool isPurchase) {
    PlayerPrefsEx::SetInt("PowerUpperLimit", isPurchase ? 8 : 5);
}
std::string GameDataManager::GetPowerUnlimitedTime() {
    const int64_t end = engine::tryParseInt64(PlayerPrefsEx::GetString(kUnlimitedEnd, "0")).value_or(0);
    const int64_t setAt = PlayerPrefsEx::GetInt(kUnlimitedSetAt);
    // Keeps the stored length and moves it to the start that believedTime() returns. With an end
    // of 4600 set at 1000, a believed start of 1000 gives 4600 and one of 900 gives 4500.
    return engine::toText(end - setAt + believedTime(kUnlimitedEnd, setAt, GameUtil::GetTimeStampL()));
}
void GameDataManager::SetPowerUnlimitedTime(int64_t end) {
    PlayerPrefsEx::SetString(kUnlimitedEnd, engine::toText(end));
    PlayerPrefsEx::SetInt(kUnlimitedSetAt, GameUtil::GetTimeStampL());
}
int GameDataManager::GetAddPowerUnlimitedTime() { return PlayerPrefsEx::GetInt("AddPowerUnlimitedTime"); }
void GameDataManager::SetAddPowerUnlimitedTime(int seconds) {
    PlayerPrefsEx::SetInt("AddPowerUnlimitedTime", sum(GetAddPowerUnlimitedTime(), seconds));
}
void GameDataManager::ResetAddPowerUnlimitedTime() { PlayerPrefsEx::SetInt("AddPowerUnlimitedTime", 0); }
std::string GameDataManager::GetPowerAutoAddTime() { return PlayerPrefsEx::GetString("PowerAutoAddTime"); }
void GameDataManager::SetPowerAutoAddTime(int64_t start) {
    PlayerPrefsEx::SetString("PowerAutoAddTime", engine::toText(start > 0 ? start : GameUtil::GetTimeStampL()));
}

int GameDataManager::GetSugarLimit() {
    const int limits[] = {15, 20, 25, 30, 35, 40};
    // The preference holds a step, not an amount: step 2 gives 25. The clamp keeps the index
    // inside the array, so step 9 gives 40 and a negative one 15.
    return limits[std::clamp(PlayerPrefsEx::GetInt("SugarUpperLimit"), 0, 5)];
}
int GameDataManager::GetDropMode() { return GameMan::getInstance()->getTribleClickMode() ? 3 : 2; }
void GameDataManager::SetDropMode(int taps) { PlayerPrefsEx::SetString("TribleClickMode", taps > 2 ? "1" : "0"); }
std::string GameDataManager::GetRunPageName() { return PlayerPrefsEx::GetString("curRunGameName"); }
void GameDataManager::setRunPageName(const std::string& name) { PlayerPrefsEx::SetString("curRunGameName", name); }

}
