#pragma once
#include "game/config/item_types.h"
#include "game/config/level_config.h"
#include "game/foundation/once.h"
#include "game/state/events/timer.h"

namespace PopupWindow {
class PopupWindowBase;
}
namespace TSLibraryVestaDynamicTexture {
class DynamicTextureHolder;
}

namespace zr {

class BoostFlyingEffectController;
class CCActionInterval;
class CookingComboController;
class Customer;
class GameFSM;
struct CInputEvent;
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
    ObjectRef ui_comboIcon;  ///< stands in their place in both kinds of combo level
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
    void onFocus(bool gained) override;  ///< holds the clock, also before play, when the page announces nothing
    void onDestroy() override;

private:
    ELevelPassType passType() const { return ELevelPassType(levelCfg->levelPassType); }
    void show() { object()->setActive(true); }
    void hide() { object()->setActive(false); }
    void subscribe();
    void refreshLevelType();
    void refreshLevelPassType();
    void refreshLevelFailType();
    void hideTargetItems();
    void beginPlay(const Callback& cb);
    void setTimeUpNotice();
    void rearmEndNotice();

    // cooking_task_score.cpp
    void resetScore();
    void showScore();
    void onScoreProgressDone();
    void flyCopy(const ObjectRef& model, engine::Vec3 start, float scale, const std::shared_ptr<CCActionInterval>& path,
                 Callback landed);
    void onLevelPassCountChanged(const CInputEvent& event);
    void onComboChanged(const CInputEvent& event);
    void setUpCollection();
    void showCollected(int count);
    void onOrderCheckouted(const CInputEvent& event);
    void onFoodProvided(const CInputEvent& event);
    void collect(const CInputEvent& event, CommonCollectionTarget item);

    // cooking_task_pause.cpp
    void resumeClock();        // later, when a popup holds the level or the focus is away
    void holdClockIfWanted();  // somebody else has resumed it, or a popup came by itself: a late purchase is paid
    void holdClockFor(PopupWindow::PopupWindowBase& popup);  // until it has closed
    bool isInPlay() const;                                   // no popup is open, and the level is not being decided
    bool isPausePopupOpen() const { return !ui_pauseRoot->activeSelf(); }
    bool mayPause() const;
    void setUpPauseButton();
    void onBackKey();
    void onFocusChanged(bool isBack);
    void onResume();
    void reportQuit();

    // cooking_task_boosts.cpp
    void setUpBoosts();
    void onInGameUseBoosts(const Boosts& inUse);
    // `cb` comes when the last new icon has landed, `cb2` at once when none is new.
    void _showMoreBoostIcons(const Boosts& boostsInUse, const Boosts& boostsInLimitedEffect, Callback cb, Callback cb2);
    bool _isBoostIconExist(BoostType kind) const;
    void _playBoostFlyAni(const ObjectRef& icon, int index, Callback callback);
    void _updateBoostIcons();
    void dropBoostIcons(const std::function<bool(BoostFlyingEffectController&)>& isOver);
    void onPuddingAnnounced() { onWholeDiamondFoodClicked(nullptr); }
    void showPudding(const ObjectRef& button);
    void offerPudding();

    std::shared_ptr<LevelConfig> levelCfg;
    LevelDataMan* levelDataMan = nullptr;  // lives as long as `fsm`
    std::shared_ptr<GameFSM> fsm;
    Ref<engine::Text> lblLevelEndConditionValue;
    std::vector<engine::Vec3> _boostEndPosList;
    Boosts lentBoosts_;  // still working; a pause can take their icons away before they run out
    std::vector<ObjectRef> flyingIcons_;
    ObjectRef holdingPopup_;  // the level waits until it has closed
    engine::Tween fillTween_;
    float ftePoint = 0;  // points that arrived during a tutorial step
    bool started = false, _hasTimeout = false, diamondEffectRunning = false;
    bool audioPlayed = false;  // the end notice was shown
    bool isPlayCounDown = false, isPlayEndLightParticle = false;
    bool isFocusAway_ = false, pausedByFocus_ = false;
};

}
