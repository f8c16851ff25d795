#pragma once
#include "game/prelude.h"

namespace zr {

/// Pops its object in.
class QAction : public engine::Component {
protected:
    void onFirstFrame() override;
};

}
