/*
 * Spawns particle effects from prefabs, places and sorts them, starts them and, if asked, destroys
 * them when they have run out. The spawning functions share one path: create the object, set its
 * place, scale and sorting, then play. They differ in whether the position is local or in the
 * world, and in how the sorting order is applied. A separate part counts the users of a sound by
 * key and area, so that its stop event runs only when no user is left.
 */
#include "game/foundation/effects/particle_util.h"

#include "engine/draw/particles.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/shell/resources_manager.h"
#include "game/sound/sound_manager.h"

namespace zr {

using engine::ParticleSystem;
using engine::Renderer;

// The list is taken once, so a system added to the object later is not waited for.
void ParticleAutoDestruction::onFirstFrame() { systems_ = object()->getAllInChildren<ParticleSystem>(); }

void ParticleAutoDestruction::onFrame() {
    // Systems that are gone count as stopped. With no systems at all the test is true at once, and
    // the object is destroyed at the first check.
    if (std::ranges::all_of(systems_, [](auto& system) { return !system || system->hasStopped(false); }))
        engine::destroy(object());
}

namespace {

// "fx/a" becomes "fx/a.prefab", while a path that already has the ending is left as it is.
std::string withEnding(const std::string& path) { return path.ends_with(".prefab") ? path : path + ".prefab"; }

// Logs the path and returns null when nothing could be created, so each caller has to check before
// it touches the effect.
ObjectRef spawn(const std::string& path, const ObjectRef& parent) {
    const auto effect = GameUtil::InstantiateDump(path, parent);
    if (!effect) engine::logError("[", path, "]Can't find ParticleSystem Component");
    return effect;
}

// The last step of a spawn: place, scale and sorting are set before it, so the effect does not
// start with the wrong ones.
ObjectRef play(const ObjectRef& effect, bool autoDestroy) {
    if (autoDestroy) effect->add<ParticleAutoDestruction>();
    GameUtil::PlayAllParticles(effect);
    return effect;
}

/// The object's own renderer, or one that nobody sees.
template <class F>
void withRenderer(const ObjectRef& object, F change) {
    if (const auto renderer = object->get<Renderer>()) change(*renderer);
}

}

// The position is local to the parent. The layer and order go to the whole tree, and an order of 0
// leaves each renderer the one from its prefab.
ObjectRef GameUtil::PlayParticleFromResource(const std::string& particlesPath, const ObjectRef& parent,
                                             engine::Vec3 localPosition, float scale,
                                             const std::string& sortingLayerName, int sortingOrder, bool autoDestroy) {
    const auto effect = spawn(withEnding(particlesPath), parent);
    if (!effect) return nullptr;
    effect->setLocalPosition(localPosition);
    effect->setLocalScale(scale);
    SetRendererOrderAndLayerRecursive(effect, sortingLayerName, sortingOrder);
    return play(effect, autoDestroy);
}

ObjectRef GameUtil::playEffect(const std::string& particlesPath, const ObjectRef& parent,
                               const std::string& sortingLayerName, int sortingOrder) {
    return PlayParticleFromResource(particlesPath, parent, {}, /*scale=*/1, sortingLayerName, sortingOrder,
                                    /*autoDestroy=*/true);
}

void GameUtil::PlayAllParticles(const ObjectRef& particleGo) {
    if (!particleGo) return;
    // Switched on before its systems are looked up and played, as the effect may have been hidden.
    particleGo->setActive(true);
    for (const auto& system : particleGo->getAllInChildren<ParticleSystem>()) system->play(false);
}

void GameUtil::PlayAllParticles(const ObjectRef& particleGo, const std::string& sortingName, int sortLayer) {
    if (!particleGo) return;
    SetRendererOrderAndLayerRecursive(particleGo, sortingName, sortLayer);
    PlayAllParticles(particleGo);
}

// Looks for a system on the object itself only; without one, the call just sets the active state.
void GameUtil::StopAllParticles(const ObjectRef& particleGo, bool active) {
    if (!particleGo) return;
    particleGo->setActive(active);
    if (const auto system = particleGo->get<ParticleSystem>()) system->stop(true);
}

// A missing layer name keeps the layer, and an order of 0 means "leave it", so this function
// cannot set an order back to 0.
void GameUtil::SetRendererOrderAndLayer(const ObjectRef& go, const std::optional<std::string>& layerName, int order) {
    withRenderer(go, [&](Renderer& renderer) {
        if (layerName) renderer.setSortingLayer(*layerName);
        if (order != 0) renderer.setSortingOrder(order);
    });
}

void GameUtil::SetRendererOrderAndLayerRecursive(const ObjectRef& particleGo,
                                                 const std::optional<std::string>& layerName, int order) {
    // Unlike in the single-object version, a missing layer name ends the call here, and the order
    // is not applied either.
    if (!layerName) return;
    SetRendererOrderAndLayer(particleGo, layerName, order);
    for (const ObjectRef& child : particleGo->children()) SetRendererOrderAndLayerRecursive(child, layerName, order);
}

// Shifts the orders instead of replacing them, so the renderers keep their places among each
// other. The shift adds up over calls: an order of 3 with an offset of 10 becomes 13, and 23 after
// a second call.
void GameUtil::SetSpriteRenderSortLayer(const ObjectRef& go, const std::string& sortingLayerName,
                                        int addSortingLayerOffset) {
    for (const auto& renderer : go->getAllInChildren<Renderer>(true)) {
        renderer->setSortingLayer(sortingLayerName);
        renderer->setSortingOrder(renderer->sortingOrder() + addSortingLayerOffset);
    }
}

void GameUtil::SetSkeletonRenderSortLayer(const ObjectRef& go, const std::string& sortingLayerName) {
    SetSpriteRenderSortLayer(go, sortingLayerName);
}

// Takes a world position, where the GameUtil function of the same name takes a local one.
ObjectRef ParticleUtil::PlayParticleFromResource(const std::string& particlesPath, const ObjectRef& parent,
                                                 engine::Vec3 position, float scale,
                                                 const std::string& sortingLayerName, int sortingOrder,
                                                 bool autoDestroy) {
    const auto effect = spawn(withEnding(particlesPath), parent);
    if (!effect) return nullptr;
    effect->setPosition(position);
    effect->setLocalScale(scale);
    Extensions::SetSortingLayer(effect, sortingLayerName, sortingOrder, true);
    // Comes after the call for the whole effect, so the root's own renderer ends with exactly this
    // layer and order.
    withRenderer(effect, [&](Renderer& renderer) {
        renderer.setSortingLayer(sortingLayerName);
        renderer.setSortingOrder(sortingOrder);
    });
    return play(effect, autoDestroy);
}

// Needs a parent and returns null without one. The path must be complete, as no ending is added,
// and the prefab's scale and sorting stay untouched.
ObjectRef ParticleUtil::PlayParticleFromResourceNew(const std::string& particlesPath, const ObjectRef& parent,
                                                    engine::Vec3 localposition, bool autoDestroy) {
    if (!parent) return nullptr;
    const auto effect = spawn(particlesPath, parent);
    if (!effect) return nullptr;
    effect->setLocalPosition(localposition);
    return play(effect, autoDestroy);
}

ObjectRef ParticleUtil::PlayParticleFromResourceNew(const std::string& particlesPath, const ObjectRef& parent,
                                                    engine::Vec3 localposition, float scale,
                                                    const std::string& sortingLayerName, int sortingOrder,
                                                    bool autoDestroy) {
    const auto effect = spawn(particlesPath, parent);
    if (!effect) return nullptr;
    effect->setLocalPosition(localposition);
    effect->setLocalScale(scale);
    // Without a layer name the order is ignored as well, and the prefab keeps its sorting.
    if (!sortingLayerName.empty()) {
        Extensions::SetSortingLayer(effect, sortingLayerName, sortingOrder, true);
        // Adds to the order that the root has by now, where PlayParticleFromResource would replace
        // it.
        withRenderer(effect,
                     [&](Renderer& renderer) { renderer.setSortingOrder(renderer.sortingOrder() + sortingOrder); });
    }
    return play(effect, autoDestroy);
}

ObjectRef ParticleUtil::playEffectInSequence(const std::string& particlesPath, const ObjectRef& parent,
                                             const std::string& sortingLayerName, int sortingOrder) {
    return PlayParticleFromResourceNew(particlesPath, parent, {}, /*scale=*/1, sortingLayerName, sortingOrder,
                                       /*autoDestroy=*/true);
}

// A given position is in the world; without one the effect sits at its parent's origin. The scale
// is set to 1 whatever the prefab says.
ObjectRef ParticleUtil::PlayParticleFromResource2(const std::string& particlesPath, const ObjectRef& parent,
                                                  std::optional<engine::Vec3> position, bool autoDestroy) {
    const auto effect = spawn(particlesPath, parent);
    if (!effect) return nullptr;
    if (position)
        effect->setPosition(*position);
    else
        effect->setLocalPosition({});
    effect->setLocalScale(1);
    return play(effect, autoDestroy);
}

// Creates the effect but does not call play; PlayParticleOrLoad does that with the system
// returned. The result can be null even though the object was made, if it holds no system.
Ref<ParticleSystem> ParticleUtil::PlayLoadedParticle(const std::string& path, const ObjectRef& parent, bool autoDestroy,
                                                     const std::string& name) {
    const auto prefab = ResourcesManager::TryLoad<engine::Template>(path);
    if (!prefab) return nullptr;
    const auto effect = engine::instantiate(prefab, parent);
    if (!name.empty()) effect->setName(name);
    if (autoDestroy) effect->add<ParticleAutoDestruction>();
    return effect->getInChildren<ParticleSystem>();
}

Ref<ParticleSystem> ParticleUtil::PlayParticleOrLoad(const std::string& path, const ObjectRef& parent,
                                                     std::string particleName, bool destroy) {
    // The name is built from the path's hash, so a second call with the same path and parent finds
    // the first effect and plays it again instead of loading another.
    if (particleName.empty()) particleName = engine::concat("p", engine::hashText(path));
    Ref<ParticleSystem> system;
    if (const auto known = GameUtil::FindGameObject(parent, particleName)) {
        known->setActive(true);
        system = known->getInChildren<ParticleSystem>(true);
    } else {
        // The destroy flag counts only here; an effect that is found again keeps the behaviour it
        // was created with.
        system = PlayLoadedParticle(path, parent, destroy, particleName);
    }
    if (system) system->play();
    return system;
}

void ParticleUtil::PlayAllParticles(const ObjectRef& particleGo) { GameUtil::PlayAllParticles(particleGo); }

namespace {
// Sound key, then area, then the number of users there.
engine::Static<std::unordered_map<std::string, std::unordered_map<std::string, int>>> s_foodWorkAudioCount;
}

void GameUtil::addAudioCount(const std::string& key, const std::string& areaId) {
    if (!key.empty() && !areaId.empty()) ++(*s_foodWorkAudioCount)[key][areaId];
}

// The sum over the areas of a key: 2 in one and 1 in another give 3. An unknown key gives 0 and is
// not added to the map.
int GameUtil::getAudioCount(const std::string& key) {
    const auto areas = s_foodWorkAudioCount->find(key);
    int all = 0;
    if (areas != s_foodWorkAudioCount->end())
        for (auto& [area, count] : areas->second) all += count;
    return all;
}

void GameUtil::removeAudioCount(const std::string& key, const std::string& areaId) {
    const auto areas = s_foodWorkAudioCount->find(key);
    if (areas == s_foodWorkAudioCount->end()) return;
    const auto count = areas->second.find(areaId);
    // Stops at 0, so a surplus removal in one area cannot cancel out users counted in another.
    if (count != areas->second.end() && count->second > 0) --count->second;
}

void GameUtil::stopAudioWork(const std::string& key, const std::string& areaId, const std::string& audioWorkStop) {
    if (key.empty() || areaId.empty()) return;
    // The count drops before the sum is read, so the last user's own entry does not keep the sound
    // going. With one user in each of two areas, the first stop leaves 1 and runs nothing; the
    // second leaves 0 and runs the event.
    removeAudioCount(key, areaId);
    if (getAudioCount(key) <= 0) SoundManager::ExecuteEvent(audioWorkStop);  // also when nothing was counted
}

// Forgets the counts without running a stop event, so sounds that are still playing are not ended
// by this call.
void GameUtil::clearAllAudioCount() { s_foodWorkAudioCount->clear(); }

}
