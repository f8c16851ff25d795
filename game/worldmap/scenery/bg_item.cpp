#include "game/worldmap/scenery/bg_item.h"

#include "game/foundation/effects/mouse_effect.h"
#include "game/foundation/input/touch_binding.h"
#include "game/shell/resources_manager.h"
#include "game/worldmap/scenery/mesh_data_asset.h"

namespace zr {

void BgItem::fields(engine::Fields& f) {
    Component::fields(f);
    f("_path", _path)("bgName", bgName)("mesh", mesh)("meshMat", meshMat);
}

void BgItem::onAwake() {
    _image = get<engine::Image>();
    blankColor_ = _image->color();
    GenerateLine();
    const auto sparkle = [this](auto&) {
        if (!_mouseEffect) _mouseEffect = engine::findFirst<MouseEffect>();
        if (_mouseEffect) _mouseEffect->PlayClickParticle();
    };
    GameUtil::AddVestaButtonClickEvent(object(), sparkle, /*enable=*/true, /*soundName=*/"", /*autoAni=*/false);
}

void BgItem::GenerateLine() {
    if (!mesh) return;
    const ObjectRef line = engine::create("Mesh_", object());
    line->setLocalPosition(mesh->position);
    line->setLocalScale(mesh->scale);
    road_ = mesh->myMesh.ToVestaMesh();
    const auto renderer = line->add<engine::MeshRenderer>();
    renderer->mesh = road_.get();
    renderer->materials = meshMat;
    renderer->setSortingLayer("Game");
    renderer->setSortingOrder(20);
}

void BgItem::onFrame() {
    if (isNearView(*object(), 0, kSceneryMargin))
        LoadDynamicAsset();
    else
        UnLoadDynamicAsset();
}

void BgItem::LoadDynamicAsset() {
    if (_image->sprite()) return;
    GameUtil::LoadPromise<engine::Atlas>(_path).then([self = Ref(this)](const Ref<engine::Atlas>& atlas) {
        if (self && atlas) self->show(atlas);
    });
}

void BgItem::show(const Ref<engine::Atlas>& atlas) {
    atlas_ = atlas;
    _image->setSprite(atlas->find(bgName));
    if (_image->sprite()) _image->setColor({});
}

void BgItem::UnLoadDynamicAsset() {
    if (!atlas_) return;
    _image->setSprite(nullptr);
    _image->setColor(blankColor_);
    engine::resources().unload(atlas_->texture);
    engine::resources().unload(std::exchange(atlas_, nullptr));
}

}
