#include "game/activities/milestone/rollback_progress_controller.h"

#include "game/activities/activity_man.h"
#include "game/activities/milestone/milestone_activity.h"
#include "game/config/level_config.h"
#include "game/config/map_data_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/util.h"

namespace zr {

namespace {

constexpr float kMarkerLift = 20;

/// The bar is one slot ahead of the marker, and empty at the first.
float fillAt(int slot) { return slot < 2 ? 0 : float(slot) / RollbackProgressController::LOADING_CNT; }

}

void RollbackProgressItemController::setData(int index, std::shared_ptr<MilestoneActivity> activity,
                                             const Ref<RollbackProgressController>& parent) {
    _index = index;
    _parentController = parent;
    init(std::move(activity));
}

void RollbackProgressItemController::setState(const std::string& newState) {
    const bool reached = newState == "current" || newState == "passed";
    if (!reached && newState != "disabled") return engine::logError("invalid state = ", newState);
    state = newState;
    _state_passed->setActive(reached);
    _state_disabled->setActive(!reached);
}

std::optional<RollbackProgressController::Progress> RollbackProgressController::findProgress(const LevelConfig& level) {
    const auto activity =
        std::dynamic_pointer_cast<MilestoneActivity>(ActivityMan::getInstance()->getActivityByLevelId(level.levelId));
    if (!activity) return std::nullopt;
    const int levelId = Util::toId(level.levelId), position = activity->toProgressIndex(levelId);
    const Milestone* milestone = activity->getOwnedMilestone(levelId);
    return Progress{.from = position - 1,
                    .to = position,
                    .num_start = activity->getMilestoneStartDisplayId(levelId),
                    .boxAvatar = milestone ? milestone->boxAvatar : 0,
                    .mapDataConfig = IslandMan::getInstance()->getMapInfo(level.originMapId)};
}

void RollbackProgressController::setProgress(Progress progress) {
    progress.to = std::min(progress.to, ICON_CNT);
    mapDataConfig = progress.mapDataConfig;
    const bool moves = progress.animated && !progress.noProgress;
    const int shown = moves ? progress.from : progress.to;
    loadingObj->setFillAmount(fillAt(shown));
    showMarker(shown, progress.is_finish);
    if (progress.animated || progress.noProgress)
        showSlots(progress.from - 1, progress.from, progress.num_start);
    else
        showSlots(progress.from, progress.to, progress.num_start);

    if (moves && progress.delay > 0)
        engine::delay(progress.delay, this, [this, progress] { animate(progress); });
    else if (moves)
        animate(progress);
    if (progress.is_win && progress.from == ICON_CNT && progress.to == ICON_CNT) _icon_current->setActive(false);
    showBox(progress);
}

std::string RollbackProgressController::displayName(int number) const {
    if (!mapDataConfig) return engine::toText(number);
    const int levelId = MilestoneActivity::toLevelIdByMap(number, mapDataConfig->mapId);
    return IslandMan::getInstance()->getLevelShortDisplayName(
        mapDataConfig->getLevelConfig(engine::toText(levelId)).get());
}

void RollbackProgressController::showSlots(int passed, int current, int num_start) {
    int slot = 0;
    for (const auto& item : level_progress_items) {
        ++slot;
        item->setIndexLabel(displayName(num_start + slot));
        item->setState(slot <= passed ? "passed" : slot == current ? "current" : "disabled");
    }
}

void RollbackProgressController::showMarker(int index, bool is_finish) {
    _icon_current->setActive(is_finish);
    _icon_back->setActive(!is_finish);
    if (index > ICON_CNT) {
        engine::logWarning("invalid index passed to icon state, index = ", ICON_CNT);
        index = ICON_CNT;
    }
    _icon_current->setLocalPosition(markerPosition(index));
    _icon_back->setLocalPosition(markerPosition(index));
}

engine::Vec3 RollbackProgressController::markerPosition(int index) const {
    if (index > ICON_CNT) {
        engine::logError("invalid param, from = ", ICON_CNT);
        index = ICON_CNT;
    }
    if (index < 1 || index > std::ssize(level_progress_items)) return {};
    return level_progress_items[size_t(index - 1)]->object()->localPosition() + engine::Vec3(0, kMarkerLift, 0);
}

void RollbackProgressController::showBox(const Progress& progress) {
    const bool shown = !progress.hideBox;
    if (spFinalBox1 && spFinalBox2) {
        spFinalBox1->setActive(shown && progress.boxAvatar == 0);
        spFinalBox2->setActive(shown && progress.boxAvatar == 1);
    }
    if (spActIcon) spActIcon->setActive(shown);
    if (ndGamble) ndGamble->setActive(shown && progress.showDouble);
}

void RollbackProgressController::animate(const Progress& progress) {
    if (progress.is_win && progress.to <= 1) return engine::logError("invalid index of to = ", progress.to);
    showMarker(progress.from, progress.is_finish);
    if (!progress.is_win || !progress.is_finish) return;
    engine::moveLocalTo(_icon_current, markerPosition(progress.to), TIME_JUMP);
    engine::fillTo(loadingObj, fillAt(progress.to), TIME_JUMP);
}

void RollbackProgressController::blinkItem(int index) {
    if (index < 1 || index > ICON_CNT) return engine::logError("invalid index = ", index);
    const auto slot =
        object()->findDeep(engine::concat("level_progress_item_", index))->get<RollbackProgressItemController>();
    slot->setState("current");
    slot->blink();
}

}
