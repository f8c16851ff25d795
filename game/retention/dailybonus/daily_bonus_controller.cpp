#include "game/retention/dailybonus/daily_bonus_controller.h"

#include "game/config/auto_config_man.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/retention/claim_display.h"
#include "game/retention/dailybonus/daily_bonus_item_controller.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"

namespace zr {

namespace {

using GameUtil::GetLocalText;

constexpr auto kPlace = RewardAdPlace::DAILY_BONUS;
constexpr int kScreen = 4;  // its number in analytics

const DailybonusConfigTemplate& rowOf(int day) { return *AutoConfigMan::getInstance()->getDailyBonusForDay(day); }

}

void DailyBonusController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    BindCloseButton("close");
    BindButton(ndClose, [this] { Hide(); });
    BindButton(ndClaim, whenOpen([this] { claim(); }));
    BindButton(btnWathVideo, whenOpen([this] { showVideo(); }));
    BrightmoorHelper::Track("enter", {kScreen});
    PlayerPrefsEx::SetInt("DailyBonusFirstEnter", 0);

    ndClose->child(0)->get<engine::Text>()->setText(GetLocalText("UI_button_close"));
    lbClaim->setText(GetLocalText("UI_button_collect"));
    lbDouble->setText(GetLocalText("UI_bonus_button_desc_1"));
    title->setText(GetLocalText("UI_recall_daily_reward_desc1"));
    claim_display::lightVideoButton(btnWathVideo, *_popWindowCanvas, 2);
    besideVideo_ = ndClaim->localPosition();
    createDays();
    refresh();
    startRoutine(countDown());
}

void DailyBonusController::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    if (hasClaimed_) dispatch<CLOSE_DAILY_BONUS>();
}

// What it shows

void DailyBonusController::createDays() {
    for (int day = 1; day <= DailyBonus::kDays; ++day) {
        const char* path = day == DailyBonus::kDays ? "Prefabs/PopupWindows/DailyBonus/DailyBonusItem02.prefab"
                                                    : "Prefabs/PopupWindows/DailyBonus/DailyBonusItem.prefab";
        const auto tile = GameUtil::InstantiateDump(path, dayItemsPos.at(day - 1))->get<DailyBonusItemController>();
        tile->onClaim = whenOpen([this] { claim(); });
        _dayItems.push_back(tile);
    }
}

void DailyBonusController::refresh() {
    canClaim = GameMan::getInstance()->canClaimDailyBonusToday();
    toTomorrowDt = DailyBonus::nextChange();
    reward_index = DailyBonus::cycleDay(storage().checkConsecutiveLoginDay());
    if (reward_index == 1 && !DailyBonus::isClaimedToday()) storage().clearDailyBonusDouble();
    showButtons();
    showDays();
}

void DailyBonusController::showButtons() {
    const bool hasVideo = canClaim && AdControlMan::getInstance()->shouldShowRewardIcon(kPlace);
    ndClaim->setActive(canClaim);
    ndClaim->setLocalPosition({hasVideo ? besideVideo_.x : 0, besideVideo_.y, 0});
    btnWathVideo->setActive(hasVideo);
    ndClose->setActive(!canClaim);
    ndCountDown->setActive(!canClaim);
    if (canClaim) showDoubling(rowOf(reward_index));
    if (!hasVideo) return;
    DunlinTrackHelper::SendVideoADEvent(AdFromType::vadlogin, AdBmState::show_button, "");
    AdJustHelper::VideoAdImp(EVideoAdImp::DailyBonus);
}

void DailyBonusController::showDoubling(const DailybonusConfigTemplate& row) {
    addCount->setText(engine::concat("+", row.reward));
    if (row.type == reward_id::kCoins) {
        const auto [atlas, picture] =
            GameUtil::GetCoinReward(IslandMan::getInstance()->getMaxIslandId(), reward_id::kCoins);
        GameUtil::SetDynImage(addImage, atlas, picture);
    } else if (const auto goods = RewardsMan::getInstance()->getRewardCfg(engine::toText(row.type))) {
        GameUtil::SetDynImage(addImage, goods->imagePath, goods->image);
    }
}

void DailyBonusController::showDays() {
    using enum DailyBonusItemController::State;
    // In the minutes of rest after a claim just before midnight, the new day is neither claimed nor claimable.
    const auto today = DailyBonus::isClaimedToday() ? Claimed : canClaim ? Claimable : Ahead;
    for (int day = 1; day <= DailyBonus::kDays; ++day)
        _dayItems[day - 1]->show(day, day < reward_index ? Claimed : day == reward_index ? today : Ahead, rowOf(day));
}

engine::Routine DailyBonusController::countDown() {
    while (true) {
        const int64_t left = toTomorrowDt - GameUtil::GetTimeStampL();
        if (left >= 0)
            lbCountDown->setText(GetLocalText("UI_bonus_button_desc_3") + " " + DailyBonus::countdownText(left));
        // The server may tell only now which day it is.
        if (left <= 0 || GameMan::getInstance()->canClaimDailyBonusToday() != canClaim) refresh();
        co_await engine::seconds(1);
    }
}

// Claiming

void DailyBonusController::claim() {
    celebrate(DailyBonus::claim(reward_index, DailyBonus::Rate::Plain, placeOfToday()));
}

void DailyBonusController::showVideo() {
    if (DailyBonus::isClaimedToday()) return;
    const auto pay = [popup = Ref(this), day = reward_index, from = placeOfToday()](bool isRewarded, auto& platform) {
        if (!isRewarded) return;
        engine::logInfo("OnNotifyGetFree=", platform);
        AdControlMan::getInstance()->onRewardedVideoFinishedJsb(kPlace);
        const bool wasPaid = DailyBonus::claim(day, DailyBonus::Rate::Doubled, from);
        if (popup) popup->celebrate(wasPaid);
    };
    AdUtil::getInstance()->ShowRewardedVideo(
        ERewardVideoType::DailyBonus, [](auto&) { AdJustHelper::VideoAdClick(EVideoAdClick::DailyBonus); }, pay);
}

void DailyBonusController::celebrate(bool wasPaid) {
    hasClaimed_ = hasClaimed_ || wasPaid;
    GameUtil::playEffect("Particles/Partical_Prefab/Daily/daily_happy", object(), "PopupUI2");
    refresh();
}

}
