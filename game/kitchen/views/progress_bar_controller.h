#pragma once
#include "game/prelude.h"
#include "game/state/events/timer.h"

namespace zr {

class CookAreaComponent;
class MapCookContent;

/// The bar of a cooker. It fills while the food cooks, then counts towards burning and warns before the end; under
/// super cook a sign stands in place of the second count. It keeps its own time, by the level's clock.
class ProgressBarController : public engine::Component, public UpdateHandler {
public:
    static constexpr const char* kTemplate = "Prefabs/cook_progress_1.prefab";
    static constexpr double NOT_BURN_TIME = 9'999'000;  ///< milliseconds that super cook gives a done food

    Ref<engine::Image> progressCook, progressBurn, progressClean;
    ObjectRef ndCook, ndBurn, ndClean, ndSuper;

    static Ref<ProgressBarController> create(const ObjectRef& parent);  ///< hidden until its cooker starts

    void onCookingPhaseUpdate(CookAreaComponent& component);
    void onSetPhaseProgress(CookAreaComponent& component, int phaseId, float progress);
    void onResetScorchPhase(CookAreaComponent& component);
    void onResetFoodDonePhase(CookAreaComponent& component) { onResetScorchPhase(component); }
    void onResetScorchPhaseDuration(CookAreaComponent& component);
    void update(double elpasedTime, double dtMs) override;
    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;
    void onDestroy() override;

private:
    void resetByPhases(const CookAreaComponent& component);
    void showDone();
    void hideParts();
    void warn();
    void endWarning();

    double duration0 = 0;  // milliseconds of cooking
    double duration1 = 0;  // milliseconds from done to burnt; −1: it never burns
    double startTime = 0;
    Ref<MapCookContent> cookContent;
    bool _playingBurnEffect = false;
    ObjectRef burnprogress_tip;
};

}
