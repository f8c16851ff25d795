/*
 * Works out where resources are loaded from and which host to ping, both chosen by `ResLoadFrom`,
 * and looks up the channel entry for the deploy target.
 */
#include "game/foundation/setting_asset.h"

#include "engine/data/files.h"

namespace zr {

namespace {

// Keeps what lies between the scheme and the next colon or slash: "host:8080/res" gives "host".
// Without either, the whole rest is returned.
std::string hostOf(std::string_view url) {
    if (const size_t scheme = url.find("://"); scheme != url.npos) url.remove_prefix(scheme + 3);
    return std::string(url.substr(0, url.find_first_of(":/")));
}

}

const H5ChannelAds* SettingAsset::GetCurrent() const {
    const auto found = std::ranges::find(channels, DeployTarget, &H5ChannelAds::channelType);
    // Points into `channels`, so the caller must not delete it; the first match wins.
    if (found != channels.end()) return &*found;
    engine::logError("No channel info set for current deploy target");
    return nullptr;
}

std::string SettingAsset::GetBaseUrl() const {
    const bool instantGame = DeployTarget == DeployTargetEnum::InstantGame;
    switch (ResLoadFrom) {
        case WebResLoadFrom::LocalStreamingAssets: {
            std::string folder = engine::folders().streaming;
            while (folder.starts_with('/')) folder.erase(0, 1);
            return engine::concat("file:///", folder, instantGame ? "/../CustomCloudAssets/" : "/");
        }
        case WebResLoadFrom::CDNServer:
            // The one result without a closing slash.
            if (instantGame) return InstantGameCDN + "/CUS%252F";
            return engine::concat(CDNBaseUrl, "/", RootFolder, "/", BuildTime, "/");
        default: return engine::concat(LocalBaseUrl, "/", RootFolder, "/", BuildTime, "/");
    }
}

std::string SettingAsset::PingUrl() const {
    switch (ResLoadFrom) {
        case WebResLoadFrom::LocalStreamingAssets: return "127.0.0.1";
        case WebResLoadFrom::LocalServer: return hostOf(LocalBaseUrl);
        case WebResLoadFrom::CDNServer: return hostOf(CDNBaseUrl);
    }
    return "";
}

}
