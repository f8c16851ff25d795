#pragma once
#include "engine/scene/component.h"
#include "game/prelude.h"
#include "game/ui/dynamic_texture/dynamic_texture.h"

namespace TSLibraryVestaDynamicTexture {

class IAdapter;

enum class EOffsetMode { Simple = 0, Complex = 1, Manual = 2 };
ENGINE_ENUM(EOffsetMode, Simple, Complex, Manual)

/// Lets any visual object show the picture of a given name: set the atlas, then the name.
class DynamicTextureHolder : public engine::Component {
public:
    /// A direct child without a holder of its own: it stays where it is when its parent moves by the trim offset.
    struct NormalChildOffsetInfo {
        ObjectRef transform;
        engine::Vec3 originalPosition;
        bool isOriginalPositionSetOnce = false;
        FIELDS(transform, originalPosition, isOriginalPositionSetOnce)
    };

    int materialIndex = -1;  ///< of a mesh renderer: which material gets the texture
    bool isAutoNativeSize = false;
    bool useOriginSize = false;  ///< a raw image takes its size from the asset instead of the texture
    bool isForPreview = false, enableAutoSetByOther = false;
    std::string nameId = "_MainTex";
    EOffsetMode offsetMode = EOffsetMode::Simple;
    bool applyOffset = false;
    engine::Vec3 originalPosition;
    bool isOriginalPositionSetOnce = false;
    std::vector<NormalChildOffsetInfo> normalChildOffsetInfos;
    engine::Vec2 calculateOffset;  ///< the last one applied, in local units

    Ref<DynamicTexture> dynamicTextureAsset() const { return dynamicTexture; }
    void dynamicTextureAsset(const Ref<DynamicTexture>& asset);  ///< another one clears the name
    const std::string& spriteName() const { return _spriteName; }
    void spriteName(const std::string& name);  ///< ignored without an atlas; an unknown name clears the picture
    void SetContent(const Ref<DynamicTexture>& dt, const std::string& setSpriteName);

    engine::Rect rect();
    engine::Vec2 pivot() const { return spriteInfo ? spriteInfo->pivot : engine::Vec2(0.5f, 0.5f); }
    engine::Vec2 offset() const;
    Ref<engine::Texture> mainTexture() const;
    bool IsUsingAtlas() const { return dynamicTexture && dynamicTexture->SpriteCount() > 1; }

    const std::shared_ptr<IAdapter>& adapter() const { return _adapter; }
    const std::shared_ptr<IAdapter>& currentAdapter();  ///< made on first need; none for an object that shows nothing
    void ResetAdapter();

    // Places by the trim offset. All of them leave the holder of an atlas alone.
    void ApplyOffsetToPositionSimple();
    void RevertToOriginalPositionSimple();
    void ClearNormalChildOffsetInfosRecursively();
    void UpdateOriginalPositionComplex(bool updateOriginalPosition);
    void ApplyOffsetToPositionComplex();
    void RevertToOriginalPositionComplex();
    Ref<DynamicTextureHolder> FindRootHolderExpensive();
    void applyOffsetByMode();  ///< what each change of the picture does

    void fields(engine::Fields& f) override;

protected:
    void onAwake() override;

private:
    bool isSinglePicture() const { return dynamicTexture && !IsUsingAtlas(); }
    void measureOffset();
    NormalChildOffsetInfo* recordOf(const engine::Object& child);

    Ref<DynamicTexture> dynamicTexture;
    std::string _spriteName;
    std::shared_ptr<SpriteInfo> spriteInfo;  // looked up by `rect`
    std::shared_ptr<IAdapter> _adapter;
};

/// The game's one choice of adapters, the packaged "DynamicTextureSetting". Without it no named picture shows.
class DynamicTextureSettingAsset : public engine::Asset {
public:
    std::function<std::shared_ptr<IAdapter>(DynamicTextureHolder*)> CreateAdapterDelegate;
    bool showSingleSpriteOptionsInHolder = true, showTextureThumbnailInHolder = true, showSpriteDetailInHolder = true;
    FIELDS_OF(Asset, showSingleSpriteOptionsInHolder, showTextureThumbnailInHolder, showSpriteDetailInHolder)

    static Ref<DynamicTextureSettingAsset> Instance();
    static std::shared_ptr<IAdapter> CreateAdapterDefault(DynamicTextureHolder* holder);
};

}
