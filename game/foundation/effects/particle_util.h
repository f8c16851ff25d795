#pragma once
#include "game/prelude.h"

namespace engine {
class ParticleSystem;
}

/// Particle effects are templates. Playing one copies it below a parent, sorts all its renderers and starts all its
/// systems. A missing template is an error line and none.
namespace zr {

/// Ends an effect once all its systems have stopped.
class ParticleAutoDestruction : public engine::Component {
protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    std::vector<Ref<engine::ParticleSystem>> systems_;
};

namespace GameUtil {

/// `sortingOrder` 0 keeps the orders of the template.
ObjectRef PlayParticleFromResource(const std::string& particlesPath, const ObjectRef& parent,
                                   engine::Vec3 localPosition, float scale, const std::string& sortingLayerName,
                                   int sortingOrder, bool autoDestroy);
/// The usual way: at the parent's place, in its own size, until it has ended, all renderers at one order.
ObjectRef playEffect(const std::string& particlesPath, const ObjectRef& parent, const std::string& sortingLayerName,
                     int sortingOrder = 0);
void PlayAllParticles(const ObjectRef& particleGo);
void PlayAllParticles(const ObjectRef& particleGo, const std::string& sortingName, int sortLayer);
void StopAllParticles(const ObjectRef& particleGo, bool active);  ///< what flies already flies on, while `active`

// Sorting of renderers. An order of 0 changes nothing but the layer.
void SetRendererOrderAndLayer(const ObjectRef& go, const std::optional<std::string>& layerName, int order);
void SetRendererOrderAndLayerRecursive(const ObjectRef& particleGo, const std::optional<std::string>& layerName,
                                       int order);
void SetSpriteRenderSortLayer(const ObjectRef& go, const std::string& sortingLayerName, int addSortingLayerOffset = 0);
void SetSkeletonRenderSortLayer(const ObjectRef& go, const std::string& sortingLayerName);

// Looping sounds of the kitchen: the sound of a kind of cooker stops with the last one that works. `key` is the sound,
// `areaId` the cooker's place.
void addAudioCount(const std::string& key, const std::string& areaId);
int getAudioCount(const std::string& key);
void removeAudioCount(const std::string& key, const std::string& areaId);
void stopAudioWork(const std::string& key, const std::string& areaId, const std::string& audioWorkStop);
void clearAllAudioCount();

}

namespace ParticleUtil {

/// At a place in the world. All renderers count on from `sortingOrder`.
ObjectRef PlayParticleFromResource(const std::string& particlesPath, const ObjectRef& parent, engine::Vec3 position,
                                   float scale, const std::string& sortingLayerName, int sortingOrder,
                                   bool autoDestroy);
ObjectRef PlayParticleFromResourceNew(const std::string& particlesPath, const ObjectRef& parent,
                                      engine::Vec3 localposition, bool autoDestroy);
/// The root's own renderer ends at twice the order: templates keep their systems below the root.
ObjectRef PlayParticleFromResourceNew(const std::string& particlesPath, const ObjectRef& parent,
                                      engine::Vec3 localposition, float scale, const std::string& sortingLayerName,
                                      int sortingOrder, bool autoDestroy);
/// Like `GameUtil::playEffect`, but the renderers count on from `sortingOrder`: for effects of several layers.
ObjectRef playEffectInSequence(const std::string& particlesPath, const ObjectRef& parent,
                               const std::string& sortingLayerName, int sortingOrder = 0);
/// At a place in the world, or at the parent's own.
ObjectRef PlayParticleFromResource2(const std::string& particlesPath, const ObjectRef& parent,
                                    std::optional<engine::Vec3> position, bool autoDestroy);
/// Only loads: nothing is played. Answers the effect's first system.
Ref<engine::ParticleSystem> PlayLoadedParticle(const std::string& path, const ObjectRef& parent, bool autoDestroy,
                                               const std::string& name = "");
/// Plays the effect of that name below the parent again, or loads it.
Ref<engine::ParticleSystem> PlayParticleOrLoad(const std::string& path, const ObjectRef& parent,
                                               std::string particleName = "", bool destroy = false);
void PlayAllParticles(const ObjectRef& particleGo);

}

}
