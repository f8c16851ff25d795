#pragma once
#include "game/foundation/setting_asset.h"

namespace zr {

/// Addresses and keys of the services that the game talks to. They are data of a deployment; the packaged ones belong
/// to the services that stand in on this machine.
class ServiceSettingAsset : public BaseSettingAsset<ServiceSettingAsset> {
public:
    /// The services run inside the game's own process, on any free port, and answer for this host name.
    bool runLocalServices = false;
    std::string localServicesHost;

    std::string managementUrl;          ///< switches, calendar, ban
    std::string gameCentreUrl;          ///< cloud saves
    std::string Akey, Aiv;              ///< 24 and 16 characters: the cloud-save requests
    std::string SelfAesKey, SelfAesIv;  ///< 24 and 16 characters: the save inside them
    std::string promotionUrl, trackingUrl;
    std::string signInUrl, signInKey;
    std::string supportAppKey, supportAppDomain, supportAppId;
    std::string privacyUrl, termsUrl;  ///< for installs from GOOGLE_PLAY
    std::string otherChannelsPrivacyUrl, otherChannelsTermsUrl;

    FIELDS_OF(engine::Asset, runLocalServices, localServicesHost, managementUrl, gameCentreUrl, Akey, Aiv, SelfAesKey,
              SelfAesIv, promotionUrl, trackingUrl, signInUrl, signInKey, supportAppKey, supportAppDomain, supportAppId,
              privacyUrl, termsUrl, otherChannelsPrivacyUrl, otherChannelsTermsUrl)
};

}
