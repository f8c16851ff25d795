#include "game/monetisation/billing/shop_product.h"

#include "game/config/config_man.h"
#include "game/config/tables/offer_rows.h"
#include "game/config/tables/shop.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/iap_manager.h"

namespace zr {

std::vector<RewardData> parseRewardData(const std::string& text) {
    std::vector<RewardData> goods;
    const std::shared_ptr<CommonConfig> common = ConfigMan::getInstance()->getCommonConfig();
    if (!common) return goods;
    for (const std::string& pair : engine::split(text, ";")) {
        const std::vector<std::string> parts = engine::split(pair, ",");
        const std::shared_ptr<RewardCfg> config = common->rewardConfigMap.get(parts[0]);
        if (config && parts.size() > 1) goods.push_back({config, intOf(parts[1])});
    }
    return goods;
}

void ShopProduct::unmarshal(const ShopConfigTemplate& row) {
    row.fill(*this);
    id = row.key;
    is_activity_package = row.is_activity_package == 1;
    pid = row.product_id;
    isBest = row.isBest == 1;
    isPopular = row.isPopular == 1;
    rewardstring = row.reward;
    addrewardstring = row.addreward;
    additionalAmountWhenFirstBuytring = row.additionalrewardWhenFirstBuy;
    GenerateData();
    amount = 0;
    for (const RewardData& good : reward)
        if (good.config->id == reward_id::kGems) amount = good.count;
}

void ShopProduct::GenerateData() {
    reward = parseRewardData(rewardstring);
    addreward = parseRewardData(addrewardstring);
    additionalAmountWhenFirstBuy = parseRewardData(additionalAmountWhenFirstBuytring);
}

std::string ShopProduct::GetCurrentPrice() const {
    const IapManager::SkuInfo* info = IapManager::GetSkuInfo(pid);
    return info ? info->fullPrice : engine::format("{0:F2}", price);
}

std::string SpecialOfferConfig::GetCurrentPrice() const {
    const IapManager::SkuInfo* info = IapManager::GetSkuInfo(iapid);
    return info ? info->fullPrice : curPrice;
}

std::string SpecialOfferConfig::GetOriginalPrice() const {
    const IapManager::SkuInfo* info = IapManager::GetSkuInfo(iapid);
    const std::optional<double> now = info ? engine::tryParseDouble(info->numericPrice) : std::nullopt;
    const double share = 1 - std::abs(GameUtil::doubleParse(discountDisplay));
    if (!now || share <= 0) return "";
    // In the place of the number and in its form: "4,99 €" was "12,48 €".
    constexpr const char* kDigits = "0123456789";
    const std::string& price = info->fullPrice;
    const size_t first = std::min(price.find_first_of(kDigits), price.size());
    const size_t end = price.find_last_of(kDigits) + 1;  // 0 when there is none
    std::string number = engine::format("{0:F2}", *now / share);
    if (end > 3 && price[end - 3] == ',') number = engine::replaceAll(number, ".", ",");
    return price.substr(0, first) + number + price.substr(std::max(first, end));
}

void SpecialOfferConfig::unmarshal(const SpecialOfferConfigTemlate& row) {
    row.fill(*this);
    id = intOf(row.key);
    iapType = IapType(row.productType);
    maxBuyCount = iapType == IapType::Consumable ? -1 : 1;
    const float fraction = GameUtil::floatParse(row.discount);
    discount = engine::concat(fraction * 100, "%");
    discountNum = 1 + fraction;
    serverControlTime = row.useServerCfg == 1;
    serverControlVisible = row.hide == 1;
    iapid = row.product_id;
    rewards = parseRewardData(row.reward);
    rewardItemList.clear();
    rewardItemCountList.clear();
    for (const RewardData& good : rewards) {
        rewardItemList.push_back(good.config->id);
        rewardItemCountList.push_back(engine::toText(good.count));
    }
}

}
