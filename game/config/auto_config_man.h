/*
 * Declares the manager that loads a set of tables when it is initialised and then serves them
 * read-only through getters and searches. Its lists come in two kinds: raw pointers to table rows,
 * which it does not own, and shared pointers to objects it has built from rows. The public fields
 * and the getters expose the same data, so a change made through a field is seen by every later
 * search.
 */
#pragma once
#include "game/config/tables/activities.h"
#include "game/config/tables/general.h"
#include "game/config/tables/offer_rows.h"
#include "game/config/tables/reward_rows.h"
#include "game/config/tables/shop.h"
#include "game/config/tables/tasks.h"
#include "game/config/tables/world_rows.h"
#include "game/config/tutorial_config.h"
#include "game/foundation/singletons.h"

namespace zr {

// Declarations are enough here because the header only holds these types in shared pointers. Code
// that creates or reads such an object needs the full header, as the source file does.
class MapConfig;
class NewDailyTaskConfig;
class ShopProduct;
class SpecialOfferConfig;

/// Tables that features read whole each time they open, ready as lists in file order. All are filled when the manager
/// is made.
class AutoConfigMan : public ZRMonoSingleton<AutoConfigMan, endsWithSave(8)> {
public:
    std::vector<std::shared_ptr<MapConfig>> mapConfig;  ///< without areas and decorations
    // Must stay in table order: getStartLevelCountByIslandId reads the row before the one it
    // finds.
    std::vector<const RoundConfigTemplate*> roundsConfig;
    // Typed objects built from the second task table; dailyTaskObj below holds the plain rows of
    // the first.
    std::vector<std::shared_ptr<NewDailyTaskConfig>> newDailyTaskObj;
    std::vector<const TaskConfigTemplate*> dailyTaskObj;
    std::vector<const TaskBonusConfigTemplate*> dailyTaskBonusObj;
    std::vector<const PiggyBankConfigTemplate*> piggyBankObj;
    std::vector<const BoostsConfigTemplate*> boostsConfig;
    std::vector<const RecommendedLevelConfigTemplate*> recommendedLevelConfig;
    std::vector<const TaskBonus2ConfigTemplate*> newDailyTaskBonusObj;
    std::vector<const EventConfigTemlate*> eventConfig;
    std::vector<const BattlePassBenefitConfigTemplate*> battlePassBenefitConfig;
    std::vector<const EntranceiconConfigTemplate*> entranceIconConfig;
    // Position stands for the day: index 0 is day 1.
    std::vector<const DailybonusConfigTemplate*> dailyBonusObj;
    // Keyed by the tutorial's own id, which getTutorial looks up.
    engine::OrderedMap<std::string, std::shared_ptr<TutorialConfig>> tutorialObj;
    std::vector<const SpecialOfferConfigTemlate*> _specialOfferConfig;
    // The same table as _specialOfferConfig, but as typed objects by offer id.
    engine::OrderedMap<int, std::shared_ptr<SpecialOfferConfig>> specialOfferConfigMap;
    std::vector<const BeginnerGiftPackConfigTemplate*> beginnerOfferConfig;
    std::vector<const LimitGiftPackConfigTemplate*> limitGiftOfferConfig;
    std::vector<const IapLevelMapTemplate*> iaplevelmap;

    // These getters return references to the lists themselves. Bind the result to a reference too,
    // since a plain auto copies the whole vector, and do not keep it beyond the manager's life.
    const auto& getRoundsConfig() const { return roundsConfig; }
    const auto& getBoostsConfig() const { return boostsConfig; }
    const auto& getNewDailyTaskBonus() const { return newDailyTaskBonusObj; }
    const auto& getEventConfig() const { return eventConfig; }
    const auto& getPiggyBankConfigs() const { return piggyBankObj; }
    const auto& getBeginnerOfferConfig() const { return beginnerOfferConfig; }
    const auto& getLimitGigtOfferConfig() const { return limitGiftOfferConfig; }
    const auto& getIAPLevelMap() const { return iaplevelmap; }

    int getStartLevelCountByIslandId(const std::string& islandId) const;  ///< display numbers before the island
    int getRecommendedLevel(int fromLevel) const;                         ///< −1: none
    std::shared_ptr<TutorialConfig> getTutorial(const std::string& id) const;
    // The pointer lookups from here to getDailyBonusForDay answer null when no row matches, so
    // test the result before reading it.
    const TaskConfigTemplate* getDailyTaskById(int id) const;
    const PiggyBankConfigTemplate* getPiggyBankConfig(const std::string& localId) const;
    const BattlePassBenefitConfigTemplate* findBattlePassBenefit(const std::string& key) const;
    const EntranceiconConfigTemplate* getEntranceIconConfig(const std::string& type, int value) const;
    const DailybonusConfigTemplate* getDailyBonusForDay(int day) const;  ///< days count from 1
    std::vector<std::shared_ptr<ShopProduct>> GetProducts() const;
    // Both failure priority queries ignore the id and give a fixed answer, so no activity has a
    // priority here.
    int getFailedUIPriority(int /*activityId*/) const { return 0; }
    bool hasFailedUIPriority(int /*activityId*/) const { return false; }

protected:
    // The base class's hook is the one place that starts the loading, which keeps the appended
    // lists free of duplicates.
    void Initialize() override { loadGroupConfig(); }

private:
    void loadGroupConfig();
};

}
