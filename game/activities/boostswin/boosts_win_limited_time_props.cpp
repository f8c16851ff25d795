/*
 * Shows the boosts in force for a set time, then runs the stored action and hides. Call init
 * before the first frame, because that is when the time is read and the layout is filled.
 */
#include "game/activities/boostswin/boosts_win_limited_time_props.h"

#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/activities/boostswin/boosts_win_items.h"

namespace zr {

void BoostsWinLimitedTimeProps::init(float time, Callback action) {
    _time = time;
    _action = std::move(action);
}

void BoostsWinLimitedTimeProps::onFirstFrame() {
    const auto streak = BoostsWinActivity::find();
    if (!streak || _time <= 0) return;
    const std::vector<BoostType> boosts = streak->getCurrentStepBoosts();
    Props01->setActive(boosts.size() == 1);
    Props02->setActive(boosts.size() != 1);
    const ObjectRef layout = boosts.size() == 1 ? Props01 : Props02;
    for (size_t i = 0; const ObjectRef icon = layout->find(engine::concat("Icon0", i + 1)); ++i) {
        icon->setActive(i < boosts.size());
        if (i >= boosts.size()) continue;
        // The boost's enum number, written as text, serves as its reward id.
        icon->getInChildren<BoostsWinBoostItemController>()->setBoost(engine::toText(int(boosts[i])));
        if (const ObjectRef count = icon->findDeep("count"))
            count->get<engine::Text>()->setText(engine::toText(streak->getCurrentStepBoostsTime()));
    }
    AutoHide(_time);
}

void BoostsWinLimitedTimeProps::AutoHide(float time) {
    engine::delay(time, this, [this] {
        // The action is taken out of the field before it is called, so a second timer would find
        // it empty and it runs at most once.
        if (const auto action = std::exchange(_action, nullptr)) action();
        Hide();
    });
}

}
