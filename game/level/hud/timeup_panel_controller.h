#pragma once
#include "game/prelude.h"

namespace zr {

/// The notice that a level is about to end. Each command cancels a hide that is still pending.
class TimeupPanelController : public engine::Component {
public:
    void setEndHint(const std::string& hint) { lbEndHint->setText(hint); }
    void popupPanel();
    void hidePanel(float delayTime);  ///< seconds; at once when not above 0
    void resetPanel() { hidePanel(0); }

    Ref<engine::Text> lbEndHint;
    FIELDS_OF(engine::Component, lbEndHint)

private:
    std::string hideDelayId() const { return engine::concat(object()->id(), "TimeupPanelController"); }
};

}
