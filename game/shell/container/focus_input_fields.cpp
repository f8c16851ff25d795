/*
 * Clears the input field's text on each selection, through a handler connected at the first frame,
 * if there is a field.
 */
#include "game/shell/container/focus_input_fields.h"

#include "engine/ui/controls.h"

namespace zr {

void FocusInputFields::onFirstFrame() {
    if (const auto field = get<engine::InputField>()) field->onSelected.connect(this, [this] { OnSelect(); });
}
void FocusInputFields::OnSelect() {
    if (const auto field = get<engine::InputField>()) field->setText("");
}

}
