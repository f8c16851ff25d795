/*
 * Counts the days on which the player came, in total and in a row, and passes them on to
 * achievements and analytics. The row depends on the daily bonus as well as on the calendar, so
 * both day numbers must use the same count. Plays per day are kept apart, under a date text.
 */
#include "game/state/save/login_save.h"

#include "game/config/tables/general.h"
#include "game/foundation/util/game_util.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/dailybonus/daily_bonus.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/time_setting_asset.h"
#include "game/state/save/save_row.h"
#include "game/state/util.h"

namespace zr {

SaveRows<LoginSave> LoginSave::rows() {
    return {
        saveRow("TotalLoginDays", &LoginSave::totalLoginDays),
        saveRow("ConsecutiveLoginDays", &LoginSave::consecutiveLoginDays),
        saveRow("LastLoginDay", &LoginSave::lastLoginDay),
        saveRow("SaveCreateTime", &LoginSave::createTime),
        saveRow("SaveTodayPlayData", &LoginSave::today_play),
        writtenOnly("UnpaidDay", &LoginSave::unpaidDay),
    };
}

int LoginSave::checkConsecutiveLoginDay() {
    if (TimeSettingAsset::Instance()->mayStillJump()) return consecutiveLoginDays;  // a wrong day would end the row
    const int today = Util::getDayByTs2(GameUtil::GetTimeStampL());
    // 0 means the player was already here today, 1 that the last visit was yesterday. On a first
    // start the last day is 0, so the gap is huge and the row begins at 1; the check for day 0
    // below keeps a new player from counting as one who came back.
    const int days = today - lastLoginDay;
    if (days < 0)
        engine::logError(
            "consecutive login day error, today is smaller than lastLoginDay, maybe you have adjust the time.");
    if (days > 1) {
        consecutiveLoginDays = 1;
        const auto* welcomeBack = GlobalConfigTemplateByte::Tem({"WelcomeBack_time"});
        if (welcomeBack && Util::toId(welcomeBack->Goobal_num) < days && lastLoginDay != 0)
            PlayerPrefsEx::SetInt("is7DayBack", 1);
    } else if (lastLoginDay == DailyBonus::lastClaimDay()) {
        // The row grows only if the bonus was claimed on the last login day. With login and claim
        // on day 200, a row of 3 becomes 4 on day 201; with the claim on 199 it stays 3, and with
        // 198 it falls back to 1. A repeated call on the same day adds 0.
        consecutiveLoginDays += std::max(days, 0);
    } else if (lastLoginDay - DailyBonus::lastClaimDay() > 1) {
        consecutiveLoginDays = 1;
    }
    if (days > 0) {
        ++totalLoginDays;
        AdJustHelper::JudgeSendLoginDays(totalLoginDays);
        addUnpaidDay();
    }
    consecutiveLoginDays = std::max(consecutiveLoginDays, 1);
    const auto achievements = AchievementMan::getInstance();
    if (days > 0)
        achievements->addAchievementProgress(EAchievementType::PLAY_FOR_N_TOTAL_DAYS, /*arg1=*/{}, /*arg2=*/{}, 1);
    const Achievement* inARow = achievements->getAchievement(EAchievementType::PLAY_FOR_N_DAYS);
    // Progress is only ever raised here, so a broken row does not take back the longest one
    // reached.
    if (!inARow || inARow->achievementProgress < consecutiveLoginDays)
        achievements->setAchievementProgress(EAchievementType::PLAY_FOR_N_DAYS, {}, {}, consecutiveLoginDays);
    // Has to come after the checks above, which compare with the previous login day.
    lastLoginDay = today;
    save("ConsecutiveLoginDays");
    save("LastLoginDay");
    save("TotalLoginDays");
    return consecutiveLoginDays;
}
void LoginSave::addUnpaidDay() {
    ++unpaidDay;
    save("UnpaidDay");
}
void LoginSave::addTodayPlay() {
    const std::string today = getTodayUTCStr();
    // On a new date the count restarts at 0, so the first play of a day is stored as 1.
    if (today_play.date != today) today_play = {.number = 0, .date = today};
    ++today_play.number;
    save("SaveTodayPlayData");
}
std::string LoginSave::getTodayUTCStr() {
    return engine::formatDate(engine::dateOf(GameUtil::GetLocalSystemTimeNow()), "yyyy-MM-dd");
}

}
