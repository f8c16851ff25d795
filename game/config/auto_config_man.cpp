/*
 * Turns the generated tables into lists and maps once, then answers lookups from them.
 * loadGroupConfig either keeps pointers to the table rows or builds typed objects from them,
 * depending on what the readers need. Most lookups are linear searches that return the first match
 * or null. Shop products are the exception: they are built anew from their table at each call.
 */
#include "game/config/auto_config_man.h"

#include "game/config/world_config.h"
#include "game/monetisation/billing/shop_product.h"
#include "game/retention/tasks/new_daily_task_config.h"

namespace zr {

// Meant to run once per manager. Most lists are assigned, but mapConfig and newDailyTaskObj are
// appended to, so a second run would double their entries.
void AutoConfigMan::loadGroupConfig() {
    forEachRow<MapConfigTemplateByte>([this](const MapConfigTemplate& row) {
        auto map = std::make_shared<MapConfig>("");
        map->unmarshal(row);
        mapConfig.push_back(std::move(map));
    });
    roundsConfig = RoundConfigTemplateByte::Lis();
    for (const Task2ConfigTemplate* row : Task2ConfigTemplateByte::Lis())
        newDailyTaskObj.emplace_back(std::make_shared<NewDailyTaskConfig>())->unmarshal(*row);
    dailyTaskObj = TaskConfigTemplateByte::Lis();
    dailyTaskBonusObj = TaskBonusConfigTemplateByte::Lis();
    boostsConfig = BoostsConfigTemplateByte::Lis();
    recommendedLevelConfig = RecommendedLevelConfigTemplateByte::Lis();
    newDailyTaskBonusObj = TaskBonus2ConfigTemplateByte::Lis();
    _specialOfferConfig = SpecialOfferConfigTemlateByte::Lis();
    eventConfig = EventConfigTemlateByte::Lis();
    battlePassBenefitConfig = BattlePassBenefitConfigTemplateByte::Lis();
    piggyBankObj = PiggyBankConfigTemplateByte::Lis();
    entranceIconConfig = EntranceiconConfigTemplateByte::Lis();
    dailyBonusObj = DailybonusConfigTemplateByte::Lis();
    // The special offers are kept in two forms: the plain rows in _specialOfferConfig above, and
    // here as typed objects that can be found by id.
    forEachRow<SpecialOfferConfigTemlateByte>([this](const SpecialOfferConfigTemlate& row) {
        auto offer = std::make_shared<SpecialOfferConfig>();
        offer->unmarshal(row);
        specialOfferConfigMap.set(offer->id, offer);
    });
    iaplevelmap = IapLevelMapTemplateByte::Lis();
    beginnerOfferConfig = BeginnerGiftPackConfigTemplateByte::Lis();
    limitGiftOfferConfig = LimitGiftPackConfigTemplateByte::Lis();
    forEachRow<TutorialConfigTemplateByte>([this](const TutorialConfigTemplate& row) {
        auto tip = std::make_shared<TutorialConfig>();
        tip->unmarshal(row);
        tutorialObj.set(tip->id, tip);
    });
}

namespace {
/// The first row that fits, or none.
template <class Row, class F>
const Row* firstOf(const std::vector<const Row*>& rows, F fits) {
    // Each entry is dereferenced without a test, so the lists must not hold null pointers.
    const auto row = std::ranges::find_if(rows, [&](const Row* r) { return fits(*r); });
    return row == rows.end() ? nullptr : *row;
}
}

// Takes the running total from the row just before the island's first round, which makes the row
// order part of the data. If the rounds of island 1 end with a total of 90 and island 2 follows,
// asking for "2" gives 90. The first island in the table and an unknown one both give 0.
int AutoConfigMan::getStartLevelCountByIslandId(const std::string& islandId) const {
    const auto first =
        std::ranges::find(roundsConfig, intOf(islandId), [](auto* round) { return intOf(round->islandId); });
    return first == roundsConfig.end() || first == roundsConfig.begin() ? 0 : first[-1]->totalLevelCount;
}

int AutoConfigMan::getRecommendedLevel(int fromLevel) const {
    // Needs an exact match: a level between two table entries gets −1, not the nearest entry.
    const auto* row = firstOf(recommendedLevelConfig, [&](auto& r) { return r.fromLevel == fromLevel; });
    return row ? row->toLevel : -1;
}

std::shared_ptr<TutorialConfig> AutoConfigMan::getTutorial(const std::string& id) const { return tutorialObj.get(id); }

const TaskConfigTemplate* AutoConfigMan::getDailyTaskById(int id) const {
    // Rows carry their key as text, so the number is converted once in the capture instead of for
    // each row.
    return firstOf(dailyTaskObj, [key = engine::toText(id)](auto& row) { return row.key == key; });
}

const PiggyBankConfigTemplate* AutoConfigMan::getPiggyBankConfig(const std::string& localId) const {
    return firstOf(piggyBankObj, [&](auto& row) { return row.key == localId; });
}

const BattlePassBenefitConfigTemplate* AutoConfigMan::findBattlePassBenefit(const std::string& key) const {
    return firstOf(battlePassBenefitConfig, [&](auto& row) { return row.key == key; });
}

const EntranceiconConfigTemplate* AutoConfigMan::getEntranceIconConfig(const std::string& type, int value) const {
    return firstOf(entranceIconConfig, [&](auto& row) { return row.type == type && row.value == value; });
}

const DailybonusConfigTemplate* AutoConfigMan::getDailyBonusForDay(int day) const {
    // With seven rows, day 7 reads index 6 and day 8 gives null. Day 0 must be refused before the
    // subtraction, because 0 − 1 as size_t wraps to a huge index.
    return day < 1 || size_t(day) > dailyBonusObj.size() ? nullptr : dailyBonusObj[size_t(day) - 1];
}

// The caller gets new objects each time, so changing one does not affect later calls. Without a
// shop table the list is empty.
std::vector<std::shared_ptr<ShopProduct>> AutoConfigMan::GetProducts() const {
    std::vector<std::shared_ptr<ShopProduct>> products;
    if (const auto shop = ShopConfigTemplateByte::Instance())
        for (const ShopConfigTemplate& row : shop->data)
            products.emplace_back(std::make_shared<ShopProduct>())->unmarshal(row);
    return products;
}

}
