#pragma once
#include "game/state/events/event_dispatcher.h"
#include "game/state/events/timer.h"

namespace zr {

class LevelStatisticsData;
class RobotController;
struct LevelResult;

/// How the first robot did in one level.
struct RobotResult {
    int levelId = 0;
    int allPoint = 0;    ///< coins
    int totalPoint = 0;  ///< in coin levels without combos and tips
    int comboPoint = 0, tipsPoint = 0;
    int serveDishCount = 0, serveCustomerCount = 0, likeCount = 0;
    double duration = 0;  ///< milliseconds
    std::shared_ptr<const LevelStatisticsData> levelStatistic;
    int clickCount = 0, clickCountPerCustomer = 0, clickCountPerDish = 0;
    std::map<int, int> combo_count;
};

/// Binds the first robot to each level, tells it what happens there, and keeps its results.
class RobotMan : public engine::Tracked, public UpdateHandler {
public:
    void init(std::shared_ptr<RobotController> controller) { robotController = std::move(controller); }
    void start();
    void stop() { unregisterEvents(); }
    void setActionDelay(float min, float max);  ///< seconds
    void onLevelBegin(const Ref<GameFSM>& fsm);
    void update(double elapsed, double dt) override;  ///< `dt` in seconds
    void registerEvents();
    void unregisterEvents();

    std::shared_ptr<RobotController> robotController;
    double currentBeginTick = 0;
    float actionDelayMin = 0, actionDelayMax = 0;
    std::vector<RobotResult> results;
    std::map<std::string, std::string> parameters;

private:
    Subscriptions listeners();
    void onCustomerBorn(const Ref<Customer>& customer);
    void onCustomerOrder(const Ref<Customer>& customer);
    void onCustomerLeave(const Ref<Customer>& customer);
    void onResultSettled(const CInputEvent& event);
    void onCookingPhaseUpdate(const Ref<CookAreaComponent>& cooker);
    void onLevelFinish(const LevelResult& levelResult, std::shared_ptr<const LevelStatisticsData> levelStatistic);
};

}
