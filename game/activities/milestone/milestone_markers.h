#pragma once
#include "game/state/events/event_dispatcher.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class MilestoneActivity;
struct Milestone;

/// Something that stands at a milestone on the activity's map, and follows the activity's events while it is shown.
class MilestoneMarker : public PopupWindow::PopupWindowBase {
public:
    std::shared_ptr<MilestoneActivity> activity;
    const Milestone* milestone = nullptr;  ///< the activity's
    int milestoneId = 0;
    ObjectRef rootNode;
    FIELDS_OF(PopupWindowBase, rootNode)

    void initWithMilestoneId(std::shared_ptr<MilestoneActivity> owner, int id);
    void OnBeginShow() override;
    void OnBeginHide() override;

protected:
    virtual void refresh() {}
    bool isMeant(const engine::Any& activityId) const;  ///< an event without an argument is for all

private:
    void onShowNextGift(const engine::Any& activityId);
};

/// The box of a milestone, until its reward is claimed.
class MilestoneRewardBoxController : public MilestoneMarker {
public:
    bool canShowDescription = false;
    ObjectRef ndGamble;  ///< the badge of a double reward
    FIELDS_OF(MilestoneMarker, ndGamble)

    void onBoxOpened(const ObjectRef& obj);
    void onBoxClicked(const ObjectRef&) {}
    void disableDescription() { canShowDescription = false; }
    void enableDescription() { canShowDescription = true; }
    void OnBeginShow() override;
    void OnBeginHide() override;

protected:
    void refresh() override;

private:
    void onBoxOpening(const engine::Any& activityId);
};

/// The sign at a locked milestone that has no box.
class MilestoneSignController : public MilestoneMarker {
protected:
    void refresh() override;
};

}
