#pragma once
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace zr {

/// Offers energy to a player who has too little. On the cooking page, leaving it without any leads back to the map.
// TODO: show the energy and its countdown, and refill it for gems, a video or a pack.
class PopupPower : public PopupWindow::PopupWidnowWithBgParticle {
public:
    void EscapeEvent() override { engine::click(CloseButton); }

protected:
    void onAwake() override;
};

}
