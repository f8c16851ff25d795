// Which tutorials the runner knows, which are due in a level, and where each is saved as finished.
#include "game/config/config.h"
#include "game/config/config_man.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "game/config/world_config.h"
#include "game/level/difficulty/ab_test.h"
#include "game/levelentry/market.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/level/fte_man.h"

namespace zr {

using engine::toText;

namespace {

// The general path of _isFTEFinished reports these ids as unfinished whatever their repeatGuide
// says.
constexpr int kRepeatingTutorials[] = {14, 15, 16};

/// Under this name the tutorial stands in the players' saves.
std::string saveKeyOf(int fteId) {
    // Id 3 gives "happy", while an id outside the table, such as 5, gives "fte_5". Changing a name
    // here would make players who finished that tutorial count as new to it.
    constexpr std::pair<int, const char*> kNamed[] = {
        {1, "firstLevel"}, {3, "happy"},        {4, "timeout"},         {8, "a"},
        {9, "scorched"},   {10, "diamondFood"}, {11, "bigDiamondFood"}, {127, "region2FirstLevel"},
        {406, "lv4011"}};
    for (const auto& [id, key] : kNamed)
        if (id == fteId) return key;
    return "fte_" + toText(fteId);
}

// A gvID of 0 or less admits all players. With a positive one the player's group value must be
// listed, so an empty gvGroups admits nobody.
bool isForPlayersGroup(const FTEInitEvent& levels) {
    return levels.gvID <= 0 || std::ranges::count(levels.gvGroups, ABTest::getGroupValue(levels.gvID)) > 0;
}

// Chooses between the save of the map and the global one. Reading and saving both ask here, so
// that a tutorial is looked up where it was stored.
bool isForOneLevel(const FTEConfig& tutorial) {
    return tutorial.initEvent->levelId > 0 && tutorial.initEvent->levelIdCompareType == 0;
}

/// Empty unless it is the guide to a new food.
std::string newFoodOf(const FTEConfig& tutorial) {
    return tutorial.beginsWith(FTEStepChangeType::EnterNewFoodGuide) ? toText(tutorial.stepList[0]->changeValue) : "";
}

bool isGuided(const MapUpgradeData* map, const std::string& key) { return map && map->isFoodGuided(key); }

// Having passed the level is enough. Otherwise the mark is sought in the map that the level
// belongs to, which need not be _mapId.
bool isPuddingTaught(int levelId) {
    const auto level = IslandMan::getInstance()->getLevelConfig(levelId);
    return LevelHelper::isLevelPass(toText(levelId)) ||
           (level && isGuided(storage().getMapUpgradeData(level->mapId, true), saveKeyOf(FTEId::kPudding)));
}

bool isOnActivityMap() {
    const auto map = IslandMan::getInstance()->getCurrentMap();
    return map && map->commonConfig && map->commonConfig->activity;
}

// A market without a config counts as not locked.
bool isFirstMarketLocked() {
    const auto* market = MapmarketController::getInstance()->IslandMarket.GetConfig(toText(GlobalConfig::firstMapID));
    return market && !market->isUnlock;
}

}

// The lists are emptied first, so a missing scheme leaves no tutorials from an earlier load.
void FTEMan::loadFteConfigs() {
    _fteConfigList.clear();
    _fteLevels.clear();
    const auto scheme = ConfigMan::getInstance()->getFTEConfigTheme();
    if (!scheme) return;
    for (const Tutorial& tutorial : scheme->fteConfigList) {
        if (isForPlayersGroup(*tutorial->initEvent)) _fteConfigList.push_back(tutorial);
        // Runs for tutorials of other player groups too, and a level with two tutorials is entered
        // twice.
        if (tutorial->initEvent->levelId > 0) _fteLevels.push_back(tutorial->initEvent->levelId);
    }
}

// Searches only what loadFteConfigs kept for the player's group, so a tutorial of another group
// gives null just like an unknown id.
FTEMan::Tutorial FTEMan::findTutorial(int fteId) const {
    const auto found = std::ranges::find(_fteConfigList, fteId, &FTEConfig::fteId);
    return found == _fteConfigList.end() ? nullptr : *found;
}

std::string FTEMan::levelOf(int fteId) const {
    const Tutorial tutorial = findTutorial(fteId);
    return tutorial ? toText(tutorial->initEvent->levelId) : "";
}

// Finished tutorials

/// Looked up at each use: every page reads the save anew.
const MapUpgradeData* FTEMan::_mapData() const { return storage().getMapUpgradeData(_mapId, true); }

// An id that findTutorial doesn't know counts as unfinished.
bool FTEMan::hasFinishedId(int fteId) const {
    const Tutorial tutorial = findTutorial(fteId);
    return tutorial && _isFTEFinished(*tutorial);
}

// The order of the tests matters: ids with their own record come first, then new foods, then
// repeating tutorials, and only the rest use the key from saveKeyOf. saveFinished has to write to
// the place that is read here.
bool FTEMan::_isFTEFinished(const FTEConfig& tutorial) const {
    // Outside release builds a guideFlag of 0 makes each tutorial look finished, so isCandidate
    // turns them all down.
    if (!Config::isRelease() && GlobalConfig::getInstance()->guideFlag == 0) return true;
    const auto guider = GuiderMan::getInstance();
    switch (tutorial.fteId) {
        case FTEId::kPudding: return isPuddingTaught(tutorial.initEvent->levelId);
        case FTEId::kWastedFood: return guider->isFinished(GuiderStep::THROW_GARBAGE);
        case FTEId::kLevelFailed: return isOnActivityMap() || guider->isFinished(GuiderStep::LEVEL_FAIL_AND_UPGRADE);
        default: break;
    }
    // Stands before the repeat test, so a new food's guide stays finished once its food is marked,
    // even with repeatGuide at 1. The key is the food's id, not the tutorial's.
    if (const std::string food = newFoodOf(tutorial); !food.empty()) return isGuided(_mapData(), food);
    if (tutorial.repeatGuide == 1 || std::ranges::count(kRepeatingTutorials, tutorial.fteId) > 0) return false;
    const std::string key = saveKeyOf(tutorial.fteId);
    return isForOneLevel(tutorial) ? isGuided(_mapData(), key) : storage().fteData.get(key);
}

// Follows the branches of _isFTEFinished; a change to one usually needs the same change in the
// other. The last branch writes only when repeatGuide is 0, so a repeating tutorial that isn't
// tied to one level leaves no mark.
void FTEMan::saveFinished(const FTEConfig& tutorial) const {
    const auto guider = GuiderMan::getInstance();
    if (tutorial.fteId == FTEId::kWastedFood)
        guider->saveStep(GuiderStep::THROW_GARBAGE);
    else if (tutorial.fteId == FTEId::kLevelFailed)
        guider->saveStep(GuiderStep::LEVEL_FAIL_AND_UPGRADE);
    else if (const std::string food = newFoodOf(tutorial); !food.empty())
        storage().setFoodGuidedForMapUpgradeData(_mapId, food);
    else if (isForOneLevel(tutorial))
        storage().setFoodGuidedForMapUpgradeData(_mapId, saveKeyOf(tutorial.fteId));
    else if (tutorial.repeatGuide == 0)
        storage().setFteDataValue(saveKeyOf(tutorial.fteId), true);
}

// The tutorials of a level

bool FTEMan::isCandidate(const FTEConfig& tutorial, const LevelConfig& level) const {
    if (tutorial.fteId == FTEId::kRetired) return false;
    if (tutorial.fteId == FTEId::kLevelFailed) {
        // The lesson about losing stays out of the two combo levels and reference levels, and
        // waits until the first market is unlocked.
        const bool isSpecial =
            level.levelId == getComboFTELevel() || level.levelId == getComboFTE2Level() || level.isReferenceLevel();
        if (isSpecial || isFirstMarketLocked()) return false;
    }
    // Where dropped or burnt food can fail the level, the tutorial that scorched food triggers is
    // left out.
    const bool burningLoses =
        level.hasLevelFailType(ELevelFailedType::Drop) || level.hasLevelFailType(ELevelFailedType::Burnt);
    if (tutorial.triggerEvent->is(FTEEventType::FoodScorched) && burningLoses) return false;
    return tutorial.initEvent->checkTrigger(level) && !_isFTEFinished(tutorial);
}

// Builds the check list anew for the level, with the finished marks as they stand at this moment.
void FTEMan::_initFTE(const LevelConfig& level) {
    _fteConfigCheckList.clear();
    std::ranges::copy_if(_fteConfigList, std::back_inserter(_fteConfigCheckList),
                         [&](const Tutorial& tutorial) { return isCandidate(*tutorial, level); });
}

/// The level's own tutorials that are still to come, each followed by the one that its end starts.
std::vector<FTEMan::Tutorial> FTEMan::_getSortedFTEList(const LevelConfig& level) const {
    std::vector<Tutorial> pool, chain;
    // Without the map's save nothing can be said about finished tutorials, so the chain stays
    // empty.
    if (!_mapData()) return chain;
    std::ranges::copy_if(_fteConfigList, std::back_inserter(pool), [&](const Tutorial& tutorial) {
        return toText(tutorial->initEvent->levelId) == level.levelId && !_isFTEFinished(*tutorial);
    });
    // The first link must fit the level by its init event, each later one must be triggered by the
    // end of the link before it. If 21 waits for 20 and 22 for 21, the chain is 20, 21, 22 in
    // whatever order the config lists them.
    const auto comesNext = [&](const Tutorial& tutorial) {
        return chain.empty()
                   ? tutorial->initEvent->checkTrigger(level)
                   : tutorial->triggerEvent->checkTrigger(FTEEvent(FTEEventType::FTEFinished, chain.back()->fteId));
    };
    // Each round takes one tutorial out of the pool, so even tutorials that trigger each other in
    // a circle can't keep the loop going. What nothing leads to stays in the pool and is left out.
    for (auto next = std::ranges::find_if(pool, comesNext); next != pool.end();
         next = std::ranges::find_if(pool, comesNext)) {
        // Copied before the erase, which makes the iterator invalid.
        chain.push_back(*next);
        pool.erase(next);
    }
    return chain;
}

// Keeps the order of the chain and does not remove a food that two tutorials name.
std::vector<std::string> FTEMan::getFoodsByLevel(const LevelConfig& level) const {
    std::vector<std::string> foods;
    for (const Tutorial& tutorial : _getSortedFTEList(level))
        foods.insert(foods.end(), tutorial->foodsInOrder.begin(), tutorial->foodsInOrder.end());
    return foods;
}

// Only the first tutorial of the chain counts; 0 stands for an empty chain.
int FTEMan::getTimeLineStartTime(const LevelConfig& level) const {
    const std::vector<Tutorial> chain = _getSortedFTEList(level);
    return chain.empty() ? 0 : chain.front()->startTime;
}

}
