#include "game/state/neighbours.h"

#include "game/foundation/util/game_util.h"
#include "game/shell/loading_scene.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/hud_features.h"

namespace zr::neighbours {

std::optional<std::string> activityWithOwnMapData(const std::string&) { return std::nullopt; }
std::vector<std::shared_ptr<MapConfig>> activityMapViews(int) { return {}; }
std::vector<std::shared_ptr<LevelConfig>> activityLevels(const std::string&) { return {}; }
std::string activityShortName(const LevelConfig&) { return ""; }
std::string activityFullName(const LevelConfig&) { return ""; }
LentBoosts lentBoosts(const std::string&) { return {}; }

void countLoginDay(bool, int) {}
void countBoostUse(BoostType) {}
void countCoinsEarned(int) {}
std::optional<int> dailyTaskTarget(int) { return std::nullopt; }
void onLevelStart(const std::shared_ptr<GameFSM>&) {}

bool isGuideFinished(GuiderStep step) {
    return std::ranges::find(storage().guiderStepArray, step) != storage().guiderStepArray.end();
}
bool isPuddingTutorialFinished() { return false; }
void stopGuide() {}
void hideAllGuides() {}

bool isRewardedVideoReady(const std::string&) { return false; }
void removeAds() {}
bool offersUseSubGroups() { return false; }
BeginnerSaveConfig* openUnpaidOffer() { return nullptr; }

void openEnergyPopup() { HudFeatures::openPopup("PopupPower"); }
Ref<MarketUIView> openMarket(MapMarketConfig&) { return nullptr; }
void gotoMainPage() { LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000)); }
void gotoCookingPage() { LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P001)); }

}
