/*
 * Fills the goods panel of an offer popup. The amounts of gems and energy go into fixed labels,
 * and each other reward becomes an item made from a prefab under the panel, which then fills in
 * its own count and icon.
 */
#include "game/monetisation/offers/new_offer_content_controller.h"

#include "game/foundation/util/game_util.h"
#include "game/monetisation/offers/reward_data_view.h"

namespace zr {

namespace {

/// The gap decides where the rows wrap: three goods to a row, but two and two, and four when there are many.
float gapFor(size_t goods) { return goods >= 7 ? 60 : goods == 4 ? 160 : 95; }

}

void NewOfferContentController::init(int diamondCount, int energyCount, const std::vector<Reward>& otherRewards) {
    const bool hasEnergy = energyCount > 0;
    ndDiamond1->setActive(!hasEnergy);
    ndDiamond2->setActive(hasEnergy && otherRewards.size() != 1);
    ndEnergy->setActive(hasEnergy);
    (hasEnergy ? lbDiamond2 : lbDiamond1)->setText(engine::toText(diamondCount));
    if (hasEnergy) lbEnergy->setText(Reward(reward_id::kUnlimitedEnergy, energyCount).getCountDesc());

    layout->spacing = {gapFor(otherRewards.size()), 40};
    for (const Reward& reward : otherRewards)
        if (const ObjectRef item = GameUtil::InstantiateDump("Prefabs/PopupWindows/NewOfferItem.prefab", panel))
            item->get<NewOfferItemController>()->init(reward);
    // The items are created one by one above, so the layout is rebuilt once, when all of them are
    // in the panel.
    layout->RebuildLayout();
}

void NewOfferItemController::init(const Reward& shown) {
    reward = shown;
    lbCount->setText(engine::concat("X", reward.count));
    const auto config = reward.getRewardCfg();
    // A reward without a config row keeps its count but gets no icon and no explanation on a tap.
    if (!config) return;
    GameUtil::SetDynImage(spIcon, "UI/uioutput/common2/ui/common/icon", config->image);
    explainBoostOnClick(object(), *config);
}

}
