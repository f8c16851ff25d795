/*
 * Names the stored rows of the difficulty state and saves a row as soon as its value changes. The
 * names given to save have to stay the same as those in rows.
 */
#include "game/level/difficulty/difficulty_save.h"

#include "game/state/save/save_row.h"

namespace zr {

SaveRows<DifficultySave> DifficultySave::rows() {
    return {
        saveRow("SaveRollbackLevel23FailCount", &DifficultySave::rollbackLevel23FailCount),
        saveRow("SaveExtensionInfo", &DifficultySave::extensionInfo),
        writtenOnly("SaveLevelFailData", &DifficultySave::levelFailData),
    };
}

void DifficultySave::setLevelDifficulty(float difficulty) {
    // Set before saving, so that the row is written with the new value.
    extensionInfo.levelDifficulty = difficulty;
    save("SaveExtensionInfo");
}
void DifficultySave::addRollbackLevel23FailCount() {
    ++rollbackLevel23FailCount;
    save("SaveRollbackLevel23FailCount");
}
void DifficultySave::resetRollbackLevel23FailCount() {
    rollbackLevel23FailCount = 0;
    save("SaveRollbackLevel23FailCount");
}

}
