#include "game/activities/collection/common_collection_activity.h"

#include "game/activities/activity_man.h"
#include "game/activities/collection/common_collection_main_controller.h"
#include "game/foundation/util/game_util.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/p_base.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

std::shared_ptr<CommonCollectionActivity> CommonCollectionActivity::find() {
    return ActivityMan::getInstance()->getActivity<CommonCollectionActivity>(ActivityId::COMMON_COLLECTION);
}

bool CommonCollectionActivity::loadLocalConfig(const ActivityDataJson&) {
    const CollectionactivityConfigTemlate* found = nullptr;
    for (const auto* row : CollectionactivityConfigTemlateByte::Lis())
        if (row->activityId == ActivityId::COMMON_COLLECTION && row->localId == _localId) found = row;
    if (!found) {
        engine::logError("no proper activity found to init CommonCollectionActivity");
        return false;
    }
    setCollectionTarget(found->collectionTarget);
    if (getData().instanceId.empty()) getData().initFromJsonObj(milestonesOf(*found), _instanceId);
    ActivityDataJson record;
    record.activityId = found->activityId;
    record.activityName = found->activityName;
    record.activityType = found->activityType;
    record.isHoliday = found->isHoliday;
    record.pinkLevelInvalid = found->pinkLevelInvalid;
    _activityConfig = found;
    return loadLocalConfig2(record);
}

void CommonCollectionActivity::onInit() {
    Collection2Activity::onInit();
    subscribe({on<ACTIVITY_TIME_END>(this, &CommonCollectionActivity::onActivityEnd),
               on<RESET_COLLECT_GUIDE>(this, &CommonCollectionActivity::resetGuide)});
}

void CommonCollectionActivity::setCollectionTarget(int target) {
    Collection2Activity::setCollectionTarget(target);
    if (collectionTarget == CommonCollectionTarget::Customer) targetText = "UI_rush_main02";
    if (collectionTarget == CommonCollectionTarget::Dish) targetText = "UI_rush_main03";
}

// Rewards

void CommonCollectionActivity::claimReward(int index, Callback callback) {
    if (!getData().canClaimReward(index)) return;
    BrightmoorHelper::Track("collection", {2, idText(), index + 1});
    if (index == 2) BrightmoorHelper::Track("collection", {1, idText(), 3});
    PBase::SetSceneTouchEnable(false);
    BMUtils::getInstance()->activityId = idText();
    DunlinTrackHelper::SendFoodRushEvent(_localId, index + 1, getLeftTime());
    const std::vector<Reward> goods = getData().getMileStoneAtIndex(index).reward.rewards;
    RewardsMan::getInstance()->AddRewardsData(goods, "collection_reward", ResourcesFromType::none);
    onRewardClaimed(index);
    GameUtil::DelayCall(0.1f, [goods, callback] {
        RewardsMan::getInstance()->addRewardsWithAnimation(goods, "", ResourcesFromType::none,
                                                           {.landed = callback, .onlyAni = true});
    });
}

void CommonCollectionActivity::onRewardClaimed(int index) {
    getData().claimReward(index);
    dispatch<COMMON_COLLECTION_REWARD_CLAIMED>();
}

void CommonCollectionActivity::onActivityEnd() {
    BrightmoorHelper::Track("collection", {3, idText(), "", getData().curClaimedReward()});
}

// Its popup

std::string CommonCollectionActivity::mainTemplate() const {
    return _localId == kForestVariant ? "CommonCollection/Prefabs/FoodRush01.prefab"
                                      : "CommonCollection/Prefabs/FoodRush02.prefab";
}

bool CommonCollectionActivity::autoPopup(Callback, const std::string&) {
    return doNoticeOrMainPopup("activity", "CommonCollectionMainController", false, "main_poped_", mainTemplate());
}

void CommonCollectionActivity::showMain(bool) {
    if (!isOpen()) return;
    const auto popup = PopupWindow::PopupWindowFactory::Create<CommonCollectionMainController>(mainTemplate());
    if (!popup) return;
    popup->Show();
    popup->SetClickPlay(true);
}

std::string CommonCollectionActivity::getActivityTargetText() const {
    return targetText.empty() ? "" : GameUtil::GetLocalText(targetText);
}

void CommonCollectionActivity::resetGuide() { PlayerPrefsEx::SetInt(kGuideKey, 0); }

}
