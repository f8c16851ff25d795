#pragma once
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/input/drag_scroll_rect.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class BoostConfig;

/// The card of one boost in the bag. A tap explains the boost, a drag scrolls the bag.
class PropsItem : public DragScrollRect {
public:
    void ItemShow(const std::shared_ptr<const BoostConfig>& boost, int num, const Ref<engine::ScrollView>& bag);

    Ref<engine::Text> itemName, itemNum;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> itemImg;
    std::shared_ptr<const BoostConfig> config;
    FIELDS_OF(engine::Component, itemName, itemNum, itemImg)

protected:
    void onAwake() override;

private:
    void explain() const;
};

/// The boosts that the player owns.
class PopupBackpack : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;

    ObjectRef panel, NoItemObj;
    Ref<engine::Text> title, NoItemText;
    Ref<engine::ScrollView> scrollRect;
    FIELDS_OF(PopupWindowBase, panel, NoItemObj, title, NoItemText, scrollRect)

protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
