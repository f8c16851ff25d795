#include "game/activities/collection/collection2_activity.h"

#include "game/activities/activity_man.h"
#include "game/activities/collection/common_collection_activity_entrance_controller.h"
#include "game/config/level_config.h"
#include "game/level/states/c_input_event.h"
#include "game/level/states/game_fsm.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/ui/hud/common_ui.h"

namespace zr {

using enum CommonCollectionTarget;

bool Collection2Activity::loadLocalConfig(const ActivityDataJson& o) {
    isPinkLevelInvalid = o.pinkLevelInvalid;
    ActivityBase::loadLocalConfig(o);
    _needUnlock = true;
    return true;
}

void Collection2Activity::onInit() {
    subscribe({on<ORDER_CHECKOUTED>([this] { count(CommonCollectionTarget::Customer); })});
    subscribe({on<FOOD_PROVIDED>([this] { count(Dish); })});
    subscribe({on<COMBO_CHANGED>([this](const CInputEvent& step) {
        if (step.stage > 0) count(Combo);
    })});
    subscribe({on<CUSTOMER_BORN>([this] { ++customerBornOfThisLevel; })});
}

void Collection2Activity::setCollectionTarget(int target) {
    collectionTarget = CommonCollectionTarget(target);
    islandShowIconName = collectionTarget == CommonCollectionTarget::Customer ? "Collection-icon02"
                         : collectionTarget == Combo                          ? "common_icon_combo.png"
                                                                              : "Collection-icon01";
    smallIconName = collectionTargetBgIcon = islandShowIconName;
}

void Collection2Activity::count(CommonCollectionTarget kind) {
    if (kind == collectionTarget && isProgressingInLevel()) ++itemCollectedOfThisLevel;
}

// Which levels count

bool Collection2Activity::runsBeside(const std::shared_ptr<IActivity>& other) const {
    return !other || std::ranges::count(compatibleActivities, engine::toText(other->getActivityId())) > 0;
}

bool Collection2Activity::isCompatibleWithLevel(const std::string& levelId) const {
    if (isPinkLevelInvalid == 1 && LevelHelper::isLevelReopen(levelId)) return false;
    return runsBeside(ActivityMan::getInstance()->getActivityByLevelId(levelId));
}

bool Collection2Activity::isCompatibleWithCurrentIsland() const {
    const std::string island = engine::toText(IslandMan::getInstance()->getCurrentIslandID());
    return runsBeside(ActivityMan::getInstance()->getActivityByIsland(island));
}

// A level

void Collection2Activity::onLevelStart(const std::shared_ptr<GameFSM>& fsm) {
    itemCollectedOfThisLevel = customerBornOfThisLevel = lastLevelCollectedItems = 0;
    _isProgressingInLevel = isProgressingById(fsm->getLevelConfig()->levelId);
}

void Collection2Activity::onJudgePink(const LevelConfig& level, const LevelResult&) {
    isPink = LevelHelper::hasSiblingReopen(level) ? 2 : 1;
}

void Collection2Activity::onLevelPassed(const LevelConfig&, const LevelResult&) {
    constexpr int kMostItemsForACustomer = 3;  // no honest level has more
    const int items = itemCollectedOfThisLevel;
    if (items > kMostItemsForACustomer * customerBornOfThisLevel) return;
    lastLevelCollectedItems = lastLevelCollectedItemsShow = items;
    addCollectionItemCount(items);
    shouldShowCollectAnim = items > 0;
    reportLevel(isPink, items);
    customerBornOfThisLevel = 0;
}

void Collection2Activity::onLevelFailed(const LevelConfig&, bool, const LevelResult&) {
    lastLevelCollectedItems = itemCollectedOfThisLevel;
    dropItems(isPink);
}

void Collection2Activity::onAbortGame(int levelId) {
    dropItems(LevelHelper::isLevelReopen(engine::toText(levelId)) ? 2 : 1);
}

void Collection2Activity::dropItems(int pink) {
    itemCollectedOfThisLevel = 0;
    shouldShowCollectAnim = false;
    reportLevel(pink, 0);
}

void Collection2Activity::reportLevel(int pink, int items) const {
    BrightmoorHelper::Track("collection", {4, idText(), "", "", pink, items});
}

bool Collection2Activity::needExitConfirm(const std::string&, bool) {
    return isProgressingInLevel() && itemCollectedOfThisLevel > 0;
}

std::string Collection2Activity::getExitConfirmController(bool isAbortGame) const {
    return isAbortGame ? "ConfirmExitController" : "CommonCollectionExitConfirmController";
}

// For its views

bool Collection2Activity::playAnimation() {
    if (!std::exchange(shouldShowCollectAnim, false)) return false;
    const auto hud = *CommonUI::Instance;
    const auto entrance = engine::as<CommonCollectionActivityEntranceController>(hud ? hud->activityControl : nullptr);
    if (entrance && isProgressing()) entrance->showProgressAppearAnim();
    return true;
}

std::string Collection2Activity::getIslandShowAnimIconName() const {
    if (islandShowIconName.empty()) engine::logError("set bone name in derived class");
    return islandShowIconName;
}

}
