#pragma once
#include "game/level/customers/customer_config.h"
#include "game/level/customers/customer_display.h"
#include "game/level/customers/game_state_machine.h"

namespace zr {

class CustomerMan;

/// World units per second with which customers reach each takeout spot on time from either side.
struct WalkSpeeds {
    std::vector<float> left, right;
    float walkSpeed = 0;  ///< nobody walks slower
};

/// One guest: walks to a takeout spot, orders, loses patience, is served, pays and leaves. Owned and driven by
/// `CustomerMan`; all that it does takes level time, so it stands still while the level clock does.
class Customer : public engine::Tracked {
public:
    static constexpr float kFoodFlightMs = 200;

    std::vector<int> _foodList;          ///< still wanted; filled when it orders
    std::vector<int> _providedFoodList;  ///< handed over
    std::vector<int> _originalFoodList;
    float _curPatience = 0, _maxPatience = 0;
    std::string customerId;  ///< of its look
    CustomerAvatar customerAvatar;

    Customer();
    ~Customer() override;
    void initData(CustomerMan* man, CustomerAvatar avatar, std::shared_ptr<const CustomerCommonConfig> commonConfig,
                  std::shared_ptr<const CustomerConfig> customerConfig, WalkSpeeds speedData);
    void start(const ObjectRef& takeoutPos, bool isChoosenPos);
    void startImmediate(const ObjectRef& takeoutPos);  ///< stands there at once
    void update(float dt);
    void updateActions(float dt);  ///< its walk and its pudding, which go on while a tutorial holds `update` back
    void clear();                  ///< forgets the foods that are still flying to it

    CustomerState getState() const { return gameStateMachine.GetCurStateID(); }
    bool isWaiting() const { return getState() == CustomerState::Waiting; }
    bool isWaitingFinished() const { return getState() == CustomerState::WaitFinishing; }
    bool isWalkIn() const { return getState() == CustomerState::WalkIn; }
    void forceWalkOut();  ///< without paying
    void reviveCustomer();
    void giveUpReviveCustomer();

    // The order
    float queryFoodOrder(int foodId) const;  ///< its patience when it waits for this food, else -1
    bool provideFood(int foodId, MapSupplyArea* area);
    bool isAllFoodCollected() const { return getUncalculatedOrderCount() == 0; }
    int getUncalculatedOrderCount() const { return int(_foodList.size()) + _foodFlyCount; }
    void addCombo(int comboStage);
    const std::vector<int>& getToPayFoodIdList() const { return _toPayFoodList; }
    const std::vector<int>& getProvidedFoodIdList() const { return _providedFoodList; }
    const std::vector<int>& getUnprovidedFoodIdList() const { return _foodList; }
    const std::vector<int>& getOriginalFoodIdList() const { return _originalFoodList; }
    void clearToPayFoodList() { _toPayFoodList.clear(); }

    // Patience
    float getPatiencePercentage() const { return _maxPatience > 0 ? _curPatience / _maxPatience : 0; }
    int getPatienceStage() const { return isWaiting() ? _curPatienceStage : -1; }  ///< 0 is angry
    void setPatienceStage(int stage);
    int getPraiseCount() const { return _curPatienceStage == topStage() ? 1 : 0; }
    float getAngryFactor() const { return _angryFactor; }
    void recoverPatience() { _curPatience = _maxPatience; }
    void pauseReducePatience(bool isInPuddingEffect);
    void resumeReducePatience();
    void resumeReducePatienceAfter(float duration);  ///< seconds until the pudding wears off
    void stopLastAction() { _puddingTimeOutAction.reset(); }
    bool isInPuddingEffect() const { return _isInPuddingEffect; }
    void setChangeOrderFrameToNormal(bool change) { _changeOrderFrameToNormal = change; }
    void playPuddingParticle();

    void createView(const ObjectRef& parent);
    void destroyView();
    CustomerDisplay& display() const { return viewObject_ ? *_view : CustomerDisplay::none; }
    Ref<CustomerView> getView() const { return display().asView(); }
    engine::Vec3 getPosition() const { return position_; }
    ObjectRef getTakeoutPos() const { return _takeoutPos; }  ///< the spot where it waits, or will
    CustomerMan& getCustomerMan() const { return *_man; }
    const CustomerCommonConfig& getCustomerCommonConfig() const { return *_commonConfig; }
    const std::string& getHappySound() const { return customerAvatar.audioHappy; }
    const std::string& getAngrySound() const { return customerAvatar.audioAngry; }

private:
    class EnterWaiting;
    class WalkInState;
    class WaitingState;
    class WaitFinishingState;
    class WalkOutState;

    void _initState();
    void _switchState(CustomerState from, CustomerState to);
    void OnBetweenSwitchStateCallBack(IState* from, IState* to);
    void _onEnterToEnterWaiting();
    void _onForceWaiting();
    void _onWalkInToWaiting();
    void _onWaitingToWaitRevive();
    void _onWaitReviveToWaitFinishing();
    void _onUpdateEnterWaiting(float dt);
    void _onUpdateWaiting(float dt);
    void _onUpdateWaitFinishing(float dt);
    void _setPosEntryExit();
    void _calculateEnterWaitingTime();
    void _refreshPatienceStage();
    void _recoverPatienceByFood();
    void onProvideFood();
    void setPosition(engine::Vec3 position);
    void walkTo(engine::Vec3 target);
    void walk(float dt);
    void endPudding();
    void invalidateHint();
    bool isPatienceRunning() const;
    int topStage() const { return int(_patienceStageList.size()); }

    GameStateMachine gameStateMachine;
    CustomerMan* _man = nullptr;
    std::shared_ptr<const CustomerConfig> _config;
    std::shared_ptr<const CustomerCommonConfig> _commonConfig;
    ObjectRef viewObject_;
    CustomerDisplay* _view = &CustomerDisplay::none;  // a component of `viewObject_`

    std::vector<int> _toPayFoodList;
    int _foodFlyCount = 0;
    std::vector<float> _patienceStageList;
    int _curPatienceStage = 0;
    float _angryFactor = 0, _reducePatienceSpeed = 0, _originalReducePatienceSpeed = 0;
    bool _isInPuddingEffect = false, _changeOrderFrameToNormal = true;
    std::optional<float> _puddingTimeOutAction;  // seconds left

    ObjectRef _takeoutPos, _posEntryExit;
    bool isChooseTakeoutPos = false;  // first or last of a level: comes from the nearer side
    WalkSpeeds _speedData;
    float _customerWalkSpeed = 0, _walkTime = 0, _enterWaitingTime = 0, _waitTime = 0, _hideOrderDelay = 0;
    engine::Vec3 position_, walkTarget_;
};

}
