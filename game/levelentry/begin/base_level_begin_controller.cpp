/*
 * Runs the popup shown around the start of a level. Waking builds the boost buttons and the target
 * panel at their anchors, and `initWithLevelConfig` then fills them with the level. A tap on a
 * boost passes through `selectBoost`, which explains a locked boost, offers a missing one for sale
 * or toggles the choice in `BoostsMan`. `onStart` then starts the level or restarts the running
 * one. Two separate tips, one for locked boosts and one for target icons, each keep their own
 * tween so that a new tip can replace the old.
 */
#include "game/levelentry/begin/base_level_begin_controller.h"

#include "engine/app/app.h"
#include "game/activities/shared/activity_tags.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/levelentry/begin/boost_controller.h"
#include "game/levelentry/begin/font_moving_tips_controller.h"
#include "game/levelentry/begin/level_begin_target_controller.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/monetisation/store/buy_boost_tip.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using GameUtil::GetLocalText;

namespace {

using Base = BaseLevelBeginController;
// Shares its index with `kBoostRow`: `INSTANT_COOK` is at 2 there, and so is `ndInstantCook` here.
// Reorder both together, or buttons will stand for the wrong boosts.
constexpr std::array kButtons{&Base::ndSuperCook, &Base::ndDoubleProfit, &Base::ndInstantCook, &Base::ndAutoServe,
                              &Base::ndCombo};  // in the order of the row

// Null means that the type has no tip, and the click handlers then show nothing.
const char* tipKeyOf(ELevelPassType type) {
    switch (type) {
        case ELevelPassType::Coin: return "UI_target_goal_coins";
        case ELevelPassType::Dish: return "UI_target_goal_dish";
        case ELevelPassType::Happy: return "UI_target_goal_happy";
        case ELevelPassType::Combo: return "UI_target_goal_combo";
        case ELevelPassType::ComboCount: return "UI_target_goal_combo_count";
    }
    return nullptr;
}

const char* tipKeyOf(ELevelFailedType type) {
    switch (type) {
        case ELevelFailedType::Drop: return "UI_target_goal_no_throw_away";
        case ELevelFailedType::Burnt: return "UI_target_goal_no_burn";
        case ELevelFailedType::Leave: return "UI_target_goal_no_customer_leave";
        default: return nullptr;
    }
}

}

void BaseLevelBeginController::fields(engine::Fields& f) {
    PopupWidnowWithBgParticle::fields(f);
    f("mBoostRefPos", mBoostRefPos)("_unlocktip", _unlocktip)("conditionTip", conditionTip);
    f("LevelBeginTarget_pos", LevelBeginTarget_pos)("activityTarget_pos", activityTarget_pos);
}

// Life

void BaseLevelBeginController::onAwake() {
    subscribe({on<UPGRADE_FINISH>(this, &BaseLevelBeginController::refreshUpgradeIcon),
               on<BOOST_ADDED>(this, &BaseLevelBeginController::onBoostAdded)});
    // Paired with `cleanCacheUnlimitedBoosts` in `onDestroy`.
    BoostsMan::getInstance()->cacheUnlimitedBoosts();
    // Has to come before `playBoostEntrances`, which copies the button references when it builds
    // its timeline.
    buildBoostRow();
    // A template without this anchor gets no target panel; the controller then stays null and is
    // skipped in `initWithLevelConfig`.
    if (LevelBeginTarget_pos) {
        const ObjectRef panel = GameUtil::InstantiateDump("Prefabs/LevelBeginTarget.prefab", LevelBeginTarget_pos);
        panel->setLocalPosition({});
        levelBeginTargetController = panel->get<LevelBeginTargetController>();
    }
    refreshUpgradeIcon();
    dispatch<LEVEL_BEGIN_ENTER>();
    playBoostEntrances();
}

void BaseLevelBeginController::onDestroy() {
    PopupWidnowWithBgParticle::onDestroy();
    // When the application quits, the managers are no longer called.
    if (engine::isQuitting()) return;
    const auto boosts = BoostsMan::getInstance();
    boosts->cleanCacheUnlimitedBoosts();
    boosts->saveBoostLimitedEffect(levelId);
}

// Relies on `onAwake` having built the row and the panel: a button that is still null is passed
// over without a notice and gets no recommended state.
void BaseLevelBeginController::initWithLevelConfig(const std::shared_ptr<LevelConfig>& level, int index,
                                                   const std::shared_ptr<MapDataConfig>& map, bool restart,
                                                   std::function<void(bool)> onRestartAnswer,
                                                   const std::shared_ptr<GameFSM>& runningLevel) {
    levelId = level->levelId;
    levelConfig = level;
    mapDataConfig = map;
    levelIndex = index;
    bRestart = restart;
    callback = std::move(onRestartAnswer);
    // Held weakly, so the popup does not keep the running level alive.
    fsm = runningLevel;

    // The current map is set from the origin map of the level, while the map data is loaded for
    // `mapId`; the two may differ.
    IslandMan::getInstance()->setCurrentMap(level->originMapId);
    ConfigMan::getInstance()->loadMapDataConfig(level->mapId);
    IslandMan::getInstance()->setCurrentLevelConfig(level);
    if (levelBeginTargetController) levelBeginTargetController->initWith(this, level);
    for (const auto member : kButtons)
        if (const auto& button = this->*member)
            button->setRecommandedState(ELevelPassType(level->levelPassType), ELevelFailedType(level->levelFailType));
    if (const ObjectRef tag =
            GameUtil::InstantiateDump("CommonActivity/Prefabs/ActivityTagStart.prefab", activityTarget_pos))
        tag->get<ActivityTagStartController>()->init(levelId);
}

bool BaseLevelBeginController::onStart() {
    const auto game = GameMan::getInstance();
    if (bRestart) {
        BoostsMan::getInstance()->saveBoostLimitedEffect(levelId);  // the kitchen begins anew before this popup ends
        return game->restartLevel();
    }
    // Too little energy does not change the answer: this path returns true whether or not the
    // level is requested. False comes only from `restartLevel`.
    if (game->checkLevelEnergy(levelId)) game->requestStartLevel(levelId);
    return true;
}

void BaseLevelBeginController::onUpgrade() { GameMan::getInstance()->requestUpgradeScene(levelConfig->mapId); }

bool BaseLevelBeginController::openMarketAfterLoss(const std::string& mapId, Callback toMainPage) {
    const auto market = GameMan::getInstance()->requestUpgradeScene(mapId);
    // Without a market nothing is registered, and `toMainPage` is never called.
    if (!market) return false;
    market->RegisterClose([market, toMainPage = std::move(toMainPage)] {
        const auto world = GameWorld::getInstance();
        // Evaluated when the market closes, not when it opens. The flags and the reason are set
        // before `toMainPage` so that they are in place when the page switches.
        if (PBase::isKitchenPage() && market->CheckPopCoin()) world->backPopCoin = true;
        world->marketUIClosePopCoin = true;
        world->enterMainSceneReason = EnterMainSceneReason::upgrade;
        toMainPage();
    });
    return true;
}

// The state is tested at each tap, not when the button is bound, so one binding serves for the
// life of the popup.
void BaseLevelBeginController::bind(const ObjectRef& button, Callback action) {
    GameUtil::AddClickButtonEvent(button, [this, action = std::move(action)](auto&...) {
        if (isUndecided()) action();
    });
}

void BaseLevelBeginController::Hide(float delay, bool isHideMask, bool isPlaySound) {
    // Goes through the virtual `hides`, so a subclass that changes the closing changes it for both
    // ways. Call `hides` directly to keep the chosen boosts on the main page.
    hides(delay, isHideMask, isPlaySound);
    if (PBase::isMainPage()) BoostsMan::getInstance()->clearBoostInUse();
}

void BaseLevelBeginController::hides(float delay, bool isHideMask, bool isPlaySound) {
    // The base class is named explicitly. A plain `Hide` would come back to the override above,
    // and the two would call each other without end.
    PopupWidnowWithBgParticle::Hide(delay, isHideMask, isPlaySound);
}

void BaseLevelBeginController::reportTap(int button) const {
    BrightmoorHelper::Track(GameWorld::BMFuncPopup, {1, 1, enterReasonForBM, button});
}

// The boost row

void BaseLevelBeginController::buildBoostRow() {
    // Bounded by both lists: with three anchors only the first three boosts get a button, and the
    // others stay null. An empty anchor leaves a gap without shifting the rest.
    for (size_t i = 0; i < std::min(kBoostRow.size(), mBoostRefPos.size()); ++i) {
        if (!mBoostRefPos[i]) continue;
        const ObjectRef made = GameUtil::InstantiateDump("Prefabs/boost.prefab", mBoostRefPos[i]);
        made->setLocalPosition({});
        this->*kButtons[i] = made->get<BoostController>();
        (this->*kButtons[i])->init(kBoostRow[i], [this](BoostType type) { selectBoost(type); });
    }
}

// Starts the buttons one after another: the first after 0.1, the others 0.05 apart, so at 0.1,
// 0.15, 0.2, 0.25 and 0.3, with `AllBoostsAniFinish` at 1.1. A missing button still takes up its
// interval.
void BaseLevelBeginController::playBoostEntrances() {
    engine::Sequence timeline;
    for (const auto member : kButtons)
        timeline.interval(member == kButtons.front() ? 0.1 : 0.05).call([this, button = this->*member] {
            if (button) button->PlayStartAni(choosesUnlimitedBoosts());
        });
    timeline.interval(0.8).call([this] { AllBoostsAniFinish(); }).owner(this);
}

// Null for a type outside the row, and also for one whose anchor was missing, so callers have to
// check.
Ref<BoostController> BaseLevelBeginController::findBoostButton(BoostType type) const {
    const auto found = std::ranges::find(kBoostRow, type);
    return found == kBoostRow.end() ? nullptr : this->*kButtons[size_t(found - kBoostRow.begin())];
}

void BaseLevelBeginController::selectBoost(BoostType type) {
    if (!isUndecided()) return;
    // Reported before the checks below, so taps on locked or missing boosts are included.
    reportBoostTap();
    if (!BoostController::isAvailable(type)) return explainLockedBoost(type);
    if (!BoostsMan::getInstance()->checkCanUseBoost(type)) {
        // Remembered so that `onBoostAdded` can select the boost once the player has got it.
        boostToBuy = type;
        return onBuyBoost(type);
    }
    boostClicked(type);
    // The choice is already made at this point; a boost without a button merely lacks the refresh
    // and the bounce.
    if (const auto button = findBoostButton(type)) {
        button->refresh();
        GameUtil::PlayQAction(button->object(), qPath, 1.2f, 0.4f, true);
    }
}

void BaseLevelBeginController::boostClicked(BoostType type) {
    SoundManager::ExecuteEvent("Common_PropSelect");
    const auto boosts = BoostsMan::getInstance();
    // A second tap takes the choice back.
    boosts->setBoostInUse(type, !boosts->isBoostInUse(type));
}

void BaseLevelBeginController::onBuyBoost(BoostType type) {
    if (const auto offer = PopupWindow::PopupWindowFactory::Create<BuyBoostTip>())
        offer->Init(BoostsMan::getInstance()->getBoostConfig(type));
}

// Repeats the tap that led to the offer. If another boost was added and the wanted one still
// counts 0, the wish stays. `std::exchange` clears it before `selectBoost` runs, because that call
// may set it again; clearing it afterwards would wipe the new wish.
void BaseLevelBeginController::onBoostAdded() {
    if (boostToBuy != BoostType::None && BoostsMan::getInstance()->getBoostCount(boostToBuy) > 0)
        selectBoost(std::exchange(boostToBuy, BoostType::None));
}

void BaseLevelBeginController::explainLockedBoost(BoostType type) {
    const std::string opensAt =
        IslandMan::getInstance()->getDisplayId(BoostsMan::getInstance()->getBoostUnlockLevelWithType(type), false);
    // Templates without their own tip fall back on a floating one. The two texts use different
    // placeholders, "{1}" here and "{0}" below.
    if (!_unlocktip) {
        Util::addMoveTips(engine::replaceAll(GetLocalText("UI_unlocked_boosters_tips"), "{1}", opensAt), 1, {});
        return;
    }
    SoundManager::ExecuteEvent("Common_Button");
    PlayMoveTip(engine::replaceAll(GetLocalText("UI_upgrade_unlock_desc1"), "{0}", opensAt));
}

// Needs `_unlocktip`, which `explainLockedBoost` has checked.
void BaseLevelBeginController::PlayMoveTip(const std::string& text) {
    const ObjectRef tip = _unlocktip->object();
    // The old tween is stopped before the tip is put back at its starting place; otherwise it
    // would go on moving the tip, and its end would hide the new text.
    _seq.kill();
    tip->getInChildren<engine::Text>(true)->setText(text);
    tip->setLocalPosition(_tipOrifinalPos);
    tip->setActive(true);
    // Placed 15 above the popup's own sorting order, to be drawn over it.
    Extensions::SetUISorting(tip, _sortingOrder + 15, sortingName);
    _seq = riseAndStay(_unlocktip).owner(this).onComplete([this, tip] {
        tip->setActive(false);
        tip->setLocalPosition(_tipOrifinalPos);
    });
}

// Tips of the target panel

void BaseLevelBeginController::onPassTypeClicked(const ObjectRef& sender) {
    if (const char* key = tipKeyOf(ELevelPassType(levelConfig->levelPassType)))
        showTargetTips(sender, GetLocalText(key));
}

void BaseLevelBeginController::onFailTypeClicked(const ObjectRef& sender) {
    if (const char* key = tipKeyOf(ELevelFailedType(levelConfig->levelFailType)))
        showTargetTips(sender, GetLocalText(key));
}

void BaseLevelBeginController::onLimitClicked(const ObjectRef& sender) {
    // A level with a timeout below 1 has no time limit to explain.
    if (levelConfig->timeout >= 1) showTargetTips(sender, GetLocalText("UI_target_goal_times"));
}

void BaseLevelBeginController::onPassTypeCustomerClicked(const ObjectRef& sender, const std::string& text) {
    showTargetTips(sender, engine::replaceAll(GetLocalText("UI_LevelBegin_Cus"), "{0}", text));
}

void BaseLevelBeginController::onPassTypeTimeClicked(const ObjectRef& sender, const std::string& text) {
    showTargetTips(sender, engine::replaceAll(GetLocalText("UI_LevelBegin_Time"), "{0}", text));
}

// Serves all target icons with one bubble. Tapping the icon whose tip is showing closes it, and
// tapping another moves the bubble there with new text.
void BaseLevelBeginController::showTargetTips(const ObjectRef& go, const std::string& text) {
    const ObjectRef bubble = conditionTip->object();
    const auto hide = [this, bubble] {
        bubble->setActive(false);
        lasclick = nullptr;
    };
    // Stopped first, since the end of the old tween would hide the bubble that is about to be
    // shown.
    _boostSeq.kill();
    if (go == lasclick) return hide();
    lasclick = go;
    bubble->findDeep("text")->get<engine::Text>()->setText(text);
    bubble->setPosition(go->position() + engine::Vec3(0, 0.5f, 0));
    // Keeps only the height taken from the icon and centres the bubble sideways on its parent: a
    // local position of (120, 40, 3) becomes (0, 40, 0).
    bubble->setLocalPosition({0, bubble->localPosition().y, 0});
    bubble->setActive(true);
    // Running out also clears `lasclick`, so the next tap on the same icon shows the tip again
    // instead of closing it.
    _boostSeq = riseAndStay(conditionTip).owner(this).onComplete(hide);
}

}
