#include "game/retention/wheel/wheel_save.h"

#include "game/state/save/save_row.h"

namespace zr {

SaveRows<WheelSave> WheelSave::rows() {
    return {
        saveRow("turnTableSaveData", &WheelSave::turnTableSaveData),
    };
}

}
