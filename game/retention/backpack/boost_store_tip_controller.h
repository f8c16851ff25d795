#pragma once
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class BoostConfig;

/// Tells what a boost does. The bag, the store and the lists of rewards open it.
class BoostStoreTipController : public PopupWindow::PopupWindowBase {
public:
    void ItemShow(const BoostConfig& config);

    Ref<engine::Text> itemName, title, itemDesc;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> itemImg;
    FIELDS_OF(PopupWindowBase, itemName, title, itemDesc, itemImg)

protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
