#pragma once
#include "game/config/item_types.h"
#include "game/level/customers/customer_queue.h"

namespace zr {

class FoodMan;
class GameFSM;
class GameFSMConfig;
class LevelDataMan;
class Map;

struct Number {
    static constexpr int MAX_VALUE = 999999999;
};

/// Who waits for one food.
struct CustomerQueryResult {
    int foodId = 0, requireCount = 0;
    int minPatience = Number::MAX_VALUE;  ///< of the most impatient of them
};

/// A bill that is still open when play ends.
struct PayCustomer {
    int coinCount = 0;
    Ref<Customer> customer;
};

/// The customers of the running level and their spots at the counter. Hands each food to the most impatient customer
/// who wants it, settles the bills into the score and keeps the combo.
class CustomerMan : public engine::Tracked {
public:
    using Customers = std::vector<Ref<Customer>>;
    using Places = std::vector<ObjectRef>;

    std::unique_ptr<CustomerQueue> _queue;

    /// Exits and spots go from left to right. Without `customerParent` the customers get no views.
    CustomerMan(GameFSM* fsm, const GameFSMConfig& mapConfig, const Places& customerOutRefList,
                const ObjectRef& customerParent, const Places& freeTakeoutList);
    ~CustomerMan() override;
    void initView(const Places& customerOutRefList, const ObjectRef& customerParent, const Places& freeTakeoutList);
    void clearDataBeforeRestart() { _queue->clearRealTotalElapseTime(); }
    void reset();
    void dispose();
    void update(float dt, bool isFinished);  ///< `isFinished`: only those present still move

    // Coming and going
    ObjectRef getFreeTakeoutPosition(bool isChooseTakeoutPos) const;  ///< null: nobody may come now
    ObjectRef getFreeTakoutPositionFromLeftToRight() const;
    Customer& produceCustomer(std::shared_ptr<const CustomerConfig> config, const CustomerAvatar& avatar,
                              const WalkSpeeds& speedData);
    Customer& addCustomer(std::shared_ptr<const CustomerConfig> config, const CustomerAvatar& avatar,
                          const WalkSpeeds& speedData);
    void removeCustomer(Customer* customer);
    void setTakeoutPositionState(const ObjectRef& takeoutPos, bool isFree);
    int indexOfTakeoutList(const ObjectRef& takeoutPos) const;
    int getTakeoutListCount() const { return int(takeoutList.size()); }
    const Places& getTakeoutList() const { return takeoutList; }
    ObjectRef getRandomEntryExit() const;
    ObjectRef getEntryExitByIndex(int index) const { return _customerOutRefList.at(index); }
    bool isCustomerInView(const std::string& id) const;  ///< somebody present has this look
    void onQueueFinished();
    void onQueueTimeout();

    // Serving and paying
    std::vector<CustomerQueryResult> queryCustomersFoodOrder(const std::vector<int>& foodIdList) const;
    CustomerQueryResult queryCustomersFoodOrder(int foodId) const;
    bool provideFood(int foodId, MapSupplyArea* area);  ///< false: nobody wants it
    void calculateCustomerPay(Customer& customer);
    std::vector<PayCustomer> getLeftPayCustomerList();  ///< these bills count as paid afterwards
    bool canCustomerBreakGame(const Customer& customer) const;
    void customerLeaveToBreakGame(Customer& customer);
    int getComboStage() const { return run_._comboStage; }
    void setComboPaused(bool paused) { run_._comboPaused = paused; }
    void onInGameUseBoosts(const std::vector<BoostType>& boosts);

    // Patience boosts and extensions. `isFixed`: all who wait, else only the most impatient one.
    Customers getRecoverCustomers(bool isFixed) const;
    bool canRecoverCustomers(bool isFixed) const;
    void recoverCustomerPatience(bool isFixed, const Customers& customer, BoostType boostType, bool isPlayParticle);
    void reviveCustomers();
    void giveUpReviveCustomers();
    void setAllCustomerWalkOut();
    void addMoreCustomer(int value) { _queue->addMoreCustomer(value); }

    // What tutorials steer
    void pauseQueue() { _queue->pause(); }
    void resumeQueue() { _queue->resume(); }
    void pauseCustomer() { run_._pauseCustomer = true; }
    void resumeCustomer() { run_._pauseCustomer = false; }
    void pauseCustomerPatience() { run_._pauseCustomerPatience = true; }
    void resumeCustomerPatience() { run_._pauseCustomerPatience = false; }
    bool isPauseCustomerPatience() const { return run_._pauseCustomerPatience; }
    void setCustomerBookingCount(int count) { run_._customerBookingCount = count; }  ///< spots that stay free
    void setFixedTakeoutPositionIndex(int index) { run_._fixedTakeoutPositionIndex = index; }
    void addCustomerImmediate(int count) { _queue->produceCustomerImmediately(count); }

    // Who is there
    Customers getCustomers() const;
    Customers getWaitingCustomers() const;
    int getCustomerWaitingCount() const;  ///< those walking in count too
    int getCustomerCountInPatienceStage(int stage) const;
    Ref<Customer> getLatelyFailedLeaveCustomer() const { return run_._latelyFailedLeaveCustomer; }
    int getUncalculatedCount() const { return int(_customerList.size()); }
    int getUncalculateOrderCount() const;
    float getCustomerMaxPatience() const { return _customerMaxPatience; }

    // The queue's clocks and counts
    bool hasTimeLimit() const { return _queue->hasTimeLimit(); }
    float getRemainTime() const { return _queue->getRemainTime(); }
    int getRemainCustomerCount() const { return _queue->getRemainCustomerCount(); }
    int getDisplayRemainCustomerCount() const { return _queue->getDisplayRemainCustomerCount(); }
    int getCustomerTotalCount() const { return _queue->getCustomerCount(); }
    float getRealTotalElapseTime() const { return _queue ? _queue->getRealTotalElapseTime() : 0; }

    // Counters of this run
    int getTotalCustomerRemovedCount() const { return run_._totalCustomerRemoved; }
    int getCustomerSuccessCount() const { return run_._customerSuccessCount; }
    int getCustomerFailedCount() const { return run_._customerFailedCount; }
    int getCustomerHappyCount() const { return run_._customerHappyCount; }
    int getCustomerFinishedFoodCount() const { return run_._customerFinishedFoodCount; }
    int getCustomerBurntFoodCount() const { return run_._customerBurntFoodCount; }
    int getCustomerDropNormalFoodCount() const { return run_._customerDropNormalFoodCount; }
    int getCustomerDropBurntFoodCount() const { return run_._customerDropBurntFoodCount; }
    void addTotalCustomerRemoved() { ++run_._totalCustomerRemoved; }
    void addCustomerHappyCount() { ++run_._customerHappyCount; }
    void addCustomerFinishedFoodCount() { ++run_._customerFinishedFoodCount; }
    void addCustomerBurntFoodCount() { ++run_._customerBurntFoodCount; }
    void addCustomerDropNormalFoodCount() { ++run_._customerDropNormalFoodCount; }
    void addCustomerDropBurntFoodCount() { ++run_._customerDropBurntFoodCount; }

    std::string getMapId() const;
    Ref<Map> getMap() const;
    Ref<GameFSM> getFSM() const { return _fsm; }
    FoodMan& getFoodMan() const;

private:
    static constexpr int _maxComboStage = 5;

    /// All that a replay starts afresh.
    struct Run {
        bool _pauseCustomer = false, _pauseCustomerPatience = false, _comboPaused = false;
        int _comboStage = 0;
        float _comboLeastTime = 0;   // seconds left to serve the next food
        float _delayFinishTime = 0;  // seconds until the end of the customers is reported
        int _customerBookingCount = 0, _fixedTakeoutPositionIndex = -1;
        Ref<Customer> _latelyFailedLeaveCustomer;
        int _totalCustomerRemoved = 0, _customerFailedCount = 0, _customerSuccessCount = 0, _customerHappyCount = 0;
        int _customerBurntFoodCount = 0, _customerDropNormalFoodCount = 0, _customerDropBurntFoodCount = 0;
        int _customerFinishedFoodCount = 0;
    };

    void initSpawnMode();
    void initData();
    LevelDataMan& score() const;
    int billOf(const Customer& customer) const;
    bool isAnybodyWalkingIn() const;
    bool hasUnbookedSpot() const { return run_._customerBookingCount < int(_freeTakeoutList.size()); }
    void drop(Customer& customer);
    void onProvideFood(Customer& customer);
    void _checkCombo(float dt);
    void _setCustomerFinished();
    void onTimerPause();
    void onTimerResume();

    Ref<GameFSM> _fsm;
    std::shared_ptr<LevelConfig> _levelConfig;
    std::shared_ptr<CustomerLevelConfig> _config;  // the authored timeline, if any
    std::shared_ptr<const CustomerCommonConfig> _commonConfig;
    std::vector<std::unique_ptr<Customer>> _customerList;  // oldest first
    Places _customerOutRefList, takeoutList, _freeTakeoutList, _busyTakeoutList;
    ObjectRef _customerParent;
    int _spawnMode = 0;  // 0: one customer walks in at a time; 1: any number
    float _customerMaxPatience = 0;
    Run run_;
};

}
