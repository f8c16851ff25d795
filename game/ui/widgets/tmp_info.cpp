#include "game/ui/widgets/tmp_info.h"

#include "game/shell/i18n.h"

namespace TAMSOR::CommonUI {

void TMPInfoExtensions::Set(const Ref<engine::Text>& label, const TMPInfo& info) {
    label->setText(info.i18NKey.empty() ? info.text : zr::I18N::Get(info.i18NKey));
    if (info.material)
        label->setMaterial(info.material);
    else if (info.color != engine::Color(0, 0, 0, 0))
        label->setColor(info.color);
}

}
