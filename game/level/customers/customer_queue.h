#pragma once
#include "game/level/customers/customer.h"

namespace zr {

/// Plays a level's timeline: keeps the level's clocks and lets a customer in whenever one is due and a spot is free.
/// A timed level starts its timeline again until the time is up.
class CustomerQueue {
public:
    /// `alternateFoods` replace the timeline's once the target is out of reach, but never the first `fteFoods`.
    CustomerQueue(CustomerMan* man, const CustomerLevelConfig& customerLevelConfig,
                  std::shared_ptr<const CustomerCommonConfig> commonConfig,
                  std::shared_ptr<const LevelConfig> levelConfig, std::vector<std::string> alternateFoods,
                  const std::vector<std::string>& fteFoods);

    void update(float dt);
    void pause() { _inPause = true; }
    void resume() { _inPause = false; }
    bool produceCustomerImmediately(int count);  ///< false: looks or entries ran out
    void addMoreCustomer(int value);             ///< seconds in a timed level, else customers

    bool hasTimeLimit() const { return _levelTimeOut > 0; }
    bool isTimeout() const { return hasTimeLimit() && _totalElapseTime >= _levelTimeOut; }
    bool _hasNextCustomer() const { return getRemainCustomerCount() > 0; }
    float getRemainTime() const { return _levelTimeOut - _totalElapseTime; }
    int getRemainCustomerCount() const { return entryCount() - _customerIndex; }  ///< still to come
    int getDisplayRemainCustomerCount() const;                                    ///< to come or to be served
    int getCustomerCount() const { return _customerCount; }                       ///< that have come
    float getRealTotalElapseTime() const { return _realTotalElapseTime; }
    void clearRealTotalElapseTime() { _realTotalElapseTime = 0; }

private:
    static constexpr float DESIGN_SPARE_TIME = 5;

    int entryCount() const { return int(_customerList.size()); }
    const TimeLineConfig& entryAt(int index) const { return _customerList[index % entryCount()]->_timeLineConfig; }
    bool produceCustomer(const std::shared_ptr<CustomerConfig>& customerConfig, const CustomerAvatar& customerAvatar);
    void advance();
    void fillLookPool();
    std::optional<CustomerAvatar> getCustomerConfig();
    void _shuffleCustomer();
    void _calculateWalkSpeed();

    // The forecast that decides about the alternate foods
    void _preCompute();
    int _getCustomerCountWithFood(int foodCount) const;
    float _getMinWalkTime() const;
    int _calculateCustomers_Limited(float spareTime) const;
    int _calculateOrderCount(int begin, int count) const;
    int _getLimitedExpectPassValue() const;
    bool _canReachPassValue() const;
    void checkReplaceFoods();
    void _replaceFood();

    CustomerMan* _man;
    std::shared_ptr<const CustomerCommonConfig> _commonConfig;
    std::shared_ptr<const LevelConfig> _levelConfig;
    std::vector<std::shared_ptr<CustomerConfig>> _customerList;  // copies: the level's own timeline stays as it is
    std::vector<CustomerAvatar> _customerConifgList;             // looks not drawn yet
    WalkSpeeds _speedData;
    float _levelTimeOut = 0, _totalElapseTime = 0, _realTotalElapseTime = 0;
    float _elapseTime = 0;  // since the last customer was due
    int _customerIndex = 0, _customerCount = 0, _extraAddedCustomerCount = 0;
    bool _inPause = false, _isExtra = false, _foodReplaced = false;
    bool _isKitchenIdle = true;  // the next customer comes by the shortest way, so that cooking begins at once
    std::vector<std::string> _alternateFoods;
    int _fteCustomerCount = 0, _maxDesignCount = 0, _designPassValue = 0;
};

}
