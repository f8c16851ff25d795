#pragma once
#include "game/prelude.h"

namespace zr {

/// Keeps a panel clear of the notches of tall screens.
class SafeAreaUGUI : public engine::Component {
public:
    bool ConformX = true, ConformY = true;
    FIELDS_OF(engine::Component, ConformX, ConformY)

    static bool IsIphoneXSeries();  ///< the long side is more than 1.8277777 times the short one

protected:
    void onAwake() override;
    void onFrame() override { Refresh(); }

private:
    void Refresh();
    ObjectRef Panel;
    engine::Rect LastSafeArea;
};

}
