#include "game/foundation/singletons.h"

namespace zr {

void Initializer::InitLoader() {
    ClearSingletonStatus();
    TAMSOR::Initializer::InitLoader();
}

ObjectRef detail::bootObject(std::string_view name) {
    if (auto found = engine::find(name)) return found;
    return engine::create(std::string(name));
}

void detail::destroyDuplicate(engine::Component& duplicate, const engine::Component& maker, std::string_view type) {
    const ObjectRef parent = duplicate.object()->parent(), own = maker.object()->parent();
    engine::logWarning("Destroy unused instances of ", std::string(engine::simpleName(type)), "   Boot has/have ",
                       own ? own->childCount() : 0, " child(ren)");
    engine::destroy(parent && parent->childCount() == 1 ? parent : ObjectRef(duplicate.object()));
}

bool detail::isAboutToWake(const engine::Component& placed) {
    for (ObjectRef object = placed.object(); object; object = object->parent())
        if (!object->activeSelf()) return false;
    return !placed.isDestroying();
}

void detail::keepParent(engine::Component& manager) {
    if (const auto parent = manager.object()->parent()) engine::keep(parent);
}

}
