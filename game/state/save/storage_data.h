#pragma once
#include "game/activities/activity_save.h"
#include "game/level/difficulty/difficulty_save.h"
#include "game/monetisation/ads/advert_save.h"
#include "game/monetisation/offers/offer_save.h"
#include "game/retention/dailybonus/daily_bonus_save.h"
#include "game/retention/piggybank/piggy_bank_save.h"
#include "game/retention/tasks/task_save.h"
#include "game/retention/wheel/wheel_save.h"
#include "game/state/economy/boost_save.h"
#include "game/state/progress/progress_save.h"
#include "game/state/save/login_save.h"
#include "game/tutorials/tutorial_save.h"

namespace zr {

/// Kept for saves of earlier versions.
class EarlierSave : public SavePart {
public:
    int energy = 5;
    std::string bonusLevelData = "0,0";
    bool useCoinOfIslands = false;  ///< each island has coins of its own look
    DictionaryEx<std::string, int> levelRepeatMap;

    int getEnergy() const { return energy; }
    void setUseCoinOfIslands(bool use);

    static SaveRows<EarlierSave> rows();
};

/// The player's save: everything that outlives a run, but for balances and small preferences. It is made of the features'
/// parts (see `SavePart`). Every operation that changes something writes its key to the preferences at once;
/// `initFromJson` reads all of them back when a page starts. Whoever changes a member directly calls `save` with its key.
class StorageData final
    : public SaveParts<ProgressSave, BoostSave, LoginSave, DailyBonusSave, TutorialSave, DifficultySave, ActivitySave,
                       PiggyBankSave, WheelSave, TaskSave, AdvertSave, OfferSave, EarlierSave> {
public:
    void initFromJson();
    void readAll();  ///< every key, and nothing else
    void save(std::string_view key) const override;
    void load(std::string_view key);

    /// The progress of a map, also of one that belongs to an activity. None, or a new record, when there is none yet.
    MapUpgradeData* getMapUpgradeData(const std::string& mapId, bool nonAutoCreate);
    void setLevelResultForMapUpgradeData(const std::string& mapId, int levelId, bool passed);
    void setFoodGuidedForMapUpgradeData(const std::string& mapId, const std::string& foodId);
    void addLevelEnterTimeForMapUpgradeData(const std::string& mapId, const std::string& levelId);

    engine::OrderedMap<std::string, std::string> serverABTests;  ///< group to variant; from the tables
    int teamId = 0;

    const auto& getABTestData() const { return serverABTests; }
};

}
