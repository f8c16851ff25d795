#pragma once
#include "game/prelude.h"
#include "game/state/events/timer.h"

namespace zr {

class GameFSM;
struct CInputEvent;

/// The combo meter of the top bar: one mark for each stage, and a fill that runs out with the combo. Its countdown is
/// for display only; the customer manager times the combo itself.
class CookingComboController : public engine::Component, public UpdateHandler {
public:
    void init(const std::shared_ptr<GameFSM>& fsm);
    void reset();
    void setInCombo(bool inCombo);
    void update(double elapsed, double dt) override;

    bool isInCombo = false;

    // Template. The marks are found by name: "spCombo1", "spCombo2" …
    std::string spProgress = "mainui_combo_countdown1.png";
    ObjectRef spProgressBg;
    Ref<engine::Image> progressTimeout;
    Ref<engine::Text> comboLabel;
    FIELDS_OF(engine::Component, spProgress, spProgressBg, progressTimeout, comboLabel)

protected:
    void onAwake() override;
    void onDestroy() override;

private:
    void onComboChanged(const CInputEvent& event);
    void onComboPaused() { pauseCountdown(0.4f); }
    void onComboPausedNoSlow() { pauseCountdown(1); }
    void onComboResumed();
    void onComboDelay(bool isWorking);
    void refreshLabel();
    void pauseCountdown(float speed);
    void showStage(int stage);
    void showFill(double factor);

    std::shared_ptr<GameFSM> fsm;
    std::vector<ObjectRef> comboSprites;
    double _comboTime = 0, timeout = 0;  // milliseconds
    int _curCombo = 0;
    float _ratioDelay = 1;  // how much longer the combo-delay boost lets a stage last
    float slowFactor = 1;
    bool paused = false;  // by a tutorial
    bool _useComboDelay = false;
};

}
