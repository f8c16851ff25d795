/*
 * Fills the part of the level popup that states the goal, the limit and the fail rule of one
 * level. `initWith` stores the popup and the level and then runs the four display steps, which
 * read both fields, so it has to run before a tap can be answered. Taps are not explained here:
 * the handlers pass the tapped icon on to the popup, and for the limit also the number on show.
 */
#include "game/levelentry/begin/level_begin_target_controller.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/level/difficulty/player_man.h"
#include "game/levelentry/begin/base_level_begin_controller.h"
#include "game/levelentry/begin/target_pictures.h"
#include "game/state/progress/level_helper.h"

namespace zr {

void LevelBeginTargetController::initWith(const Ref<BaseLevelBeginController>& popup,
                                          const std::shared_ptr<LevelConfig>& level) {
    container = popup;
    levelConfig = level;
    // Set before `pointAtStar`, which reads it.
    isreopen = LevelHelper::isLevelReopen(level->levelId);
    pointAtStar();
    showLimit();
    showGoal();
    showFailRule();
}

void LevelBeginTargetController::pointAtStar() {
    const int current = LevelHelper::levelIdToSubIndex(levelConfig->levelId);
    // The arrows are numbered from 1, like the sub-levels: at sub-level 2 just "frame/jiantou02"
    // is active. A reopened level gets no arrow.
    for (int star = 1; star <= 3; ++star)
        object()->find(engine::concat("frame/jiantou0", star))->setActive(star == current && !isreopen);
}

void LevelBeginTargetController::showLimit() {
    // A timeout above zero makes the level a timed one; otherwise the customers are counted. One
    // of the two icons is shown, never both.
    const bool timed = levelConfig->timeout > 0;
    const auto player = PlayerMan::getInstance();
    const std::string number =
        engine::toText(timed ? player->getLevelTimeOut(*levelConfig) : player->getLevelCustomerCount(*levelConfig));
    spTime->setActive(timed);
    spCustomer->setActive(!timed);
    lbCount->setText(timed ? number + GameUtil::GetLocalText("UI_time_second_desc") : number);
    // The number is captured by copy, because the tap comes long after this method has returned.
    GameUtil::AddClickEvent(spTime, [=, this](auto& icon, auto&) { container->onPassTypeTimeClicked(icon, number); });
    GameUtil::AddClickEvent(spCustomer,
                            [=, this](auto& icon, auto&) { container->onPassTypeCustomerClicked(icon, number); });
}

void LevelBeginTargetController::showGoal() {
    showPicture(spPass, passPicture(ELevelPassType(levelConfig->levelPassType)));
    lbTargetScore->setText(engine::toText(PlayerMan::getInstance()->getLevelPassValue(*levelConfig)));
    GameUtil::AddClickEvent(spPass, [this](auto& icon, auto&) { onPassTypeClicked(icon); });
}

void LevelBeginTargetController::showFailRule() {
    const auto rule = ELevelFailedType(levelConfig->levelFailType);
    spFailType->setActive(rule != ELevelFailedType::None);
    // For `None` the icon is already hidden, and the empty picture leaves it unchanged.
    showPicture(spFailType, failPicture(rule));
    GameUtil::AddClickEvent(spFailType, [this](auto& icon, auto&) { onFailTypeClicked(icon); });
}

void LevelBeginTargetController::onPassTypeClicked(const ObjectRef& sender) { container->onPassTypeClicked(sender); }
void LevelBeginTargetController::onFailTypeClicked(const ObjectRef& sender) { container->onFailTypeClicked(sender); }
void LevelBeginTargetController::onLimitClicked(const ObjectRef& sender) { container->onLimitClicked(sender); }

}
