#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// A tap on a box that lacks keys: what is in it, how many keys there are, and the way to the next one.
class FragRoundTipController : public PopupWindow::PopupWindowBase {
public:
    static std::vector<const engine::TypeInfo*> mutuallyExclusiveList();
    /// Null while one of the `mutuallyExclusiveList` is open. It opens under "PopupUI", whatever `parent` is.
    static Ref<FragRoundTipController> createAndPop(const ObjectRef& parent);
    void onFindFragment();

    ObjectRef close, bubble;
    Ref<engine::Text> lblCountReward;
    Ref<engine::Text> lbTotalFragment;  ///< "{0}" stands for the collected keys, "{1}" for the needed ones
    Ref<engine::Text> lblOpen, lbFind;
    ObjectRef findBtn, parParent, _diamondImg;
    FIELDS_OF(PopupWindowBase, close, bubble, lblCountReward, lbTotalFragment, lblOpen, lbFind, findBtn, parParent,
              _diamondImg)

protected:
    void onAwake() override;
    void onFirstFrame() override;
};

}
