#pragma once
#include "game/state/save/save_part.h"

namespace zr {

/// One piggy bank.
struct piggyBankData {
    int storedGems = 0, buyTimes = 0;
    bool hasPopped = false, reachedMax = false;
    int bankLevel = 0;
    int64_t unlockTimstamp = 0;
    FIELDS(storedGems, buyTimes, hasPopped, reachedMax, bankLevel, unlockTimstamp)
};

/// What the piggy banks hold.
class PiggyBankSave : public SavePart {
public:
    DictionaryEx<std::string, zr::piggyBankData> piggyBankData;  ///< by instance
    int piggyBankDataPatch = -1;                                 ///< gems of a bank that ended unsold; -1 for none
    int64_t piggyBegginerTimeBegin = 0, piggyBegginerTimeEnd = 0;

    void updatePiggyBankData(const std::string& instanceId, const zr::piggyBankData& data);
    const zr::piggyBankData* getPiggyBankData(const std::string& instanceId) const {
        return piggyBankData.find(instanceId);
    }
    const auto& getAllPigBankData() const { return piggyBankData; }
    void clearOtherPiggyBankData(const std::string& instanceId);  ///< their gems become the patch
    void resetPiggyBankDataPatch();
    int64_t getBeginnerPiggyBeginTime() const { return piggyBegginerTimeBegin; }
    int64_t getBeginnerPiggyFinishTime() const { return piggyBegginerTimeEnd; }
    void setBeginnerPiggyBeginTime(int64_t time);
    void setBeginnerPiggyFinishTime(int64_t time);

    static SaveRows<PiggyBankSave> rows();
};

}
