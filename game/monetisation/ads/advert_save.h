#pragma once
#include "game/state/save/save_part.h"

namespace zr {

/// Adverts shown today.
struct AdCountSave {
    int interstitialVideoTryPlayCount = 0, interstitialVideoRealPlayCount = 0, backMainScnenInterstitialVideoCount = 0;
    bool succeBackMainPlayed = false;
    int64_t lastplayTime = 0;  ///< seconds of the local clock
    bool showadPopToday = false;
    FIELDS(interstitialVideoTryPlayCount, interstitialVideoRealPlayCount, backMainScnenInterstitialVideoCount,
           succeBackMainPlayed, lastplayTime, showadPopToday)

    void RefreshTime();  ///< on another day than the last one all starts anew
};

/// The adverts that were watched.
class AdvertSave : public SavePart {
public:
    DictionaryEx<std::string, int> adVideoWatchCount;  ///< by place
    int adSettingWatchCount = 0, removeAdNoticeDay = 0;
    int adWatchCount;  ///< since the last offer to remove them
    int64_t adResetTime = 0;
    int64_t adEnterGameCoolDownTime = -1;  ///< the next local midnight; not stored

    AdvertSave();  ///< one advert before the first offer to remove them
    void addAdVideoWatchCount(int place);
    void resetAdVideoWatchCount(const std::vector<int>& except);
    void setAdSettingWatchCount(int count);
    void saveAdResetTime(int64_t time);
    void setAdWatchCount(int count);
    void setRemoveAdTipDay(int day);

    static SaveRows<AdvertSave> rows();
};

}
