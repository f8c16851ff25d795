#pragma once
#include <memory>
#include <string>

namespace zr {

class ActivityReward;
struct Task2ConfigTemplate;

/// One daily task that a slot may draw.
class NewDailyTaskConfig {
public:
    std::string key;
    int tasktype = 0, count = 0;
    std::string name, desc, reward;
    int probability = 0;
    std::string image;
    int type = 0, GOTO = 0, valid = 0, condition = 0;
    std::shared_ptr<ActivityReward> activityReward;  ///< `reward`, taken apart by the daily tasks

    void unmarshal(const Task2ConfigTemplate& row);
    float fractionAt(int progress) const { return count > 0 ? float(progress) / float(count) : 0; }
};

}
