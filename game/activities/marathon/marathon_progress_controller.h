#pragma once
#include "game/activities/marathon/marathon_notice_controller.h"

namespace engine {
class Skeleton;
}

namespace zr {

class MarathonRewardBoxController;

/// A run as a plain bar with the children "ndReward1" to "ndReward3".
class MarathonProgressController : public engine::Component {
public:
    Ref<engine::Text> lblStep;  ///< optional
    Ref<engine::Image> progressTimer;
    Ref<MarathonNoticeController> ParentController;
    FIELDS_OF(engine::Component, lblStep, progressTimer, ParentController)

    void setProgress();
    virtual void updateProgressByValue(int passed);
    void playProgressClearAnim() {}

protected:
    bool isBoxShown(int index, int passed) const;  ///< a box that was passed by is gone, but never the last one
    ObjectRef findPart(const char* name, int index) const;

    std::shared_ptr<MarathonActivity> activity;
};

/// The run of the marathon's popups: a cursor on a path, the boxes, and a sign "ndIndicator…" where one was passed by.
class MarathonNoticeProgressController : public MarathonProgressController {
public:
    Ref<engine::Text> lbl111Step;  ///< the wins; optional
    ObjectRef NdCursor, ndEffect;
    std::vector<engine::Vec3> CursorPos;       ///< at the start and at each box
    std::vector<Ref<engine::Text>> TagIndexs;  ///< the wins that each box needs
    Ref<engine::Skeleton> ProgressSk;          ///< optional: an animation of 3 s that stands in for bar and cursor
    void fields(engine::Fields& f) override;

    void setProgress(const Ref<MarathonNoticeController>& parent);
    void ProgressAnim();
    void playIncreaseProgressAnim(Callback callback, const Ref<MarathonNoticeController>& parent);
    void updateProgressByValue(int passed) override;

    // Boxes, from 1
    void liftLid(int index);  ///< only to be seen
    void openBox(int index, const Callback& onBoxOpen);
    void hideRewardAndShowIndicator(int index, Callback onBoxOpen);
    void unlockBox(int index);  ///< the one after `index`

protected:
    void onFirstFrame() override;

private:
    void fill(int passed, const Ref<MarathonNoticeController>& parent);
    void buildPath();
    engine::Vec3 placeAt(int passed) const;
    void updateEffectVisibleByValue(int passed);
    void playBar(int from, int to, float speed);
    Ref<MarathonRewardBoxController> findBox(int index) const;

    std::vector<engine::Vec3> NewCursorPos;  // one point for each number of wins
    int targetIndex = 0;                     // the box that the run heads for; chosen once
    ObjectRef EffectObj;
};

}
