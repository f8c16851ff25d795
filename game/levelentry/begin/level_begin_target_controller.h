#pragma once
#include "game/prelude.h"

namespace zr {

class BaseLevelBeginController;
class LevelConfig;

/// What a level asks of the player: its goal, its time or customers, and its fail rule. A tap on an icon lets the popup
/// explain it.
class LevelBeginTargetController : public engine::Component {
public:
    void initWith(const Ref<BaseLevelBeginController>& container, const std::shared_ptr<LevelConfig>& levelConfig);
    void onPassTypeClicked(const ObjectRef& sender);
    void onFailTypeClicked(const ObjectRef& sender);
    void onLimitClicked(const ObjectRef& sender);

    ObjectRef spTime, spCustomer, spFailType, spPass;
    Ref<engine::Text> lbCount, lbTargetScore;
    FIELDS_OF(engine::Component, spTime, spCustomer, lbCount, spFailType, spPass, lbTargetScore)

private:
    void pointAtStar();
    void showLimit();
    void showGoal();
    void showFailRule();

    std::shared_ptr<LevelConfig> levelConfig;
    Ref<BaseLevelBeginController> container;
    bool isreopen = false;
};

}
