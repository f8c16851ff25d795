/*
 * Switches a label between two numbered materials of its font as its language is chosen or left.
 * Waking finds the label and reads the unselected number from its material's name; the refresh
 * methods then load a material only when the state really changes.
 */
#include "game/shell/customer_language.h"

#include "engine/ui/graphic.h"
#include "game/shell/resources_manager.h"

namespace zr {

void CustomerLanguage::onAwake() {
    const auto label = object()->find("Text");
    if (!label) return;
    textMeshProUGUI = label->get<engine::Text>();
    const auto material = textMeshProUGUI ? textMeshProUGUI->style().material : nullptr;
    const std::string name = material ? material->name() : "";
    if (name.size() < 2) return;
    // A name that ends in "03" gives 3. If the ending is no number, the field keeps its value.
    if (const auto index = engine::tryParseInt(name.substr(name.size() - 2))) unSelectedMaterialIndex = *index;
}

void CustomerLanguage::RefreshMaterial(bool selected) {
    selected ? RefreshSelectedMaterial() : RefreshUnSelectedMaterial();
}
void CustomerLanguage::RefreshSelectedMaterial() {
    // An index of 0 or less means no material is set, and then IsSelected stays unchanged too.
    if (selectedMaterialIndex <= 0 || !textMeshProUGUI || IsSelected) return;
    IsSelected = true;
    LoadMat(selectedMaterialIndex);
}
void CustomerLanguage::RefreshUnSelectedMaterial() {
    if (unSelectedMaterialIndex <= 0 || !textMeshProUGUI || !IsSelected) return;
    IsSelected = false;
    LoadMat(unSelectedMaterialIndex);
}

void CustomerLanguage::LoadMat(int index) {
    if (!textMeshProUGUI || !textMeshProUGUI->font()) return;
    // The number is padded to two digits: 3 gives "03". If the load finds nothing, the label keeps
    // its material.
    const std::string path = engine::format("Fonts/{0} {1:D2}.mat", textMeshProUGUI->font()->name(), index);
    if (const auto material = ResourcesManager::TryLoad<engine::Material>(path)) textMeshProUGUI->setMaterial(material);
}

}
