#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace PopupWindow {

/// A popup with an effect between its background and its content.
class PopupWidnowWithBgParticle : public PopupWindowBase {
public:
    /// To be called after `Show`. Without a parent: under the popup itself.
    void SetBgParticle(const std::string& path, engine::Vec3 vec3 = {}, ObjectRef parent = nullptr, int add = 0);

    int addNum = 10;  ///< order of the content above the popup's own
    ObjectRef bg;     ///< below the effect
    FIELDS_OF(PopupWindowBase, addNum, bg)

protected:
    ObjectRef _bgParticle;
};

}
