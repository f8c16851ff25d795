#include <set>

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/draw/texture.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "game/config/config_man.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/activities.h"
#include "game/config/tables/all.h"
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
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/shop_product.h"
#include "game/monetisation/offers/offer_conditions.h"
#include "game/tutorials/fte_config.h"
#include "tools/content/tables/tables.h"

namespace content {

namespace {

using engine::concat;
using engine::toText;

/// What columns refer to. Behind the column stands the table whose keys it names; a column with a list names one in
/// each entry. "Reward#", "Reward;", "Reward[" are lists of rewards in their three forms, "Text" is a text key.
constexpr std::string_view kReferences[] = {
    "RecommendedLevel fromLevel:Level toLevel:Level",
    "Notification unlocklevel:Level reward:Reward;",
    "FTE foodsInOrder:Food",
    "Tutorial tips:Text",
    "Food mapId:Map level:Level guideHintId:Tutorial cookingCcbUpgradeId:Upgrade orderPlateAreaId:MapSupply "
    "ingredients_order:Food formulaId:Formula ingredients:Food",
    "Formula mapId:Map output:Food ingredients:Food output2:Food output3:Food output4:Food",
    "CombineName inputId1:Food inputId2:Food inputId3:Food inputId4:Food outputId:Food",
    "FoodGroup mapId:Map id:Food",
    "CookArea mapId:Map areaId:MapSupply supplyMaterial:Food phaseFormulaId1:Formula phaseFormulaId2:Formula "
    "bindDishAreas:MapSupply",
    "DishArea mapId:Map areaId:MapSupply supplyMaterial:Food",
    "TrayArea mapId:Map areaId:MapSupply supplyMaterials:Food bindCookAreas:MapSupply combineOneMaterial:Food "
    "destroyFoodId:Food",
    "SpareArea mapId:Map areaId:MapSupply supplyMaterials:Food",
    "AnimArea mapId:Map areaId:MapSupply supplyAreaIds:MapSupply",
    "Upgrade mapid:Map namekey:Text foodIds:Food areaIds:MapSupply recommendLevel:Level unlockLevelId:Level",
    "RegionUnlock key:MapSupply mapId:Map levelRange:Level",
    "LevelUnlock upgradeId:Upgrade levelId:Level",
    "Level mapId:Map",
    "MapLevel mapId:Map",
    "Map islandId:Island",
    "MapSupply mapId:Map",
    "Decoration mapId:Map",
    "DecorationBind mapId:Map",
    "Round mapId:Map islandId:Island roundboxReward:Reward[",
    "MapReward key:Map reward:Reward#",
    "TimeLines key:Level mapId:Map",
    "DDACommon invalidMaps:Map",
    "DDAMap key:Map referredMaps:Map",
    "Boosts name:Text desc:Text unlockLevel:Level guideLevel:Level",
    "RewardMap key:Boosts",
    "RewardAd condition:Level firstreward:Reward reward:Reward",
    "Shop reward:Reward; addreward:Reward; additionalrewardWhenFirstBuy:Reward;",
    "PiggyBank shopItemId:Shop",
    "TurnTable reward:Reward",
    "Dailybonus type:Boosts",
    "SpecialOffer shopItemId:Shop title:Text desc:Text reward:Reward;",
    "BeginnerGiftPack specialOfferId:SpecialOffer",
    "LimitGiftPack specialOfferId:SpecialOffer",
    "Event openLevel:Level",
    "Collectionactivity milestone1Reward:Reward# milestone2Reward:Reward# milestone3Reward:Reward# "
    "milestone4Reward:Reward# milestone5Reward:Reward#",
    "Marathon openLevel:Level reward1:Reward# reward2:Reward# reward3:Reward#",
    "BoostsWin openLevel:Level milestone1BoostsId:Boosts milestone2BoostsId:Boosts milestone3BoostsId:Boosts",
    "BeginnerActivity2 openLevel:Level noticeLevel:Level reward1:Reward# reward2:Reward# reward3:Reward#",
    "BattlePassBenefit shopId:Shop bonus:Reward[",
    "BattlepassReward freeReward:Reward[ freeRewardTips:Text passRewardTips:Text passReward:Reward[",
    "TruckGeneral levels:Level reward1:Reward# reward2:Reward# reward3:Reward# reward4:Reward#",
    "Task2 name:Text desc:Text reward:Reward#",
    "TaskBonus2 key:Boosts",
    "Achievement title:Text desc:Text",
};

class TableCheck {
public:
    explicit TableCheck(Report& report) : report_(report) {}

    void run() {
        if (!load()) return;
        for (const std::string_view line : kReferences) references(line);
        counts();
        shop();
        rewards();
        activities();
        tutorials();
        world();
        levels();
        upgrades();
        pictures();
    }

private:
    template <class T>
    void fault(std::string_view key, std::string_view text) {
        report_.error(placeOf(T::kName, key), text);
    }
    template <class T, class F>
    void each(F rule) {  // rule(row) answers what is wrong, or ""
        for (const auto* row : T::Lis()) {
            std::string text;
            try {
                text = rule(*row);
            } catch (const std::runtime_error& error) { text = error.what(); }
            if (!text.empty()) fault<T>(row->key, text);
        }
    }
    template <class T>
    void exactly(size_t count) {
        if (T::Lis().size() != count)
            report_.error(concat("tables/", sourceName(T::kName), ".jsonl"),
                          concat("this table needs exactly ", count, " rows, not ", T::Lis().size()));
    }

    bool load() {
        bool complete = true;
        for (const zr::TableInfo& table : zr::allTables()) {
            const void* rows = table.loaded();
            complete &= rows != nullptr;
            if (!rows) {
                report_.error(concat("Config/", table.name), "it cannot be read");
                continue;
            }
            const engine::TypeInfo& type = table.rows->item->record();
            const engine::Field& keyColumn = *type.field("key");
            std::set<std::string>& keys = keys_[sourceName(table.name)];
            for (size_t i = 0; i < table.rows->count(rows); ++i) {
                const void* row = table.rows->at(const_cast<void*>(rows), i);
                const std::string& key = text(keyColumn, row);
                keys.insert(key);
                for (const engine::Field& column : type.fields)
                    if (column.type->kind == engine::Kind::Text) spelling(table, key, column.name, text(column, row));
            }
        }
        keys_["Text"] = keys_["Locale"];
        for (const auto* row : zr::UpgradeConfigTemplateByte::Lis()) upgradeIds_.insert(toText(row->id));
        keys_["Upgrade"] = upgradeIds_;
        return complete;
    }
    static const std::string& text(const engine::Field& column, const void* row) {
        return *static_cast<const std::string*>(column.in(row));
    }

    /// Lists are split at their commas and nowhere else, so a blank would become part of an entry.
    void spelling(const zr::TableInfo& table, const std::string& key, const std::string& column,
                  const std::string& value) {
        const bool isList = value.starts_with('[') && !value.starts_with("[{");
        if (isList && (value.find(' ') != std::string::npos || !value.ends_with(']')))
            report_.error(placeOf(table.name, key),
                          concat("\"", column, "\": a list is written as [a,b,c], without blanks"));
    }

    void references(std::string_view line) {
        const std::vector<std::string> words = engine::split(line, " ");
        const auto table = std::ranges::find(zr::allTables(), words[0], [](auto& t) { return sourceName(t.name); });
        const engine::TypeInfo& type = table->rows->item->record();
        const void* rows = table->loaded();
        for (size_t i = 0; i < table->rows->count(rows); ++i) {
            const void* row = table->rows->at(const_cast<void*>(rows), i);
            const std::string& key = text(*type.field("key"), row);
            for (size_t w = 1; w < words.size(); ++w) {
                const size_t colon = words[w].find(':');
                const engine::Field& column = *type.field(words[w].substr(0, colon));
                const std::string value = column.type->kind == engine::Kind::Int
                                              ? toText(*static_cast<const int*>(column.in(row)))
                                              : text(column, row);
                const std::string target = words[w].substr(colon + 1);
                if (const std::string wrong = unknown(target, value); !wrong.empty())
                    report_.error(placeOf(table->name, key), concat("\"", column.name, "\": ", wrong));
            }
        }
    }

    /// What in a column's value leads nowhere, or "".
    std::string unknown(const std::string& target, const std::string& value) {
        if (value.empty()) return "";
        if (target.starts_with("Reward") && target.size() == 7) return rewardFault(value, target[6]);
        std::vector<std::string> ids{value};
        if (value.starts_with('[')) ids = zr::bracketList(value);
        for (const std::string& id : ids) {
            const int number = engine::tryParseInt(id).value_or(1);
            if (number <= 0 || (target == "Level" && number >= 999999)) continue;  // none, or without end
            if (!keys_[target].contains(id)) return concat("there is no ", target, " ", id);
        }
        return "";
    }

    /// "101,5#201,300", "101,5;201,300" or, in brackets, the first of these.
    std::string rewardFault(std::string value, char form) {
        if (form == '[') {
            if (!value.starts_with('[') || !value.ends_with(']')) return "this reward stands in brackets: [101,5]";
            value = value.substr(1, value.size() - 2);
            if (value.empty()) return "";
        }
        for (const std::string& pair : engine::split(value, form == ';' ? ";" : "#")) {
            const std::vector<std::string> parts = engine::split(pair, ",");
            if (parts.size() != 2 || engine::tryParseInt(parts[1]).value_or(0) < 1)
                return concat("\"", pair, "\" is no reward id with a count, or another mark belongs between rewards");
            if (!keys_["Boosts"].contains(parts[0])) return concat("there is no reward ", parts[0]);
        }
        return "";
    }
    static std::multiset<std::string> rewardIds(const std::string& value) {
        std::multiset<std::string> ids;
        for (const std::string& pair : engine::split(value, ";")) ids.insert(engine::split(pair, ",")[0]);
        return ids;
    }

    void counts() {
        exactly<zr::ComboConfigTemplateByte>(5);
        exactly<zr::TurnTableConfigTemplateByte>(6);
        exactly<zr::DailybonusConfigTemplateByte>(7);
        exactly<zr::BeginnerActivity2ConfigTemlateByte>(1);
        each<zr::CustomerCommonConfigTemplateByte>([](auto& row) -> std::string {
            const std::vector<std::string> steps = zr::bracketList(row.patientSteps);
            if (steps.size() != 3 || !std::ranges::is_sorted(steps, {}, zr::GameUtil::floatParse))
                return "\"patientSteps\" needs three ascending numbers";
            if (zr::bracketList(row.decPatienceSpeed).empty() || zr::bracketList(row.patienceExtraCoin).empty())
                return "\"decPatienceSpeed\" and \"patienceExtraCoin\" are lists with one number";
            return "";
        });
        int looks = 0;
        each<zr::CustomerAvatarTemplateByte>([&](auto& row) -> std::string {
            looks += zr::intOf(row.key) <= 100;
            return row.scale > 0 && zr::bracketList(row.localPosition).size() == 2
                       ? ""
                       : "needs a scale and a position [x,y]";
        });
        if (looks < 8) report_.error("tables/CustomerAvatar.jsonl", "at least 8 looks with keys up to 100 are needed");

        int first = 0, free = 0, small = 0, large = 0;
        for (const auto* row : zr::TurnTableConfigTemplateByte::Lis()) {
            first += row->first_weight;
            free += row->free_weight;
            small += row->smallpay_weight;
            large += row->largepay_weight;
        }
        if (!first || !free || !small || !large)
            report_.error("tables/TurnTable.jsonl", "each of the four weights must be above 0 in some row");

        std::map<int, int> always;
        for (const auto* row : zr::Task2ConfigTemplateByte::Lis()) {
            const auto type = zr::NewDailyTaskType(row->type);
            const bool canRunOut = type == zr::NewDailyTaskType::LIKE || type == zr::NewDailyTaskType::UPGRADE;
            always[row->tasktype] += row->condition == 0 && !canRunOut;
        }
        for (int slot = 1; slot <= 4; ++slot)
            if (always[slot] < 2)
                report_.error("tables/Task2.jsonl",
                              concat("tasktype ", slot, " needs two tasks that can always be dealt"));
        each<zr::Task2ConfigTemplateByte>([](auto& row) {
            static const std::set<int> counted{1, 2, 3, 4, 5, 6, 8, 12, 16, 18, 19};
            return counted.contains(row.type) && row.probability > 0 ? ""
                                                                     : "nothing counts this type, or it is never drawn";
        });
        each<zr::AchievementConfigTemplateByte>([](auto& row) -> std::string {
            static const std::set<int> counted{0, 4, 5, 7, 8, 9, 11};
            if (!counted.contains(row.type)) return concat("nothing counts type ", row.type);
            for (const std::string* list : {&row.targets, &row.coinSteps, &row.diamondSteps})
                if (zr::bracketList(*list).size() != 3) return "targets and rewards are lists for three stars";
            if (row.type == 8)  // counts served foods by their names
                for (const std::string& name : engine::split(row.arg1, ","))
                    if (std::ranges::none_of(zr::FoodConfigTemplateByte::Lis(),
                                             [&](auto* food) { return food->name == name; }))
                        return concat("no food is named ", name);
            return "";
        });
        each<zr::PiggyBankConfigTemplateByte>([](auto& row) -> std::string {
            const size_t levels = zr::bracketList(row.Base).size();
            for (const std::string* list : {&row.limit, &row.shopItemId, &row.bonusDiamond, &row.iapLevel})
                if (levels == 0 || zr::bracketList(*list).size() != levels)
                    return "its five lists must be equally long";
            for (size_t i = 0; i < levels; ++i)
                if (zr::intOf(zr::bracketList(row.limit)[i]) <= zr::intOf(zr::bracketList(row.Base)[i]))
                    return "\"limit\" must be above \"Base\"";
            const auto ladder = zr::IapLevelMapTemplateByte::Lis();
            if (!ladder.empty() && zr::intOf(zr::bracketList(row.iapLevel).back()) < zr::intOf(ladder.back()->key))
                return "the last \"iapLevel\" must cover the highest purchase level";
            return row.baseFactor > 0 && row.limitFactor > 0 ? "" : "its factors must be above 0";
        });
    }

    void shop() {
        int gems = 0, noAds = 0;
        std::map<std::string, std::string> skus;
        each<zr::ShopConfigTemplateByte>([&](auto& row) -> std::string {
            gems += row.productType == zr::STORE_TYPE_GEMS;
            noAds += row.productType == zr::STORE_TYPE_REMOVE_AD;
            if (row.product_id.empty() || row.price <= 0) return "a product needs a price and a \"product_id\"";
            if (const auto [other, isNew] = skus.try_emplace(row.product_id, row.key); !isNew)
                return concat("\"product_id\" is that of ", other->second, " already");
            return row.reward.empty() ? "" : goodsFault(row.reward);
        });
        if (gems < 6 || gems % 2) report_.error("tables/Shop.jsonl", "the store shows gem packs in pairs, at least 6");
        if (noAds != 1) report_.error("tables/Shop.jsonl", "exactly one product removes the ads (productType 18)");
        each<zr::SpecialOfferConfigTemlateByte>([&](auto& row) -> std::string {
            const auto* product = zr::ShopConfigTemplateByte::Tem({toText(row.shopItemId)});
            if (!product) return "it sells no product of the shop";
            if (product->product_id != row.product_id) return "\"product_id\" differs from that of its product";
            if (product->price != zr::GameUtil::floatParse(row.curPrice))
                return "\"curPrice\" differs from the price of its product";
            if (product->showInShop != 1) return "its product needs showInShop 1";
            if (zr::GameUtil::floatParse(row.discountDisplay) >= 1) return "\"discountDisplay\" is a fraction below 1";
            if (zr::bracketList(row.openType).size() != zr::bracketList(row.openTypeParam).size())
                return "every condition needs its parameter";
            if (const auto ids = rewardIds(row.reward); row.offerType == int(zr::SpecialOfferType::NewSpecialOffer) &&
                                                        ids.contains("101") && ids.contains("301") && ids.size() == 3)
                return "the popup hides the gems of a pack with energy and just one more good";
            for (const std::string& good : rewardIds(row.reward))
                if (const auto* boost = zr::BoostsConfigTemplateByte::Tem({good}); boost && opensTooLate(*boost, row))
                    return concat("it sells boost ", good, " to players who cannot use it yet");
            if (const std::string fault = goodsFault(row.reward); !fault.empty()) return fault;
            return product->reward == row.reward ? "" : "\"reward\" differs from that of its product";
        });
    }
    /// Only offers that wait for a level know how far their buyers are.
    static bool opensTooLate(const zr::BoostsConfigTemplate& boost, const zr::SpecialOfferConfigTemlate& offer) {
        const std::vector<std::string> conditions = zr::bracketList(offer.openType);
        const auto level = std::ranges::find(conditions, toText(int(zr::OfferCondition::LevelPassed)));
        if (level == conditions.end()) return false;
        const std::string passed = zr::bracketList(offer.openTypeParam)[size_t(level - conditions.begin())];
        return slotOf(zr::intOf(boost.unlockLevel)) > slotOf(zr::intOf(passed));
    }
    /// On the road through all maps; 0 when no round has this level.
    static int slotOf(int level) {
        for (const auto* round : zr::RoundConfigTemplateByte::Lis())
            if (const std::vector<std::string> region = zr::bracketList(round->levelRegion);
                region.size() == 2 && level >= zr::intOf(region[0]) && level <= zr::intOf(region[1]))
                return round->totalLevelCount - (zr::intOf(region[1]) / 10 - level / 10);
        return 0;
    }
    /// Offers have one place each for gems and for energy, and none for coins, which belong to an island.
    static std::string goodsFault(const std::string& reward) {
        const std::multiset<std::string> ids = rewardIds(reward);
        if (ids.count("101") > 1 || ids.count("301") > 1) return "at most one entry for 101 and one for 301";
        return ids.count("201") + ids.count("202") + ids.count("203") ? "coins cannot be sold" : "";
    }

    void rewards() {
        each<zr::RewardConfigTemplateByte>([this](auto& row) -> std::string {
            if (row.rewardtype < 1 || row.rewardtype > 4) return "\"rewardtype\" is 1 to 4";
            static constexpr size_t parts[] = {3, 2, 3, 4};
            for (const std::string& entry : engine::split(row.parameter, ";")) {
                const std::vector<std::string> words = engine::split(entry, ",");
                if (words.size() != parts[row.rewardtype - 1])
                    return concat("\"", entry, "\" has too few or too many parts");
                if (!keys_["Boosts"].contains(words[0])) return concat("there is no reward ", words[0]);
                for (size_t i = 1; i < words.size(); ++i)
                    if (engine::parseFloat(words[i]) < 0) return "counts and weights are not below 0";
                if (row.rewardtype >= 3 && engine::parseInt(words[1]) >= engine::parseInt(words[2]))
                    return "the highest count is never reached: it must be above the lowest";
            }
            return "";
        });
        for (const char* key : {"50002", "50201", "50301"}) need<zr::RewardConfigTemplateByte>(key);
        for (const char* key : {"1", "12", "17"}) need<zr::RewardAdConfigTemplateByte>(key);
        for (const char* key :
             {"WelcomeBack_time", "WelcomeBack_level", "WelcomeBack_reward", "TurnTable_num", "TurnTable_consume"})
            need<zr::GlobalConfigTemplateByte>(key);
        need<zr::CommonTemplateByte>("OPPO");
        need<zr::ABTestGroupConfigTemplateByte>("68");
        for (const int id :
             {1, 2, 3, 4, 5, 6, 7, 8, 13, 14, 101, 102, 103, 201, 202, 203, 301, 302, 801, 802, 803, 813, 814, 815})
            need<zr::BoostsConfigTemplateByte>(toText(id));
        if (const auto* row = zr::GlobalConfigTemplateByte::Tem({"WelcomeBack_reward"}))
            need<zr::RewardConfigTemplateByte>(row->Goobal_num);
        if (const auto* row = zr::GlobalConfigTemplateByte::Tem({"WelcomeBack_level"}))
            need<zr::LevelConfigTemplateByte>(row->Goobal_num);

        std::set<std::string> places, tokens;
        each<zr::RewardAdConfigTemplateByte>([&](auto& row) -> std::string {
            return engine::tryParseInt(row.placeId) && places.insert(row.placeId).second
                       ? ""
                       : "every place stands here once";
        });
        places.clear();
        each<zr::SettingAdsConfigTemplateByte>([&](auto& row) -> std::string {
            return engine::tryParseInt(row.placeId) && places.insert(row.placeId).second
                       ? ""
                       : "every place stands here once";
        });
        each<zr::AdjustConfigTemplateByte>([&](auto& row) {
            return !row.token.empty() && tokens.insert(row.token).second ? "" : "needs a token of its own";
        });
    }
    template <class T>
    void need(std::string_view key) {
        if (!T::Tem({key}))
            report_.error(concat("tables/", sourceName(T::kName), ".jsonl"),
                          concat("the game needs the row \"", key, "\""));
    }

    void activities() {
        std::set<std::pair<int, int>> kinds;
        std::set<std::string> names;
        each<zr::EventConfigTemlateByte>([&](auto& row) -> std::string {
            if (!kinds.insert({row.activityId, row.localId}).second) return "this kind and local id stand here already";
            if (!names.insert(row.activityName).second || row.activityName == "beginner_common_collection")
                return "\"activityName\" is the key of its saved progress and must be its own";
            return "";
        });
        const auto needEvent = [&](std::string_view table, std::string_view key, int kind, int id) {
            if (!kinds.contains({kind, id}))
                report_.error(placeOf(table, key), concat("no Event row has kind ", kind, " and local id ", id));
        };
        for (const auto* row : zr::CollectionactivityConfigTemlateByte::Lis())
            needEvent(zr::CollectionactivityConfigTemlateByte::kName, row->key, 10, row->localId);
        for (const auto* row : zr::MarathonConfigTemplateByte::Lis())
            needEvent(zr::MarathonConfigTemplateByte::kName, row->key, 17, zr::intOf(row->key));
        for (const auto* row : zr::BoostsWinConfigTemplateByte::Lis())
            needEvent(zr::BoostsWinConfigTemplateByte::kName, row->key, 45, zr::intOf(row->key));
        for (const auto* row : zr::PiggyBankConfigTemplateByte::Lis())
            needEvent(zr::PiggyBankConfigTemplateByte::kName, row->key, 22, zr::intOf(row->key));
        each<zr::CollectionactivityConfigTemlateByte>([](auto& row) {
            const bool three = 0 < row.milestone1 && row.milestone1 < row.milestone2 && row.milestone2 < row.milestone3;
            return three && !row.milestone4 && !row.milestone5
                       ? ""
                       : "exactly three ascending milestones fit into its popup";
        });
        each<zr::MarathonConfigTemplateByte>([](auto& row) -> std::string {
            const std::vector<std::string> steps = zr::bracketList(row.steps);
            const int step = steps.empty() ? 0 : zr::intOf(steps[0]);
            return steps.size() == 3 && step > 0 && zr::intOf(steps[1]) == 2 * step && zr::intOf(steps[2]) == 3 * step
                       ? ""
                       : "\"steps\" are three equal strides, as [3,6,9]";
        });
        each<zr::BoostsWinConfigTemplateByte>([](auto& row) {
            return 0 < row.milestone1Num && row.milestone1Num < row.milestone2Num &&
                           row.milestone2Num < row.milestone3Num
                       ? ""
                       : "its three numbers of wins must ascend";
        });
        each<zr::BeginnerActivity2ConfigTemlateByte>([](auto& row) {
            const bool goals = row.milestone1 > 0 && row.milestone2 > 0 && row.milestone3 > 0 && !row.reward1.empty() &&
                               !row.reward2.empty() && !row.reward3.empty();
            return row.key == "1" && row.activityId == 10 && row.localId == 0 && row.previous == 0 && goals
                       ? ""
                       : "key 1, activityId 10, no localId, no previous, and three milestones with rewards";
        });
    }

    void tutorials() {
        each<zr::FTEConfigTemplateByte>([this](auto& row) -> std::string {
            zr::FTEConfig lesson;
            lesson.unmarshal(row);
            const auto open = [](const zr::FTEEvent& e) { return e.param1.isNone() || e.param2.isNone(); };
            if (open(*lesson.triggerEvent)) return "\"triggerEvent\" needs both parameters; -1 is any";
            if (lesson.initEvent->mapId == 0 || lesson.initEvent->levelId == 0)
                return "in \"initEvent\" -1 is any, not 0";
            if (const int level = lesson.initEvent->levelId; level > 0 && !keys_["Level"].contains(toText(level)))
                return concat("there is no Level ", level);
            if (lesson.stepList.empty()) return "it has no steps";
            int unread = 0;  // a tip that went when the first guest ordered
            for (const auto& step : lesson.stepList) {
                if (!step->finishInputEvent || open(*step->finishInputEvent))
                    return "every step needs a \"finishInputEvent\" with both parameters; -1 is any";
                for (const auto& display : step->displayList) {
                    if (display->type != int(zr::FTEStepDisplayType::GuideInfo)) continue;
                    const int tip = display->value.template get<int>();
                    if (!keys_["Tutorial"].contains(toText(tip))) return concat("there is no Tutorial ", tip);
                    if (unread != 0 && unread != tip) return tooShort(unread);
                    unread = step->finishInputEvent->is(zr::FTEEventType::CustomerShowOrder) ? tip : 0;
                }
            }
            return unread == 0 ? "" : tooShort(unread);
        });
    }

    static std::string tooShort(int tip) {
        return concat("nobody can read tip ", tip, " before the first order: the next step with a tip repeats it");
    }

    /// Islands, maps, rounds and levels as one chain without gaps: otherwise a player gets stuck for ever.
    void world() {
        using Rounds = zr::RoundConfigTemplateByte;
        const auto rounds = Rounds::Lis();
        if (rounds.size() < 2) return report_.error("tables/Round.jsonl", "the world needs rounds and a closing row");
        int display = 0, island = 0;
        std::string map;
        int nextSlot = 1;
        for (size_t i = 0; i < rounds.size(); ++i) {
            const zr::RoundConfigTemplate& round = *rounds[i];
            const auto wrong = [&](const std::string& text) { fault<Rounds>(round.key, text); };
            const std::vector<std::string> region = zr::bracketList(round.levelRegion);
            if (round.key != toText(i)) wrong("rounds are numbered from 0, in their order");
            if (region.size() != 2) {
                wrong("\"levelRegion\" is [first level,last level]");
                continue;
            }
            const int first = zr::intOf(region[0]), last = zr::intOf(region[1]);
            const int slots = last / 10 - first / 10 + 1;
            if (zr::intOf(round.islandId) < island) wrong("islands ascend");
            island = zr::intOf(round.islandId);
            if (first % 10 != 1 || last % 10 != 3 || first / 1000 != last / 1000 ||
                first / 1000 != zr::intOf(round.mapId))
                wrong("a round goes from a first star to a third one of its own map");
            if (i + 1 == rounds.size()) {  // the last box needs a level to stand for, but nobody may enter it
                if (first / 1000 < 8 || round.roundboxReward != "[]" || round.totalLevelCount != display + 1)
                    wrong("the last row closes the world: one slot on a map from 8 on, without a reward");
                if (round.unlockFragmentCount != rounds[i - 1]->unlockFragmentCount)
                    wrong("the closing row repeats the keys of the last round");
                if (!keys_["Level"].contains(region[0])) wrong(concat("there is no Level ", region[0]));
                continue;
            }
            if (round.mapId != map) nextSlot = 1;
            map = round.mapId;
            if (first % 1000 / 10 != nextSlot) wrong(concat("it must begin with slot ", nextSlot, " of its map"));
            nextSlot += slots;
            display += slots;
            if (round.totalLevelCount != display) wrong(concat("\"totalLevelCount\" runs on: ", display));
            if (round.unlockFragmentCount != slots) wrong(concat("it has ", slots, " slots, so as many keys"));
            int keys = 0;
            for (int slot = first / 10; slot <= last / 10; ++slot) {
                int inSlot = 0;
                for (int star = 1; star <= 3; ++star) {
                    const auto* level = zr::LevelConfigTemplateByte::Tem({toText(slot * 10 + star)});
                    if (!level)
                        wrong(concat("there is no Level ", slot * 10 + star));
                    else {
                        if (level->bonusDiamond > 0 && !inSlot)
                            fault<zr::LevelConfigTemplateByte>(level->key,
                                                               "gems are paid only above the star with the key");
                        inSlot += level->unlockFragment;
                    }
                }
                if (inSlot != 1) wrong(concat("slot ", slot, " holds ", inSlot, " keys, not 1"));
                keys += inSlot;
            }
            if (keys != round.unlockFragmentCount) wrong(concat("its levels hold ", keys, " keys"));
            if (round.roundboxReward.find("[101,") == std::string::npos) wrong("its box holds gems");
        }

        const auto man = zr::ConfigMan::getInstance();
        man->loadIslandLevelConfigsByIslands(man->isLandList);
        each<zr::MapConfigTemplateByte>([&](auto& row) -> std::string {
            const auto common = man->getMapCommonConfig(row.key);
            if (!common || man->mapIslandMap.get(row.key) != row.islandId)
                return "MapCommon has no row for it on this island";
            if (!common->spawnMode) return "its MapCommon row needs spawnMode 1, or customers come one at a time";
            const auto levels = man->loadMapDataConfig(row.key)->star1LevelConfigs;
            if (levels.empty()) return "it has no levels";
            return levels.front()->displayId == zr::intOf(row.levelBegin) &&
                           levels.back()->displayId == zr::intOf(row.levelEnd) - 1
                       ? ""
                       : concat("its slots are numbered ", levels.front()->displayId, " to ", levels.back()->displayId,
                                "; \"levelEnd\" is one more than the last");
        });
        each<zr::MapCommonConfigTemplateByte>([this](auto& row) -> std::string {
            const std::vector<std::string> parts = engine::split(row.key, ":");
            if (parts.size() != 2 || !parts[0].starts_with("island")) return "its key is \"island1:5\"";
            if (!keys_["Island"].contains(parts[0].substr(6))) return concat("there is no Island ", parts[0].substr(6));
            return keys_["Map"].contains(parts[1]) ? "" : concat("there is no Map ", parts[1]);
        });
    }

    void levels() {
        int before = 0, map = 0;
        each<zr::LevelConfigTemplateByte>([&](auto& row) -> std::string {
            const int id = engine::parseInt(row.key), star = id % 10;
            if (star < 1 || star > 3) return "a level id is map × 1000 + slot × 10 + star 1 to 3";
            if (map == id / 1000 && id < before)
                return "levels stand in ascending order: the next level is the next row";
            before = id;
            map = id / 1000;
            if (row.mapId != toText(map)) return "a level is played on its own map";
            if (row.levelPassType < 0 || row.levelPassType > 4 || row.levelPassValue < 1) return "it needs a target";
            if (row.levelFailType < 0 || row.levelFailType > 3) return "there is no such fail rule";
            if (row.timeout < 0) return "\"timeout\" is 0 or a number of seconds";
            if (row.handSpeed <= 0) return "\"handSpeed\" must be above 0";
            zr::LevelConfig level;
            level.unmarshal(row);
            if (level.minPatience < 1 || (level.maxPatience != -1 && level.maxPatience < level.minPatience))
                return "customers need patience";
            return "";
        });
    }

    void upgrades() {
        std::map<int, std::vector<const zr::UpgradeConfigTemplate*>> items;
        for (const auto* row : zr::UpgradeConfigTemplateByte::Lis()) items[row->id].push_back(row);
        std::map<int, int> onMap;
        std::set<std::pair<int, std::string>> names;
        std::set<std::string> sold;
        for (const auto& [id, rows] : items) {
            const auto wrong = [&](std::string_view text) { fault<zr::UpgradeConfigTemplateByte>(rows[0]->key, text); };
            std::set<int> levels;
            for (const auto* row : rows) {
                levels.insert(row->level);
                if (row->mapid != rows[0]->mapid || row->name != rows[0]->name || row->type != rows[0]->type)
                    wrong("all levels of an item share map, name and type");
                if ((row->level == 0) != (row->cash == 0)) wrong("every level but the first has a price in \"cash\"");
                if (row->level < 2 && !keys_["Level"].contains(toText(row->recommendLevel)))
                    wrong("levels 0 and 1 need a \"recommendLevel\"");
                if (row->type != 0 && row->type != 1) wrong("the market shows types 0 (food) and 1 (kitchen)");
                if (zr::bracketList(row->type == 0 ? row->foodIds : row->areaIds).empty())
                    wrong("food items need \"foodIds\", kitchen items \"areaIds\"");
                for (const std::string& food : zr::bracketList(row->foodIds)) sold.insert(food);
            }
            if (rows.size() != 3 || levels != std::set{0, 1, 2}) wrong("an item has exactly the levels 0, 1 and 2");
            if (!names.insert({rows[0]->mapid, rows[0]->name}).second)
                wrong("another item of this map has the same name");
            if (++onMap[rows[0]->mapid] > 15) wrong("a market has room for 15 items");
        }
        each<zr::FoodConfigTemplateByte>([&](auto& row) {
            const bool canRise = zr::bracketList(row.price).size() < 2 || sold.contains(row.key);
            return canRise ? "" : "its price never rises: no market item has it in \"foodIds\"";
        });
    }

    /// Pictures whose atlas stands in the row as well, or is always the same.
    void pictures() {
        each<zr::BoostsConfigTemplateByte>([](auto& row) {
            const std::string fault = pictureFault(row.imagePath, row.image);
            return fault.empty() && !row.imageLocked.empty() ? pictureFault(row.imagePath, row.imageLocked) : fault;
        });
        each<zr::IslandConfigTemplateByte>([](auto& row) { return pictureFault(row.imagePath, row.unlockImage); });
        each<zr::MapRewardConfigTemplateByte>([](auto& row) { return pictureFault(row.imagePath, row.image); });
        each<zr::NotificationConfigTemplateByte>([](auto& row) { return pictureFault(row.iconDyn, row.iconName); });
        each<zr::UpgradeConfigTemplateByte>([](auto& row) { return pictureFault(row.iamgePath, row.image); });
        each<zr::DailybonusConfigTemplateByte>([](auto& row) {  // coins have a picture for each island
            const char* island = row.type == 201 ? "1" : "";
            return pictureFault(row.bigImage + island, row.image + island);
        });
        each<zr::ShopConfigTemplateByte>(
            [](auto& row) { return row.image.empty() ? std::string() : pictureFault("UI/Shop", row.image); });
        each<zr::CustomerAvatarTemplateByte>([](auto& row) {
            return engine::resources().exists<engine::Template>(row.prefab)
                       ? ""
                       : concat("there is no template ", row.prefab);
        });
    }

    Report& report_;
    std::map<std::string, std::set<std::string>> keys_;
    std::set<std::string> upgradeIds_;
};

}

std::string pictureFault(const std::string& atlas, const std::string& name) {
    const std::string file = engine::resources().find(atlas, engine::typeInfo<engine::Atlas>());
    if (file.empty()) return concat("there is no atlas ", atlas);
    const engine::Any pictures = engine::parseJson(engine::files::read(file).value_or(""));
    return pictures["sprites"].has(name) ? "" : concat(atlas, " has no picture \"", name, "\"");
}

void checkTables(Report& report) {
    const int before = report.errors();
    TableCheck(report).run();
    if (report.errors() == before) checkKitchens(report);  // which relies on all that was checked up to here
}

}
