#include "game/monetisation/ads/reward_video_controller.h"

#include "game/config/tables/reward_rows.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"
#include "game/worldmap/arrival/pop_window_info.h"

namespace zr {

namespace {

constexpr const char* kFirstChestKey = "MysteryChestFirst";
constexpr const char* kChestRow = "17";
constexpr int kPopupNumber = 8, kVideoButton = 61;  // in the event "funcPopup"
enum PopupAction { Shown, Tapped, Closed };

int islandOfCoins(RewardAdPlaceType place) {
    if (place == RewardAdPlace::LEAVE_UPGRADE_REWARD) {
        const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
        return round ? Util::toId(round->islandId) : -1;
    }
    const auto island = IslandMan::getInstance()->getCurrentIslandConfig();
    return island && island->activity == 0 ? Util::toId(island->islandId) : -1;
}

}

void RewardVideoController::createFromCCB(Callback cb, RewardAdPlaceType place) {
    closeCB = std::move(cb);
    ad_place = place;
}

void RewardVideoController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    playParticles();
    DunlinTrackHelper::SendVideoADEvent(AdFromType::vadgift, AdBmState::show_button, "");
    AdJustHelper::VideoAdImp(EVideoAdImp::Gift);
    descNum->setText("");
    if (ad_place == RewardAdPlace::MYSTERY_CHEST)
        fillChest();
    else
        showCurrency();
}

void RewardVideoController::playParticles() {
    const int order = _sortingOrder;
    GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/newMain/RV_light_width", watchBtn, {}, /*scale=*/1,
                                       sortingName, order + 2, /*autoDestroy=*/false);
    GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/MysterychestLight", particlePos, {}, 0.8f,
                                       sortingName, order + 1, /*autoDestroy=*/false);
    Extensions::SetUISorting(_desc_sprite->object(), order + 10, sortingName);  // the light shines behind it
}

void RewardVideoController::fillChest() {
    titleLabel->setText(GameUtil::GetLocalText("UI_mystery_chest"));
    desText->setText(GameUtil::GetLocalText("Lbl_PopupRewardVideo_text"));
    const auto [atlas, picture] = GameUtil::GetCoinReward(islandOfCoins(ad_place), reward_id::kCoins);
    GameUtil::SetDynImage(chestCoin, atlas, picture);
    BrightmoorHelper::Track("funcPopup", {kPopupNumber, int(Shown), FreeSource});
    mysteryChestFirst = PlayerPrefsEx::GetInt(kFirstChestKey, 1);
    const auto* row = RewardAdConfigTemplateByte::Tem({kChestRow});
    if (!row) return;
    const auto roll = RewardsMan::getInstance()->GetNewReward(mysteryChestFirst == 1 ? row->firstreward : row->reward);
    if (!roll.empty()) newReward = roll.front();
}

void RewardVideoController::showCurrency() {
    if (ad_place == RewardAdPlace::LEAVE_SHOP) {
        _desc_sprite->spriteName("reward_video_gems");
        _title_label->setText(GameUtil::GetLocalText("UI_rewardvideo_popup_desc3_text"));
        titleLabel->setText(GameUtil::GetLocalText("UI_rewardvideo_popup_title2_text"));
        return;
    }
    const std::string coins = "vale2_reward_video_coin0.png";
    _desc_sprite->spriteName(
        CoinMan::getInstance()->getFitEffectSpriteName(coins, islandOfCoins(ad_place)).value_or(coins));
}

void RewardVideoController::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    GameUtil::AddClickButtonEvent(watchBtn, [this](auto&...) { watch(); });
    GameUtil::AddClickButtonEvent(closeBtn, [this](auto&...) { Hide(); });
}

void RewardVideoController::watch() {
    if (_state != WindowState::ShowComplete) return;
    BrightmoorHelper::Track("funcPopup", {kPopupNumber, int(Tapped), FreeSource, kVideoButton});
    const auto closed = [self = Ref(this), place = ad_place, reward = newReward](bool isEarned,
                                                                                 const std::string& text) {
        if (!isEarned) return;
        // A popup that has gone, or has nothing to pay, moves the chain on by its closing.
        const bool leadsOn = self && reward;
        if (leadsOn) self->isClose = false;
        if (self) self->Hide();
        if (place == RewardAdPlace::MYSTERY_CHEST) PlayerPrefsEx::SetInt(kFirstChestKey, 0);
        engine::logError("OnNotifyGetFree=,", text);
        AdControlMan::getInstance()->onRewardedVideoFinishedJsb(
            place, reward ? std::vector{*reward} : std::vector<NewReward>(), [leadsOn] {
                if (leadsOn) dispatch<ISLAND_CHECK_NEXT>(PopWindowInfo());
            });
    };
    AdUtil::getInstance()->ShowRewardedVideo(
        ERewardVideoType::MysteryChest, [](auto&) { AdJustHelper::VideoAdClick(EVideoAdClick::Gift); }, closed);
}

/// A player who has lost and refuses the chest is offered coins or gems next.
void RewardVideoController::OnHideComplete() {
    BrightmoorHelper::Track("funcPopup", {kPopupNumber, int(Closed)});
    if (isClose) {
        const bool hasLost = GameWorld::getInstance()->enterMainSceneReason == EnterMainSceneReason::fail;
        dispatch<ISLAND_CHECK_NEXT>(hasLost ? PopWindowInfo::coinsOrGems() : PopWindowInfo());
    }
    if (const Callback closed = std::exchange(closeCB, nullptr)) closed();
}

}
