#include "game/activities/milestone/milestone_markers.h"

#include "game/activities/milestone/milestone_activity.h"

namespace zr {

void MilestoneMarker::initWithMilestoneId(std::shared_ptr<MilestoneActivity> owner, int id) {
    activity = std::move(owner);
    milestoneId = id;
    milestone = activity->getMilestoneById(id);
    if (milestone) refresh();
}

void MilestoneMarker::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    subscribe({on<MILESTONE_SHOW_NEXT_GIFT>(this, &MilestoneMarker::onShowNextGift)});
}

void MilestoneMarker::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    unsubscribe({on<MILESTONE_SHOW_NEXT_GIFT>(this, &MilestoneMarker::onShowNextGift)});
}

bool MilestoneMarker::isMeant(const engine::Any& activityId) const {
    return milestone && (activityId.isNone() || activityId.get<int>() == activity->getActivityId());
}

void MilestoneMarker::onShowNextGift(const engine::Any& activityId) {
    if (isMeant(activityId)) refresh();
}

// The box

void MilestoneRewardBoxController::OnBeginShow() {
    MilestoneMarker::OnBeginShow();
    subscribe({on<MILESTONE_BOX_OPEN>(this, &MilestoneRewardBoxController::onBoxOpening)});
}

void MilestoneRewardBoxController::OnBeginHide() {
    MilestoneMarker::OnBeginHide();
    unsubscribe({on<MILESTONE_BOX_OPEN>(this, &MilestoneRewardBoxController::onBoxOpening)});
}

void MilestoneRewardBoxController::refresh() {
    enableDescription();
    rootNode->setActive(!activity->isMileRewardClaimed(milestoneId));
}

void MilestoneRewardBoxController::onBoxOpening(const engine::Any& activityId) {
    if (isMeant(activityId) && activity->canClaimReward(*milestone)) dispatch<ADD_MASK>();
}

void MilestoneRewardBoxController::onBoxOpened(const ObjectRef&) {
    dispatch<REMOVE_MASK>();
    if (milestone) activity->tryPopClaimRewardDlg(*milestone);
    rootNode->setActive(false);
}

// The sign

void MilestoneSignController::refresh() {
    rootNode->setActive(!milestone->hiddenBeforeUnlock && !activity->isMilestoneUnlocked(milestoneId) &&
                        milestone->boxAvatar == 0);
}

}
