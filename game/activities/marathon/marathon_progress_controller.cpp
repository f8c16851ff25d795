#include "game/activities/marathon/marathon_progress_controller.h"

#include "engine/draw/skeleton.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/activities/marathon/marathon_reward_box_controller.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"

namespace zr {

// The plain bar

void MarathonProgressController::setProgress() {
    activity = MarathonActivity::find();
    if (!activity) return;
    updateProgressByValue(activity->passed);
    for (int i = 1; i <= int(activity->steps.size()); ++i)
        if (const ObjectRef box = findPart("ndReward", i)) box->setActive(isBoxShown(i, activity->passed));
}

void MarathonProgressController::updateProgressByValue(int passed) {
    if (lblStep) lblStep->setText(engine::toText(passed));
    const float segments = passed >= 2 ? float(passed - 1) : 0.5f * float(passed);
    progressTimer->setFillAmount(segments / float(activity->getLength()));
}

bool MarathonProgressController::isBoxShown(int index, int passed) const {
    const int step = activity->steps[index - 1];
    return passed < step || (passed == step && activity->choice == MarathonActivity::kChoosing) ||
           index == int(activity->steps.size());
}

ObjectRef MarathonProgressController::findPart(const char* name, int index) const {
    return object()->findDeep(engine::concat(name, index));
}

// The row with the cursor

void MarathonNoticeProgressController::fields(engine::Fields& f) {
    MarathonProgressController::fields(f);
    f("lbl111Step", lbl111Step)("NdCursor", NdCursor)("ndEffect", ndEffect)("CursorPos", CursorPos);
    f("TagIndexs", TagIndexs)("ProgressSk", ProgressSk);
}

void MarathonNoticeProgressController::onFirstFrame() { raiseInPopup(NdCursor, 49); }

Ref<MarathonRewardBoxController> MarathonNoticeProgressController::findBox(int index) const {
    const ObjectRef box = findPart("ndReward", index);
    return box ? box->get<MarathonRewardBoxController>() : nullptr;
}

void MarathonNoticeProgressController::setProgress(const Ref<MarathonNoticeController>& parent) {
    activity = MarathonActivity::find();
    if (activity) fill(activity->passed, parent);
}

void MarathonNoticeProgressController::fill(int passed, const Ref<MarathonNoticeController>& parent) {
    if (!ParentController) ParentController = parent;
    buildPath();
    const std::vector<int>& steps = activity->steps;
    if (targetIndex == 0) targetIndex = std::min(int(std::ranges::upper_bound(steps, passed) - steps.begin()) + 1, 3);
    for (int i = 1; i <= int(steps.size()); ++i) {
        const bool isShown = isBoxShown(i, passed);
        if (i <= int(TagIndexs.size())) {
            TagIndexs[i - 1]->setText(engine::toText(steps[i - 1]));
            TagIndexs[i - 1]->object()->parent()->setActive(isShown);
        }
        if (const auto box = findBox(i)) {
            box->object()->setActive(isShown);
            box->init(i == targetIndex, ParentController, nullptr);
        }
        if (const ObjectRef sign = findPart("ndIndicator", i)) sign->setActive(!isShown);
    }
    updateProgressByValue(passed);
}

/// The heights follow the anchors; along the row the points are evenly spaced.
void MarathonNoticeProgressController::buildPath() {
    NewCursorPos.clear();
    const int stride = activity->steps.size() >= 2 ? activity->steps[1] - activity->steps[0] : 0;
    if (CursorPos.size() < 4 || stride <= 0) return;
    for (int point = 0; point <= 3 * stride; ++point) {
        const int leg = std::min(point / stride, 2);
        NewCursorPos.push_back(
            {std::lerp(CursorPos[0].x, CursorPos[3].x, float(point) / float(3 * stride)),
             std::lerp(CursorPos[leg].y, CursorPos[leg + 1].y, float(point) / float(stride) - float(leg)), 0});
    }
}

engine::Vec3 MarathonNoticeProgressController::placeAt(int passed) const {
    return NewCursorPos[std::clamp(passed, 0, int(NewCursorPos.size()) - 1)];
}

void MarathonNoticeProgressController::updateProgressByValue(int passed) {
    if (lbl111Step) lbl111Step->setText(engine::toText(passed));
    if (NewCursorPos.empty()) return;
    updateEffectVisibleByValue(passed);
    if (ProgressSk) return;
    NdCursor->setLocalPosition(placeAt(passed));
    progressTimer->setFillAmount(float(passed) / float(activity->getLength()));
}

void MarathonNoticeProgressController::updateEffectVisibleByValue(int passed) {
    if (!ndEffect) return;
    ndEffect->setActive(passed != 0 && std::ranges::count(activity->steps, passed) == 0);
    if (!ndEffect->activeSelf()) return;
    engine::delay(0.5, this, [this] {
        if (!EffectObj)
            EffectObj = playInPopup("Marathon/Particles/P_GiftProgress.prefab", ndEffect->child(0), 10, false);
    });
}

void MarathonNoticeProgressController::playBar(int from, int to, float speed) {
    const auto track = ProgressSk ? ProgressSk->current(0) : nullptr;
    if (!track) return;
    const float secondsPerWin = 3 / float(activity->getLength());
    track->timeScale = speed;
    track->animationStart = secondsPerWin * float(from);
    track->animationEnd = secondsPerWin * float(to);
}

void MarathonNoticeProgressController::ProgressAnim() {
    activity = MarathonActivity::find();
    if (activity) playBar(activity->passed, activity->passed, 0);
}

void MarathonNoticeProgressController::playIncreaseProgressAnim(Callback callback,
                                                                const Ref<MarathonNoticeController>& parent) {
    activity = MarathonActivity::find();
    if (!activity) return;
    const int passed = activity->passed;
    fill(passed - 1, parent);
    playBar(passed - 1, passed, 0.1f);
    if (!ProgressSk && !NewCursorPos.empty()) {
        engine::moveLocalTo(NdCursor, placeAt(passed), 1).delay(0.3);
        engine::fillTo(progressTimer, float(passed) / float(activity->getLength()), 1).delay(0.3);
    }
    engine::delay(2, this, [this, passed, callback = std::move(callback)] {
        updateProgressByValue(passed);
        if (callback) callback();
    });
}

// Boxes

void MarathonNoticeProgressController::liftLid(int index) {
    const auto box = findBox(index);
    if (!box) return;
    box->Sk->set(0, "aniopen", false);
    playInPopup("Marathon/Particles/P_GiftShineOpen03.prefab", box->object(), 30, true);
}

void MarathonNoticeProgressController::openBox(int index, const Callback& onBoxOpen) {
    if (findBox(index) && onBoxOpen) onBoxOpen();
}

void MarathonNoticeProgressController::hideRewardAndShowIndicator(int index, Callback onBoxOpen) {
    const auto box = findBox(index);
    if (!box) return;
    PBase::SetSceneTouchEnable(false);
    liftLid(index);
    engine::delay(0.5, this, [this, box, index] {
        if (const ObjectRef sign = findPart("ndIndicator", index)) {
            sign->setActive(true);
            SoundManager::ExecuteEvent("Common_SignAppears");
            sign->get<MarathonIndicatorController>()->onFirstShow();
        }
        SoundManager::ExecuteEvent("Common_BoxDisappear");
        box->object()->setActive(false);
    });
    engine::delay(0.8, this, [onBoxOpen = std::move(onBoxOpen)] {
        if (onBoxOpen) onBoxOpen();
        PBase::SetSceneTouchEnable(true);
    });
}

void MarathonNoticeProgressController::unlockBox(int index) {
    const auto box = findBox(index + 1);
    if (!box) return;
    SoundManager::ExecuteEvent("Common_BubbleDisappear");
    if (const auto track = box->Sk->set(0, "anispecialopen", false))
        track->complete.connect(box, [box](const std::string&) { box->BoxParticle(); });
}

}
