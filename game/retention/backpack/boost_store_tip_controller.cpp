#include "game/retention/backpack/boost_store_tip_controller.h"

#include "game/config/rewards.h"
#include "game/foundation/util/game_util.h"

namespace zr {

void BoostStoreTipController::ItemShow(const BoostConfig& config) {
    title->setText(GameUtil::GetLocalText("UI_boost_help_title"));
    itemName->setText(GameUtil::GetLocalText(config.name));
    itemDesc->setText(GameUtil::GetLocalText(config.desc));
    itemImg->spriteName(config.image);
}

}
