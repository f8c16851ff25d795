/*
 * Shows the stars of a level's sublevels, or the extra-job sign in their place when the level is
 * reopened. One pass lights the passed stars and places the key and gem marks, and afterwards the
 * star behind the last passed one starts to pulse.
 */
#include "game/levelentry/begin/level_begin_stars_controller.h"

#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"

namespace zr {

namespace {

void breathe(const ObjectRef& star) {
    const auto image = star->get<engine::Image>();
    star->setActive(true);
    image->setColor({1, 1, 1, 0});
    // Fades between clear and opaque, 1.2 s each way, without end.
    engine::colorTo(image, {1, 1, 1, 1}, 1.2).ease(engine::Ease::Linear).loops(-1, engine::Loop::BackAndForth);
}

}

void LevelBeginStarsController::initWith(const LevelConfig& levelConfig) {
    const bool reopened = LevelHelper::isLevelReopen(levelConfig.levelId);
    ndStarParent->setActive(!reopened);
    spExtraJob->setActive(reopened);
    if (reopened) return;

    const auto stars = levelConfig.getSubLevels();
    const bool gemsGoIntoBox = RoundsMan::getInstance()->isRewardBoxVisible();
    // Starting past the end keeps gem marks off until a key star is found: with the key at index
    // 1, only stars from index 2 on can show gems.
    size_t keyStar = stars.size(), next = 0;
    for (size_t i = 0; i < std::min(stars.size(), spStarYellow.size()); ++i) {
        const bool passed = LevelHelper::isLevelPass(stars[i]->levelId);
        const bool holdsKey = stars[i]->unlockFragment > 0;
        if (holdsKey) keyStar = i;
        if (passed) next = i + 1;
        spStarYellow[i]->setActive(passed);
        spLeft.at(i)->setActive(holdsKey && !passed);
        spRight.at(i)->setActive(i > keyStar && !passed && gemsGoIntoBox && stars[i]->bonusDiamond > 0);
    }
    // With stars 0 and 1 passed, star 2 pulses; once the last star is passed, none does.
    if (next < spStarYellow.size()) breathe(spStarYellow[next]);
}

}
