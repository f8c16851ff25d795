#pragma once
#include "game/levelentry/begin/base_level_begin_controller.h"

namespace zr {

/// The paused level: sound, music and throw mode, the boosts that are not in use yet, and the ways on and out. Boosts
/// that are chosen here are spent when the level goes on.
class PopupPause : public BaseLevelBeginController {
public:
    using BaseLevelBeginController::initWithLevelConfig;
    /// Before `Show`; the caller has paused the clock.
    void initWithLevelConfig(const std::shared_ptr<LevelConfig>& levelConfig, const std::shared_ptr<GameFSM>& fsm);
    Callback Action;      ///< resumes the level
    Callback ExitAction;  ///< the first step of leaving it

    void CheckBoost(const LevelConfig& level) const;  ///< spends the boosts that were chosen in this popup
    void EscapeEvent() override;

    Ref<engine::Text> CloseText, ExitText, DropText, TittleLevel;
    ObjectRef CloseBut, ExitButton, DropObj, DeleteButton, DeleteText, SoundBut, BGMBut;
    std::string DropModelPath, DeleteText1, DeleteText2;  ///< the atlas, and its pictures of two and of three taps
    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;
    void reportBoostTap() const override {}

private:
    void Init();
    void ButtonEvent();
    void lockBoostsInUse();
    void showDropMode();
    void openDropMode();
    void goOn();
    void askToLeave();

    std::shared_ptr<GameFSM> _fsm;
    std::shared_ptr<LevelConfig> _levelConfig;
    int DropMode = 2;
    std::vector<BoostType> preUsedBoosts;  // in use when the popup opened: paid for already
    bool isSUPER_COOKAlreadyUse = false;
};

}
