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
    r.add<Texture, Asset>("Texture");
    r.add<Sprite, Asset>("Sprite");
    r.add<Atlas, Asset>("Atlas");
    r.add<Material, Asset>("Material");
    r.add<Mesh, Asset>("Mesh");
    r.add<Font, Asset>("Font");
    r.add<SkeletonData, Asset>("SkeletonData");
    r.add<Camera, Component>("Camera");
    r.add<Drawable, Component>("Drawable");
    r.add<Renderer, Drawable>("Renderer");
    r.add<SpriteRenderer, Renderer>("SpriteRenderer");
    r.add<MeshRenderer, Renderer>("MeshRenderer");
    r.add<ParticleSystem, Renderer>("ParticleSystem");
    r.add<Skeleton, Renderer>("Skeleton");
    r.add<WorldText, Renderer>("WorldText");
}

}
