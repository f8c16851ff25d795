#include "game/retention/dailybonus/daily_bonus.h"

#include "game/config/auto_config_man.h"
#include "game/foundation/util/game_util.h"
#include "game/retention/claim_display.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/services/time_setting_asset.h"
#include "game/state/analytics_names.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr::DailyBonus {

namespace {

int today() { return Util::getDayByTs2(GameUtil::GetTimeStampL()); }

void pay(const DailybonusConfigTemplate& row, Rate rate, engine::Vec3 from) {
    const auto rewards = RewardsMan::getInstance();
    const auto goods = rewards->getRewardCfg(engine::toText(row.type));
    if (goods->id == reward_id::kGems) claim_display::showGemCounter();
    if (goods->id == reward_id::kCoins)
        claim_display::showCoinCounter(IslandMan::getInstance()->getMaxIslandId());  // gets them
    const char* reason = rate == Rate::Plain ? ItemChangeReason::DAILY_BONUS : ItemChangeReason::RECALL_DAILY_REWARD;
    rewards->addRewardWithAnimation(goods, int(rate) * row.reward, reason, ResourcesFromType::none,
                                    {.from = from, .landed = claim_display::putCounterAway});
}

}

int cycleDay(int consecutiveLoginDays) { return (consecutiveLoginDays - 1) % kDays + 1; }

std::string countdownText(int64_t seconds) {
    const std::string minutes = engine::format("{0:D2}:{1:D2}", seconds / 60 % 60, seconds % 60);
    return seconds < 3600 ? minutes : engine::format("{0:D2}:{1}", seconds / 3600, minutes);
}

bool isClaimedToday() {
    if (TimeSettingAsset::Instance()->mayStillJump()) return true;  // which day is today?
    return lastClaimDay() >= today();
}

int lastClaimDay() { return int(believedTime("LastClaimDailyBonusDay", storage().lastClaimDailyBonusDay, today())); }

int64_t nextChange() {
    const int64_t now = GameUtil::GetTimeStampL(), midnight = (today() + 1) * int64_t(86400) - 8 * 3600;
    const int64_t claimed = PlayerPrefsEx::GetInt("daily_bonus_boot_secs");
    const int64_t rested = claimed <= now ? claimed + 600 : 0;  // a clock that was ahead holds nothing up
    return !isClaimedToday() && rested > now ? rested : std::max(rested, midnight);
}

bool claim(int day, Rate rate, engine::Vec3 from) {
    if (isClaimedToday()) return false;
    BrightmoorHelper::Track("checkIn", {1, day});
    pay(*AutoConfigMan::getInstance()->getDailyBonusForDay(day), rate, from);
    storage().setLastClaimDailyBonusDay(today());
    PlayerPrefsEx::SetInt("daily_bonus_boot_secs", GameUtil::GetTimeStampL());
    if (rate == Rate::Doubled) storage().setDailyBonusDouble(day);
    PlayerPrefsEx::Save();
    dispatch<DAILY_BONUS_CLAIMED>();
    return true;
}

}
