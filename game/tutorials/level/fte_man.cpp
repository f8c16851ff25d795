#include "game/tutorials/level/fte_man.h"

#include "game/config/config_man.h"
#include "game/tutorials/guide/guider_man.h"

namespace zr {

namespace {
constexpr int kUnforcedTutorials[] = {23, 24};
}

void FTEMan::Initialize() {
    for (const auto& tutorial : ConfigMan::getInstance()->getFTEConfigTheme()->fteConfigList)
        if (tutorial->initEvent && tutorial->initEvent->levelId > 0) _fteLevels.push_back(tutorial->initEvent->levelId);
}

// TODO: collect the tutorials that may start in the level, start one on its event and run its steps.
void FTEMan::registerGameFSM(GameFSM&) {}
void FTEMan::inputInitEvent(const LevelConfig&) {}
void FTEMan::inputEvent(const FTEEvent&) {}

void FTEMan::clear() {
    _doingConfig = nullptr;
    if (const auto guide = GuiderMan::getInstance()) guide->hideAll();
}

bool FTEMan::isUnforcedNewguide() const {
    return inDoing() && std::ranges::count(kUnforcedTutorials, _doingConfig->fteId) > 0;
}

bool FTEMan::getCanClickPause() const {
    return !inDoing() || _doingConfig->lowerZOrder == 1 || _doingNewFood || isUnforcedNewguide();
}

// TODO: answer from the tutorials of the player's test groups and from the saved flags.
std::vector<std::string> FTEMan::getFoodsByLevel(const LevelConfig&) const { return {}; }
int FTEMan::getTimeLineStartTime(const LevelConfig&) const { return 0; }
std::string FTEMan::getComboFTELevel() const { return ""; }
bool FTEMan::hasFinishedPudding() const { return false; }

}
