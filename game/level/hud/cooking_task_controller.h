#pragma once
#include "game/prelude.h"
#include "game/state/events/timer.h"
#include "game/state/item_types.h"

namespace TSLibraryVestaDynamicTexture {
class DynamicTextureHolder;
}

namespace zr {

class BoostFlyingEffectController;
class CookingComboController;
class Customer;
class GameFSM;
class LevelConfig;
class LevelDataMan;
class TimeupPanelController;
enum class CommonCollectionTarget;

/// The score as the bar shows it, which trails the level's own by the flights and the bar's animation.
struct CookingUIData {
    bool bInAnimation = false;
    float deltaToAdd = 0;  ///< arrived during the animation; added in one step after it
    float totalPoint = 0;
};

/// The top bar of a running level: target and score, what is left of time or guests, fail rules, pause button and
/// boosts. It turns the level's announcements into displays and flying icons, and it stops and restarts the level
/// clock around the target popup, the pause popup and the boosts' flights.
class CookingTaskController : public engine::Component, public UpdateHandler {
public:
    using Boosts = std::vector<BoostType>;

    // The level
    void init(std::shared_ptr<LevelConfig> levelCfg, LevelDataMan* levelDataMan, std::shared_ptr<GameFSM> fsm);
    void reset();                       ///< before a replay
    void showTargetPanel(Callback cb);  ///< the start sequence; `cb` comes when the clock runs
    void start();
    void update(double elpasedTime, double dtMs) override;

    // Score and counters
    void onPointChange(float delta);
    void setScoreProgress(float progress, Callback cb, bool hasAnim);
    void showCommonCollectionAnimation(int delta, const Ref<Customer>& customer,
                                       CommonCollectionTarget collectionTarget);
    void refreshEndCondition();
    void hideTimesUpOrCloseTime();

    // Pause
    void onPauseClick();

    // Boosts
    void calculateBoostPos();
    void showBoostIcon();
    void refreshBoost();
    void recordUseBoosts(const Boosts& boosts);
    void onWholeDiamondFoodClicked(const ObjectRef& button);  ///< the pudding: all guests; `button` may be none
    void onSingleFoodClicked();                               ///< the cupcake: the most impatient guest
    /// Flies a bought extension, `ADD_TIME` or `ADD_CUSTOMER`, to the counter.
    void showMoreTimeAnimation(BoostType boostType, Callback cb);

    // Lets a guide point at the counter while a popup is open
    void SetTopbarUISortlayer(const std::string& sortlayerName);
    void ResetTopbarUISortlayer() { SetTopbarUISortlayer("GameUI"); }

    CookingUIData uiData;
    std::vector<Ref<BoostFlyingEffectController>> boostIconList;  ///< in the order of their slots
    int commonCollectCount = 0;

    // Template: target. The three icons are also the models of their flying copies, which all land on the coin.
    Ref<engine::Text> ui_scores;
    Ref<engine::Image> ui_progress;
    ObjectRef ndTargetIcon, ui_dishFly, ui_coinFly, ui_likeFly;
    // Limit, fail rules, pause. `ui_pauseRoot` is hidden exactly while the pause popup is open.
    ObjectRef ccb_time, sprTimeLimit, sprGuestCount;
    ObjectRef ndFailConditions, ndLevelFailConditionAngry, ndLevelFailConditionDrop, ndLevelFailConditionBurn;
    ObjectRef ui_pauseRoot, pauseBtn;
    Ref<TimeupPanelController> ui_timeupNode;
    Ref<CookingComboController> ndCombo;
    Ref<engine::Canvas> topCenter;
    // The counter of a collection activity
    ObjectRef ndCommonCollection;
    Ref<engine::Text> lblCommonCollected;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> spCommonCollectionIcon;
    // Boosts. "Whole" is the pudding, "Single" the cupcake.
    ObjectRef boostContainer, boostStartPos, flyMoreTime, flyAddCustomer;
    ObjectRef ndWholeDiamond, ndWholeAdd, ndWholeNum, ndSingleDiamond;
    Ref<engine::Text> lbDiamondWholeFood, lbDiamondSingleFood;
    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;
    void onFirstFrame() override;
    void onDestroy() override;

private:
    std::shared_ptr<LevelConfig> levelCfg;
    LevelDataMan* levelDataMan = nullptr;  // lives as long as `fsm`
    std::shared_ptr<GameFSM> fsm;
};

}
