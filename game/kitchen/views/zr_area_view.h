#pragma once
#include "game/kitchen/areas/area_display.h"
#include "game/kitchen/views/food_display_node.h"
#include "game/prelude.h"

namespace engine {
struct PointerEvent;
}

namespace zr {

class CookingPhasesController;
class ProgressBarController;

/// Shows one area of the board. It builds the art of the area's upgrade level where the kitchen's layout says, passes
/// what the rules tell on to the displays that the art carries, and turns a touch into a tap on the board.
class ZRAreaView : public AreaDisplay {
public:
    /// Seconds that a food flies from one area to the next. The rules are there at once, so it is short.
    static constexpr float kHandOverTime = 0.18f;

    explicit ZRAreaView(MapSupplyArea& area);
    static Ref<ZRAreaView> of(const MapSupplyArea& area);  ///< null on a board that is played unseen

    Ref<CookingPhasesController> controller;
    Ref<ProgressBarController> progressController;
    std::string name;  ///< the path of the art that is shown

    void init() override;
    void reset() override;  ///< builds anew when super cook came or went
    void dispose(bool clearobject) override;

    bool isHit(engine::Vec3 point) const override;
    engine::Vec3 getCenterPosition() const override;
    engine::Vec3 getFoodPosition() const override { return placeOfFood().position; }
    FoodPlace placeOfFood() const;             ///< that leaves next
    engine::Vec3 getAnimNodePosition() const;  ///< where a worker stands at this cooker
    ObjectRef getViewRect() const { return _node; }
    ObjectRef getViewRectWithProgress() const;  ///< the bar; null without one

    /// A tap at the event's position. Without an event it is at `go`, and throws food away at the first try.
    void onClickArea(const ObjectRef& go, const engine::PointerEvent* eventData, bool isNewGuideClick);
    void resetAreaNodeScale();

    void onCookingPhaseChange(CookAreaComponent& component, bool isThrow) override;
    void onSetPhaseProgress(CookAreaComponent& component, int phaseId, float progress) override;
    void onResetScorchPhase(CookAreaComponent& component) override;
    void onResetScorchPhaseDuration(CookAreaComponent& component) override;
    void onResetFoodDonePhase(CookAreaComponent& component) override;
    void onDishCountChange(DishAreaComponent& component) override;
    void onTrayFoodChange(TrayAreaComponent& component, bool isThrow) override;
    void onSpareFoodChange(SpareAreaComponent& component, bool isThrow) override;
    void playReceiveOutput(int foodId, engine::Vec3 startPosition) override;
    void playFoodMove(int foodId, engine::Vec3 startPosition) override;
    void onShowAreaAnim(MapSupplyArea& served, float cookTime) override;
    void onStopAreaAnim(MapSupplyArea& served) override;
    void playThrowSmoke(const std::string& particlePath) override;
    void playUnlockAnim() override;

private:
    template <class Display>
    Ref<Display> display() const {
        return _node ? _node->get<Display>() : nullptr;
    }
    std::string findAreaCCBByKey(const std::string& key) const;
    std::string _getCCBFileName() const;
    std::string layoutKey() const;
    void build();
    void initAreaNode();
    void initAreaComponent();
    void initProgressNode();
    void destroyObjects();
    ObjectRef _getContent() const;
    void playAreaQAction();
    void showChange(engine::Tween& landing, Callback show);

    Ref<MapSupplyArea> area;
    bool inited = false;
    ObjectRef _node;
    engine::Tween bounce_, cookerLanding_, trayLanding_;
    int64_t flightFrame_ = -1;  // in which a food set out for this area whose arrival is not told yet
};

}
