/*
 * Runs the main screen's HUD: its buttons, the list that folds out of the box button, the red
 * dots, the video offer, and the slide out of the screen while popups are open. `onAwake` binds
 * the buttons, fills the list and subscribes to events; `onFirstFrame` then saves the positions to
 * which folding and sliding return, and folds the list. From then on taps go through exchangeable
 * callbacks, and `Refresh` polls ads, offers and activities once a second. The static `Instance`
 * is shared by `Create`, `LeaveScreen` and `EnterScreen`.
 */
#include "game/ui/hud/common_ui.h"

#include "game/activities/activity_man.h"
#include "game/activities/shared/activity_entrance_controller.h"
#include "game/config/auto_config_man.h"
#include "game/config/config.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/data_manager.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/new_offer_entrance_controller.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/achievements/pop_achievement.h"
#include "game/retention/backpack/popup_backpack.h"
#include "game/retention/dailybonus/daily_bonus_controller.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/retention/wheel/turn_table_control.h"
#include "game/services/account/network_manager.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/native/ts_native.h"
#include "game/services/server_config_manager.h"
#include "game/services/time_setting_asset.h"
#include "game/shell/p_base.h"
#include "game/shell/resources_manager.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/ui/dialogs/settings_popups.h"
#include "game/ui/popup/popup_window_base.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using Shortcuts = DataManagerShortcuts;

namespace {
// Tweens are stopped by these ids, so folding the list does not disturb the slide of the screen's
// edges, nor the other way round.
const std::string kMove = "UIMove", kList = "CommonUIList";
constexpr int kFacebookAsked = 91;  // who asked for the sign-in, for analytics
/// The left edge of the list's frame inside its 720 wide parent, by the buttons that it surrounds.
constexpr float kFrameLeft[] = {0, 588.2f, 464.9f, 341.5f, 218.2f, 94.7f, 0};

template <class Popup>
void openPopup() {
    if (const auto popup = PopupWindow::PopupWindowFactory::Create<Popup>()) popup->Show();
}

/// The HUD offers one video, for gems or for coins.
RewardAdPlaceType placeOf(bool forGems) {
    // `refreshAds` and `ClickAd` both choose the place here, so the check for showing and the
    // payment cannot drift apart.
    return forGems ? RewardAdPlace::MAIN_SCENE_REWARD : RewardAdPlace::LEAVE_UPGRADE_REWARD;
}

int openedPopups() { return *PopupWindow::PopupWindowBase::openedWindowNums; }
}

Ref<CommonUI> CommonUI::Create() {
    // Calls after the first give the same HUD. Null comes back when the parent object or the
    // prefab is missing, and the next call tries again.
    if (*Instance) return *Instance;
    const ObjectRef ui = engine::find("GameUI");
    const auto prefab = ResourcesManager::Load<engine::Template>("Prefabs/CommonUI/CommonUI.prefab");
    if (!ui || !prefab) return nullptr;
    const ObjectRef hud = engine::instantiate(prefab, ui);
    hud->rect()->setOffsets({}, {});
    return *Instance = hud->get<CommonUI>();
}

void CommonUI::onAwake() {
    *Instance = this;
    // Binds them with empty callbacks, so a tap does nothing until a callback is set.
    // `InitBasicClickEvent` fills in most of them below.
    for (const auto& button : {storeBtn, settingBtn, achievementBtn, dailyBonusBtn, backpackBtn, dailyTaskBtn,
                               turnTableBtn, candyGetBtn, rewardVideoBtn, boxBtn, facebookBtn})
        BindButton(button);
    onlyShowBackpackBtn->setActive(false);
    refreshFacebookState(NetworkManager::getInstance()->IsLogin(ZRAuthLoginPlatform::FaceBook));

    GameUtil::playEffect("Particles/Partical_Prefab/newMain/RV_light", rewardVideoBtn, "GameUI", 20);
    GameUtil::PlayQActionSometimes(rewardVideoBtn, 0.05f, 0.3f);

    // The calls to `addToBox` also fix the order of `boxIcons`.
    addToBox(achievementBtn, AchievementMan::getInstance()->isUnlockAchievement());
    if (achievementBtn->activeSelf()) onAchievementUpdate();
    storeBtn->setActive(true);
    addToBox(dailyBonusBtn, LevelHelper::isLevelPass(engine::toText(GlobalConfig::dailyBonusOpenLevel)));
    // Comes after the other list buttons of this method because its place is worked out from their
    // number.
    addCheatButton();
    SetCandyNum(GameDataManager::GetCoinNumber(CoinType::Candy));
    InitBasicClickEvent();

    subscribe({on<ACHIEVEMENT_ACCOMPLISHED>(this, &CommonUI::onAchievementUpdate),
               on<ACHIEVEMENT_UPDATED>(this, &CommonUI::onAchievementUpdate),
               on<DAILY_BONUS_CLAIMED>(this, &CommonUI::onDailyBonusClaimed),
               on<DAILY_BONUS_REFRESH>(this, &CommonUI::onDailyBonusRefresh),
               on<PackageRefresh>(this, &CommonUI::creatEntranceIcons),
               on<StoreBuySuccess>(this, &CommonUI::creatEntranceIcons),
               on<activity_show_icon>(this, &CommonUI::creatEntranceIcons),
               on<FACEBOOK_IS_LOGIN_IN>(this, &CommonUI::refreshFacebookState)});

    repeat(
        "Refresh", [this] { Refresh(); }, 0, 1);
    engine::delay(0.2, this, [this] { creatEntranceIcons(); });
    scrollLeft->moved.connect(this, [this](engine::Vec2) {
        if (const auto& bar = scrollLeft->verticalBar) bar->set(bar->value(), 0.2f);  // always the same short handle
    });
}

void CommonUI::onFirstFrame() {
    currencyUi = CurrencyUi::Create(true);
    // Must come before `ListAni`, which moves the icons onto the box button. Saved later, that
    // spot would be taken for their place in the open list.
    SavePos();
    for (const ObjectRef& button : _breathGoList) ButtonBreath(button);
    InitPig();
    ListAni(false, false, 0.2f);
    dailyTaskBtn->setActive(NewDailyTaskMan::getInstance()->IsUnlock());
    turnTableBtn->setActive(TurnTableControl::CheckOpen());
}

// Called once, when the clock has settled: before that, today's claim could be judged by a wrong
// date.
void CommonUI::announceDailyBonus() {
    const bool canClaim = GameMan::getInstance()->canClaimDailyBonusToday();
    spNewDailyBonus->setActive(canClaim);
    // The box dot is derived from the button dots, so it is refreshed after them.
    refreshBoxDot();
    if (!canClaim) return;
    GameUtil::PlayBreathAction(spNewDailyBonus, 0.95f, 1);
    GameUtil::PlayNewDotAnim(spNewBox, 6);
}

void CommonUI::SavePos() {
    // These two join the list here, without the check that `addToBox` makes. A second call would
    // enter them twice.
    boxIcons.push_back(settingBtn);
    boxIcons.push_back(backpackBtn);
    for (const ObjectRef& icon : boxIcons) Shortcuts::SaveCurrentLocalPosition(icon);
    bottomRightSavePosy = Screen_BottomRight->rect()->anchoredPosition().y;
    topLeftSavePosy = Screen_TopLeft->rect()->anchoredPosition().y;
    // `EnterScreen` uses this value for `Screen_BottomLeft` too, so both left groups have to rest
    // at the same x.
    leftSavePosx = Screen_Left->rect()->anchoredPosition().x;
    topRightSavePosx = Screen_TopRight->rect()->anchoredPosition().x;
}

// Buttons

void CommonUI::BindButton(const ObjectRef& go, bool breathAnim) {
    // Makes an empty entry first; the click handler looks it up at each tap, so the callback can
    // be set or exchanged later without binding again.
    bind(go, {});
    const auto onClick = [this, go](auto&, auto&) {
        // Asked with the object's name on each tap, before the callback is looked up.
        if (!TSNative::CanClick(go->name())) return;
        const auto bound = _callbackBinds.find(go->id());
        if (bound == _callbackBinds.end() || !bound->second) return;
        const Callback call = bound->second;  // it may exchange itself
        call();
    };
    GameUtil::AddClickButtonEvent(go, onClick, true, go == boxBtn ? "Common_Menu" : "Common_Button");
    // `onFirstFrame` starts the pulse of the buttons that are listed by then.
    if (breathAnim) _breathGoList.push_back(go);
}
void CommonUI::ButtonBreath(const ObjectRef& go) { GameUtil::PlayBreathAction(go, 1.05f, 1); }
void CommonUI::StopBreathAction(const ObjectRef& go) { Interaction::StopBreathAction(go); }
void CommonUI::QEffect(const ObjectRef& go, bool playSound) { GameUtil::PlayQAction(go, 1.2f, 0.4f, playSound); }

void CommonUI::InitBasicClickEvent() {
    // Wraps an action so that the button's number is reported first and the action runs after it.
    const auto tracked = [](int button, Callback then) {
        // Captures copies: the returned closure lives on after both the arguments and `tracked`
        // itself are gone.
        return [=] {
            BrightmoorHelper::Track("clickButton", {button});
            then();
        };
    };
    SetStoreClickCallback(tracked(
        1, [] { StoreManager::getInstance()->OpenStore(EnterStoreWay::mainSceneClick, StorePageType::package); }));
    SetSettingClickCallback(openPopup<PopupWindow::PopupGameSetting>);
    SetAchievementClickCallback(tracked(4, openPopup<PopAchievement>));
    SetDailyBonusClickCallback(tracked(2, openPopup<DailyBonusController>));
    SetBackpackClickCallback(openPopup<PopupBackpack>);
    // The wish is read from `isBoxOpen` at the tap, so the same callback opens and closes.
    SetBoxClickCallback([this] { ListAni(!isBoxOpen); });
    SetRewardVideoIconCallback([this] { ClickAd(); });
    SetFacebookClickCallback(
        [] { NetworkManager::getInstance()->LoginAuthSystem(ZRAuthLoginPlatform::FaceBook, kFacebookAsked); });
}

// The folding list

void CommonUI::addToBox(const ObjectRef& button, bool isShown) {
    // A hidden button stays out of `boxIcons`, so it adds no width to the frame.
    button->setActive(isShown);
    if (isShown) boxIcons.push_back(button);
}

void CommonUI::addCheatButton() {
    if (!Config::isOpenCheatSystem()) return;
    const ObjectRef button = GameUtil::InstantiateDump("Prefabs/CheatButton.prefab", boxBg);
    if (!button) return;
    // Placed to the left of the buttons counted so far: with two of them, x is -128 * 2 - 52 =
    // -308.
    button->setLocalPosition({-128.f * float(boxIcons.size()) - 52, 5, 0});
    boxIcons.push_back(button);
}

void CommonUI::setBoxFrame(size_t icons, float time) {
    const engine::UiRect& frame = *boxFrame->rect();
    // No icons read entry 1, 588.2, and four read entry 5, 94.7. From five on the last entry, 0,
    // holds, so a longer list cannot read past the table.
    const engine::Vec2 corner(kFrameLeft[std::min(icons + 1, std::size(kFrameLeft) - 1)], frame.offsetMin().y);
    // A time of zero sets the frame at once, without a tween.
    if (time > 0)
        engine::offsetMinTo(boxFrame, corner, time).id(kList);
    else
        boxFrame->rect()->setOffsets(corner, frame.offsetMax());
}

void CommonUI::ListAni(bool isOpen, bool isAni, float moveTime) {
    // Asking for the state that already holds changes nothing, so a running move is not started
    // over.
    if (isOpen == isBoxOpen) return;
    isBoxOpen = isOpen;
    boxBtn->find("icon")->setLocalAngles({0, 0, isOpen ? 0.f : 180.f});    // where the list goes with the next tap
    std::erase_if(boxIcons, [](const ObjectRef& icon) { return !icon; });  // a tester can remove the cheat button
    // Also stops the delayed hiding of the background from a fold that is still running. Otherwise
    // a list opened again quickly would lose its background.
    engine::killTweens(kList);
    if (!isAni) {
        boxBg->setActive(isOpen);
        setBoxFrame(isOpen ? boxIcons.size() : 0, 0);
        for (const ObjectRef& icon : boxIcons) {
            if (isOpen)
                icon->setLocalPosition(Shortcuts::GetSavedLocalPositon(icon));
            else
                icon->setPosition(boxBtn->position());
            EventTriggerListener::Get(icon)->setEnabled(true);  // a move that was cut short left it off
        }
        return;
    }
    // The background has to be visible for the whole move: it appears before the icons go out and
    // leaves after they are back.
    if (isOpen)
        boxBg->setActive(true);
    else
        engine::delay(moveTime, this, [this] { boxBg->setActive(false); }).id(kList);
    // Sets the frame to the starting width first, since a move that was cut short may have left it
    // anywhere. The next call then runs it to the final one.
    setBoxFrame(isOpen ? 0 : boxIcons.size(), 0);
    setBoxFrame(isOpen ? boxIcons.size() : 0, moveTime);
    for (const ObjectRef& icon : boxIcons) {
        const auto listener = EventTriggerListener::Get(icon);
        // An icon takes no taps while it moves.
        listener->setEnabled(false);
        // The saved places are local ones, but the box button's is a world position, hence two
        // kinds of move.
        engine::Tween move = isOpen ? engine::moveLocalTo(icon, Shortcuts::GetSavedLocalPositon(icon), moveTime)
                                    : engine::moveTo(icon, boxBtn->position(), moveTime);
        // The icon can be destroyed during the move, so the listener is checked first.
        move.id(kList).onComplete([listener] {
            if (listener) listener->setEnabled(true);
        });
    }
}

// The way out of the screen and back

void CommonUI::LeaveScreen(float time, bool isCurrencyMove) {
    engine::logInfo("LeaveScreen:", openedPopups());
    const Ref<CommonUI>& hud = *Instance;
    // Needs the new popup to be counted already: with a count of zero the HUD stays.
    if (!hud || openedPopups() <= 0) return;
    // Stops a return that is still running, which would pull the same groups the other way.
    engine::killTweens(kMove);
    engine::anchorYTo(hud->Screen_BottomRight, -200, time).id(kMove);
    engine::anchorYTo(hud->Screen_TopLeft, 200, time).id(kMove);
    engine::anchorXTo(hud->Screen_Left, -300, time).id(kMove);
    engine::anchorXTo(hud->Screen_BottomLeft, -300, time).id(kMove);
    engine::anchorXTo(hud->Screen_TopRight, 300, time).id(kMove);
    if (isCurrencyMove && *CurrencyUi::Instance) (*CurrencyUi::Instance)->LeaveScreen(time);
}

void CommonUI::EnterScreen(float time, bool isCurrencyMove) {
    engine::logInfo("EnterScreen:", openedPopups());
    const Ref<CommonUI>& hud = *Instance;
    // The HUD comes back with the last popup. When one of two closes, the count is still 1 and
    // nothing moves.
    if (!hud || openedPopups() > 0) return;
    engine::killTweens(kMove);
    const auto back = [](engine::Tween move) { move.ease(engine::Ease::OutBack).id(kMove); };
    back(engine::anchorYTo(hud->Screen_BottomRight, hud->bottomRightSavePosy, time));
    back(engine::anchorYTo(hud->Screen_TopLeft, hud->topLeftSavePosy, time));
    back(engine::anchorXTo(hud->Screen_Left, hud->leftSavePosx, time));
    // Takes the x of the left group, as this one has no saved value of its own.
    back(engine::anchorXTo(hud->Screen_BottomLeft, hud->leftSavePosx, time));
    back(engine::anchorXTo(hud->Screen_TopRight, hud->topRightSavePosx, time));
    if (!isCurrencyMove || !*CurrencyUi::Instance) return;
    (*CurrencyUi::Instance)->ResetPosX();
    (*CurrencyUi::Instance)->EnterScreen(time);
}

// Once a second

void CommonUI::Refresh() {
    // Away from the main page nothing here is updated; the next tick on that page catches up.
    if (!PBase::isMainPage()) return;
    refreshAds();
    for (const auto& icon : newOfferControls)
        if (icon) icon->refresh();
    UpdatePig();
    if (activityNoticeControl) activityNoticeControl->refresh();
    // A cast that does not fit gives null and the icon is skipped.
    for (const auto& icon : {marathonEntranceController, boostsWinEntranceController})
        if (const auto entrance = engine::as<ActivityEntranceController>(icon)) entrance->update_time();
    if (dailyTaskEntrance && NewDailyTaskMan::getInstance()->IsUnlock()) dailyTaskEntrance->refreshTaskStatus();

    refreshActivities();
    // The exchange sets the flag in the same step, so the announcement comes once. While the clock
    // may still jump, the left side is false and the flag stays untouched.
    if (!TimeSettingAsset::Instance()->mayStillJump() && !std::exchange(isDateKnown, true)) announceDailyBonus();
}

void CommonUI::refreshActivities() {
    // Each of these three checks puts the work off to the next tick, and `isActivityManReady`
    // stays unset until all of them pass.
    if (!BrightmoorHelper::Instance()->IsInitialized()) return engine::logInfo("_______notIsInitialized");
    if (!ServerConfigManager::getInstance()->GetCalendarList()) return;
    if (TimeSettingAsset::Instance()->mayStillJump()) return;  // it would end events that still run
    // True on the first pass alone. That pass also tells the manager that the stored data is
    // ready, after the activities were calculated.
    const bool isFirst = !std::exchange(isActivityManReady, true);
    ActivityMan::getInstance()->CalculateActivities(isFirst);
    if (isFirst) ActivityMan::getInstance()->onStorageDataReady(true);
}

void CommonUI::refreshAds() {
    const bool forGems = AdControlMan::getInstance()->IsMainShowDiamond(RewardAdPlace::MAIN_SCENE_REWARD);
    std::string atlas = "UI/uioutput/common2/ui/common/mainui", picture = "RV";
    if (!forGems) {
        // The coin picture depends on the island, and its name ends the atlas path too: island 3
        // gives "RV01_m3".
        picture = engine::concat("RV01_m", IslandMan::getInstance()->getCurrentIslandID());
        atlas = "UI/uioutput/common2/ui/common/Coins/MainCoinsIcon/" + picture;
    }
    // The name is compared first, so the image is not set again every second.
    if (rewardVideoImg->spriteName() != picture) GameUtil::SetDynImage(rewardVideoImg->object(), atlas, picture);
    const bool isShown = AdControlMan::getInstance()->shouldShowRewardIcon(placeOf(forGems));
    rewardVideoBtn->setActive(isShown);
    // Reports the button when it goes from hidden to shown, not on each tick that finds it
    // visible.
    if (isShown && !rewardVideoBtnBMIsShow)
        DunlinTrackHelper::SendVideoADEvent(forGems ? AdFromType::vadgem1 : AdFromType::vadcoin2,
                                            AdBmState::show_button, "");
    rewardVideoBtnBMIsShow = isShown;
}

void CommonUI::BMStartAd(bool forGems) {
    AdJustHelper::VideoAdClick(forGems ? EVideoAdClick::Gem1 : EVideoAdClick::Coin2);
}

/// The picture may change while the video runs: what the player tapped is what is paid.
void CommonUI::ClickAd() {
    // The picture's name tells which offer was tapped, so "RV" must stay the name that
    // `refreshAds` uses for gems.
    const bool forGems = rewardVideoImg->spriteName() == "RV";
    // Asked again at the tap, since the button's state can be up to a second old.
    if (!AdControlMan::getInstance()->shouldShowRewardIcon(placeOf(forGems))) return;
    const auto started = [forGems](const std::string&) { BMStartAd(forGems); };
    // `forGems` is copied, so a picture that changes during the video does not change the reward.
    const auto closed = [forGems, hud = Ref(this)](bool ok, const std::string& detail) {
        if (!ok) return;
        engine::logError("OnNotifyGetFree=", detail);
        // Pays before the check of `hud`: the player gets the reward even if the HUD is gone by
        // then. Without a row nothing is paid, but the button still hides.
        if (const auto* row = RewardAdConfigTemplateByte::Tem({forGems ? "1" : "12"}))
            AdControlMan::getInstance()->onRewardedVideoFinishedJsb(
                placeOf(forGems), RewardsMan::getInstance()->GetNewReward(row->reward));
        if (!hud) return;
        // Hidden until the next `refreshAds` decides anew. With the flag cleared as well, a button
        // that comes back is reported as shown again.
        hud->rewardVideoBtn->setActive(false);
        hud->rewardVideoBtnBMIsShow = false;
    };
    AdUtil::getInstance()->ShowRewardedVideo(
        forGems ? ERewardVideoType::MainScene : ERewardVideoType::MainSceneFixedCoin, started, closed);
}

// Red dots

void CommonUI::refreshBoxDot() { spNewBox->setActive(spNewDailyBonus->activeSelf() || spNewAchievement->activeSelf()); }
void CommonUI::onAchievementUpdate() {
    const bool isReady = AchievementMan::getInstance()->hasCompletedAchievement();
    spNewAchievement->setActive(isReady);
    // Reads the dot set just above, so the order matters. The box dot stays lit when the daily
    // bonus still has one.
    refreshBoxDot();
    if (!isReady) return;
    GameUtil::PlayBreathAction(spNewAchievement, 0.95f, 1);
    GameUtil::PlayNewDotAnim(spNewBox, 6);
}
void CommonUI::onDailyBonusClaimed() {
    spNewDailyBonus->setActive(false);
    refreshBoxDot();
}
void CommonUI::onDailyBonusRefresh() {
    // Sets the dot without the animations of `announceDailyBonus`.
    spNewDailyBonus->setActive(GameMan::getInstance()->canClaimDailyBonusToday());
    refreshBoxDot();
    turnTableBtn->setActive(TurnTableControl::CheckOpen());
}

/// Without the button below it the left column is longer.
void CommonUI::refreshFacebookState(bool isSignedIn) {
    facebookBtn->setActive(!isSignedIn);
    engine::UiRect& column = *scrollLeft->object()->rect();
    // The lower edge goes from -280 down to -459, which makes the column 179 longer.
    // `scrollWhenLong` comes after it, when the new size is in place.
    column.setOffsets({16, isSignedIn ? -459.f : -280.f}, column.offsetMax());
    scrollWhenLong();
}

}
