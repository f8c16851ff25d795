#pragma once
#include "game/prelude.h"
#include "game/worldmap/island/dynamic_asset.h"

namespace zr {

class MeshDataAsset;
class MouseEffect;

/// One upright strip of the island's picture, loaded only near the view. Until its picture is there it shows the colour
/// that its image has in the template.
class BgItem : public engine::Component, public IDynamicAsset {
public:
    std::string _path, bgName;  ///< atlas and sprite
    Ref<MeshDataAsset> mesh;    ///< a road that is not part of the picture; may be null
    std::vector<Ref<engine::Material>> meshMat;
    void fields(engine::Fields& f) override;

    void GenerateLine();
    void LoadDynamicAsset() override;
    void UnLoadDynamicAsset() override;

protected:
    void onAwake() override;
    void onFrame() override;

private:
    void show(const Ref<engine::Atlas>& atlas);

    Ref<engine::Image> _image;
    Ref<MouseEffect> _mouseEffect;
    Ref<engine::Atlas> atlas_;
    engine::Color blankColor_;
    std::shared_ptr<engine::Mesh> road_;
};

}
