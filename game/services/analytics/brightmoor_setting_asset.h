#pragma once
#include "game/prelude.h"

namespace zr {

enum class BrightmoorOrganization { First, Second, Third };
ENGINE_ENUM(BrightmoorOrganization, First, Second, Third)

/// Settings of the analytics client: the packaged resource "BrightmoorSetting". Without `appID` and `appKey` it does
/// not start.
class BrightmoorSettingAsset : public engine::Asset {
public:
    static Ref<BrightmoorSettingAsset> Instance();  ///< a blank one, with an error line, when there is none

    bool isAutoDamnIt = false;
    std::string appID, appKey;
    std::string brightmoorUrlPrefix;  ///< ends in "/v1/track/"
    std::string brightmoorUrl;
    std::string domesticActiveUrl;  ///< ends in "/installs.do/glimmer/"
    BrightmoorOrganization organization = BrightmoorOrganization::First;
    bool overrideSendDomesticActiveUser = false;
    bool trackDeviceInfo = false;  ///< the first install sends its own event for the device
    bool logEnable = true;
    int maxCacheEventCount = 50;
    bool useSdk = false;  ///< messages name the social and attribution ids
    std::string facebookId, androidAdjustId, otherAdjustId;
    float sendGapTime = 2, noNetworkSaveGapTime = 1;  ///< seconds
    int noNetworkPerFrameSendCount = 5, resendNum = 2;
    int timeOut = 40;  ///< seconds
    bool isDamnIt = false;
    std::string damnItUid;

    const std::string& BrightmoorUrl() { return brightmoorUrl = brightmoorUrlPrefix + appID; }

    FIELDS_OF(engine::Asset, isAutoDamnIt, appID, appKey, brightmoorUrlPrefix, brightmoorUrl, domesticActiveUrl,
              organization, overrideSendDomesticActiveUser, trackDeviceInfo, logEnable, maxCacheEventCount, useSdk,
              facebookId, androidAdjustId, otherAdjustId, sendGapTime, noNetworkSaveGapTime, noNetworkPerFrameSendCount,
              resendNum, timeOut, isDamnIt, damnItUid)
};

}
