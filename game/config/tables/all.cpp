#include "game/config/tables/all.h"

#include "game/config/tables/activities.h"
#include "game/config/tables/customers.h"
#include "game/config/tables/general.h"
#include "game/config/tables/kitchen.h"
#include "game/config/tables/levels.h"
#include "game/config/tables/offer_rows.h"
#include "game/config/tables/reward_rows.h"
#include "game/config/tables/shop.h"
#include "game/config/tables/tasks.h"
#include "game/config/tables/upgrade_rows.h"
#include "game/config/tables/world_rows.h"

namespace zr {

namespace {
template <class... Tables>
std::vector<TableInfo> infos() {
    return {{Tables::kName, &engine::fieldType<std::vector<typename Tables::Row>>(), []() -> const void* {
                 const auto table = Tables::Instance();
                 return table ? &table->data : nullptr;
             }}...};
}
}

const std::vector<TableInfo>& allTables() {
    static const std::vector<TableInfo> all = infos<
        LocaleTemplateByte, CommonTemplateByte, GlobalConfigTemplateByte, ABTestGroupConfigTemplateByte,
        AdjustConfigTemplateByte, SettingAdsConfigTemplateByte, IapLevelMapTemplateByte, EntranceiconConfigTemplateByte,
        RecommendedLevelConfigTemplateByte, NotificationConfigTemplateByte, FTEConfigTemplateByte,
        TutorialConfigTemplateByte,

        FoodConfigTemplateByte, FormulaConfigTemplateByte, CombineNameConfigTemplateByte, FoodGroupConfigTemplateByte,
        CookAreaConfigTemplateByte, DishAreaConfigTemplateByte, TrayAreaConfigTemplateByte, SpareAreaConfigTemplateByte,
        AnimAreaConfigTemplateByte,

        UpgradeConfigTemplateByte, RegionUnlockConfigTemplateByte, LevelUnlockConfigTemplateByte,

        LevelConfigTemplateByte, MapLevelConfigTemplateByte,

        IslandConfigTemplateByte, MapConfigTemplateByte, MapCommonConfigTemplateByte, MapSupplyConfigTemplateByte,
        DecorationConfigTemplateByte, DecorationBindConfigTemplateByte, RoundConfigTemplateByte,
        MapRewardConfigTemplateByte, TimeLinesConfigTemplateByte, MapTimeLineTemplateByte,

        CustomerAvatarTemplateByte, CustomerCommonConfigTemplateByte, ComboConfigTemplateByte,
        DDACoefficientConfigTemplateByte, DDACommonConfigTemplateByte, DDAMapConfigTemplateByte,

        BoostsConfigTemplateByte, RewardConfigTemplateByte, RewardMapConfigTemplateByte, RewardAdConfigTemplateByte,

        ShopConfigTemplateByte, PiggyBankConfigTemplateByte, TurnTableConfigTemplateByte, DailybonusConfigTemplateByte,

        SpecialOfferConfigTemlateByte, BeginnerGiftPackConfigTemplateByte, LimitGiftPackConfigTemplateByte,

        EventConfigTemlateByte, CollectionactivityConfigTemlateByte, MarathonConfigTemplateByte,
        BoostsWinConfigTemplateByte, BeginnerActivity2ConfigTemlateByte, BattlePassBenefitConfigTemplateByte,
        BattlepassRewardConfigTemplateByte, TruckGeneralConfigTemplateByte,

        Task2ConfigTemplateByte, TaskBonus2ConfigTemplateByte, TaskConfigTemplateByte, TaskBonusConfigTemplateByte,
        AchievementConfigTemplateByte>();
    return all;
}

}
