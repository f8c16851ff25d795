#pragma once
#include "game/foundation/setting_asset.h"
#include "game/prelude.h"

namespace zr {

/// A hidden switch: flips when the player taps a certain row of places along the edges of the screen.
class RuntimeDebug : public engine::Component {
public:
    using CommandPosEnum = zr::CommandPosEnum;
    float areaRatio = 0.2f;  ///< how near a tap must be, as a part of the screen's width
    std::vector<CommandPosEnum> CommandPositions;
    engine::Handlers<bool> OnEnableStateChanged;
    bool IsSomethingEnabled = false;

    static Ref<RuntimeDebug> CreateRuntimeCommand(const std::string& cmdName, std::vector<CommandPosEnum> cmds,
                                                  engine::Handler<bool> onEnableStateChanged);
    void SetOnEnableStateChangedCallback(engine::Handler<bool> callback) {
        OnEnableStateChanged.add(std::move(callback));
    }

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void tap();
    bool isTapped(CommandPosEnum position) const;
    int currentInx = 0;  // places tapped in order so far
};

}
