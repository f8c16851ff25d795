#pragma once
#include "game/prelude.h"

namespace zr {

/// Whether the pointer belongs to the interface, so that the world leaves it alone.
class InputTool {
public:
    static bool isOnUI() { return *isOnUI_; }
    static void isOnUI(bool value) { *isOnUI_ = value; }  ///< a popup covers everything
    static bool CheckMouseOnUI();

private:
    static bool CheckMouseOnUGUI();
    static inline engine::Static<bool> isOnUI_;
};

}
