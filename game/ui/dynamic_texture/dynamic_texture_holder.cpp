/*
 * Keeps the asset and picture name of an object, passes them to the adapter that fits its visual
 * component, and moves the object by the trim offset of a single picture. The asset has to be set
 * before the name. A change runs from the setter into the adapter, which calls back
 * `applyOffsetByMode` once the picture is in place. Offsets are added to `originalPosition`,
 * recorded on awake, so applying one again does not add up. The complex mode also goes down
 * through child holders and shifts plain children against their parent.
 */
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

#include "engine/core/log.h"
#include "engine/core/static.h"
#include "engine/data/resources.h"
#include "game/ui/dynamic_texture/dynamic_texture_adapters.h"

namespace TSLibraryVestaDynamicTexture {

using engine::Object;
using engine::Vec2;
using engine::Vec3;

// `spriteInfo` and `_adapter` are left out: `rect` and `currentAdapter` find them again on demand.
void DynamicTextureHolder::fields(engine::Fields& f) {
    Component::fields(f);
    f("dynamicTexture", dynamicTexture)("materialIndex", materialIndex)("isAutoNativeSize", isAutoNativeSize);
    f("useOriginSize", useOriginSize)("isForPreview", isForPreview)("enableAutoSetByOther", enableAutoSetByOther);
    f("_spriteName", _spriteName)("nameId", nameId)("offsetMode", offsetMode)("applyOffset", applyOffset);
    f("originalPosition", originalPosition)("isOriginalPositionSetOnce", isOriginalPositionSetOnce);
    f("normalChildOffsetInfos", normalChildOffsetInfos)("calculateOffset", calculateOffset);
}

void DynamicTextureHolder::dynamicTextureAsset(const Ref<DynamicTexture>& asset) {
    // A name belongs to its atlas. Setting the same asset again keeps the name, which
    // `ResetAdapter` relies on.
    if (asset != dynamicTexture) _spriteName.clear();
    dynamicTexture = asset;
    if (!asset) return;
    if (const auto& shown = currentAdapter(); shown && asset->texture)
        shown->SetTexture(asset->texture, isAutoNativeSize);
}

void DynamicTextureHolder::spriteName(const std::string& name) {
    if (!dynamicTexture) return;
    _spriteName = name;
    const auto info = dynamicTexture->GetSpriteInfo(name);
    if (const auto& shown = currentAdapter()) shown->SetSprite(info ? info->sprite : nullptr, isAutoNativeSize);
}

void DynamicTextureHolder::SetContent(const Ref<DynamicTexture>& dt, const std::string& setSpriteName) {
    dynamicTextureAsset(dt);
    // The name must follow the asset, whose change clears it. An empty name falls back to the
    // asset's own name.
    if (dt) spriteName(setSpriteName.empty() ? dt->name() : setSpriteName);
}

engine::Rect DynamicTextureHolder::rect() {
    // The last entry is reused while its name is still the current one. With no entry and no name
    // yet there is nothing to look up.
    const bool isKnown = spriteInfo && spriteInfo->name == _spriteName;
    if (!isKnown && dynamicTexture && (spriteInfo || !_spriteName.empty()))
        spriteInfo = dynamicTexture->GetSpriteInfo(_spriteName);
    return spriteInfo ? spriteInfo->rect : engine::Rect();
}

Vec2 DynamicTextureHolder::offset() const {
    // A null adapter casts to null, so it counts as not being a raw image.
    const bool isTexOffset = dynamic_cast<Adapters::RawImageAdapter*>(_adapter.get());
    return dynamicTexture ? dynamicTexture->GetCenterOffset(isTexOffset) : Vec2();
}

Ref<engine::Texture> DynamicTextureHolder::mainTexture() const {
    return dynamicTexture ? dynamicTexture->texture : nullptr;
}

const std::shared_ptr<IAdapter>& DynamicTextureHolder::currentAdapter() {
    // When no adapter can be made the member stays null, and the next call tries again.
    if (!_adapter)
        if (const auto setting = DynamicTextureSettingAsset::Instance())
            _adapter = setting->CreateAdapterDelegate(this);
    return _adapter;
}

void DynamicTextureHolder::ResetAdapter() {
    _adapter = nullptr;
    currentAdapter();
    dynamicTextureAsset(dynamicTexture);
    // Passes a copy, since the setter writes to the very member that is read here.
    spriteName(std::string(_spriteName));
}

void DynamicTextureHolder::onAwake() {
    if (!isSinglePicture()) return;
    if (offsetMode == EOffsetMode::Complex) {
        // With false, positions that were recorded earlier are kept; new children are still added.
        UpdateOriginalPositionComplex(false);
        if (applyOffset) ApplyOffsetToPositionComplex();
    } else if (offsetMode == EOffsetMode::Simple) {
        ClearNormalChildOffsetInfosRecursively();
        // The flag keeps a position that was recorded before. Taking it anew after an offset was
        // applied would count that offset twice.
        if (!isOriginalPositionSetOnce) originalPosition = object()->localPosition();
        isOriginalPositionSetOnce = true;
        if (applyOffset) ApplyOffsetToPositionSimple();
    }
}

// Manual mode matches neither case, so there the position is left to others.
void DynamicTextureHolder::applyOffsetByMode() {
    if (!applyOffset) return;
    if (offsetMode == EOffsetMode::Complex) ApplyOffsetToPositionComplex();
    if (offsetMode == EOffsetMode::Simple) ApplyOffsetToPositionSimple();
}

void DynamicTextureHolder::measureOffset() {
    const float factor = object()->rect() ? 1 : 0.01f;  // pixels are canvas units; 100 of them are a world unit
    // An offset of (10, 4) at scale 2 gives (20, 8) on a canvas and (0.2, 0.08) in the world.
    calculateOffset = object()->localScale().xy() * offset() * factor;
}

void DynamicTextureHolder::ApplyOffsetToPositionSimple() {
    if (!isSinglePicture()) return;
    measureOffset();
    object()->setLocalPosition(originalPosition + calculateOffset);
}

void DynamicTextureHolder::RevertToOriginalPositionSimple() {
    if (isSinglePicture()) object()->setLocalPosition(originalPosition);
}

void DynamicTextureHolder::ClearNormalChildOffsetInfosRecursively() {
    if (!isSinglePicture()) return;
    // Starts at the topmost holder, so records of holders above and beside this one go as well.
    for (const auto& holder : FindRootHolderExpensive()->object()->getAllInChildren<DynamicTextureHolder>(true))
        holder->normalChildOffsetInfos.clear();
}

// The result points into the vector: adding or erasing records can make it invalid.
DynamicTextureHolder::NormalChildOffsetInfo* DynamicTextureHolder::recordOf(const Object& child) {
    const auto found = std::ranges::find_if(normalChildOffsetInfos,
                                            [&](const auto& record) { return record.transform.get() == &child; });
    return found == normalChildOffsetInfos.end() ? nullptr : &*found;
}

void DynamicTextureHolder::UpdateOriginalPositionComplex(bool updateOriginalPosition) {
    if (!isSinglePicture()) return;
    if (updateOriginalPosition || !isOriginalPositionSetOnce) {
        originalPosition = object()->localPosition();
        isOriginalPositionSetOnce = true;
    }
    const std::vector<Ref<Object>> children = object()->children();
    if (normalChildOffsetInfos.size() > children.size()) normalChildOffsetInfos.resize(children.size());
    // Drops records whose object is gone, and those whose object has since got a holder and now
    // places itself.
    std::erase_if(normalChildOffsetInfos, [](const NormalChildOffsetInfo& record) {
        return !record.transform || record.transform->get<DynamicTextureHolder>();
    });
    for (const Ref<Object>& child : children) {
        if (child->get<DynamicTextureHolder>()) continue;
        NormalChildOffsetInfo* record = recordOf(*child);
        // The child may already be shifted, so its first recorded position stays unless an update
        // is asked for.
        if (record && !updateOriginalPosition && record->isOriginalPositionSetOnce) continue;
        if (!record) record = &normalChildOffsetInfos.emplace_back();
        *record = {child, child->localPosition(), true};
    }
}

void DynamicTextureHolder::ApplyOffsetToPositionComplex() {
    if (!isSinglePicture()) return;
    measureOffset();
    object()->setLocalPosition(originalPosition + calculateOffset * 2);  // twice, unlike the simple mode: on purpose
    // A child's position is in its parent's scaled units: an offset of 20 at scale 2 becomes 10
    // for the child. A scale of zero would divide by zero, so plain children are then left where
    // they are.
    const Vec3 scale = object()->localScale();
    for (const Ref<Object>& child : object()->children()) {
        // Child holders do the same with their own children. A holder that has an atlas or no
        // asset returns at once, which ends the descent there.
        if (const auto holder = child->get<DynamicTextureHolder>())
            holder->ApplyOffsetToPositionComplex();
        else if (const NormalChildOffsetInfo* record = recordOf(*child); record && scale.x != 0 && scale.y != 0)
            child->setLocalPosition(record->originalPosition -
                                    Vec3(calculateOffset.x / scale.x, calculateOffset.y / scale.y));
    }
}

void DynamicTextureHolder::RevertToOriginalPositionComplex() {
    if (!isSinglePicture()) return;
    object()->setLocalPosition(originalPosition);
    for (const Ref<Object>& child : object()->children()) {
        // Follows the same path as applying did. A plain child without a record stays where it is.
        if (const auto holder = child->get<DynamicTextureHolder>())
            holder->RevertToOriginalPositionComplex();
        else if (const NormalChildOffsetInfo* record = recordOf(*child))
            child->setLocalPosition(record->originalPosition);
    }
}

Ref<DynamicTextureHolder> DynamicTextureHolder::FindRootHolderExpensive() {
    Ref<DynamicTextureHolder> root(this);
    // Goes on to the very top instead of stopping at the first holder, so parents without one in
    // between do not matter. Gives this holder itself when none is above.
    for (Ref<Object> o = object()->parent(); o; o = o->parent())
        if (const auto holder = o->get<DynamicTextureHolder>()) root = holder;
    return root;
}

Ref<DynamicTextureSettingAsset> DynamicTextureSettingAsset::Instance() {
    static engine::Static<Ref<DynamicTextureSettingAsset>> instance;
    // Loaded once and then shared. A failed load is tried and logged again at the next call.
    if (!*instance) *instance = engine::load<DynamicTextureSettingAsset>("DynamicTextureSetting");
    if (!*instance)
        engine::logError("No DynamicTextureSetting in Resources");
    else if (!(*instance)->CreateAdapterDelegate)
        (*instance)->CreateAdapterDelegate = &CreateAdapterDefault;
    return *instance;
}

std::shared_ptr<IAdapter> DynamicTextureSettingAsset::CreateAdapterDefault(DynamicTextureHolder* holder) {
    using namespace Adapters;
    // The order decides for an object that has several of these components: an image wins over a
    // raw image, and so on. None of them gives null.
    const Object& object = *holder->object();
    if (object.get<engine::Image>()) return std::make_shared<ImageAdapter>(holder, holder->nameId);
    if (object.get<engine::RawImage>()) return std::make_shared<RawImageAdapter>(holder, holder->nameId);
    if (object.get<engine::MeshRenderer>()) return std::make_shared<MeshRendererAdapter>(holder, holder->nameId);
    if (object.get<engine::SpriteRenderer>()) return std::make_shared<SpriteRendererAdapter>(holder, holder->nameId);
    return nullptr;
}

}
