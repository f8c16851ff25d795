/*
 * Declares the bridge between a holder and the kinds of component that can draw its picture. The
 * holder talks to `IAdapter` alone; `BaseAdapter` finds the component of type `Target` and keeps
 * it. Image and sprite renderer take sprites, raw image and mesh renderer take textures.
 */
#pragma once
#include "engine/ui/graphic.h"
#include "game/prelude.h"

namespace TSLibraryVestaDynamicTexture {

class DynamicTextureHolder;

/// How a kind of visual component shows a picture.
class IAdapter {
public:
    virtual ~IAdapter() = default;
    virtual void SetSprite(const Ref<engine::Sprite>& sprite, bool isSetNativeSize) = 0;
    virtual void SetTexture(const Ref<engine::Texture>& texture, bool isSetNativeSize) = 0;
};

namespace Adapters {

template <class Target>
class BaseAdapter : public IAdapter {
public:
    BaseAdapter(DynamicTextureHolder* holder, std::string nameId)
        : dynamicScript(holder), mainTextureId(std::move(nameId)) {}
    // Both setters do nothing here, so a derived adapter overrides just the one its component can
    // use, and the holder may call either without asking for the kind.
    void SetSprite(const Ref<engine::Sprite>&, bool) override {}
    void SetTexture(const Ref<engine::Texture>&, bool) override {}

protected:
    Ref<Target> dataTarget();

    // An owning reference here would form a cycle with the holder's pointer to its adapter.
    DynamicTextureHolder* dynamicScript;  // owns this adapter
    std::string mainTextureId;

private:
    // Empty until `dataTarget` first finds the component.
    Ref<Target> _dataTarget;
};

class ImageAdapter : public BaseAdapter<engine::Image> {
public:
    using BaseAdapter::BaseAdapter;
    void SetSprite(const Ref<engine::Sprite>& sprite, bool isSetNativeSize) override;
};

// The next two show the whole texture of the holder's atlas, whichever one is passed.
class RawImageAdapter : public BaseAdapter<engine::RawImage> {
public:
    using BaseAdapter::BaseAdapter;
    void SetTexture(const Ref<engine::Texture>& texture, bool isSetNativeSize) override;
};

class MeshRendererAdapter : public BaseAdapter<engine::MeshRenderer> {
public:
    using BaseAdapter::BaseAdapter;
    void SetTexture(const Ref<engine::Texture>& texture, bool isSetNativeSize) override;
};

class SpriteRendererAdapter : public BaseAdapter<engine::SpriteRenderer> {
public:
    using BaseAdapter::BaseAdapter;
    void SetSprite(const Ref<engine::Sprite>& sprite, bool isSetNativeSize) override;
};

}
}
