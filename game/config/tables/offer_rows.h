#pragma once
#include "game/config/table.h"

namespace zr {

/// The conditions in the column `openType`; `openTypeParam` has a level, a kind of payer or seconds for each.
enum class SpecialOfferOpenType {
    PassLevel = 1,
    PlayerPayType,
    RegisterDurationBig,
    RegisterDurationSmall,
    NonePassLevel,
    BattlePass,
};

/// One special offer; the typed record is `SpecialOfferConfig`.
struct SpecialOfferConfigTemlate {
    std::string key, note;
    int offerType = 0, shopItemId = 0;
    std::string group;
    int productType = 0;
    std::string product_id;
    int useServerCfg = 0, hide = 0, startTime = 0, endTime = 0, shareMaxBuyCountGroup = 0, ipaLevelShareId = 0,
        duration = 0, loop = 0;
    std::string openType, openTypeParam, title, mainSceneClickIcon, popupWindowOnMainSceneStart, desc, discount,
        originPrice, curPrice, reward, rewardshow;
    int collectType = 0;
    std::string discountDisplay;
    int diamondNotEnough = 0;
    std::string activityName, iapLevel;
    int maxBuySubGroup = 0, maxOfferCount = 0, cdTime = 0;
    std::string icon;
    COLUMNS(key, note, offerType, shopItemId, group, productType, product_id, useServerCfg, hide, startTime, endTime,
            shareMaxBuyCountGroup, ipaLevelShareId, duration, loop, openType, openTypeParam, title, mainSceneClickIcon,
            popupWindowOnMainSceneStart, desc, discount, originPrice, curPrice, reward, rewardshow, collectType,
            discountDisplay, diamondNotEnough, activityName, iapLevel, maxBuySubGroup, maxOfferCount, cdTime, icon)
};

/// A step of the offer chain for new players.
struct BeginnerGiftPackConfigTemplate {
    std::string key;
    int specialOfferId = 0;
    std::string offerType;
    int payNext = 0, noPayNext = 0, nextCdTime = 0;
    std::string resources, payTag, noPayTag;
    FIELDS(key, specialOfferId, offerType, payNext, noPayNext, nextCdTime, resources, payTag, noPayTag)
};

/// A step of the looping chain for players who have not paid.
struct LimitGiftPackConfigTemplate : BeginnerGiftPackConfigTemplate {};

GAME_TABLE(SpecialOfferConfigTemlateByte, SpecialOfferConfigTemlate, atLaunch(12))
GAME_TABLE(BeginnerGiftPackConfigTemplateByte, BeginnerGiftPackConfigTemplate, atLaunch(18))
GAME_TABLE(LimitGiftPackConfigTemplateByte, LimitGiftPackConfigTemplate, atLaunch(19))

}
