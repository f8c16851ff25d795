// The top bar: its life, the start of a level and the counter. Score, pause and boosts have files of their own.
#include "game/level/hud/cooking_task_controller.h"

#include "engine/ui/input.h"
#include "game/activities/activity_man.h"
#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/util/data_manager.h"
#include "game/foundation/util/game_util.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_combo_controller.h"
#include "game/level/hud/popup_level_target.h"
#include "game/level/hud/timeup_panel_controller.h"
#include "game/level/states/game_fsm.h"
#include "game/shell/application_scene.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/coin_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

namespace {
// Whole seconds, compared after truncation, so 10.9 seconds left already count as 10 and turn the
// number to the countdown colour.
constexpr int kCountdownSeconds = 10;
// Compared with the untruncated remaining time, so the notice of a timed level comes up shortly
// before the clock runs out, not at zero.
constexpr float kTimeUpNoticeSeconds = 3;
constexpr engine::Color kCountdownColor = engine::Color::bytes(255, 138, 112);
}

void CookingTaskController::fields(engine::Fields& f) {
    engine::Component::fields(f);
    // Members bound through this helper are marked Required and are used elsewhere without a null
    // test. The four bound directly at the end carry no such mark, so code that touches them has
    // to test them first, as SetTopbarUISortlayer() does.
    auto need = [&](const char* name, auto& member) { f(name, member, engine::Required); };
    need("ui_scores", ui_scores);
    need("ui_progress", ui_progress);
    need("ndTargetIcon", ndTargetIcon);
    need("ui_dishFly", ui_dishFly);
    need("ui_coinFly", ui_coinFly);
    need("ui_likeFly", ui_likeFly);
    need("ui_comboIcon", ui_comboIcon);
    need("ccb_time", ccb_time);
    need("sprTimeLimit", sprTimeLimit);
    need("sprGuestCount", sprGuestCount);
    need("ndFailConditions", ndFailConditions);
    need("ndLevelFailConditionAngry", ndLevelFailConditionAngry);
    need("ndLevelFailConditionDrop", ndLevelFailConditionDrop);
    need("ndLevelFailConditionBurn", ndLevelFailConditionBurn);
    need("ui_pauseRoot", ui_pauseRoot);
    need("pauseBtn", pauseBtn);
    need("ui_timeupNode", ui_timeupNode);
    need("ndCombo", ndCombo);
    need("boostContainer", boostContainer);
    need("boostStartPos", boostStartPos);
    need("flyMoreTime", flyMoreTime);
    need("flyAddCustomer", flyAddCustomer);
    need("ndWholeDiamond", ndWholeDiamond);
    need("ndWholeAdd", ndWholeAdd);
    need("ndWholeNum", ndWholeNum);
    need("ndSingleDiamond", ndSingleDiamond);
    need("lbDiamondWholeFood", lbDiamondWholeFood);
    need("lbDiamondSingleFood", lbDiamondSingleFood);
    f("topCenter", topCenter)("ndCommonCollection", ndCommonCollection);
    f("lblCommonCollected", lblCommonCollected)("spCommonCollectionIcon", spCommonCollectionIcon);
}

// Life

void CookingTaskController::onAwake() {
    setUpBoosts();
    Timer::getInstance()->addUpdateHandler(this);
    // Has to come before hide(): the bar is shown again by the SHOW_COOKINGTASK handler registered
    // here.
    subscribe();
    // The lambda holds a bare this, so the delayed call is tied to the bar as its owner.
    GameUtil::DelayCall(0.5f, [this] { setUpCollection(); }).owner(this);
    setUpPauseButton();
    hide();
}

void CookingTaskController::subscribe() {
    using Self = CookingTaskController;
    // LEVEL_BEGIN leads to start(), which onFirstFrame() also calls, so start() must bear being
    // run more than once.
    zr::subscribe({on<SHOW_COOKINGTASK>(this, &Self::show), on<HIDE_COOKINGTASK>(this, &Self::hide),
                   on<LEVEL_BEGIN>(this, &Self::start), on<LEVEL_EXTRA_START>(this, &Self::rearmEndNotice),
                   on<LEVEL_PASS_COUNT_CHANGE>(this, &Self::onLevelPassCountChanged),
                   on<COMBO_CHANGED>(this, &Self::onComboChanged), on<ORDER_CHECKOUTED>(this, &Self::onOrderCheckouted),
                   on<FOOD_PROVIDED>(this, &Self::onFoodProvided), on<REFRESH_BOOST>(this, &Self::refreshBoost),
                   on<IN_GAME_USE_BOOSTS>(this, &Self::onInGameUseBoosts),
                   on<WholeDiamondFoodClicked>(this, &Self::onPuddingAnnounced),
                   on<EVENT_HIDE>(this, &Self::onFocusChanged), on<AFTER_TRIGGER_BACK_EVENT>(this, &Self::onBackKey)});
}

void CookingTaskController::onFirstFrame() {
    DataManagerShortcuts::SaveCurrentLocalScale(ndWholeDiamond);
    object()->rect()->setSizeDelta({});
    // Does nothing while levelCfg is null, so the first frame may come before init().
    setTimeUpNotice();
    setScoreProgress(0, /*cb=*/{}, /*hasAnim=*/false);
    start();
}

void CookingTaskController::onDestroy() {
    // The timer may already be gone at shutdown, hence the null test.
    if (const auto clock = Timer::getInstance()) clock->removeUpdateHandler(this);
    // Gives up the bar's share of the state machine. levelDataMan lives no longer than that, so it
    // must not be used from here on.
    fsm = nullptr;
}

void CookingTaskController::SetTopbarUISortlayer(const std::string& sortlayerName) {
    if (topCenter) topCenter->setSortingLayer(sortlayerName);
}

// The start of a level

void CookingTaskController::init(std::shared_ptr<LevelConfig> level, LevelDataMan* score,
                                 std::shared_ptr<GameFSM> machine) {
    // The order matters. reset() reads levelCfg and picks the label that refreshEndCondition()
    // writes to, and refreshEndCondition() dereferences fsm without a test. hideTargetItems()
    // follows reset() because refreshLevelType() has just switched a counter on.
    levelCfg = std::move(level);
    levelDataMan = score;
    fsm = std::move(machine);
    ndCombo->init(fsm);
    reset();
    hideTargetItems();
    refreshEndCondition();
}

void CookingTaskController::reset() {
    isPlayCounDown = pausedByFocus_ = false;
    ui_pauseRoot->setActive(true);
    resetScore();
    refreshLevelType();
    refreshLevelPassType();
    refreshLevelFailType();
    rearmEndNotice();
    ndCombo->reset();
    // A predicate that is true for every icon empties the whole list.
    dropBoostIcons([](const auto&) { return true; });
}

void CookingTaskController::start() {
    // Points held back during a tutorial step keep the bar where it is; it goes back to zero only
    // when none are waiting.
    if (ftePoint == 0) {
        isPlayEndLightParticle = false;
        setScoreProgress(0, /*cb=*/{}, /*hasAnim=*/true);
    }
    refreshBoost();
    // update() stays idle until both this flag and fsm are set.
    started = true;
}

void CookingTaskController::refreshLevelType() {
    // A timeout of 90 shows the time counter; 0 or less shows the guest counter instead.
    _hasTimeout = levelCfg->timeout > 0;
    sprTimeLimit->setActive(_hasTimeout);
    sprGuestCount->setActive(!_hasTimeout);
    // Each counter has its own text under a node named "num", so the label has to be looked up
    // again whenever the kind of level may have changed. Both templates must contain that node.
    lblLevelEndConditionValue = (_hasTimeout ? sprTimeLimit : sprGuestCount)->findDeep("num")->get<engine::Text>();
}

void CookingTaskController::refreshLevelPassType() {
    const ELevelPassType type = passType();
    ui_coinFly->setActive(type == ELevelPassType::Coin);
    ui_dishFly->setActive(type == ELevelPassType::Dish);
    ui_likeFly->setActive(type == ELevelPassType::Happy);
    ui_comboIcon->setActive(type == ELevelPassType::Combo || type == ELevelPassType::ComboCount);
    // Only the coin has a picture that depends on the map; the other icons keep what the template
    // gives them.
    if (type != ELevelPassType::Coin) return;
    // A level that borrows its food from another map shows that map's coin too.
    const std::string& map = levelCfg->useReferenceMapFood() ? levelCfg->originMapId : levelCfg->mapId;
    const TargetPicture coin = CoinMan::getInstance()->getCommonSpriteFrameByMap(map);
    // With no picture name the template's coin stays.
    if (coin.second.empty()) return;
    engine::logError("refreshLevelPassType:setSpriteFrame:ui_coinFly:", coin.second);
    showPicture(ui_coinFly, coin);
}

void CookingTaskController::refreshLevelFailType() {
    // With multipleFail set, none of the three icons appears, even when the level has such rules.
    auto has = [&](ELevelFailedType rule) { return !levelCfg->multipleFail && levelCfg->hasLevelFailType(rule); };
    ndLevelFailConditionAngry->setActive(has(ELevelFailedType::Leave));
    ndLevelFailConditionDrop->setActive(has(ELevelFailedType::Drop));
    ndLevelFailConditionBurn->setActive(has(ELevelFailedType::Burnt));
}

void CookingTaskController::hideTargetItems() {
    ui_scores->object()->parent()->setActive(false);  // with its bar, which would be an empty box
    for (const ObjectRef& item : {ndTargetIcon, ndFailConditions, sprTimeLimit, sprGuestCount}) item->setActive(false);
}

void CookingTaskController::showTargetPanel(Callback cb) {
    dispatch<SHOW_COOKINGTASK>();
    engine::input().multiTouch = true;
    // Focus may have been lost before this point, so the flag is taken from the application's
    // present state instead of waiting for the next change.
    isFocusAway_ = !*ApplicationScene::hasFocus;
    // The end of the start sequence. cb travels inside play through the target popup and the
    // streak effect, whichever of them takes place.
    const Once<> play(this, [this, cb = std::move(cb)] { beginPlay(cb); });
    const Once<> afterTarget(this, [this, play] {
        calculateBoostPos();
        const auto streak = ActivityMan::getInstance()->getActivity<BoostsWinActivity>(ActivityId::BOOSTS_WIN);
        // Without the streak activity play begins at once; with it, play is handed over and begins
        // when the effect calls it.
        if (!streak) return play();
        streak->showLevelEffect(play);
    });
    // Until the unlocking level has been passed there is no target popup, and the sequence goes
    // straight to the boosts.
    if (!LevelHelper::isLevelPass(engine::toText(GlobalConfig::levelTargetAnimUnlockLevel))) return afterTarget();

    // The clock stands still behind the popup; beginPlay() asks for it to run again.
    Timer::getInstance()->pause();
    hideTargetItems();
    const ObjectRef board =
        GameUtil::InstantiateDump("Prefabs/PopupWindows/PopupLevelTarget.prefab", engine::find("PopupUI"));
    if (!board) return;
    const auto popup = board->get<PopupLevelTarget>();
    popup->initWith(levelCfg,
                    {sprGuestCount->position(), ui_dishFly->position(), ndLevelFailConditionAngry->position()});
    // From here the popup drives the sequence: boosts and play follow when it calls MoveAction.
    popup->MoveAction = afterTarget;
}

void CookingTaskController::beginPlay(const Callback& cb) {
    // Undoes hideTargetItems(). The two counters are left to refreshLevelType(), which shows just
    // the one that fits the level.
    ui_scores->object()->parent()->setActive(true);
    ndTargetIcon->setActive(true);
    ndFailConditions->setActive(true);
    refreshLevelType();
    // This may leave the clock held, for a popup or for lost focus; the boost icons and cb follow
    // all the same.
    resumeClock();
    showBoostIcon();
    if (cb) cb();
}

// What is left of time or customers

void CookingTaskController::update(double, double) {
    if (!started || !fsm) return;
    holdClockIfWanted();
    refreshEndCondition();
    _updateBoostIcons();

    const CustomerMan& customers = *fsm->customerMan;
    const bool isTimed = customers.hasTimeLimit();
    // A timed level is ending at 3 seconds or less, a guest level once no guest remains.
    const bool isEnding =
        isTimed ? customers.getRemainTime() <= kTimeUpNoticeSeconds : customers.getRemainCustomerCount() <= 0;
    // The exchange runs only when the level is ending. The first such update gets false and goes
    // on to show the notice; later ones get true and return, until rearmEndNotice() clears the
    // flag.
    if (!isEnding || std::exchange(audioPlayed, true)) return;
    // init() does not set this text, so it is brought in line with the current level just before
    // it is shown.
    setTimeUpNotice();
    ui_timeupNode->popupPanel();
    ui_timeupNode->hidePanel(isTimed ? 2.5f : 2);
}

void CookingTaskController::refreshEndCondition() {
    const CustomerMan& customers = *fsm->customerMan;
    if (!customers.hasTimeLimit())
        return lblLevelEndConditionValue->setText(engine::toText(customers.getDisplayRemainCustomerCount()));

    // Truncated and kept from going negative: 10.9 gives 10, 0.4 gives 0 and -0.2 gives 0.
    const int seconds = std::max(0, int(customers.getRemainTime()));
    lblLevelEndConditionValue->setText(engine::toText(seconds));
    // The default colour is set as well, so the number changes back when extra time lifts it above
    // ten.
    lblLevelEndConditionValue->setColor(seconds <= kCountdownSeconds ? kCountdownColor : engine::Color());
    // Sends one sound event per change. At 10 the flag is false while time is left, so the
    // countdown starts; at 9 both are true and nothing is sent; at 0 they differ again and the
    // stop event goes out; further updates at 0 return here.
    if (seconds > kCountdownSeconds || isPlayCounDown == (seconds > 0)) return;
    isPlayCounDown = seconds > 0;
    SoundManager::ExecuteEvent(isPlayCounDown ? "P000Cooking_CountDown" : "P000Cooking_CountDown_Stop");
}

void CookingTaskController::setTimeUpNotice() {
    // The wording follows _hasTimeout, so refreshLevelType() must have run for this level.
    if (levelCfg)
        ui_timeupNode->setEndHint(
            GameUtil::GetLocalText(_hasTimeout ? "UI_cookingtask_time_up" : "UI_cookingtask_closed"));
}

void CookingTaskController::rearmEndNotice() {
    // Extra time or guests take the level away from its end, so the notice must be able to appear
    // a second time.
    audioPlayed = false;
    hideTimesUpOrCloseTime();
}

// Clears the panel only. audioPlayed stays set, so the notice does not come up again through this
// call alone.
void CookingTaskController::hideTimesUpOrCloseTime() { ui_timeupNode->resetPanel(); }

}
