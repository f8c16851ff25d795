#pragma once
#include "game/prelude.h"

namespace engine {
class Skeleton;
}

namespace zr {

/// One milestone's gift on the collection's popup.
class CommonCollectionBoxController : public engine::Component {
public:
    ObjectRef ndClosed;  ///< gone once its reward is claimed
    Ref<engine::Skeleton> ani;
    void fields(engine::Fields& f) override;

    void updateData(bool isOpen) { setState(isOpen); }
    void setState(bool isOpen) { ndClosed->setActive(!isOpen); }
    void showIdleAnim();
    /// `sortingLayer` is the order of its burst, `aniIndex` that burst's look.
    void showOpenAnim(Callback callback, int sortingLayer, int aniIndex);
    void onOpenAnimEnd();
    void onOpen();

private:
    Callback callback;
};

}
