#include "game/foundation/input/input_manager.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/ads/reward_video_controller.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/state/game_world.h"
#include "game/state/progress/level_helper.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/arrival/pop_window_info.h"
#include "game/worldmap/island/island_item.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {

constexpr int kWinsPerOffer = 8;

bool hasChest() { return AdControlMan::getInstance()->shouldShowRewardIcon(RewardAdPlace::MYSTERY_CHEST); }

void offer(ShowDiamondOrGold goods, int source, Callback closed) {
    const auto popup = PopupWindowFactory::Create<PopupDiamond>();
    if (!popup) return;
    popup->showDiamondOrGold = goods;
    popup->FreeSource = source;
    popup->CloseCallBack.add([closed = std::move(closed)](bool) { closed(); });
    InputManager::SetTouchEnable(true);
    popup->Show();
}

}

void IslandItem::RVCheck(PopWindowInfo& info) {
    const auto world = GameWorld::getInstance();
    switch (world->enterMainSceneReason) {
        case EnterMainSceneReason::fail:
            info = hasChest() ? PopWindowInfo{.isPopMysteryChest = true, .reason = PopWindowInfo::kAfterLoss}
                              : PopWindowInfo::coinsOrGems();
            break;
        case EnterMainSceneReason::success:
            if (world->successCount == 0 || world->successCount % kWinsPerOffer != 0) break;
            info.reason = PopWindowInfo::kAfterWin;
            GetRand(info);
            break;
        case EnterMainSceneReason::pause:
            info.reason = PopWindowInfo::kAfterLoss;
            GetRand(info);
            break;
        default: break;
    }
}

void IslandItem::GetRand(PopWindowInfo& info) {
    std::vector<bool*> candidates;
    if (GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Gold)) candidates.push_back(&info.isPopCoin);
    if (GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Diamond)) candidates.push_back(&info.isPopDiamond);
    if (hasChest()) candidates.push_back(&info.isPopMysteryChest);
    if (!candidates.empty()) *candidates[PopWindowInfo::draw(candidates.size())] = true;
}

void IslandItem::CheckMysteryChestDiaAndCoin() {
    const NextStep next(this);
    PopWindowInfo info;
    RVCheck(info);
    next(info);
}

void IslandItem::CheckMysteryChest(const engine::Any& args) {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const auto* info = args.peek<PopWindowInfo>();
    if (!info || !info->isPopMysteryChest) return next(args);
    const auto popup = PopupWindowFactory::Create<RewardVideoController>();
    if (!popup) return;
    popup->FreeSource = info->reason;
    popup->createFromCCB({}, RewardAdPlace::MYSTERY_CHEST);
    popup->Show();
    next.leaveToPopup();
}

void IslandItem::CheckAddCoinPop(const engine::Any& args) {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const auto* info = args.peek<PopWindowInfo>();
    const engine::Any handedOn = info ? args : engine::Any();
    const auto world = GameWorld::getInstance();
    const bool isAsked = world->backPopCoin || (info && info->isPopCoin);
    if (!isAsked || !LevelHelper::isLevelPass(AdUtil::kUnlockLevel)) return next(handedOn);

    const int source = std::exchange(world->backPopCoin, false) ? PopWindowInfo::kAfterMarket : info->reason;
    if (!GameUtil::IsShowFreeCoinOrDiamond(ShowDiamondOrGold::Gold)) return next(handedOn);
    offer(ShowDiamondOrGold::Gold, source, [next, handedOn] { next(handedOn); });
}

void IslandItem::CheckDiamondPopup(const engine::Any& args) {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const auto* info = args.peek<PopWindowInfo>();
    if (!info || !info->isPopDiamond) return next();
    offer(ShowDiamondOrGold::Diamond, info->reason, next);
}

}
