#pragma once
#include "game/config/table.h"

namespace zr {

/// A daily task. `tasktype` is the slot group 1 to 4 that may draw it.
struct Task2ConfigTemplate {
    std::string key;
    int tasktype = 0, count = 0;
    std::string name, desc, reward;
    int probability = 0;
    std::string image;
    int type = 0, Goto = 0, valid = 0, condition = 0;
    FIELDS(key, tasktype, count, name, desc, reward, probability, image, type, Goto, valid, condition)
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

GAME_TABLE(Task2ConfigTemplateByte, Task2ConfigTemplate)
GAME_TABLE(TaskBonus2ConfigTemplateByte, TaskBonus2ConfigTemplate)
GAME_TABLE(TaskConfigTemplateByte, TaskConfigTemplate)
GAME_TABLE(TaskBonusConfigTemplateByte, TaskBonusConfigTemplate)
GAME_TABLE(AchievementConfigTemplateByte, AchievementConfigTemplate)

}
