#pragma once
#include <deque>
#include <optional>

#include "game/kitchen/views/pausing_display.h"
#include "game/state/events/timer.h"

namespace zr {

class AnimComponentConfig;
class BasicAreaComponent;
class MapSupplyArea;

/// One visit of a worker to a cooker.
struct AnimParam {
    engine::Vec3 pos;
    double cookTime = 0;  ///< seconds
    int areaId = 0, zorder = 0;
    bool halfAnim = false;
    double datatime = 0;  ///< real milliseconds at which it was asked for
};

enum class AnimStep { NONE, RUNNING, END };

/// On the art of a worker. The idle figure stands at home; the animated one goes to each cooker that starts, works
/// there and returns. Visits wait in a queue, and are made at half length when it grows.
class CookingAnimController : public PausingDisplay, public UpdateHandler {
public:
    static constexpr float MIN_RUNNING_TIME = 0.3f;  ///< seconds of work that no visit falls short of

    ObjectRef idleNode, animNode;
    Ref<engine::Skeleton> ani;
    AnimStep animStep = AnimStep::NONE;

    void init(BasicAreaComponent& component);
    void onShowAreaAnim(MapSupplyArea& area, float cookTime);
    void onStopAreaAnim(MapSupplyArea& area);
    void update(double elapsed, double dtMs) override;
    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;
    void onDestroy() override;
    Skeletons skeletons() const override;

private:
    float getAnimTime(int stage) const;
    bool playsShortForm() const;
    void showStartAnim();
    void showEndAnim();
    void goHome();
    void walkTo(engine::Vec3 place, Callback arrived);
    void onIncreaseZOrder();
    void onDecreaseZOrder();
    void onAnimEnd();

    std::shared_ptr<const AnimComponentConfig> config;
    std::deque<AnimParam> animQueue;
    std::optional<AnimParam> animParam;  // the visit that is made, or was made last
    double cookTime = 0;                 // seconds of work left
    float startTime = 0;                 // seconds since the visit began
    float endTime = 0;                   // seconds left of the end animation
    int lastZOrder = 0;
};

}
