#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/prelude.h"
#include "game/state/item_types.h"

namespace engine {
class Component;
}

/// What the rules ask of subsystems that are built later: activities, retention, tutorials, adverts, the level itself,
/// popups and pages. Whoever builds one fills its answers in here.
namespace zr {

class GameFSM;
class GameFSMConfig;
class LevelConfig;
class MapConfig;
class MapMarketConfig;
class MarketUIView;
struct BeginnerSaveConfig;
enum class GuiderStep;
using LevelMap = engine::OrderedMap<std::string, std::string>;

namespace neighbours {

// Live activities
std::optional<std::string> activityWithOwnMapData(const std::string& mapId);  ///< its instance id
std::vector<std::shared_ptr<MapConfig>> activityMapViews(int islandId);
std::vector<std::shared_ptr<LevelConfig>> activityLevels(const std::string& islandId);  ///< of a milestone activity
std::string activityShortName(const LevelConfig& level);                                ///< "" when it has none
std::string activityFullName(const LevelConfig& level);  ///< the same; with the level panel's prefix when it wants one
/// Boosts that an activity lends for the first seconds of this level.
struct LentBoosts {
    std::vector<BoostType> boosts;
    float seconds = 0;
};
LentBoosts lentBoosts(const std::string& levelId);

// Achievements, daily tasks, piggy bank
void countLoginDay(bool isNew, int daysInARow);
void countBoostUse(BoostType boost);
void countCoinsEarned(int coins);
std::optional<int> dailyTaskTarget(int slot);  ///< none: the slot's task is unknown
void onLevelStart(const std::shared_ptr<GameFSM>& level);

// Tutorials
bool isGuideFinished(GuiderStep step);
bool isPuddingTutorialFinished();
void stopGuide();
void hideAllGuides();

// Adverts and offers
bool isRewardedVideoReady(const std::string& key);
void removeAds();
bool offersUseSubGroups();
BeginnerSaveConfig* openUnpaidOffer();  ///< the entry that the unpaid chain offers now

// Popups and pages
void openEnergyPopup();
Ref<MarketUIView> openMarket(MapMarketConfig& market);
void gotoMainPage();
void gotoCookingPage();

}
}
