#include "game/activities/collection/common_collection_box_controller.h"

#include "engine/draw/skeleton.h"
#include "game/foundation/effects/particle_util.h"

namespace zr {

void CommonCollectionBoxController::fields(engine::Fields& f) {
    Component::fields(f);
    f("ndClosed", ndClosed)("ani", ani);
}

void CommonCollectionBoxController::showIdleAnim() { ani->set(0, "aniIdle", true); }

void CommonCollectionBoxController::showOpenAnim(Callback whenOpen, int sortingLayer, int aniIndex) {
    setState(false);
    callback = std::move(whenOpen);
    ani->set(0, "aniIdle", false);
    engine::delay(1, this, [this] {
        const auto opening = ani->set(0, "aniopen", false);
        if (!opening) return onOpenAnimEnd();
        opening->complete.connect(this, [this](const std::string&) { onOpenAnimEnd(); });
    });
    engine::delay(1.15, this, [this, sortingLayer, aniIndex] {
        GameUtil::playEffect(engine::concat("CommonCollection/Particles/P_GiftShineOpen0", aniIndex), object(),
                             "PopupUI1", sortingLayer);
    });
}

void CommonCollectionBoxController::onOpenAnimEnd() {
    setState(true);
    onOpen();
}

void CommonCollectionBoxController::onOpen() {
    if (const Callback opened = std::exchange(callback, nullptr)) opened();
}

}
