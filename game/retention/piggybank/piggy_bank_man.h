#pragma once
#include "game/foundation/singletons.h"

namespace zr {

class GameFSM;
class LevelConfig;
struct EventConfigTemlate;
struct LevelResult;

/// A bank as its schedule describes it. Times are UTC seconds.
struct piggyBankServerConfig {
    std::string eId;
    int localId = 0;
    std::string instanceId;
    int64_t begin = 0, end = 0;
    int duration = 0;
};

/// The running bank.
struct piggyBankConfig {
    std::string instanceId;
    int id = 0;
    int64_t unlockStartTime = 0, unlockEndTime = 0;
};

/// The piggy bank: won levels fill it with gems, which the player may buy while it runs.
class PiggyBankMan : public ZRMonoSingleton<PiggyBankMan> {
public:
    std::optional<piggyBankConfig> _config;
    const EventConfigTemlate* _commonActivityConfig = nullptr;
    int storedGems = 0, lastStoredGems = 0, gemsGotThisLevel = 0;
    bool IsPassLevel = false;                                 ///< the player has come far enough
    bool isInFinishCD = false, isInClaimedCD = false;         ///< it rests after its end, after a purchase
    double PiggyBankStartTime = 0, PiggyBankClaimedTime = 0;  ///< UTC seconds; 0 for none
    bool isUnlockInThisSession = false;
    bool buyStateChanged = false;  ///< it has just become full, or full enough to be bought
    bool hasPopped = false;

    std::string getInstanceId() const;  ///< empty without a bank
    int64_t getProgressingTimeLeft() const;
    bool isProgressing() const { return IsPassLevel && getProgressingTimeLeft() > 0; }
    bool canPopInIsland(const std::string& islandId) const;

    void loadServerConfig(const piggyBankServerConfig& config);
    void tryToUnlock(bool isForceClear = false);
    void onLevelStart(const std::shared_ptr<GameFSM>& fsm);
    void onLevelSuccess(const LevelResult* result, const LevelConfig& level);

    void resetGemsGotInLevel() { gemsGotThisLevel = 0; }
    void resetIsUnlockInThisSession() { isUnlockInThisSession = false; }
    void resetBuyStateChanged() { buyStateChanged = false; }
    void setHasPopped();
    void flush();
    // TODO: pay the stored gems, and empty the bank.
    void cliaimed(bool /*pop*/) {}
    void claimGems() {}

protected:
    void Initialize() override;
};

}
