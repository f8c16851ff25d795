#pragma once
#include "game/state/events/event_dispatcher.h"

namespace zr {

/// The HUD's button of the lucky wheel, marked while a spin for a video is ready.
class TurnTableEntranceController : public engine::Component {
public:
    ObjectRef exclamationPoint, parPos;
    FIELDS_OF(engine::Component, exclamationPoint, parPos)

protected:
    void onEnable() override;
    void onDisable() override;

private:
    Subscriptions listeners();
    void refreshMark();
    ObjectRef sparkles_;
};

}
