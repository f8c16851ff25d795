#pragma once
#include "engine/draw/texture.h"
#include "game/prelude.h"

/// Cross-promotion: the maker's other games, advertised inside this one.
namespace TAMSOR::MoreGame {

// On the wire

struct MoreGameEntryDataRequestModel {
    std::string channel, appId, language;
    FIELDS(channel, appId, language)
};

/// One promoted game.
struct MoreGameEntryData {
    std::string markType;
    int roundAngle = 30;
    std::string highIconUrl, lowIconUrl, appLaunchUrl, appName;
    FIELDS(markType, roundAngle, highIconUrl, lowIconUrl, appLaunchUrl, appName)
};

struct MoreGameEntryDataList {
    std::vector<MoreGameEntryData> appInfo;
    FIELDS(appInfo)
};

struct MoreGameEntryDataResponseModel {
    int act = 0;  ///< 1: here is the list; 0: more games are switched off; else: no decision yet
    MoreGameEntryDataList data;
    FIELDS(act, data)
};

struct InterstitialRequestModel {
    std::string appId, channel, deviceType, landOrPort, language, udid, launchTime;
    std::vector<std::string> installList;
    FIELDS(appId, channel, deviceType, landOrPort, language, udid, launchTime, installList)
};

struct ReportRequestModel {
    std::string udid, appId, promoteAppId, deviceType, channel, version, actionType, adSource, adShowType,
        entranceSource, pictureId, videoName, videoId, pictureName, adLocation, localTime, localTimeZone;
    FIELDS(udid, appId, promoteAppId, deviceType, channel, version, actionType, adSource, adShowType, entranceSource,
           pictureId, videoName, videoId, pictureName, adLocation, localTime, localTimeZone)
};

struct ReportResponseModel {
    void fields(engine::Fields&) {}
};

// Built from the replies

struct PicMaterialModel {
    std::string pic;
};

struct VidMaterialModel {
    std::string vid, name, pic, desc;
};

/// A full-screen advert for another game: a picture or a video.
struct InterstitialDataModel {
    std::string appLink, appName, appId;
    PicMaterialModel materialsPic;
    VidMaterialModel materialsVid;
    bool isRecycled = false;  ///< was put back during the running readiness check
    int triedCount = 0;       ///< downloads of its video
    bool willDrop = false;    ///< its video is given up
    std::string materialType, icon, linkType, appLaunchUrl;
    float videoJumpDelay = 0;
    bool isVideoSkip = false;

    bool isPicture() const { return materialType == "pic"; }
    bool isVideo() const { return materialType == "vid"; }
};

// For views

struct DisplayModel {
    std::string desc;
    Ref<engine::Texture> icon;
    std::string iconUrl;
    Ref<engine::Texture> banner;
    std::string textureId;  ///< the last segment of the picture's URL
    std::string launchUrl, link, appName, packageName, buttonText, markType;
    int roundAngle = 0;
};

struct DisplayInterstitialModel {
    std::string videoUrl;
    float videoSkipDelay = 0;
    std::string gameIconUrl, gameName, gameDesc;
    bool isShowSkip = false;
    std::string bgUrl, appLink, pictureId, pictureName, videoName, videoId;
};

struct MoreGameBaseItem {
    std::string desc, appName, icon, banPic, launchUrl, link, appId, isNew, linkType;
};
struct BannerItem : MoreGameBaseItem {};
struct TableItem : MoreGameBaseItem {};

/// A page of more games.
struct MoreGameDataModel {
    bool ifMoreGameOpen = false;
    int bannerRolliInterval = 0, jumpOutTime = 0;
    std::vector<BannerItem> appBannerData;
    std::vector<TableItem> appTableData;
};

}
