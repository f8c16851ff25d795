#include "game/ui/widgets/icon_text_button.h"

#include "game/foundation/util/vesta_helper.h"
#include "game/shell/i18n.h"

namespace zr {

void IconTextButton::Set(const Ref<engine::Sprite>& iconSprite, const std::string& nameKey,
                         std::function<void(const ObjectRef&, engine::PointerEvent&)> onClick, int fontSize) {
    if (iconSprite) icon->setSprite(iconSprite);
    if (!nameKey.empty()) {
        btnName->setText(I18N::Get(nameKey));
        btnName->setFont(I18N::Font(true));
        if (fontSize != 0) btnName->setSize(float(fontSize));
    }
    if (onClick) TAMSOR::Extensions::OnUpClick(object(), std::move(onClick));
}

}
