/*
 * Asks the popup flag first, then the engine, by the first touch's finger if there is one,
 * otherwise by the pointer.
 */
#include "game/ui/input/input_tool.h"

#include "engine/ui/input.h"
#include "engine/ui/pointer.h"

namespace zr {

bool InputTool::CheckMouseOnUI() { return isOnUI() || CheckMouseOnUGUI(); }
bool InputTool::CheckMouseOnUGUI() {
    const auto& touches = engine::input().touches();
    return touches.empty() ? engine::isPointerOverUi() : engine::isPointerOverUi(touches.front().finger);
}

}
