#pragma once
#include "game/levelentry/begin/base_level_begin_controller.h"

namespace zr {

class BoostsWinTagController;
class LevelBeginStarsController;
enum class GuiderStep;

/// One look of the level-begin popup.
struct BeginFrame {
    ObjectRef frame, close;
    Ref<engine::Text> title;
    FIELDS(frame, title, close)

    void Active(bool on) const;
    void SetTitle(const std::string& text) const;
};

/// The last stop before a level: its target and stars, the choice of boosts, the way to the market, and Start.
///
///     if (auto popup = LevelBeginController::createAndPop(nullptr, false)) popup->initWithLevelConfig(level, 0, map);
class LevelBeginController : public BaseLevelBeginController {
public:
    static std::vector<const engine::TypeInfo*> mutuallyExclusiveList();
    /// None while one of the `mutuallyExclusiveList` is open. It opens under "PopupUI", whatever `parent` is.
    static Ref<LevelBeginController> createAndPop(const ObjectRef& parent, bool isAuto);

    void initWithLevelConfig(const std::shared_ptr<LevelConfig>& levelConfig, int levelIndex,
                             const std::shared_ptr<MapDataConfig>& mapDataConfig, bool bRestart = false,
                             std::function<void(bool)> callback = {},
                             const std::shared_ptr<GameFSM>& fsm = {}) override;
    void InitTime2UpgradeCloseUpgrade();  ///< the market closed: the hint stays while it still recommends something

    // Guides that point at a boost button
    void GuidBoost(GuiderStep step, BoostType type, int guideId);  ///< its lesson: only a tap on the button goes on
    void GuidBoost2(BoostType type);                               ///< advice after a failure: any tap closes it
    bool CheckFail2GuidPop();                                      ///< that advice is due; true once for each failure

    void EscapeEvent() override;
    void OnShowComplete() override;
    void Hide(float delay = kHideDelay, bool isHideMask = true, bool isPlaySound = true) override;

    bool isAutoOpen = false;  ///< opened by the game, not by the player
    ObjectRef close;          ///< of the frame in use

    BeginFrame normalFrame, pinkkFrame, blueFrame, purpleFrame;  ///< ordinary, reopened, activity and hard levels
    Ref<engine::Text> levelIdTxt;
    Ref<LevelBeginStarsController> _LevelBeginStarsController;
    Ref<BoostsWinTagController> boostsWinTagController;
    ObjectRef ndHardMark, UpgradeBtn, StartBtn, StartBtnTest, jumpBtn, time2upgrade, boostHelpBtn;
    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;
    void onFirstFrame() override;
    void AllBoostsAniFinish() override;
    bool choosesUnlimitedBoosts() const override { return true; }

private:
    std::array<const BeginFrame*, 4> frames() const { return {&normalFrame, &pinkkFrame, &blueFrame, &purpleFrame}; }
    void chooseFrame();
    void setUpUpgradeShortcut();
    bool hasRecommendedUpgrade() const;
    void showUpgradeHint();
    void adviseBoost();

    void ClickClose();
    void ClickUpgrade();
    void ClickStart();
    void enterLevel();
    void useChosenBoosts();
    void startAutoplay();
    void winAtOnce();
};

}
