/*
 * Shows the wheel, takes the taps for free, coin and video spins, and plays out a result that is
 * already settled. A tap passes through BindClick to its way of paying and on to StartTurn, which
 * lets LuckyWheel draw and grant, locks the view and starts the disc. When the disc stops,
 * showReward presents the prize, then Init brings the next set and the lock is lifted. Init also
 * renews `_saveData` and `_rewardDatas`, the view's copies from which the buttons are switched.
 */
#include "game/retention/wheel/turn_table_ui_view.h"

#include "engine/ui/input.h"
#include "game/config/config.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/once.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/retention/wheel/turn_table_control.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/native/ts_native.h"
#include "game/shell/resources_manager.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using LuckyWheel::Payment;
using PopupWindow::PopupWindowFactory;

namespace {
constexpr RewardAdPlaceType kPlace = RewardAdPlace::TURNTABLE_PLAY;
constexpr engine::Seconds kTurnTime = 5;
constexpr int kCoinsForWheel = 2, kAfterWheel = 72;  // for analytics
const std::string kAngleKey = "TurnTable_Angle";

/// The wheel takes and pays the coins of this island, wherever the player is.
int highestIsland() { return IslandMan::getInstance()->getMaxIslandId(); }
void showCoinsAlone() {
    CurrencyUi::getInstance()->SetActiveCurrency(
        {.isCoinActive = true, .isCanClick = false, .islandId = highestIsland()});
}

void breathe(const ObjectRef& button) {
    // Buttons are refreshed again and again, so a breath that is still running is left alone
    // instead of being started anew.
    if (!engine::isTweening(effectId(button, "PlayBreathAction"))) GameUtil::PlayBreathAction(button, 0.9f, 1);
}

void showPrize(const TurnTableUIView::ItemStruct& item, Reward prize) {
    const RewardCfg& looks = *prize.getRewardCfg();
    // The picture of a coin depends on the island, so it can't come from the reward's own config.
    const auto [atlas, image] = RewardType(looks.type) == RewardType::COIN
                                    ? GameUtil::GetCoinReward(highestIsland(), prize.id)
                                    : std::pair(looks.imagePath, looks.image);
    GameUtil::SetDynImage(item.icon, atlas, image);
    item.icon->setLocalScale(prize.iconScale);
    // For an unlimited reward the count is a duration, shown as time below. Unlimited energy goes
    // without the extra mark.
    item.icon->find("infinite")->setActive(prize.isUnlimited() && prize.id != reward_id::kUnlimitedEnergy);
    item.count->setText(prize.isUnlimited() ? GameUtil::CastTime(prize.count) : engine::toText(prize.count));
}

std::string describe(const LuckyWheel::Draw& draw) {
    // Reads six sums without a check. That holds because spin returns nothing unless the set fills
    // all slots.
    const std::vector<int>& sums = draw.sums;
    return engine::format("权重列表：{0}  {1} {2} {3} {4} {5} \n 随机结果：{6}", sums[0], sums[1], sums[2], sums[3],
                          sums[4], sums[5], draw.number);
}

/// Called in every frame of a spin: a click for each quarter turn, as far as the ear can follow.
Callback ratchet(const ObjectRef& disc) {
    // The state lives inside the lambda, so each spin starts with its own. An angle of 200 lies in
    // quarter 2. While the disc is fast, changes within 0.15 s of the last click stay silent, but
    // `quarter` keeps its old value, so a later frame can still click.
    return [disc, quarter = -1, silence = 0.0]() mutable {
        silence += engine::clock().delta;
        const int now = int(disc->localAngles().z / 90);
        if (now == quarter || silence <= 0.15) return;
        quarter = now;
        silence = 0;
        SoundManager::ExecuteEvent("Common_TurnTable_Run");
    };
}
}

// Showing

void TurnTableUIView::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    // The disc appears at the angle where OnBeginHide left it.
    circleBack->setLocalAngles({0, 0, float(PlayerPrefsEx::GetInt(kAngleKey))});
    randomResultText->object()->setActive(Config::isOpenCheatSystem());
    BindClick();
    Init(false);
    repeat("RefreshTime", std::bind_front(&TurnTableUIView::RefreshTime, this), 1, 1);
}

PopupWindow::CurrencyState TurnTableUIView::SetWindowCurrencyStates() {
    return {.isLeft = true, .isCoinActive = true, .isCanClick = false, .islandId = highestIsland()};
}

void TurnTableUIView::Init(bool forcePar) {
    _saveData = StorageMan::getInstance()->getTurnTableData();
    coinPrice = LuckyWheel::coinPrice(_saveData);
    freeText->setText(engine::toText(coinPrice));
    const auto [atlas, coin] = GameUtil::GetCoinReward(highestIsland(), reward_id::kCoins);
    GameUtil::SetDynImage(coinBtn_Holder, atlas, coin);
    if (forcePar)
        GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/Common/zhuanpan_refresh", object(), {1, 1, 1},
                                           /*scale=*/1, std::string(_popWindowCanvas->sortingLayer()),
                                           _sortingOrder + 15, /*autoDestroy=*/true);
    // Must come before the buttons, since they depend on whether `_rewardDatas` is whole.
    showPrizes();

    const bool isWhole = _rewardDatas.size() == LuckyWheel::kSlots;
    coinBtn->setActive(isWhole && LuckyWheel::hasCoinSpin(_saveData));
    freePlayBtn->setActive(isWhole && !_saveData.isFreeUse);
    breathe(coinBtn);
    breathe(freePlayBtn);
    showVideoButtons();
}

void TurnTableUIView::RefreshTime() {
    // The running spin has already used up its set, so Init would put new prizes on the turning
    // disc.
    if (isBusy_) return;
    // The copy keeps its old refreshtime until Init renews it, so a difference means that the
    // stored data has moved on to another day.
    const bool isNewDay = StorageMan::getInstance()->getTurnTableData().refreshtime != _saveData.refreshtime;
    if (isNewDay) return Init(false);
    showVideoButtons();
}

/// Videos are offered once the free spin is used.
void TurnTableUIView::showVideoButtons() {
    const auto ads = AdControlMan::getInstance();
    const bool isDue = _saveData.isFreeUse && _rewardDatas.size() == LuckyWheel::kSlots;
    const auto [isOffered, hasVideosLeft] = ads->shouldShowRewardIcon2(kPlace);
    timeRemain = ads->GetRewardVideoCd(kPlace);
    if (isDue) {
        engine::logError("TURNTABLE_PLAY ready:", isOffered, " ", hasVideosLeft);
        engine::logError("TURNTABLE_PLAY cd:", timeRemain);
    }

    const bool isReady = isDue && ads->isVideoReadyAtPlace(kPlace);
    // Reports the button when it goes from hidden to shown, not on each tick of the timer. It has
    // to be asked before setActive below.
    if (isReady && !ad2PlayBtn->activeSelf()) {
        DunlinTrackHelper::SendVideoADEvent(AdFromType::vadwheel, AdBmState::show_button, "");
        AdJustHelper::VideoAdImp(EVideoAdImp::Wheel);
        ad2PlayBtnText->setText(GameUtil::GetLocalText("UI_zhuanpan04"));
        breathe(ad2PlayBtn);
    }
    ad2PlayBtn->setActive(isReady);
    // The countdown takes the video button's place while videos are left but the wait is not over.
    timeCountBtn->setActive(isDue && !isReady && hasVideosLeft && timeRemain > 0);
    timeCountBtnText->setText(GameUtil::CastTime2(int64_t(timeRemain)));
    // Covers the case where no button is left to tap. It reads the coin and free buttons, so Init
    // sets those before it calls this method.
    if (tipMask)
        tipMask->setActive(!isReady && !timeCountBtn->activeSelf() && !coinBtn->activeSelf() &&
                           !freePlayBtn->activeSelf());
}

void TurnTableUIView::showPrizes() {
    _rewardDatas = LuckyWheel::GenerateRewards();
    if (_rewardDatas.size() != LuckyWheel::kSlots) return engine::logError("奖励结果的数量不为6，错误！！！");
    size_t slot = 0;
    // Prizes go to the items by their order in the set, the same order in which a draw counts its
    // slot.
    for (const auto& [kind, prize] : _rewardDatas) showPrize(items.at(slot++), prize);
}

void TurnTableUIView::showTip(const std::string& text) {
    // Removes the tip before it, so that quick taps don't pile them up.
    engine::destroy(movetip);
    movetip = Util::addMoveTips(text, 1, {});
}

// Input

void TurnTableUIView::BindClick() {
    // One gate for all buttons: a tap is dropped while the view takes no input. `currentClick`
    // keeps the last button other than close and tipMask, because OnBeginHide asks whether that
    // was the coin button.
    const auto bind = [this](const ObjectRef& button, Callback action) {
        GameUtil::AddClickButtonEvent(button, [this, action = std::move(action)](const ObjectRef& tapped, auto&) {
            if (!takesInput()) return;
            if (tapped != close && tapped != tipMask) currentClick = tapped;
            action();
        });
    };
    bind(freePlayBtn, [this] { StartTurn(Payment::Free); });
    bind(coinBtn, [this] { spinForCoins(); });
    bind(ad2PlayBtn, [this] { spinForVideo(); });
    bind(timeCountBtn, [this] { explainWait(); });
    bind(tipMask, [this] { showTip(GameUtil::GetLocalText("UI_zhuanpan05")); });
    bind(close, [this] { Hide(); });
}

void TurnTableUIView::setBusy(bool isBusy) {
    // The flag holds back RefreshTime, which the canvas setting alone would not do.
    isBusy_ = isBusy;
    _canvas->interactable = !isBusy;
}

void TurnTableUIView::EscapeEvent() {
    // Goes through the close button, so that leaving by key follows the same path as leaving by
    // tap.
    if (takesInput()) engine::click(close);
}

void TurnTableUIView::update() {
    if (engine::input().keyDown(engine::Key::F)) engine::shakeTurn(pointer, kTurnTime, {0, 0, -5}, 50);
}

void TurnTableUIView::spinForCoins() {
    const int island = highestIsland();
    // Remembered beyond this call: OnBeginHide uses it to decide on an offer of coins.
    useCoinFieled = !CommonUI::CanSubCoin(coinPrice, island, CoinType::CoinType1);
    if (useCoinFieled) return showTip(GameUtil::GetLocalText("UI_upgrade_insufficient_coins_headline"));
    // Locks before the coins are taken, so that no second spin can begin until `paid` runs.
    setBusy(true);
    // Price and island are copied, since Init may change `coinPrice` before this runs. If the view
    // is gone by then, the spin is made without the disc, so the player still gets what was paid
    // for.
    const auto paid = [view = Ref(this), price = coinPrice, island] {
        DunlinTrackHelper::SendResourceUseEvent(GameWorld::getInstance()->newestLevel.get(), CoinType::CoinType1,
                                                ResourcesFromType::use_wheel, price, island);
        const int left = GameDataManager::GetCoinNumber(CoinType::CoinType1, island);
        BrightmoorHelper::Track(GameWorld::BMuseCoin, {kCoinsForWheel, price, left, "", "", island});
        if (view) return view->StartTurn(Payment::Coins);
        LuckyWheel::spin(Payment::Coins);
    };
    CurrencyUi::getInstance()->SubCoin(coinPrice, CoinType::CoinType1, coinBtn->position(), true, paid);
}

void TurnTableUIView::spinForVideo() {
    if (!Util::canPlayVideo("df") || !TSNative::Instance()->IsNetworkAvailable())
        return showTip(GameUtil::GetLocalText("UI_no_internet_tips"));
    const auto started = [](const std::string&) { AdJustHelper::VideoAdClick(EVideoAdClick::Wheel); };
    const auto closed = [view = Ref(this)](bool isRewarded, const std::string&) {
        if (!isRewarded) return;
        // The manager learns of the finished video before the event goes out, because the HUD
        // button answers that event by asking it for the next one.
        AdControlMan::getInstance()->onRewardedVideoFinishedJsb(kPlace);
        dispatch<TURNTABLE_AD_CHANGEDSTATE>();
        if (view && view->takesInput()) return view->StartTurn(Payment::Video);
        LuckyWheel::spin(Payment::Video);  // unseen; the next arrival on the map shows the prize
    };
    AdUtil::getInstance()->ShowRewardedVideo(ERewardVideoType::TurnTableAd, started, closed);
}

void TurnTableUIView::explainWait() {
    if (timeRemain <= 0) return showTip(GameUtil::GetLocalText("UI_no_internet_tips"));
    showTip(
        engine::replaceAll(GameUtil::GetLocalText("UI_zhuanpan03"), "{1}", GameUtil::CastTime2(int64_t(timeRemain))));
}

// A spin

void TurnTableUIView::StartTurn(Payment payment) {
    const auto spin = LuckyWheel::spin(payment);
    // Without a result this unlocks the view again, which matters after spinForCoins has locked
    // it.
    setBusy(spin.has_value());
    if (!spin) return;
    for (const ObjectRef& part : hideOnTurn) part->setActive(false);
    randomResultText->setText(describe(spin->draw));
    Turn2(*spin);
}

void TurnTableUIView::Turn2(const LuckyWheel::Spin& spin) {
    // Each slot spans 60 degrees, and the disc makes about six turns backwards. Slot 2 with an
    // offset of 30 gives 120 + 30 - 2160 = -2010, which comes to rest at 150. Offsets end at 54,
    // so the disc stops short of the next slot at 180.
    const float angle = float(60 * spin.draw.slot + Util::randomNextInt(55) - 6 * 360);
    engine::turnTo(circleBack, {0, 0, angle}, kTurnTime)
        .ease(ResourcesManager::Load<engine::Curve>("NoAdsAndOthers/Prefabs/TurnTableRotateCurve"))
        .owner(this)
        .onUpdate(ratchet(circleBack))
        .onComplete([this, prize = spin.prize] { showReward(prize); });
    // Lasts as long as the turn, then sets the pointer straight.
    engine::shakeTurn(pointer, kTurnTime, {0, 0, -15}, 50)
        .ease(engine::Ease::InOutQuint)
        .owner(this)
        .onComplete([this] { pointer->setLocalAngles({}); });
}

void TurnTableUIView::showReward(Reward prize) {
    const std::vector<RewardData> goods{{prize.getRewardCfg(), prize.count}};
    // Ends the spin: the coin bar returns, Init draws a new set in place of the used one, and
    // input is allowed last, when the buttons match the new state.
    const Once<> goOn(this, [this] {
        showCoinsAlone();
        Init(true);
        setBusy(false);
    });
    const auto popup = PopupWindowFactory::Create<StoreCongratulationGet>();
    if (!popup) return;
    const auto confirmed = [goods, goOn] {
        // The closing popup gives the bar back to the wheel. Before the prize flies, it needs all its counters again.
        engine::delay(0, [] {
            CurrencyUi::getInstance()->SetActiveCurrency({.isCoinActive = true,
                                                          .isDiamondActive = true,
                                                          .isPowerActive = true,
                                                          .isCanClick = false,
                                                          .islandId = highestIsland()});
        });
        // The wheel stays locked until `goOn` is called from here.
        StoreManager::getInstance()->GiveOutRewards(goods, goOn);
    };
    popup->showGoods(goods, confirmed, "Common_GetRewards");
}

// Hiding

void TurnTableUIView::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    // Stored as a whole number of degrees, hence the rounding.
    PlayerPrefsEx::SetInt(kAngleKey, int(std::round(circleBack->localAngles().z)));
    // The last spin of the day may have been used here, so the HUD's button is checked again.
    if (const auto hud = *CommonUI::Instance) hud->turnTableBtn->setActive(TurnTableControl::CheckOpen());
    engine::destroy(movetip);
    // The offer follows only when the latest coin spin failed for lack of coins and no other spin
    // button was tapped after it. A player who went on to a free or video spin is not asked.
    if (!useCoinFieled || currentClick != coinBtn || !GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Gold))
        return;
    const auto offer = PopupWindowFactory::Create<PopupDiamond>();
    if (!offer) return;
    offer->FreeSource = kAfterWheel;
    offer->showDiamondOrGold = ShowDiamondOrGold::Gold;
    offer->Show();
}

}
