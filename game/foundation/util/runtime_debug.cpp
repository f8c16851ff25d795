/*
 * Watches presses frame by frame and flips a hidden switch once they have hit the places of
 * `CommandPositions` in order. `currentInx` links the steps: `tap` raises it or starts it over,
 * and `onFrame` finds the row full on a later frame, flips the switch, starts over and tells the
 * handlers. The same row thus turns the switch on and off again.
 */
#include "game/foundation/util/runtime_debug.h"

#include "engine/draw/screen.h"
#include "engine/ui/input.h"

namespace zr {

namespace {
std::string_view nameOfPlace(CommandPosEnum place) { return enumNames(&place).nameOf(int(place)); }
}

Ref<RuntimeDebug> RuntimeDebug::CreateRuntimeCommand(const std::string& cmdName, std::vector<CommandPosEnum> cmds,
                                                     engine::Handler<bool> onEnableStateChanged) {
    const auto command = engine::create(cmdName)->add<RuntimeDebug>();
    command->CommandPositions = std::move(cmds);
    command->SetOnEnableStateChangedCallback(std::move(onEnableStateChanged));
    return command;
}

void RuntimeDebug::onFirstFrame() { engine::keep(ObjectRef(object())); }

void RuntimeDebug::onFrame() {
    if (CommandPositions.empty()) return;
    // Must come before `tap`, which reads the place at `currentInx` and would run past the end of
    // a full row.
    if (currentInx >= int(CommandPositions.size())) {
        IsSomethingEnabled = !IsSomethingEnabled;
        currentInx = 0;
        OnEnableStateChanged(IsSomethingEnabled);
        engine::logWarning("Succeed: ", name(), "enabled ", IsSomethingEnabled);
    }
    if (engine::input().pressed()) tap();
}

void RuntimeDebug::tap() {
    auto passed = [this](CommandPosEnum place) {
        engine::logInfo("Passed: ", name(), "     ", nameOfPlace(place), "    <----", currentInx++);
    };
    const CommandPosEnum expected = CommandPositions[size_t(currentInx)];
    if (isTapped(expected)) return passed(expected);
    if (currentInx >= 2) engine::logInfo("failed: ", nameOfPlace(expected), "    <----", currentInx);
    currentInx = 0;
    // A wrong tap may still begin a new row: with A and B far apart, the taps A, A, B complete the
    // row A, B.
    if (isTapped(CommandPositions[0])) passed(CommandPositions[0]);
}

bool RuntimeDebug::isTapped(CommandPosEnum position) const {
    const float w = float(engine::screen().width), h = float(engine::screen().height);
    const engine::Vec2 places[] = {{0, h}, {w / 2, h}, {w, h}, {w, h / 2}, {w, 0}, {w / 2, 0}, {0, 0}, {0, h / 2}};
    const auto place = size_t(position);
    return place < std::size(places) &&
           (engine::input().position() - places[place]).length() <= float(int(areaRatio * w));
}

}
