#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class IslandItem;

/// A tap on the arrow to an island that is still closed: its picture and the keys that it takes. Once they are all
/// there, it sends the player to the chest.
class UnlockNewMapPop : public PopupWindow::PopupWindowBase {
public:
    void Init(const Ref<IslandItem>& island);  ///< also shows it
    void OnBeginShow() override;

    ObjectRef guidImg, findButton, closeButton;
    Ref<engine::Text> currentFragCount, totalFragCount, hint, lbFind;
    FIELDS_OF(PopupWindowBase, guidImg, findButton, closeButton, currentFragCount, totalFragCount, hint, lbFind)

private:
    Ref<IslandItem> _islandItem;
};

}
