/*
 * Runs the button that gives coins for a rewarded video. On waking it picks the icon of the
 * current island, then either sets up the offer or hides itself. The end of the video leads to
 * payForVideo, a free function that needs neither the button nor the market page, and the button,
 * if it still exists, checks again whether it may stay.
 */
#include "game/levelentry/market/market_ui_view_coin_ad_item.h"

#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

constexpr auto kPlace = RewardAdPlace::LEAVE_UPGRADE_REWARD;
constexpr const char* kRewardRow = "50002";

bool mayOffer() { return AdControlMan::getInstance()->shouldShowRewardIcon(kPlace); }

/// The market may be gone by the time the video ends.
void payForVideo() {
    const auto rewards = RewardsMan::getInstance()->GetNewReward(kRewardRow);
    // Without a reward row nothing is counted or reported, and no popup appears.
    if (rewards.empty()) return;
    // Only the first reward of the row is used, and the same amount goes to tracking and to the
    // popup.
    const int coins = rewards.front().count;
    PlayerPrefsEx::SetInt("PopupFreeCoin", PlayerPrefsEx::GetInt("PopupFreeCoin") + 1);
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), CoinType::CoinType1,
                                           ResourcesFromType::get_vad, coins, "", "video", "vadcoin3");
    // Reported before the popup is created, so a failure there doesn't lose it.
    AdControlMan::getInstance()->onRewardedVideoFinishedJsb(kPlace);
    const auto popup = PopupWindow::PopupWindowFactory::Create<PopupGetPower>();
    if (!popup) return;
    popup->Init(coins, PopupGetPower::AwardType::upgradeCoin);
    popup->Show();
}

}

void MarketUIViewCoinAdItem::onAwake() {
    // On island 3 this gives "RV01_m3", which serves both as the end of the path and as the
    // picture's name.
    const std::string picture = engine::concat(imgName, "_m", IslandMan::getInstance()->getCurrentIslandID());
    GameUtil::SetDynImage(icon, prePath + picture, picture);
    if (mayOffer())
        offer();
    else
        object()->setActive(false);
}

void MarketUIViewCoinAdItem::offer() {
    DunlinTrackHelper::SendVideoADEvent(AdFromType::vadcoin3, AdBmState::show_button, "");
    AdJustHelper::VideoAdImp(EVideoAdImp::Coin);
    GameUtil::AddClickEvent(object(), [this](auto&...) { showVideo(); });
    if (GameUtil::IsIpad()) {
        object()->setLocalScale(0.8f);
        // The shift is relative to the current position, so offer() must run only once; a second
        // call would move the button by another (-20, 55).
        object()->rect()->setAnchoredPosition(object()->rect()->anchoredPosition() + engine::Vec2(-20, 55));
    }
    GameUtil::PlayQActionSometimes(object(), 0.05f, 0.3f);
    // The page is looked up when the delay ends. If the button has no MarketUIView above it, the
    // light is left out.
    engine::delay(0.2, this, [this] {
        if (const auto page = object()->getInParents<MarketUIView>())
            page->playEffect("Particles/Partical_Prefab/newMain/RV_light", icon, 10);
    });
}

void MarketUIViewCoinAdItem::showVideo() {
    // The closing callback holds a reference to the button's object instead of this component, so
    // it can tell whether the button still exists.
    AdUtil::getInstance()->ShowRewardedVideo(
        ERewardVideoType::UpgradeSceneFixedCoin, [](auto&) { AdJustHelper::VideoAdClick(EVideoAdClick::Coin3); },
        [button = ObjectRef(object())](bool isRewarded, auto&) {
            if (isRewarded) payForVideo();
            // One second later the button is shown or hidden by the same test as on waking, so it
            // can be used again while videos remain on offer.
            if (button) engine::delay(1, button, [button] { button->setActive(mayOffer()); });
        });
}

}
