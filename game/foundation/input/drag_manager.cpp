/*
 * Carries one finger's drag from press to release. `SetDragInfo` stores the callbacks and reports
 * the press, `onFrame` then reports each position, and `EndDragCall` reports the end and perhaps a
 * click before the drag is forgotten. Touch counts of the previous frame are kept so that a finger
 * which vanished without an end phase also closes the drag.
 */
#include "game/foundation/input/drag_manager.h"

#include "engine/ui/input.h"

namespace Sable {

void DragManager::onAwake() {
    Instance(this);
    engine::keep(ObjectRef(object()));
}

void DragManager::SetDragInfo(DragInfo info) {
    if (mDragInfo) return;
    ReleaseDragInfo();  // fingers counted at the end of the last drag say nothing about this one
    // Stored before the position is read, because `GetMousePosition` finds the finger through
    // `mDragInfo`. The local copy keeps the callbacks alive if the press callback releases the
    // drag.
    const auto drag = mDragInfo = std::make_shared<const DragInfo>(std::move(info));
    const engine::Vec3 position = GetMousePosition();
    mPointDownPos = position;
    drag->onPointDownCallBack(position, drag->ownerGo);
}

void DragManager::ReleaseDragInfo() {
    mDragInfo = nullptr;
    mLastFrameTouch = 0;
    mLastFrameRelease = false;
}

void DragManager::onFrame() {
    if (!mDragInfo) return;
    // Compares with the previous frame's counts, so it must run before `WebGLTouch` overwrites
    // them.
    if (WebGLTouchJudge()) return EndDragCall();
    const auto drag = mDragInfo;  // callbacks may release it
    engine::Vec3 position;
    if (!GetCurTouchPos(position))
        EndDragCall();
    else if (drag->onDragCallBack)
        drag->onDragCallBack(position, drag->ownerGo);
    WebGLTouch();
}

bool DragManager::WebGLTouchJudge() const {
    // Two fingers last frame, none of them ending, and one now: a finger was lost. After an ended
    // or cancelled touch, a smaller count is expected.
    return int(engine::input().touches().size()) < mLastFrameTouch && !mLastFrameRelease;
}

void DragManager::WebGLTouch() {
    const auto& touches = engine::input().touches();
    mLastFrameRelease = std::ranges::any_of(touches, [](const engine::Touch& touch) {
        return touch.phase == engine::TouchPhase::Ended || touch.phase == engine::TouchPhase::Cancelled;
    });
    mLastFrameTouch = int(touches.size());
}

bool DragManager::GetCurTouchPos(engine::Vec3& position) const {
    position = {};
    const auto& touches = engine::input().touches();
    const auto own = std::ranges::find(touches, mDragInfo ? mDragInfo->fingerID : -1, &engine::Touch::finger);
    if (!mDragInfo || own == touches.end()) return false;
    position = own->position;
    return true;
}

engine::Vec3 DragManager::GetMousePosition() const {
    if (engine::input().touches().empty()) return engine::input().position();
    engine::Vec3 position;
    GetCurTouchPos(position);
    return position;
}

bool DragManager::JudgeClick(engine::Vec3 up) const { return (up - mPointDownPos).length() <= mDistanceForClick; }

void DragManager::EndDragCall() {
    const auto drag = mDragInfo;
    // A `shared_ptr` runs its deleter even for a null pointer. The release comes after both
    // callbacks, so a `SetDragInfo` made inside them is still ignored.
    const std::shared_ptr<void> over(nullptr, [this](void*) { ReleaseDragInfo(); });  // also when a callback fails
    const engine::Vec3 position = GetMousePosition();
    const bool click = JudgeClick(position);
    if (drag->onEndDragCallBack) drag->onEndDragCallBack(position, drag->ownerGo);
    if (click && drag->onPointClickCallBack) drag->onPointClickCallBack(position, drag->ownerGo);
}

}
