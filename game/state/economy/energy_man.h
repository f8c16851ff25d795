#pragma once
#include "game/foundation/singletons.h"
#include "game/state/economy/game_data_manager.h"

namespace zr {

enum class PowerState { NotStart, NotSetFull, SetFull, Unlimited };

/// The player's energy. Below the cap one comes back every quarter of an hour; while energy is unlimited nothing is
/// spent and nothing changes. The count goes with the displayed balance, and the actual one is raised by grants at
/// once.
class EnergyMan : public ZRMonoSingleton<EnergyMan, endsWithSave(21)> {
public:
    static constexpr int powerAddOnceSeconds = 900;
    static constexpr int RefreshInterval = 20;  ///< frames between two countdowns

    PowerState CheckPowerState();    ///< reads everything anew
    PowerState RefreshPowerState();  ///< only looks whether the unlimited time is over
    PowerState getPowerState() const { return powerState; }
    int getEnergy() const { return _powerNum; }
    int getMaxEnergy() const { return _powerNumUpperLimit; }
    void SetPowerNumUpperLimit(bool isPurchase);
    bool isUnlimitedEnergy() const { return powerState == PowerState::Unlimited; }
    bool isAutoAddEnergyTime() const { return isUnlimitedEnergy(); }
    bool isEnergyFull() const { return _powerNum >= _powerNumUpperLimit; }
    bool isOutOfEnergy() const { return _powerNum <= 0 && !isUnlimitedEnergy(); }

    void changeEnergy(int number);  ///< sets both balances, whatever was granted and not shown yet
    /// Shows a grant: the actual balance only rises to the new count. To grant more, call `addEnergyActual` first.
    void addEnergy(int deltaEnergy);
    void decEnergy(int subNum);
    bool costEnergy(int energy);                     ///< false: not enough, nothing was spent
    void addEnergyActual(int deltaEnergy);           ///< the count follows when the flight lands
    void setUnlimitedEnergy(int64_t seconds);        ///< adds to a running time
    void setUnlimitedEnergyActual(int64_t seconds);  ///< the same, but it shows only after `CheckPowerState`
    void startUnlimitedEnergy(int64_t granted);      ///< the same for seconds that a reward left waiting
    void StopUnlimitedEnergy();

    /// Adds what has come back since, and answers the countdown: "13:20", "" for none, or the text for "full".
    /// Dispatched with `ENERGY_CHANGED` every `RefreshInterval` frames.
    std::string autoAddEnergy(const Callback& added = {});

protected:
    void Initialize() override { CheckPowerState(); }
    void onFrame() override;

private:
    void moveEnergy(int delta);  // both balances by the same amount
    void store(int64_t count, int64_t actual);
    void loadRegenerationStart(int64_t now);
    int regenerate(int64_t now);  ///< how many came back since the start, which moves on
    int _powerNum = 5, _powerNumUpperLimit = 5;
    int64_t _powerUnlimitEndTime = 0, _powerAutoAddStartTime = 0;  // UTC seconds
    int64_t _gameStart = 0;                                        // by the date that was in force at the last look
    PowerState powerState = PowerState::NotStart;
    int _refreshFrameCount = 0;
};

}
