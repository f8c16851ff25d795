/*
 * Keeps the score of a run. Payments and combos raise the counters, `getPassCount` picks the one
 * that the level is measured by, and `isSuccess` holds it against the target. Changes travel back
 * to the level through `inputEvent`, and a fired fail rule ends the level by the same way.
 * `calculate` closes the score, and earnings are then ignored until `resetFinished` or `reset`
 * opens it. Coins are stored already multiplied, so the multiplier has to be current before any
 * are added.
 */
#include "game/level/states/level_data_man.h"

#include "game/config/tables/tasks.h"
#include "game/level/customers/customer_man.h"
#include "game/level/difficulty/player_man.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_statistics_data.h"
#include "game/level/states/logic_zr_impl.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/progress/level_helper.h"
#include "game/tutorials/fte_config.h"

namespace zr {

namespace {
constexpr int kCoinsPerDishOrLike = 10;
}

LevelDataMan::LevelDataMan(GameFSM* fsm, const GameFSMConfig& mapConfig)
    : _fsm(fsm), _config(mapConfig.levelConfig), _commonConfig(mapConfig.customerCommon) {
    reset();
}

void LevelDataMan::reset() {
    _coinCount = _tipCount = _praiseCount = _orderCount = _comboCount = _comboCoinCount = 0;
    resetTriggerFailedType();
    _isFinished = false;
    _isPerfect = true;
    initCoinsMultiply();
    initStatisticData();
}

void LevelDataMan::initCoinsMultiply() {
    _coinsMultiply = BoostManZRImp::isBoostInUse(BoostType::DOUBLE_PROFIT) ? 2 : 1;
}

void LevelDataMan::initStatisticData() {
    using enum BoostType;
    _statisticData = std::make_shared<LevelStatisticsData>(_config->levelId, _config->mapId, _config->logLevelId);
    const auto difficulty = PlayerMan::getInstance();
    _statisticData->setDynamicDifficulty(difficulty->getLevelDifficulty(*_config));
    _statisticData->setLevelDifficulty(difficulty->getLevelDifficulty2(*_config));
    _statisticData->setAdjustLevelDifficulty(difficulty->getAdjustedLevelDifficulty2(*_config));
    LogicZRImpl::getInstance()->onInitLevelStatisticsData(*_statisticData);
    _statisticData->setUsedBoosts(_getBoostUseState(DOUBLE_PROFIT), _getBoostUseState(SUPER_COOK),
                                  _getBoostUseState(INSTANT_COOK), _getBoostUseState(AUTO_SERVE),
                                  _getBoostUseState(COMBO_DELAY), false);
    _statisticData->setBoostStatus(BoostManZRImp::getBoostStatusData());
}

// The code for the statistics: 0 for a boost not in use, -1 for one used while unlimited, 1 for
// one used otherwise.
int LevelDataMan::_getBoostUseState(BoostType type) {
    if (!BoostManZRImp::isBoostInUse(type)) return 0;
    return BoostManZRImp::isUnlimitedWhenUse(type) ? -1 : 1;
}

void LevelDataMan::onInGameUseBoosts(const std::vector<BoostType>& boosts) {
    // A double-profit boost taken during play works from here on: 50 coins earned before stay 50,
    // and a price of 20 after it adds 40.
    initCoinsMultiply();
    for (const BoostType boost : boosts)
        _statisticData->setUsedBoost(boost, BoostManZRImp::isUnlimitedWhenUse(boost), true);
}

void LevelDataMan::onTimelineReplaceFood(float time) { _statisticData->setDynamicFoodweight(getPassCount(), time); }

// Earning

void LevelDataMan::addSuccessCustomerData(int coinCount, int tipCount, int praiseCount, int orderCount,
                                          Customer* customer) {
    if (_isFinished) return;
    // Taken before any counter moves, so that the reported delta fits whichever count the level
    // uses. In a Coin level with a multiplier of 2, a price of 20 and a tip of 5 take 100 to 150,
    // a delta of 50.
    const int passCountBefore = getPassCount();
    _coinCount += coinCount * _coinsMultiply;
    // Tips exist in Coin levels alone; elsewhere the amount is dropped. The task below gets the
    // tip without the multiplier.
    if (passType() == ELevelPassType::Coin && tipCount > 0) {
        _coinCount += tipCount * _coinsMultiply;
        _tipCount += tipCount * _coinsMultiply;
        incTipCoinTask(tipCount);
    }
    _praiseCount += praiseCount;
    _orderCount += orderCount;
    reportPayment(customer, passCountBefore);

    const auto keeper = LogicZRImpl::getInstance();
    if (orderCount > 0) keeper->incNewTaskProgress(NewDailyTaskType::DISH, orderCount);
    if (praiseCount > 0 && passType() == ELevelPassType::Happy) {
        keeper->addAchievementProgress(EAchievementType::LIKE_RECEIVED, {}, {}, praiseCount);
        keeper->incNewTaskProgress(NewDailyTaskType::LIKE, praiseCount);
    }
}

void LevelDataMan::addFailedCustomerData(int coinCount, Customer* customer) {
    if (_isFinished) return;
    if (coinCount > 0) {
        const int passCountBefore = getPassCount();
        _coinCount += coinCount * _coinsMultiply;
        // In other levels the coins are still added, but the measured count has not moved, so
        // there is nothing to report.
        if (passType() == ELevelPassType::Coin) reportPayment(customer, passCountBefore);
    }
    _statisticData->incCustomerLeavingCount();
}

void LevelDataMan::reportPayment(Customer* customer, int passCountBefore) {
    // Goes through the machine, so the current state decides what a payment means; during play it
    // may be announced to the top bar.
    _fsm->inputEvent({.type = GameFSMEventType::CustomerOrderFinished,
                      .delta = float(getPassCount() - passCountBefore),
                      .passCount = getPassCount(),
                      .customer = customer});
}

void LevelDataMan::addCustomerCombo(int comboStage, Customer* customer) {
    if (_isFinished) return;
    const int coins = getComboCoin(comboStage);
    // `getComboCoin` has applied the multiplier already, so it must not be applied here again.
    _coinCount += coins;
    _comboCoinCount += coins;
    if (coins > 0) ++_comboCount;
    _fsm->inputEvent(
        {.type = GameFSMEventType::CustomerCombo, .customer = customer, .stage = comboStage, .coinCount = coins});
    if (comboStage == 1 &&
        BoostManZRImp::isBoostInEffect(BoostType::COMBO_DELAY, _fsm->customerMan->getRealTotalElapseTime()))
        _fsm->inputFTEEvent(FTEEventType::ComboDelayWorked);
}

int LevelDataMan::getComboCoin(int comboStage) const {
    // Stages count from 1 and must not exceed the length of the list. With a list of 0, 0, 5 and a
    // multiplier of 2, stage 3 pays 10.
    return _commonConfig->comboCoinList.at(comboStage - 1) * _coinsMultiply;
}

void LevelDataMan::incTipCoinTask(int) { engine::logInfo("incTipCoinTask"); }

// Fail rules

void LevelDataMan::addFailedBurntData() {
    if (!_isFinished && _config->hasLevelFailType(ELevelFailedType::Burnt)) breakGame(ELevelFailedType::Burnt);
}

void LevelDataMan::addFailedDropData() {
    if (_isFinished || !_config->hasLevelFailType(ELevelFailedType::Drop)) return;
    breakGame(ELevelFailedType::Drop);
    LogicZRImpl::getInstance()->incDropFailedCount();
}

// Unlike the other two, this rule also fires when the score is finished.
void LevelDataMan::customerLeaveToBreakGame() {
    if (!_config->hasLevelFailType(ELevelFailedType::Leave)) return;
    engine::logError("客人离开，需要中断游戏");
    breakGame(ELevelFailedType::Leave);
    _statisticData->incCustomerLeavingCount();
}

void LevelDataMan::breakGame(ELevelFailedType rule) {
    // Stored before the event goes out, because during play the event ends the level at once, and
    // `isSuccess` must report a failure by then.
    _isTriggerFailedType = true;
    _triggerLevelFailedType = rule;
    _fsm->inputEvent({.type = GameFSMEventType::CustomerBreak, .failedType = rule});
    _fsm->inputFTEEvent(FTEEventType::LevelFailed, rule);
}

void LevelDataMan::resetTriggerFailedType() {
    _isTriggerFailedType = false;
    _triggerLevelFailedType = ELevelFailedType::undefined;
}

// The end

void LevelDataMan::calculate() {
    // Paid before the score is closed, since a finished score ignores payments. In a Coin level at
    // 480 of 500, an open bill of 30 still brings 510 and a win.
    for (const PayCustomer& bill : _fsm->customerMan->getLeftPayCustomerList())
        addSuccessCustomerData(bill.coinCount, 0, 0, 0, bill.customer.get());
    _isFinished = true;
}

int LevelDataMan::getPassCount() const {
    switch (passType()) {
        case ELevelPassType::Coin: return _coinCount;
        case ELevelPassType::Dish: return _orderCount;
        case ELevelPassType::Happy: return _praiseCount;
        case ELevelPassType::Combo: return _comboCoinCount;
        case ELevelPassType::ComboCount: return _comboCount;
    }
    return 0;
}

int LevelDataMan::_getLevelPassValue() const {
    // Zero or less stands for a target not fetched yet, so a positive value is asked for once and
    // then kept, across replays too.
    if (_levelPassValue <= 0) _levelPassValue = PlayerMan::getInstance()->getLevelPassValue(*_config);
    return _levelPassValue;
}

bool LevelDataMan::isSuccess() const { return !_isTriggerFailedType && getPassCount() >= getPassTargetCount(); }

int LevelDataMan::getPassType() const {
    if (getPassCount() >= getPassTargetCount()) return 0;
    switch (passType()) {
        case ELevelPassType::Coin: return 1;
        case ELevelPassType::Happy: return 2;
        case ELevelPassType::Dish: return 3;
        // Combo and ComboCount levels end up here as well, so a 0 does not prove that the target
        // was met.
        default: return 0;
    }
}

LevelResult LevelDataMan::generateLevelResult(bool isSuccess) const {
    return makeResult(isSuccess, getPassCount(), _coinCount, _orderCount);
}

LevelResult LevelDataMan::TestGenerateLevelResult(bool isSuccess) const {
    const int target = getPassTargetCount();
    // The target stands in for score, coins and serves alike: a target of 500 gives 500 coins,
    // unless the level counts dishes or likes and the coins are worked out anew.
    return makeResult(isSuccess, target, target, target);
}

LevelResult LevelDataMan::makeResult(bool isSuccess, int score, int coins, int servedCount) const {
    // Such levels pay by their count, and the coins collected from prices are replaced. With 12
    // dishes, a multiplier of 2 and 30 combo coins the reward is 30 + 12 * 2 * 10 = 270; the combo
    // coins are multiplied already.
    if (_config->countsDishesOrLikes()) coins = _comboCoinCount + score * _coinsMultiply * kCoinsPerDishOrLike;
    // Diamonds are 0 for a reopened level and fragments are 0 once collected, so replays do not
    // pay them again. A perfect run needs a win, an unbroken `_isPerfect` and at least as many
    // serves as customers: 9 serves for 10 customers are too few.
    return {.totalScore = score,
            .comboScore = _comboCoinCount,
            .levelId = _config->levelId,
            .isSuccess = isSuccess,
            .isTriggerFailedType = _isTriggerFailedType,
            .needScore = getPassTargetCount(),
            .rewardCoins = coins,
            .rewardDiamond = LevelHelper::isLevelReopen(_config->levelId) ? 0 : _config->bonusDiamond,
            .rewardFragment = LevelHelper::isFragmentCollected(*_config) ? 0 : _config->unlockFragment,
            .isPerfect = isSuccess && _isPerfect && servedCount >= _fsm->customerMan->getCustomerTotalCount()};
}

}
