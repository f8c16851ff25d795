/*
 * Fills a bubble with reward items or with a plain text and lets it grow into view. The item
 * variant also fits the bubble's width to the number of rewards.
 */
#include "game/activities/shared/box_description_controller.h"

#include "game/activities/shared/activity_reward.h"
#include "game/foundation/util/game_util.h"
#include "game/shell/resources_manager.h"

namespace zr {

void BoxDescriptionController::addItems(const ObjectRef& row, const ActivityReward& goods) {
    for (Reward good : goods.rewards) {
        const ObjectRef item = GameUtil::InstantiateDump("CommonActivity/Prefabs/Reward.prefab", row);
        const auto config = good.getRewardCfg();
        if (!item || !config) continue;
        GameUtil::SetDynImage(item->find("icon"), config->imagePath, config->image);
        item->find("num")->get<engine::Text>()->setText(good.getCountDesc());
    }
}

void BoxDescriptionController::Init(const ActivityReward& rewardCfg) {
    const size_t count = rewardCfg.rewards.size();
    // Besides hiding an empty bubble, this keeps count - 1 below from wrapping around at zero.
    if (count == 0) return object()->setActive(false);
    popIn();
    addItems(parent, rewardCfg);
    // Three rewards read width[2]. With more rewards than widths the items are already in place
    // and the bubble keeps its size.
    if (count > width.size()) return engine::logError("width to long");
    rect->rect()->setSizeDelta({float(width[count - 1]), rect->rect()->sizeDelta().y});
}

void BoxDescriptionController::Init2(const std::string& desc) {
    popIn();
    descText->setText(desc);
}

void BoxDescriptionController::popIn() {
    // The current scale is the target of the growth, so it must be read before it is halved: a
    // bubble at 1 starts at 0.5.
    const engine::Vec3 scale = object()->localScale();
    object()->setLocalScale(scale * 0.5f);
    engine::scaleTo(object(), scale, 0.3)
        .ease(ResourcesManager::TryLoad<engine::Curve>("Animation/AnimationCurve/StoreItemShowAni"));
}

}
