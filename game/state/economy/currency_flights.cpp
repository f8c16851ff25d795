#include "game/state/economy/currency_flights.h"

#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"

namespace zr {

namespace {
engine::Static<CurrencyFlights*> view;
int within(int64_t balance) { return int(std::clamp<int64_t>(balance, 0, GameDataManager::MAX_COIN)); }

void show(CoinType type, int change) {
    const int island = CoinMan::getInstance()->getShownIsland();
    const int64_t shown = GameDataManager::GetCoinNumber(type, island);
    GameDataManager::SetCoinNumber(within(shown + change), type, island);
}
void pay(CoinType type, int price) {
    const int island = CoinMan::getInstance()->getShownIsland();
    const int64_t actual = GameDataManager::GetCoinNumberActual(type, island);
    GameDataManager::SetCoinNumberActual(within(actual - price), type, island);
}

engine::Seconds land(const CurrencyFlights::Landed& landed) {
    if (landed) landed();
    return 0;
}
}

CurrencyFlights& CurrencyFlights::current() {
    static CurrencyFlights& nobody = *new CurrencyFlights();  // outlives every game
    return *view ? **view : nobody;
}
void CurrencyFlights::use() { *view = this; }
void CurrencyFlights::release() {
    if (*view == this) *view = nullptr;
}

engine::Seconds CurrencyFlights::AddDiamond(int count, const Flight& flight) {
    show(CoinType::Diamond, count);
    return land(flight.landed);
}
engine::Seconds CurrencyFlights::AddCoin(int count, const Flight& flight) {
    show(CoinType::CoinType1, count);
    return land(flight.landed);
}
engine::Seconds CurrencyFlights::AddPower(int count, const Flight& flight) {
    EnergyMan::getInstance()->addEnergy(count);
    return land(flight.landed);
}
engine::Seconds CurrencyFlights::AddBoostCount(BoostType boost, int count, const Flight& flight) {
    if (const auto config = BoostsMan::getInstance()->getBoostConfig(boost))
        config->SetUICount(config->GetUICount() + count);
    return land(flight.landed);
}
engine::Seconds CurrencyFlights::AddUnlimitedPower(int64_t seconds, const Flight& flight) {
    EnergyMan::getInstance()->startUnlimitedEnergy(seconds);
    return land(flight.landed);
}

engine::Seconds CurrencyFlights::SubCoin(int count, engine::Vec3, Landed landed) {
    show(CoinType::CoinType1, -count);
    pay(CoinType::CoinType1, count);
    return land(landed);
}
engine::Seconds CurrencyFlights::SubDiamond(int count, engine::Vec3, Landed landed, bool onlyAni) {
    if (!onlyAni) {
        show(CoinType::Diamond, -count);
        pay(CoinType::Diamond, count);
    }
    return land(landed);
}

}
