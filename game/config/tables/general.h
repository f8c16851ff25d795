#pragma once
#include "game/config/table.h"

namespace zr {

/// One text of the interface. Readers pass it through `Extensions::DealString`, which makes line breaks of "\n".
struct LocaleTemplate {
    std::string key, text;
    FIELDS(key, text)
};

/// What differs between the channels that the game is published on; `key` is the channel as the host names it.
struct CommonTemplate {
    std::string key, PACKAGE_NAME, THIS_APP_ID, THIS_APP_STORE_URL, EMAIL_FEEDBACK, RATE_MESSAGE, RATE_URL;
    FIELDS(key, PACKAGE_NAME, THIS_APP_ID, THIS_APP_STORE_URL, EMAIL_FEEDBACK, RATE_MESSAGE, RATE_URL)
};

struct GlobalConfigTemplate {
    std::string key, Goobal_num;
    FIELDS(key, Goobal_num)
};

/// The group that a new player belongs to, for each test.
struct ABTestGroupConfigTemplate {
    std::string key, groups;
    FIELDS(key, groups)
};

/// Tokens of the attribution service by event name.
struct AdjustConfigTemplate {
    std::string key, token;
    bool bOnly = false;  ///< sent at most once for each installation
    FIELDS(key, token, bOnly)
};

/// Places where an interstitial may show.
struct SettingAdsConfigTemplate {
    std::string key, placeId, desc;
    int showInterval = 0, showAfterNewBee = 0;
    COLUMNS(key, placeId, desc, showInterval, showAfterNewBee)
};

/// The ladder of purchase levels, ascending.
struct IapLevelMapTemplate {
    std::string key;
    int total_payment = 0;  ///< US cents
    FIELDS(key, total_payment)
};

/// Where the icon of an offer, an activity or an extra stands on the island page.
struct EntranceiconConfigTemplate {
    std::string key, type;
    int pos = 0, weight = 0;  ///< column 0 left, 1 right; order within it
    std::string islandPlace;
    int value = 0;
    FIELDS(key, type, pos, weight, islandPlace, value)
};

struct RecommendedLevelConfigTemplate {
    std::string key;
    int fromLevel = 0, toLevel = 0;
    FIELDS(key, fromLevel, toLevel)
};

/// The announcement; only the last row counts.
struct NotificationConfigTemplate {
    std::string key, startTime, unlocklevel, Content_ChineseTraditional, Content, Content_Japanese, Content_Korean,
        Content_French, Content_Spanish, Content_Portuguese, Content_German, reward, iconDyn, iconName;
    FIELDS(key, startTime, unlocklevel, Content_ChineseTraditional, Content, Content_Japanese, Content_Korean,
           Content_French, Content_Spanish, Content_Portuguese, Content_German, reward, iconDyn, iconName)
};

/// In-level tutorials; the columns with events and steps hold JSON.
struct FTEConfigTemplate {
    std::string key;
    int fteId = 0;
    std::string initEvent, triggerEvent, unForcedBMInfo, stepList, temp, foodsInOrder;
    int clearGuide = 0, startTime = 0;
    COLUMNS(key, fteId, initEvent, triggerEvent, unForcedBMInfo, stepList, temp, foodsInOrder, clearGuide, startTime)
};

/// The tips that tutorials show.
struct TutorialConfigTemplate {
    std::string key, note, tips;
    bool autoAdjustPos = false;
    std::string pos, anim;
    int needFormula = 0;
    std::string image;
    COLUMNS(key, note, tips, autoAdjustPos, pos, anim, needFormula, image)
};

GAME_TABLE(LocaleTemplateByte, LocaleTemplate, atLaunch(22))
GAME_TABLE(CommonTemplateByte, CommonTemplate)
GAME_TABLE(GlobalConfigTemplateByte, GlobalConfigTemplate)
GAME_TABLE(ABTestGroupConfigTemplateByte, ABTestGroupConfigTemplate)
GAME_TABLE(AdjustConfigTemplateByte, AdjustConfigTemplate)
GAME_TABLE(SettingAdsConfigTemplateByte, SettingAdsConfigTemplate)
GAME_TABLE(IapLevelMapTemplateByte, IapLevelMapTemplate, atLaunch(17))
GAME_TABLE(EntranceiconConfigTemplateByte, EntranceiconConfigTemplate, atLaunch(15))
GAME_TABLE(RecommendedLevelConfigTemplateByte, RecommendedLevelConfigTemplate, atLaunch(8))
GAME_TABLE(NotificationConfigTemplateByte, NotificationConfigTemplate)
GAME_TABLE(FTEConfigTemplateByte, FTEConfigTemplate, atLaunch(1))
GAME_TABLE(TutorialConfigTemplateByte, TutorialConfigTemplate, atLaunch(20))

}
