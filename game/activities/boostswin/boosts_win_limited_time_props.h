#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Shows for a moment, before a level's clock starts, which boosts the streak lends and for how long.
class BoostsWinLimitedTimeProps : public PopupWindow::PopupWindowBase {
public:
    ObjectRef Props01, Props02;  ///< the layouts for one boost and for several
    FIELDS_OF(PopupWindowBase, Props01, Props02)

    void init(float time, Callback action);  ///< `action` runs as it hides
    void AutoHide(float time);
    void EscapeEvent() override {}  ///< it goes by itself

protected:
    void onFirstFrame() override;

private:
    float _time = 0;
    Callback _action;
};

}
