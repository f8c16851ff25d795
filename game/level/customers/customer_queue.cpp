#include "game/level/customers/customer_queue.h"

#include "game/config/tables/customers.h"
#include "game/foundation/util/extensions.h"
#include "game/level/customers/customer_man.h"
#include "game/level/difficulty/player_man.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/logic_zr_impl.h"
#include "game/state/global_config.h"
#include "game/state/util.h"
#include "game/tutorials/fte_config.h"

namespace zr {

namespace {
constexpr int kLastRandomLook = 100;

int likesPerCustomer() { return LogicZRImpl::getInstance()->isNewLikeMode() ? 2 : 1; }
}

CustomerQueue::CustomerQueue(CustomerMan* man, const CustomerLevelConfig& customerLevelConfig,
                             std::shared_ptr<const CustomerCommonConfig> commonConfig,
                             std::shared_ptr<const LevelConfig> levelConfig, std::vector<std::string> alternateFoods,
                             const std::vector<std::string>& fteFoods)
    : _man(man),
      _commonConfig(std::move(commonConfig)),
      _levelConfig(std::move(levelConfig)),
      _alternateFoods(std::move(alternateFoods)) {
    for (const auto& entry : customerLevelConfig.customerList) _customerList.push_back(entry->clone());
    _levelTimeOut = float(PlayerMan::getInstance()->getLevelTimeOut(*_levelConfig));
    _fteCustomerCount = _getCustomerCountWithFood(int(fteFoods.size()));
    fillLookPool();
    if (_levelConfig->shuffleCustomer) _shuffleCustomer();
    _calculateWalkSpeed();
    if (!_alternateFoods.empty()) _preCompute();
}

void CustomerQueue::update(float dt) {
    if (_inPause) return;
    if (isTimeout()) return _man->onQueueTimeout();
    _realTotalElapseTime += dt;
    if (!_hasNextCustomer()) return _man->onQueueFinished();
    _elapseTime += dt;
    _totalElapseTime += dt;

    const float gap = entryAt(_customerIndex).time;
    if (_elapseTime < gap) return;
    const std::optional<CustomerAvatar> look = getCustomerConfig();
    if (!look || !produceCustomer(_customerList[_customerIndex], *look)) return;
    _elapseTime -= gap;  // not 0: after a wait for a spot, the next ones come sooner
    advance();
}

bool CustomerQueue::produceCustomer(const std::shared_ptr<CustomerConfig>& customerConfig,
                                    const CustomerAvatar& customerAvatar) {
    const bool isEndOfLevel = getRemainTime() > 0 && getRemainTime() <= GlobalConfig::customerWalkLimitTime;
    const ObjectRef spot = _man->getFreeTakeoutPosition(isEndOfLevel);
    if (!spot) return false;
    checkReplaceFoods();
    _man->produceCustomer(customerConfig, customerAvatar, _speedData).start(spot, _isKitchenIdle || isEndOfLevel);
    _man->getFSM()->inputFTEEvent(FTEEventType::CustomerProduced, entryCount());
    return true;
}

bool CustomerQueue::produceCustomerImmediately(int count) {
    for (int i = 0; i < count; ++i) {
        if (!_hasNextCustomer()) return false;
        const std::optional<CustomerAvatar> look = getCustomerConfig();
        if (!look) return false;
        const ObjectRef spot = _man->getFreeTakoutPositionFromLeftToRight();
        if (!spot) continue;
        _man->produceCustomer(_customerList[_customerIndex], *look, _speedData).startImmediate(spot);
        advance();
    }
    return true;
}

void CustomerQueue::advance() {
    _isKitchenIdle = false;
    ++_customerCount;
    ++_customerIndex;
    if (_hasNextCustomer() || !hasTimeLimit()) return;
    _customerIndex = 0;
    if (_levelConfig->shuffleCustomer) _shuffleCustomer();
}

void CustomerQueue::addMoreCustomer(int value) {
    _isExtra = true;
    if (hasTimeLimit()) {
        _totalElapseTime = _levelTimeOut - float(value);
        return;
    }
    _shuffleCustomer();
    _customerIndex = std::max(entryCount() - value, 0);
    _extraAddedCustomerCount += entryCount() - _customerIndex;
    _isKitchenIdle = true;
    if (_hasNextCustomer()) _elapseTime = entryAt(_customerIndex).time;  // the first of them is due now
}

int CustomerQueue::getDisplayRemainCustomerCount() const {
    return entryCount() + _extraAddedCustomerCount - _man->getTotalCustomerRemovedCount();
}

// Only the orders move: the rhythm of the gaps stays as it was designed.
void CustomerQueue::_shuffleCustomer() {
    for (int i = entryCount() - 1; i > 0; --i) {
        std::shared_ptr<CustomerConfig>& other = _customerList[engine::random().range(0, i + 1)];
        std::swap(_customerList[i]->_timeLineConfig.time, other->_timeLineConfig.time);
        std::swap(_customerList[i], other);
    }
}

// Looks

void CustomerQueue::fillLookPool() {
    const auto isExcluded = [this](const std::string& key) {
        return !_customerList.empty() && std::ranges::count(_customerList.front()->NotShowNPC, key) > 0;
    };
    for (const CustomerAvatarTemplate* row : CustomerAvatarTemplateByte::Lis())
        if (Util::toId(row->key) <= kLastRandomLook && !isExcluded(row->key) && !_man->isCustomerInView(row->key))
            _customerConifgList.emplace_back().unmarshal(*row);
}

std::optional<CustomerAvatar> CustomerQueue::getCustomerConfig() {
    if (_customerConifgList.empty()) fillLookPool();
    if (_customerConifgList.empty()) return std::nullopt;
    return Extensions::shift(Extensions::shuffle(_customerConifgList));
}

void CustomerQueue::_calculateWalkSpeed() {
    const CustomerMan::Places& spots = _man->getTakeoutList();
    float slowest = std::numeric_limits<float>::max(), fastest = 0;
    for (const cusotmertime& row : _commonConfig->timeList) {
        const bool isLeft = row.spawnSide == "left";
        std::vector<float>& speeds = isLeft ? _speedData.left : _speedData.right;
        for (size_t i = 0; i < std::min(spots.size(), row.time.size()); ++i) {
            const float way = spots[i]->position().x - _man->getEntryExitByIndex(isLeft ? 0 : 1)->position().x;
            speeds.push_back(std::abs(way) / row.time[i]);
            slowest = std::min(slowest, speeds.back());
            fastest = std::max(fastest, speeds.back());
        }
    }
    _speedData.walkSpeed = slowest + (fastest - slowest) * 0.7f;
}

// The forecast

void CustomerQueue::_preCompute() {
    _maxDesignCount = entryCount();
    _designPassValue = _man->getFSM()->levelDataMan->getPassTargetCount();
    if (!hasTimeLimit()) return;
    _maxDesignCount = _calculateCustomers_Limited(_getMinWalkTime());
    if (const int expected = _getLimitedExpectPassValue(); expected >= 0)
        _designPassValue = std::min(_designPassValue, expected);
}

int CustomerQueue::_getCustomerCountWithFood(int foodCount) const {
    if (_calculateOrderCount(0, entryCount()) == 0) return 0;
    int customers = 0;
    for (int foods = 0; foods < foodCount; ++customers) foods += int(entryAt(customers).foods.size());
    return customers;
}

float CustomerQueue::_getMinWalkTime() const {
    float least = 999999;
    for (const cusotmertime& row : _commonConfig->timeList) least = std::min(least, std::ranges::min(row.time));
    return least;
}

int CustomerQueue::_calculateCustomers_Limited(float spareTime) const {
    const auto hasGap = [](const auto& entry) { return entry->_timeLineConfig.time > 0; };
    if (std::ranges::none_of(_customerList, hasGap)) return entryCount();
    int customers = 0;
    for (float due = entryAt(0).time; due <= _levelTimeOut - spareTime; due += entryAt(customers).time) ++customers;
    return customers;
}

int CustomerQueue::_calculateOrderCount(int begin, int count) const {
    int foods = 0;
    for (int i = 0; i < count; ++i) foods += int(entryAt(begin + i).foods.size());
    return foods;
}

int CustomerQueue::_getLimitedExpectPassValue() const {
    const int customers = _calculateCustomers_Limited(DESIGN_SPARE_TIME);
    switch (_levelConfig->passType()) {
        case ELevelPassType::Dish: return _calculateOrderCount(0, customers);
        case ELevelPassType::Happy: return customers * likesPerCustomer();
        default: engine::logError("CustomerQueue _getLimitedExpectPassValue: not proper level pass type"); return -1;
    }
}

bool CustomerQueue::_canReachPassValue() const {
    int left = std::max(_maxDesignCount - _customerCount, 0);
    if (hasTimeLimit()) left = std::min(left, std::max(int(getRemainTime() / _getMinWalkTime()), 0));
    const int missing = _designPassValue - _man->getFSM()->levelDataMan->getPassCount();
    switch (_levelConfig->passType()) {
        case ELevelPassType::Dish:
            return _calculateOrderCount(_customerIndex, left) + _man->getUncalculateOrderCount() >= missing;
        case ELevelPassType::Happy: return (left + _man->getUncalculatedCount()) * likesPerCustomer() >= missing;
        default:
            engine::logError("CustomerQueue can reach pass value: not proper pass type ",
                             nameOf(_levelConfig->passType()));
            return true;
    }
}

void CustomerQueue::checkReplaceFoods() {
    if (_alternateFoods.empty() || _foodReplaced || _isExtra || _customerCount < _fteCustomerCount) return;
    if (!_canReachPassValue()) _replaceFood();
}

void CustomerQueue::_replaceFood() {
    _foodReplaced = true;
    auto next = _alternateFoods.begin();
    for (const auto& entry : _customerList)
        for (int& food : entry->_timeLineConfig.foods)
            if (next != _alternateFoods.end()) food = Util::toId(*next++);
    _man->getFSM()->levelDataMan->onTimelineReplaceFood(_totalElapseTime);
}

}
