#pragma once
#include "engine/host/host.h"
#include "game/prelude.h"

namespace engine {
class Text;
}

namespace zr {

/// A button of the language popup. Its label "Text" changes its font material while the language is chosen.
class CustomerLanguage : public engine::Component {
public:
    engine::SystemLanguage language = engine::SystemLanguage::Unknown;
    int selectedMaterialIndex = -1;
    int unSelectedMaterialIndex = -1;  ///< that of the label's own material
    Ref<engine::Text> textMeshProUGUI;
    bool IsSelected = false;
    FIELDS_OF(engine::Component, language, selectedMaterialIndex, unSelectedMaterialIndex, textMeshProUGUI, IsSelected)

    void RefreshMaterial(bool selected);
    void RefreshSelectedMaterial();
    void RefreshUnSelectedMaterial();
    void LoadMat(int index);

protected:
    void onAwake() override;
};

}
