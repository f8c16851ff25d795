#include "game/ui/widgets/whales.h"

#include "engine/draw/skeleton.h"

namespace zr {

void Whales::onAwake() {
    jump();
    if (!whalesSke) return;
    whalesSke->set(0, "aniRun", true);
    whalesSke->complete.add({this, &Whales::jump});
}

void Whales::jump() {
    const engine::Vec3 scale = object()->localScale();
    const float width = std::abs(scale.x);
    if (const auto& end = isfrom ? fromPos : endPos) object()->setPosition(end->position());
    object()->setLocalScale({isfrom ? width : -width, scale.y, scale.z});
    isfrom = !isfrom;
}

}
