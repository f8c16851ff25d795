#pragma once
#include "game/prelude.h"

namespace Sable {

/// What a press wants to hear of its finger. Positions are on the screen; only `onPointDownCallBack` is needed.
struct DragInfo {
    using DragCallback = std::function<void(engine::Vec3 position, const ObjectRef& owner)>;
    DragCallback onPointDownCallBack, onPointClickCallBack, onDragCallBack, onEndDragCallBack;
    int fingerID = 0;
    ObjectRef ownerGo;

    DragInfo(int fingerID, DragCallback pointDown, DragCallback pointClick, DragCallback drag, DragCallback endDrag,
             ObjectRef owner)
        : onPointDownCallBack(std::move(pointDown)),
          onPointClickCallBack(std::move(pointClick)),
          onDragCallBack(std::move(drag)),
          onEndDragCallBack(std::move(endDrag)),
          fingerID(fingerID),
          ownerGo(owner) {}
};

/// Follows one finger after its press: drag in each frame, end of the drag, and a click when the finger never moved.
/// One drag at a time; a second press meanwhile is ignored.
class DragManager : public engine::Component {
public:
    static Ref<DragManager> Instance() { return *instance_; }
    static void Instance(const Ref<DragManager>& other) { *instance_ = other; }

    void SetDragInfo(DragInfo info);
    void ReleaseDragInfo();  ///< forgets the drag; nobody hears of it

    bool WebGLTouchJudge() const;                       ///< a finger vanished without having been lifted
    void WebGLTouch();                                  ///< remembers this frame's fingers for the next one
    bool GetCurTouchPos(engine::Vec3& position) const;  ///< false: the drag's finger is gone
    engine::Vec3 GetMousePosition() const;
    bool JudgeClick(engine::Vec3 up) const;

protected:
    void onAwake() override;
    void onFrame() override;

private:
    void EndDragCall();

    static inline engine::Static<Ref<DragManager>> instance_;
    std::shared_ptr<const DragInfo> mDragInfo;
    bool mLastFrameRelease = false;
    int mLastFrameTouch = 0;
    engine::Vec3 mPointDownPos;
    float mDistanceForClick = 0.5f;
};

}
