#pragma once
#include "game/kitchen/areas/basic_area_component.h"

namespace zr {

class Robot;
class RobotAction;
using RobotActions = std::vector<std::shared_ptr<RobotAction>>;

enum class FinishResult { NotFinish = -1, False = 0, True = 1 };
enum class ActionState { NotStart = 0, Started = 1, Finished = 2 };

struct TasksToWait {
    bool isDone = false, isCancel = false;
};
using TaskList = std::vector<std::shared_ptr<TasksToWait>>;

/// One step that a brain has planned. The robot starts it after its delay and steps it until it has a result.
class RobotAction {
public:
    virtual ~RobotAction() = default;
    virtual void start() {}
    virtual void forceFinish() {}
    virtual void update(double /*dt*/) {}

    void bind(Robot* owner) { robot = owner; }
    void setDebugInfomation(std::string text) { infomation = std::move(text); }
    bool isFinished() const { return result != FinishResult::NotFinish; }
    void finish(FinishResult how);

    double waitSeconds = 0;  ///< from its start to its end, when it waits for no task
    Ref<BasicAreaComponent> area;
    double taskTimeout = 0;
    TaskList tasksToWait;
    int foodId = 0;  ///< above 0: it prepares this food, side by side with other actions
    Ref<BasicAreaComponent> area2, area3;
    Callback finishCB;
    bool waiting = false;
    RobotActions failGroup;  ///< dropped when this one fails
    Robot* robot = nullptr;
    FinishResult result = FinishResult::NotFinish;
    ActionState status = ActionState::NotStart;
    double delay = 0;
    std::string infomation;

protected:
    void waitOut(double dt);
};

/// A tap on one component, or on the best of up to three.
class TriggerArea : public RobotAction {
public:
    explicit TriggerArea(BasicAreaComponent* component);
    static std::shared_ptr<TriggerArea> make(BasicAreaComponent* component, std::string debugText);
    void setExInfo(int food, BasicAreaComponent* second, BasicAreaComponent* third);

    void start() override;
    void forceFinish() override { finish(FinishResult::True); }
    void update(double dt) override { waitOut(dt); }
};

/// Throws a burnt food out of its cooker.
class ThrowFood : public RobotAction {
public:
    explicit ThrowFood(BasicAreaComponent* component);
    void start() override;
    void update(double dt) override { waitOut(dt); }
};

/// Keeps an order busy until a cooker has finished its food.
class WaitAction : public RobotAction {
public:
    WaitAction() { waiting = true; }
    void start() override;
    void update(double dt) override;
};

}
