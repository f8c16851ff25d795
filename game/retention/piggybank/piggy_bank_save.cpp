#include "game/retention/piggybank/piggy_bank_save.h"

#include "game/state/save/save_row.h"

namespace zr {

SaveRows<PiggyBankSave> PiggyBankSave::rows() {
    return {
        saveRow("PiggyBankData", &PiggyBankSave::piggyBankData),
        saveRow("PiggyBankDataPatch", &PiggyBankSave::piggyBankDataPatch),
        saveRow("piggyBegginerTimeBegin", &PiggyBankSave::piggyBegginerTimeBegin),
        saveRow("piggyBegginerTimeEnd", &PiggyBankSave::piggyBegginerTimeEnd),
    };
}

void PiggyBankSave::updatePiggyBankData(const std::string& instanceId, const zr::piggyBankData& data) {
    piggyBankData.set(instanceId, data);
    save("PiggyBankData");
}
void PiggyBankSave::clearOtherPiggyBankData(const std::string& instanceId) {
    for (const std::string& id : piggyBankData.keys()) {
        if (id == instanceId) continue;
        piggyBankDataPatch = piggyBankData.get(id).storedGems;
        piggyBankData.erase(id);
        save("PiggyBankDataPatch");
    }
}
void PiggyBankSave::resetPiggyBankDataPatch() {
    piggyBankDataPatch = -1;
    save("PiggyBankDataPatch");
}
void PiggyBankSave::setBeginnerPiggyBeginTime(int64_t time) {
    piggyBegginerTimeBegin = time;
    save("piggyBegginerTimeBegin");
}
void PiggyBankSave::setBeginnerPiggyFinishTime(int64_t time) {
    piggyBegginerTimeEnd = time;
    save("piggyBegginerTimeEnd");
}

}
