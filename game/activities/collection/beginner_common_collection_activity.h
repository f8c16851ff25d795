#pragma once
#include "game/activities/collection/common_collection_activity.h"

namespace zr {

/// The collection that every new player gets. It needs no entry in the calendar: its time runs from its unlock.
class BeginnerCommonCollectionActivity : public CommonCollectionActivity {
public:
    BeginnerCommonCollectionActivity();

    int preActivity = 0;  ///< the kind that must have cooled down first; 0 for none

    bool loadLocalConfig2(const BeginnerActivity2ConfigTemlate* row);
    void onStorageDataReady() override;
    BeginnerCommonCollectionActivityData& getData() const override;

    bool isOpen() override;
    void tryToUnlock(const std::string& passedLevel) override;
    bool canUnlock() const;
    void unlock();

    bool isBeginnerActivity() const override { return true; }
    bool isBeginnerVisible() const override { return true; }
    bool isAboutToUnlock() const override;
    std::string getUnlockTipShort() const override;
    int64_t getFinishTime() const override { return getData().finish > 0 ? getData().finish : _endTimeInUTCSeconds; }

private:
    std::string endKey() const { return engine::concat("beginnerActEnd", _activityId); }
};

}
