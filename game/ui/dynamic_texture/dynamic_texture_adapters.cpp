/*
 * Puts a holder's picture onto the component that draws it. The holder calls `SetSprite` or
 * `SetTexture`; the adapter finds its component through `dataTarget`, hands the picture over,
 * sizes it if asked, and calls back `applyOffsetByMode`. That call comes last because the offset
 * depends on the object's scale, which sizing may change. Without the component nothing happens.
 */
#include "game/ui/dynamic_texture/dynamic_texture_adapters.h"

#include "engine/core/log.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace TSLibraryVestaDynamicTexture::Adapters {

using engine::Vec2;

template <class Target>
Ref<Target> BaseAdapter<Target>::dataTarget() {
    // A failed lookup is not kept, so a component that is added later is still found by the next
    // call.
    if (!_dataTarget) _dataTarget = dynamicScript->template get<Target>();
    return _dataTarget;
}

void ImageAdapter::SetSprite(const Ref<engine::Sprite>& sprite, bool isSetNativeSize) {
    const Ref<engine::Image> image = dataTarget();
    if (!image) return;
    image->setSprite(sprite);
    if (sprite && isSetNativeSize) {
        // The size comes from the entry of the holder's current name, so the holder must store the
        // name before it calls this.
        const auto info = dynamicScript->dynamicTextureAsset()->GetSpriteInfo(dynamicScript->spriteName());
        if (!info) return;
        if (info->originWidth == 0 || info->originHeight == 0)
            engine::logError(image->name(), "  SetSprite Failed: size == 0");
        image->object()->makeRect().setSize({float(info->originWidth), float(info->originHeight)});
    }
    dynamicScript->applyOffsetByMode();
}

void RawImageAdapter::SetTexture(const Ref<engine::Texture>&, bool isSetNativeSize) {
    const Ref<engine::RawImage> image = dataTarget();
    if (!image) return;
    const Ref<DynamicTexture> asset = dynamicScript->dynamicTextureAsset();
    image->texture = asset->texture;
    if (isSetNativeSize && image->texture) {
        engine::UiRect& rect = image->object()->makeRect();
        if (dynamicScript->useOriginSize) {
            rect.setAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
            // A size delta is the full size once both anchors share a point. With 50 pixels per
            // unit and a scale of 1, a 300 by 200 picture becomes 600 by 400.
            rect.setSizeDelta(asset->currentSize() * (100 / asset->pixelsPerUnit * asset->texSizeScale));
        } else {
            rect.setSize({float(image->texture->width()), float(image->texture->height())});
        }
    }
    dynamicScript->applyOffsetByMode();
}

void MeshRendererAdapter::SetTexture(const Ref<engine::Texture>&, bool) {
    const Ref<engine::MeshRenderer> mesh = dataTarget();
    if (!mesh) return;
    const Ref<engine::Texture> texture = dynamicScript->dynamicTextureAsset()->texture;
    const int index = dynamicScript->materialIndex;
    // An index of -1 or past the end leaves the mesh alone. A texture that is already set is not
    // set again, unless it is narrower than 128 pixels.
    if (index >= 0 && size_t(index) < mesh->materials.size())
        if (const Ref<engine::Material>& material = mesh->materials[size_t(index)])
            if (material->getTexture("_MainTex") != texture || !texture || texture->width() < 128)
                material->setTexture(mainTextureId, texture);
    dynamicScript->applyOffsetByMode();
}

void SpriteRendererAdapter::SetSprite(const Ref<engine::Sprite>& sprite, bool isSetNativeSize) {
    const Ref<engine::SpriteRenderer> renderer = dataTarget();
    if (!renderer) return;
    // Has to run before the sprite is exchanged. An old sprite of 200 by 100 at 100 pixels per
    // unit gives a size of 2 by 1.
    if (const Ref<engine::Sprite> old = renderer->sprite(); old && renderer->size == Vec2())
        renderer->size = old->size() / old->pixelsPerUnit;  // the new picture is drawn as large as the one before
    renderer->setSprite(sprite);
    // Goes before the offset, which is multiplied by this scale.
    if (sprite && isSetNativeSize) renderer->object()->setLocalScale(1);
    dynamicScript->applyOffsetByMode();
}

}
