#pragma once
#include "game/config/table.h"

namespace zr {

/// What the column `type` of a daily task counts.
enum class NewDailyTaskType {
    PASS = 1,
    ORDER,
    COIN,
    LIKE,
    DISH,
    UPGRADE,
    USE_CUPCAKE,
    BOOST,
    SEND_ENERGY,
    INVITE,
    CLAIM_CUPCAKE,
    WATCH_VIDEO,
    TEAM_HELP,
    TEAM_REQUEST,
    TEAM_JOIN,
    FRAGMENT,
    TROPHY,
    CONTINUE_WIN,
    COMBO5,
};

/// Where its column `Goto` leads.
enum class NewDailyTaskGotoType {
    FIND_LEVEL = 1,
    TO_UPGRADE,
    TO_FRIEND,
    TO_HOURLY_BONUS,
    REWARD_VIDEO,
    TEAM,
    CHEF_CHALLENGE,
    FIND_TARGET_LIKE_LEVEL,
};

/// When it may be drawn, by its column `condition`; 0 is always.
enum class NewDailyTaskConditionType { CAN_JOIN_TEAM = 1, UNDER_MAX_LEVEL, REACH_MAX_LEVEL, TEAM_UNLOCK };

/// What the column `type` of an achievement counts.
enum class EAchievementType {
    USE_ITEM,
    MORE_CUSTOMER,
    ADD_TIME,
    MAP_CLEARED,
    COMBO,
    SERVE_CUSTOMER,
    DAILY_TASK_COMPLETED,
    PLAY_FOR_N_DAYS,
    DISH_SENT,
    LIKE_RECEIVED,
    NOT_ANGRY_FOR_N_LEVELS,
    PLAY_FOR_N_TOTAL_DAYS,
};

/// A daily task. `tasktype` is the slot group 1 to 4 that may draw it.
struct Task2ConfigTemplate {
    std::string key;
    int tasktype = 0, count = 0;
    std::string name, desc, reward;
    int probability = 0;
    std::string image;
    int type = 0, Goto = 0, valid = 0, condition = 0;
    COLUMNS(key, tasktype, count, name, desc, reward, probability, image, type, Goto, valid, condition)
};

/// How a reward of the final chest looks.
struct TaskBonus2ConfigTemplate {
    std::string key, type;
    int min = 0, max = 0, probability = 0;
    std::string image;
    int rewardId = 0;
    FIELDS(key, type, min, max, probability, image, rewardId)
};

/// Tasks of old saved games.
struct TaskConfigTemplate {
    std::string key, type;
    int category = 0, count = 0;
    std::string name, desc;
    int coin = 0, probability = 0;
    std::string image, hint;
    int valid = 0;
    FIELDS(key, type, category, count, name, desc, coin, probability, image, hint, valid)
};

struct TaskBonusConfigTemplate {
    std::string key, type;
    int average = 0, difference = 0, min = 0, max = 0, probability = 0;
    std::string image;
    int rewardId = 0;
    FIELDS(key, type, average, difference, min, max, probability, image, rewardId)
};

/// The bracketed lists have one entry for each of the three stars.
struct AchievementConfigTemplate {
    std::string key;
    int type = 0;
    std::string title, desc, targets, arg1, coinSteps, diamondSteps;
    int arg3 = 0;
    FIELDS(key, type, title, desc, targets, arg1, coinSteps, diamondSteps, arg3)
};

GAME_TABLE(Task2ConfigTemplateByte, Task2ConfigTemplate, atLaunch(2))
GAME_TABLE(TaskBonus2ConfigTemplateByte, TaskBonus2ConfigTemplate, atLaunch(11))
GAME_TABLE(TaskConfigTemplateByte, TaskConfigTemplate, atLaunch(6))
GAME_TABLE(TaskBonusConfigTemplateByte, TaskBonusConfigTemplate, atLaunch(10))
GAME_TABLE(AchievementConfigTemplateByte, AchievementConfigTemplate)

}
