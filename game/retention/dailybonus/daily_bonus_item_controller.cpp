#include "game/retention/dailybonus/daily_bonus_item_controller.h"

#include "game/config/auto_config_man.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/retention/dailybonus/daily_bonus.h"
#include "game/state/progress/island_man.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

namespace {
const std::string& kLayer = PopupWindow::PopupWindowBase::sortingName;
}

void DailyBonusItemController::onAwake() {
    GameUtil::AddClickEvent(spClaiming, [this](auto&...) { onClaim(); });
}

void DailyBonusItemController::show(int day, State state, const DailybonusConfigTemplate& row) {
    lblDay->setText(engine::replaceAll(GameUtil::GetLocalText("UI_daily_bonus_day"), "%s", engine::toText(day)));
    showReward(row);
    spClaimed->setActive(state == State::Claimed);
    spClaiming->setActive(state == State::Claimable);
    rest();
    if (state == State::Claimable) beckon();
    if (day == DailyBonus::kDays && state != State::Claimed)
        particleObj2 = playEffect("Particles/Partical_Prefab/DailyTask/DailyBounsDiamond", 3);
}

void DailyBonusItemController::showReward(const DailybonusConfigTemplate& row) {
    const std::string island =
        row.type == reward_id::kCoins ? engine::toText(IslandMan::getInstance()->getMaxIslandId()) : "";
    GameUtil::SetDynImage(spImage->object(), row.bigImage + island, row.image + island);
    lblRewardValue->setText(engine::toText(row.reward));
}

void DailyBonusItemController::beckon() {
    const ObjectRef picture = spImage->object();
    particleObj = playEffect("Particles/Partical_Prefab/Daily/dailyreward_show", 1);
    Extensions::SetUISorting(picture, popupOrder() + 2, kLayer);  // above that glow
    pulse_ = engine::scaleTo(picture, 1.1f, 1).ease(engine::Ease::Linear).loops(-1, engine::Loop::BackAndForth);
}

void DailyBonusItemController::rest() {
    engine::destroy(particleObj);
    engine::destroy(particleObj2);
    pulse_.kill();
    spImage->object()->setLocalScale(1);
    if (const auto canvas = spImage->get<engine::Canvas>()) canvas->setOverrideSorting(false);
}

ObjectRef DailyBonusItemController::playEffect(const std::string& path, int order) {
    return GameUtil::PlayParticleFromResource(path, object(), spImage->object()->localPosition(), /*scale=*/1, kLayer,
                                              popupOrder() + order, /*autoDestroy=*/false);
}

int DailyBonusItemController::popupOrder() const {
    return object()->getInParents<PopupWindow::PopupWindowBase>()->getLocalZOrder();
}

}
