#include "game/ui/widgets/toggle_image.h"

namespace zr {

void ToggleImage::IsOn(bool value) {
    _IsOn = value;
    refresh();
    if (OnValueChanged) OnValueChanged(value);
}

}
