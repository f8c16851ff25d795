/*
 * Offers the wheel once its level is passed and while a free, coin or video spin is left, asked in
 * that order. The video part of CheckOpen looks at the second value, whereas IsAdReady asks about
 * the present moment.
 */
#include "game/retention/wheel/turn_table_control.h"

#include "game/monetisation/ads/ad_control_man.h"
#include "game/retention/wheel/lucky_wheel.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"

namespace zr {

bool TurnTableControl::CheckOpen() {
    if (!LevelHelper::isLevelPass(engine::toText(GlobalConfig::turnTableLevel))) return false;
    const TurnTableSaveData& today = StorageMan::getInstance()->getTurnTableData();
    return !today.isFreeUse || LuckyWheel::hasCoinSpin(today) ||
           AdControlMan::getInstance()->shouldShowRewardIcon2(RewardAdPlace::TURNTABLE_PLAY).second;
}

bool TurnTableControl::IsAdReady() {
    return AdControlMan::getInstance()->shouldShowRewardIcon(RewardAdPlace::TURNTABLE_PLAY);
}

}
