#pragma once
#include "game/foundation/singletons.h"
#include "game/retention/piggybank/piggy_bank_config.h"

namespace zr {

class GameFSM;
class LevelConfig;
class ShopProduct;
struct EventConfigTemlate;
struct LevelResult;
struct piggyBankData;

/// The piggy bank: won levels fill it with gems, which the player may buy while it runs and once it holds its base.
/// The HUD starts one bank after the other, with a rest between them.
class PiggyBankMan : public ZRMonoSingleton<PiggyBankMan, endsWithSave(3)> {
public:
    using List = piggyBankConfig::List;
    static constexpr const char* PIGGY_BANK_RES = "piggybank_opt";

    std::optional<piggyBankConfig> _config;
    const EventConfigTemlate* _commonActivityConfig = nullptr;
    int storedGems = 0, gemsGotThisLevel = 0;
    int lastStoredGems = 0;  ///< before the last win: the icon counts up from here
    int buyTimes = -1;
    int bankLevel = 0;  ///< index into the lists of `_config`, chosen when the bank starts
    int64_t unlockTimstamp = -1;
    bool reachedMax = false, hasPopped = false;
    bool isUnlockInThisSession = false;
    bool buyStateChanged = false;                             ///< it has just become full, or full enough to be bought
    bool needDecreaseLevel = false;                           ///< the last bank was full, seen and not bought
    bool IsPassLevel = false;                                 ///< the player has come far enough
    bool isInFinishCD = false, isInClaimedCD = false;         ///< it rests after its end, after a purchase
    double PiggyBankStartTime = 0, PiggyBankClaimedTime = 0;  ///< UTC seconds; 0 for none

    // Its window
    static int64_t savedStart();  ///< of the last bank
    static int64_t savedEnd();
    std::string getInstanceId() const;  ///< empty without a bank
    int64_t getProgressingTimeLeft() const;
    bool isProgressing() const { return IsPassLevel && getProgressingTimeLeft() > 0; }
    bool isOpen() const;
    bool canPopInIsland(const std::string& islandId) const;
    bool checkOpenBeginner(const LevelConfig* wonLevel);  ///< the first time it also sets the window
    void loadBeginnerConfig();
    void loadServerConfig(const piggyBankServerConfig& config);
    void CheckCD();
    void SetPiggyBankClaimedTime(double seconds);

    // A fresh bank
    void tryToUnlock(bool isForceClear = false);
    bool canUnlock();
    bool isUnlock() const { return storedGems != -1; }
    bool haveTimesLeft() const;
    int getBankLevel() const;
    int getBankLevelByMaxPurchase() const;  ///< -1 for a bank without products
    int getBankLevelByIAPLevel() const;
    static int getPlayerIAPLevel();

    // Filling
    void onLevelStart(const std::shared_ptr<GameFSM>& fsm);
    void onLevelSuccess(const LevelResult* result, const LevelConfig& level);
    int tryGetGems(int winGems) const;  ///< what such a win would add
    void addGems(int delta);
    void updateBuyState();
    int getStoredGems() const { return std::max(storedGems, 0); }
    int getLastStoredGems() const { return lastStoredGems; }
    int getGemsGotInLevel() const { return gemsGotThisLevel; }
    int base() const;     ///< gems from which it can be bought; 0 without a bank
    int ceiling() const;  ///< the most it holds
    bool reachBase() const { return _config && storedGems >= base(); }
    bool isStoredGemsFull() const { return _config && storedGems >= ceiling(); }
    std::string getArrayValueByBankLevel(const List& list) const;

    // Buying
    bool canCrushPiggyBank() const { return isProgressing() && reachBase(); }
    std::string getCrushStateString() const;  ///< "cantbuy", "canbuy" or "full"
    std::string getPrice() const;
    float getOriPriceArrayValueByBankLevel(const List& shopItemIds) const;  ///< US dollars, by the table
    std::string getPiggyBankShopProductId() const;
    void crushPiggyBank(Callback callback = {});
    /// Grants what the bank holds. Without a bank, or with one below its base, a late purchase gets what the bank
    /// before it held. `claimGems` must follow.
    void cliaimed(bool pop);
    void claimGems();  ///< empties what `cliaimed` has paid

    // News for the arrival chain
    bool getIsUnlockInThisSession() const { return isUnlockInThisSession; }
    bool getIsBuyStateChanged() const { return buyStateChanged; }
    void resetGemsGotInLevel() { gemsGotThisLevel = 0; }
    void resetLastStoredGems() { lastStoredGems = storedGems; }
    void resetIsUnlockInThisSession() { isUnlockInThisSession = false; }
    void resetBuyStateChanged() { buyStateChanged = false; }
    void setHasPopped();

    // Names
    std::string getActivityName() const;
    std::string getResType() const { return _config ? _config->uiRes : PIGGY_BANK_RES; }
    std::string getEntranceResType() const;
    static std::string getResTypeByShopItemId(const std::string& itemId);

    // The save
    void flush();
    static const piggyBankData* getLastBankData(const std::string& instanceId);  ///< of any other instance
    static void clearExpiredStorageData(const std::string& instanceId);
    int getLastPhaseStoredGems() const;  ///< 0 while a bank is loaded
    void clearData_debug();

protected:
    /// Waits for a date that can be relied on: a wrong one would end a bank that still runs.
    void Initialize() override;

private:
    void restore();
    bool load(const std::string& eId, int localId);
    bool isOpenLevelPassed() const;
    bool isEarlierBankPaid() const;
    bool goesWith(int activityId) const;
    std::shared_ptr<const ShopProduct> findProduct() const;
};

}
