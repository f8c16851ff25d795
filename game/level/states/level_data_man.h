#pragma once
#include "game/config/item_types.h"
#include "game/config/level_config.h"
#include "game/level/states/level_result.h"
#include "game/prelude.h"

namespace zr {

class Customer;
class CustomerCommonConfig;
class GameFSM;
class GameFSMConfig;
class LevelStatisticsData;

/// The score of the running level: counts what is earned, measures it against the target, fires the fail rules and
/// builds the result. Reports each change to the level as a `CInputEvent`.
class LevelDataMan : public engine::Tracked {
public:
    std::shared_ptr<LevelStatisticsData> _statisticData;  ///< a new one for each run
    int _coinCount = 0;                                   ///< prices, tips and combo coins
    int _tipCount = 0, _praiseCount = 0;
    int _orderCount = 0;  ///< foods served
    int _comboCount = 0;  ///< combos that paid
    int _comboCoinCount = 0;

    LevelDataMan(GameFSM* fsm, const GameFSMConfig& mapConfig);
    void reset();  ///< for a replay; the target stays
    void initCoinsMultiply();
    void initStatisticData();
    void onInGameUseBoosts(const std::vector<BoostType>& boosts);
    void onTimelineReplaceFood(float time);
    LevelStatisticsData& getLevelStatisticData() const { return *_statisticData; }

    // Earning; ignored once the score is finished
    void addSuccessCustomerData(int coinCount, int tipCount, int praiseCount, int orderCount, Customer* customer);
    void addFailedCustomerData(int coinCount, Customer* customer);  ///< one who pays with no patience left
    void addCustomerCombo(int comboStage, Customer* customer);
    int getComboCoin(int comboStage) const;
    int getTipCout() const { return _tipCount; }
    void setPerfect(bool isPerfect) { _isPerfect = isPerfect; }
    void incTipCoinTask(int tipCount);

    // Fail rules; each fires only in a level that has it
    void customerLeaveToBreakGame();
    void addFailedBurntData();
    void addFailedDropData();
    bool isTriggerFailedType() const { return _isTriggerFailedType; }
    ELevelFailedType getTriggeredFailedType() const { return _triggerLevelFailedType; }
    void resetTriggerFailedType();

    // The end
    void calculate();  ///< those still waiting pay for what they got, then the score is finished
    bool isFinished() const { return _isFinished; }
    void resetFinished() { _isFinished = false; }
    int getPassCount() const;
    int getPassTargetCount() const { return _getLevelPassValue(); }
    bool isSuccess() const;
    int getPassType() const;  ///< the analytics code of a missed target, 0 for none
    bool hasCoinWhenFail() const { return true; }
    LevelResult generateLevelResult(bool isSuccess) const;
    LevelResult TestGenerateLevelResult(bool isSuccess) const;  ///< as if the target had been met exactly
    int TestGetPassCount() const { return _getLevelPassValue(); }

private:
    ELevelPassType passType() const { return _config->passType(); }
    int _getLevelPassValue() const;
    static int _getBoostUseState(BoostType type);
    void reportPayment(Customer* customer, int passCountBefore);
    void breakGame(ELevelFailedType rule);
    LevelResult makeResult(bool isSuccess, int score, int coins, int servedCount) const;

    GameFSM* _fsm;
    std::shared_ptr<const LevelConfig> _config;
    std::shared_ptr<const CustomerCommonConfig> _commonConfig;
    bool _isTriggerFailedType = false;
    ELevelFailedType _triggerLevelFailedType = ELevelFailedType::undefined;
    int _coinsMultiply = 1;
    bool _isFinished = false, _isPerfect = true;
    mutable int _levelPassValue = 0;  // kept from its first use, so that the target cannot move
};

}
