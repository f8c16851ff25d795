#pragma once
#include "game/config/level_config.h"
#include "game/config/rewards.h"
#include "game/foundation/singletons.h"
#include "game/foundation/util/data_manager.h"

namespace zr {

enum class GuiderStep;

/// The boost that would have helped in a level with this target which was lost like this.
struct CRecommendMap {
    ELevelPassType passType;
    ELevelFailedType failType;
    BoostType recommand;
};

/// Marks of boosts that cost nothing for a while.
struct BOOST_STATUS {
    static constexpr const char* MYSTERY_SHELL = "event_mystery";
    static constexpr const char* BOOST_OFFER = "pack_beginnerinfinitebooster";
};

/// The boosts outside the kitchen: what the player owns, what is chosen for the next level, and which of them cost
/// nothing for a while.
class BoostsMan : public ZRMonoSingleton<BoostsMan, endsWithSave(25)> {
public:
    std::vector<std::shared_ptr<BoostConfig>> boostConfigList;
    engine::OrderedMap<BoostType, std::shared_ptr<BoostConfig>> boostConfigMap;
    std::vector<std::shared_ptr<ShopProduct>> boostShopList;

    std::shared_ptr<BoostConfig> getBoostConfig(BoostType boost) const { return boostConfigMap.get(boost); }
    bool isUnlockBoost(BoostType boost) const;
    std::string getBoostUnlockLevelWithType(BoostType boost) const;  ///< "" for an unknown boost
    const std::vector<std::shared_ptr<ShopProduct>>& GetStoreProducts() const { return boostShopList; }
    std::shared_ptr<ShopProduct> GetStoreProduct(BoostType boost) const;

    // Owned ones
    const DictionaryEx<BoostType, int>& getBoostsData() const;
    int getBoostCount(BoostType boost) const;
    int getBoostBuyCount(BoostType boost) const;
    void addBoost(BoostType boost, int count, bool silent = false);  ///< `silent`: views are told once, not twice
    void addBoostNoDirty(BoostType boost, int count, bool silent = false) { addBoost(boost, count, silent); }
    void tryAddFirstBoost(BoostType boost, int count);  ///< only for a player who never had one
    void syncBoostInfo() const;
    bool canShowFree(BoostType) const { return false; }
    /// Pays with gems for one or for a pack. False: too few gems, nothing changed.
    bool BuyBoost(BoostType boost, const std::string& entrance, bool isSingle);

    // Those that cost nothing for a while
    static BoostType unlimitedBoostOf(const std::string& rewardId);  ///< "801" to "814"; `None` for any other reward
    void AddUnlimitedBoost(BoostType boost, int64_t seconds);        ///< waits until `AddRealUnlimitedBoost`
    void AddRealUnlimitedBoost();
    bool isBoostUnlimited(BoostType boost) const;
    int64_t getFreeSeconds(BoostType boost) const;                 ///< of the running time
    int64_t GetUnlimitedBoost(const std::string& rewardId) const;  ///< seconds left, waiting ones included
    /// While the level-begin popup is open, a time that runs out still counts.
    void cacheUnlimitedBoosts();
    void cleanCacheUnlimitedBoosts() { unlimitedCache.clear(); }
    engine::OrderedMap<BoostType, std::string> getBoostStatusData() const;  ///< marks of the running ones
    void addUnlimitBoostPlayCount() {}                                      ///< nothing counts or reports them
    void sendUnlimitBoostEndLog() {}

    // The choice for the next or running level
    bool checkCanUseBoost(BoostType boost) const { return isBoostUnlimited(boost) || getBoostCount(boost) > 0; }
    void setBoostInUse(BoostType boost, bool use);
    bool isBoostInUse(BoostType boost) const { return boostUseMap.get(boost); }
    bool isUnlimitedWhenUse(BoostType boost) const { return unlimitedMap.get(boost); }
    const engine::OrderedMap<BoostType, bool>& GetBoostUseMap() const { return boostUseMap; }
    std::vector<BoostType> getGameUsedBoosts() const;
    void clearBoostInUse();
    /// Takes one, or none of a free kind. False: there is none to take. `isNonConsume`: tasks do not count it.
    bool checkAndUseBoost(BoostType boost, bool isNonConsume = false);
    void checkAndUsePreChooseBoosts();
    void checkAndUseInGameChooseBoosts(const std::vector<BoostType>& boosts);

    // Free boosts of an activity, for the first seconds of a level
    void saveBoostLimitedEffect(const std::string& levelId);
    float getBoostLimitedEffectTime(BoostType boost) const { return boostLimitedEffectMap.get(boost); }
    bool isBoostInLimitedEffect(BoostType boost, float time) const;
    bool isBoostInEffect(BoostType boost, float time) const {
        return isBoostInUse(boost) || isBoostInLimitedEffect(boost, time);
    }

    static GuiderStep getBootGuidStep(BoostType boost);  ///< of its tutorial
    static const std::vector<CRecommendMap> recommendMap;
    /// What would have helped in a level that was lost; `None` when nothing would.
    static BoostType recommendBoost(ELevelPassType target, ELevelFailedType failure);

protected:
    void Initialize() override { reloadData(); }

private:
    void reloadData();
    engine::OrderedMap<BoostType, bool> unlimitedCache, boostUseMap, unlimitedMap;
    engine::OrderedMap<BoostType, float> boostLimitedEffectMap;
};

/// What the kitchen asks about boosts. A time of NaN stands for the running level's.
class BoostManZRImp {
public:
    static bool isUnlockBoost(BoostType boost);
    static bool isBoostInUse(BoostType boost);
    static bool isUnlimitedWhenUse(BoostType boost);
    static float getBoostTotalLimitedEffectTime(BoostType boost);
    static engine::OrderedMap<BoostType, std::string> getBoostStatusData();
    static bool isBoostInLimitedEffect(BoostType boost, float time);
    static bool isBoostInEffect(BoostType boost, float time);
    static bool checkIsFinishBoostGuide(BoostType boost);  ///< players from before these tutorials need none
};

/// When the tutorial of a boost is due.
class BoostGuider {
public:
    static GuiderStep getBoostGuiderStep(BoostType boost);  ///< `NONE` for a boost without tutorial
    static int getGuideLevel(BoostType boost);
    static std::string getUnlockLevel(BoostType boost);
    static bool isUnlocked(BoostType boost);
    static bool isGuided(BoostType boost);
    static bool canShowBoostGuider(BoostType boost, const std::string& levelId);
};

}
