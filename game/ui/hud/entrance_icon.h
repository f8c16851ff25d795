#pragma once
#include "game/prelude.h"

namespace engine {
class Text;
}

namespace zr {

/// A feature's icon in the HUD: a tap opens its popup. What knows more about itself, such as a countdown, derives from
/// it.
class EntranceIcon : public engine::Component {
public:
    std::string popup;  ///< class of the popup
    Ref<engine::Text> _label_time;
    FIELDS_OF(engine::Component, popup, _label_time)

    virtual void refresh() {}  ///< once a second while the main page runs

protected:
    void onFirstFrame() override;
    virtual void onClick();
};

}
