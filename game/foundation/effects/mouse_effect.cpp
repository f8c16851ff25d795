/*
 * Shows a particle burst at the pointer and returns it to a pool when it has finished. The first
 * frame builds the pool from a hidden sample, so it must come before a burst can be played.
 */
#include "game/foundation/effects/mouse_effect.h"

#include "engine/draw/camera.h"
#include "engine/draw/particles.h"
#include "engine/ui/input.h"
#include "game/foundation/object_pool.h"
#include "game/foundation/util/extensions.h"

namespace zr {

using RQObjectPool::ObjectPoolManager;

void MouseEffect::onFirstFrame() {
    const auto sample = engine::instantiate(eff, object());
    sample->setActive(false);
    ObjectPoolManager::getInstance()->CreatePrefabPool("clickPool", sample, 10, true);
}

void MouseEffect::PlayClickParticle() {
    const auto burst = ObjectPoolManager::getInstance()->AllocationFromPool("clickPool");
    if (!burst) return;
    if (const auto camera = engine::Camera::main())
        burst->setPosition(camera->screenToWorld(engine::input().position()));
    Extensions::SetSortingLayer(burst, "PopupUI2", 50, true);
    for (const auto& system : burst->getAllInChildren<engine::ParticleSystem>()) system->restart(false);
    // Added anew for each burst, since the component removes itself once the burst is given back.
    burst->add<AutoRecyclePar>();
}

void AutoRecyclePar::onFirstFrame() { particleSystems = object()->getAllInChildren<engine::ParticleSystem>(); }

void AutoRecyclePar::onFrame() {
    // A system that no longer exists counts as stopped, and so does an empty list.
    if (!std::ranges::all_of(particleSystems, [](auto& system) { return !system || system->hasStopped(false); }))
        return;
    ObjectPoolManager::getInstance()->RecycleFromPool("clickPool", ObjectRef(object()));
    // Only this component goes; the burst itself stays with the pool.
    engine::destroy(Ref<engine::Component>(this));
}

}
