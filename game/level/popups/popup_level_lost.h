#pragma once
#include "game/level/states/level_result.h"
#include "game/levelentry/begin/base_level_begin_controller.h"
#include "game/levelentry/begin/target_pictures.h"

namespace zr {

class ActivityTagFinishController;
class BoostsWinTagController;

/// Closes a lost level: shows what was missed and what was earned, and leads to a retry, the market or the map.
class PopupLevelLost : public BaseLevelBeginController {
public:
    static TargetPicture getPassSpriteFrame(ELevelPassType type);
    static TargetPicture getFailSpriteName(ELevelFailedType type);

    /// Before `Show`.
    void initWith(const LevelResult& result, const std::shared_ptr<LevelConfig>& levelConfig,
                  const std::shared_ptr<GameFSM>& fsm);
    Callback actionRetry;

    void EscapeEvent() override;
    void OnBeginShow() override;
    void OnShowComplete() override;
    void CleanOnDestroy() override;

    Ref<engine::Text> UpgradeText, RetryText, TittleText, LevelText, TargetText, awardText, rewardCoinsText,
        needScoreText, reasonText;
    ObjectRef CloseBut, UpgradeButton, Retry, retryPos, TittleIcon, FileImage, TaskImage, Target1, Target2, target1Pos,
        activityTarFinishPos;
    Ref<engine::Canvas> bubble;
    Ref<BoostsWinTagController> boostsWinTagController;
    void fields(engine::Fields& f) override;

protected:
    // In place of the base's: this popup has no boost row.
    void onAwake() override;
    void onDestroy() override { PopupWindowBase::onDestroy(); }

private:
    void Init();
    void showTargets();
    std::string reason(int missing) const;  // what the cook says
    void leave();
    void retry();
    void openMarket();

    LevelResult _result;
    std::shared_ptr<LevelConfig> _levelConfig;
    std::shared_ptr<GameFSM> _fsm;
    Ref<ActivityTagFinishController> activityTarFinish;
};

}
