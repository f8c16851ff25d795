/*
 * Asks whether to quit the running level and carries out the answer. Both buttons and the back key
 * pass one gate, so a single answer counts. Staying calls `Action` and hides the popup; leaving
 * calls `ExitAction`, reports the quit and loads the main page after a short delay. The two
 * derived popups run the base step of the first frame and then add their own texts.
 */
#include "game/level/popups/popup_lost_power.h"

#include "game/activities/activity_man.h"
#include "game/activities/collection/collection2_activity.h"
#include "game/foundation/input/touch_binding.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/loading_scene.h"
#include "game/shell/p_base.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

void QuitConfirmation::onFirstFrame() {
    GameUtil::AddClickButtonEvent(CloseBut, [this](auto&...) { decline(); });
    GameUtil::AddClickButtonEvent(YesButton, [this](auto&...) { confirm(); });
    TitleLevel->setText(IslandMan::getInstance()->getLevelFullDisplayName(levelConfig.get()));
}

// The order of the two tests matters: a tap before the popup is fully shown stops at the first one
// and does not use up the answer. After that the first call finds `decided_` false and returns
// true, and the next finds it true and returns false.
bool QuitConfirmation::decide() { return _state == WindowState::ShowComplete && !std::exchange(decided_, true); }

void QuitConfirmation::decline() {
    if (!decide()) return;
    if (Action) Action();
    Hide();
}

void QuitConfirmation::confirm() {
    if (!decide()) return;
    if (ExitAction) ExitAction();
    DunlinTrackHelper::GetLevelResult(levelConfig.get(), "quit", nullptr);
    DunlinTrackHelper::LevelReSultUserSet(levelConfig.get(), "quit");
    // The page changes half a second later and the popup is not hidden here, so touches are shut
    // off for the time between.
    PBase::SetSceneTouchEnable(false);
    ++GameWorld::getInstance()->pauseExitCount;
    onQuitConfirmed();
    // The callback captures nothing of the popup, so it does not matter whether that still exists
    // by then.
    GameUtil::DelayCall(0.5f, [] { LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000)); });
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::pause;
}

void PopupLostPower::onFirstFrame() {
    QuitConfirmation::onFirstFrame();
    Text1->setText(GameUtil::GetLocalText("UI_exit_confirm_lose"));
    Text2->setText(GameUtil::GetLocalText("UI_exit_confirm_sure"));
}

void PopupLostPower::onQuitConfirmed() { PlayerPrefsEx::SetInt("MarathonActivityForceQuit", 0); }

void PopupLostPowerActivity::onFirstFrame() {
    QuitConfirmation::onFirstFrame();
    showCollectedItems();
    tips->setText(GameUtil::GetLocalText("UI_rush_quit01"));
    tipscheck->setText(GameUtil::GetLocalText("UI_rush_quit02"));
}

void PopupLostPowerActivity::showCollectedItems() {
    const auto activity = ActivityMan::getInstance()->getOpenCollection2Activity();
    if (!activity || !activity->isProgressingInLevel()) return;
    const int count = activity->itemCollectedOfThisLevel;
    // Zero is a valid count and is shown as "0"; a negative one hides the icon and leaves the text
    // alone.
    valentineIcon->setActive(count >= 0);
    if (count < 0) return;
    GameUtil::SetDynImage(valentineIcon, activity->getIconPath(), activity->collectionTargetBgIcon);
    lbCollectCount->setText(engine::toText(count));
}

}
