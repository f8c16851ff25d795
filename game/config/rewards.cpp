#include "game/config/rewards.h"

#include "engine/data/preferences.h"
#include "game/config/config_man.h"
#include "game/config/tables/reward_rows.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/shop_product.h"
#include "game/state/save/storage_man.h"

namespace zr {

RewardCfg::RewardCfg(const std::string& id) {
    if (const BoostsConfigTemplate* row = BoostsConfigTemplateByte::Tem({id})) unmarshal(*row);
}

void RewardCfg::unmarshal(const BoostsConfigTemplate& row) {
    row.fill(*this);
    id = row.key;
    island.clear();
}

Reward::Reward(int id, int count) : id(id), count(count) { getRewardCfg(); }

std::shared_ptr<RewardCfg> Reward::getRewardCfg() {
    if (!_rewardCfg)
        if (const auto common = ConfigMan::getInstance()->getCommonConfig())
            _rewardCfg = common->rewardConfigMap.get(engine::toText(id));
    return _rewardCfg;
}

std::string Reward::getCountDesc() const {
    if (!isUnlimited())
        return engine::concat("X", count > 1000 ? engine::toText(float(count) / 1000) + "k" : engine::toText(count));
    return count < 3600 ? engine::toText(count / 60) + GameUtil::GetLocalText("UI_time_minute_desc")
                        : engine::toText(count / 3600) + GameUtil::GetLocalText("UI_time_hour_desc1");
}

void BoostConfig::unmarshal(const BoostsConfigTemplate& row) {
    row.fill(*this);
    const auto& names = engine::enumNames<BoostType>();
    id = BoostType(names.valueOf(row.key).value_or(engine::tryParseInt(row.key).value_or(0)));
    oneCostDiamond = row.buy1CostDiamond;
    imagepath = row.imagePath;
}

std::shared_ptr<ShopProduct> BoostConfig::getShopProduct() const {
    auto product = std::make_shared<ShopProduct>();
    product->id = nameOf(id);
    product->type = PRODUCT_TYPE_BOOST;
    product->amount = buyCount;
    product->image = image;
    product->discount = float(discount);
    product->price = float(costDiamond);
    product->boostType = id;
    product->description = desc;
    product->name = name;
    product->order = order;
    product->onePrice = oneCostDiamond;
    return product;
}

int BoostConfig::GetUICount() const { return engine::preferences().getInt("BoostUICount" + nameOf(id)); }
void BoostConfig::SetUICount(int count) const {
    engine::preferences().setInt("BoostUICount" + nameOf(id), std::min(count, storage().GetBoostDataCount(id)));
}

}
