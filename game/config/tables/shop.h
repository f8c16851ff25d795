#pragma once
#include "game/config/table.h"

namespace zr {

/// Products of the store. Contents are pairs "id,count" joined by ";".
struct ShopConfigTemplate {
    std::string key, note, name, description;
    int is_activity_package = 0;
    std::string reward, addreward, additionalrewardWhenFirstBuy;
    float price = 0, discount = 0;  ///< US dollars
    std::string product_id;
    int isBest = 0, isPopular = 0;
    std::string icon;
    int productType = 0;  ///< a `StoreType`
    std::string title, image;
    int showInShop = 0, order = 0;
    COLUMNS(key, note, name, description, is_activity_package, reward, addreward, additionalrewardWhenFirstBuy, price,
            discount, product_id, isBest, isPopular, icon, productType, title, image, showInShop, order)
};

/// A piggy bank, keyed by its local id. The bracketed lists have one entry for each bank level.
struct PiggyBankConfigTemplate {
    std::string key;
    int unlockLevel = 0, open = 0;
    std::string uiRes, entranceIcon;
    std::string Base, limit;  ///< gems from which it can be bought; the most it holds
    int baseFactor = 0, limitFactor = 0, maxBuyCount = 0;
    std::string shopItemId, bonusDiamond;
    int pinkLevelValid = 0;
    std::string compatibleActivity;
    int pushStrategy = 0;
    std::string iapLevel;
    COLUMNS(key, unlockLevel, open, uiRes, entranceIcon, Base, limit, baseFactor, limitFactor, maxBuyCount, shopItemId,
            bonusDiamond, pinkLevelValid, compatibleActivity, pushStrategy, iapLevel)
};

/// The six prizes of the lucky wheel and how likely they are for each kind of player.
struct TurnTableConfigTemplate {
    std::string key;
    float zoom = 0;
    std::string reward;
    int first_weight = 0, free_weight = 0, smallpay_weight = 0, largepay_weight = 0;
    FIELDS(key, zoom, reward, first_weight, free_weight, smallpay_weight, largepay_weight)
};

/// The seven gifts of the login bonus.
struct DailybonusConfigTemplate {
    std::string key;
    int type = 0, reward = 0;  ///< reward id and count
    std::string image, bigImage;
    FIELDS(key, type, reward, image, bigImage)
};

GAME_TABLE(ShopConfigTemplateByte, ShopConfigTemplate)
GAME_TABLE(PiggyBankConfigTemplateByte, PiggyBankConfigTemplate, atLaunch(14))
GAME_TABLE(TurnTableConfigTemplateByte, TurnTableConfigTemplate)
GAME_TABLE(DailybonusConfigTemplateByte, DailybonusConfigTemplate, atLaunch(16))

}
