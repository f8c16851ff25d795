/*
 * Keeps one instance per manager class and decides when it may be made, adopted or ended. The
 * `Instance()` templates call `obtain`, which adopts a manager placed in a scene or builds one
 * under the boot object. `onAwake` claims the slot if it is still empty and ends the other
 * managers of that class. `onQuit` marks the class in its status table, and `obtain` then refuses
 * it until the table is cleared.
 */
#include "game/foundation/singletons.h"

namespace zr {

void Initializer::InitLoader() {
    ClearSingletonStatus();
    TAMSOR::Initializer::InitLoader();
}

void Initializer::DestroyWithSave() {
    auto managers = engine::findAll<detail::Manager>(true);
    // Stable, so managers with equal places keep the order they were found in. Places 43, 0 and 21
    // end as 21, then 43; 0 is passed over.
    std::ranges::stable_sort(managers, {}, [](const auto& manager) { return manager->saveEnd(); });
    for (const auto& manager : managers)
        if (manager->saveEnd() != kOutlivesSave) engine::destroy(manager->object());
}

ObjectRef detail::bootObject(std::string_view name) {
    if (auto found = engine::find(name)) return found;
    return engine::create(std::string(name));
}

void detail::destroyDuplicate(engine::Component& duplicate, const engine::Component& maker, std::string_view type) {
    const ObjectRef parent = duplicate.object()->parent(), own = maker.object()->parent();
    engine::logWarning("Destroy unused instances of ", std::string(engine::simpleName(type)), "   Boot has/have ",
                       own ? own->childCount() : 0, " child(ren)");
    // A parent whose only child is the duplicate goes with it, so no empty boot object stays
    // behind.
    engine::destroy(parent && parent->childCount() == 1 ? parent : ObjectRef(duplicate.object()));
}

namespace {

/// Switched on with all its parents, although the scene that it comes with may not have woken it yet.
bool isAboutToWake(const engine::Component& placed) {
    for (ObjectRef object = placed.object(); object; object = object->parent())
        if (!object->activeSelf()) return false;
    return !placed.isDestroying();
}

Ref<engine::Component> findPlaced(const detail::ManagerClass& wanted) {
    for (const auto& placed : engine::findAll<detail::Manager>(true))
        if (wanted.includes(*placed) && isAboutToWake(*placed)) return placed;
    return nullptr;
}

}

bool detail::ManagerClass::obtain(std::string_view root) {
    // False also keeps `ZRMonoSingleton` from running `Initialize` a second time on an existing
    // instance.
    if (*instance || (*destroying)[type]) return false;
    const ObjectRef parent = bootObject(root);
    *instance = findPlaced(*this);
    if (!*instance) {
        const ObjectRef object = engine::create(std::string(engine::simpleName(name)));
        *instance = addTo(*object);
        object->setParent(parent);
    }
    engine::keep(parent);
    return true;
}

void detail::Manager::onAwake() {
    ManagerClass& own = ownClass();
    // The slot is filled before the search, so this manager is not taken for a duplicate of
    // itself.
    if (!*own.instance) *own.instance = this;
    for (const auto& other : engine::findAll<Manager>())
        if (own.includes(*other) && !(*own.instance == other.get())) destroyDuplicate(*other, *this, own.name);
    if (const auto parent = object()->parent()) engine::keep(parent);
    Init();
}

void detail::Manager::onQuit() {
    if (isInstance()) (*ownClass().destroying)[ownClass().type] = true;
}

}
