/*
 * Makes the drawing classes known to data: the readers go to the shared resources, the classes
 * into the registry given.
 */
#include "engine/draw/camera.h"
#include "engine/draw/font.h"
#include "engine/draw/particles.h"
#include "engine/draw/renderer.h"
#include "engine/draw/skeleton.h"
#include "engine/draw/texture.h"
#include "engine/draw/world_text.h"

namespace engine {

void registerDrawing(Registry& r) {
    addPictureReaders(resources());
    addFontReader(resources());
    r.add<Texture, Asset>();
    r.add<Sprite, Asset>();
    r.add<Atlas, Asset>();
    r.add<Material, Asset>();
    r.add<Mesh, Asset>();
    r.add<Font, Asset>();
    r.add<SkeletonData, Asset>();
    r.add<Camera, Component>();
    // `Drawable` comes before `Renderer`, and that before its children, because the registry notes
    // a base only if it is already there.
    r.add<Drawable, Component>();
    r.add<Renderer, Drawable>();
    r.add<SpriteRenderer, Renderer>();
    r.add<MeshRenderer, Renderer>();
    r.add<ParticleSystem, Renderer>();
    r.add<Skeleton, Renderer>();
    r.add<WorldText, Renderer>();
}

}
