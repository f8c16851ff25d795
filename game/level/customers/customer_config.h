#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/data/fields.h"

// What the design tables say about customers.
namespace zr {

class LevelConfig;
class MapConfig;
class MapDataConfig;
struct CustomerAvatarTemplate;
struct CustomerCommonConfigTemplate;
struct TimeLinesConfigTemplate;
struct MapTimeLineTemplate;

struct coord {
    float coordX = 0, coordY = 0;
};

/// Seconds from a customer's entrance on one side to each of the four places at the counter, left to right.
struct cusotmertime {
    std::string id, spawnSide;
    std::vector<float> time;
    cusotmertime(std::string id, std::string spawnSide, float time1, float time2, float time3, float time4)
        : id(std::move(id)), spawnSide(std::move(spawnSide)), time{time1, time2, time3, time4} {}
};

/// The rules that all customers follow.
class CustomerCommonConfig {
public:
    std::vector<std::string> patienceStage;  ///< fractions of the full patience, ascending
    float reducePatienceSpeed = 0;
    int recoverPatience = 0;
    float tipFactor = 0;
    int walkSpeed = 0, comboTime = 0;
    std::vector<int> comboCoinList;
    std::vector<std::string> comboEffectList;
    std::vector<cusotmertime> timeList{{"1", "left", 1.431111f, 2.364444f, 3.297778f, 4.164444f},
                                       {"2", "right", 4.568889f, 3.635556f, 2.702222f, 1.835556f}};

    void unmarshalCustomer(const CustomerCommonConfigTemplate& row);
    void unmarshalCombo();
};

class CustomerAvatar {
public:
    std::string id, name;
    float scale = 0;
    std::string audioHappy, audioAngry, prefab;
    std::vector<std::string> localPosition;

    void unmarshal(const CustomerAvatarTemplate& row);
};

struct TimeLineConfig {
    float time = 0;  ///< seconds after the customer before
    std::vector<int> foods;
    FIELDS(time, foods)
};

/// One customer of a timeline.
class CustomerConfig {
public:
    TimeLineConfig _timeLineConfig;
    std::vector<std::string> NotShowNPC;  ///< looks that the level never shows
    FIELDS(_timeLineConfig, NotShowNPC)

    std::shared_ptr<CustomerConfig> clone() const { return std::make_shared<CustomerConfig>(*this); }
};

class CustomerLevelConfig {
public:
    std::vector<std::shared_ptr<CustomerConfig>> customerList;  ///< in order of arrival

    void unmarshal(const TimeLinesConfigTemplate& row);
    void unmarshal(const MapTimeLineTemplate& row);
    std::vector<std::shared_ptr<CustomerConfig>> copyList() const { return customerList; }
};

/// The authored timelines of one map by level id.
class CustomerMapConfig {
public:
    engine::OrderedMap<std::string, std::shared_ptr<CustomerLevelConfig>> customerLevelMap;

    void unmarshalMapDataConfig(const std::string& mapId);
    void unmarshalMapConfig(const MapConfig&) {}
    std::shared_ptr<CustomerLevelConfig> getCustomerLevelConfig(const std::string& levelId) const {
        return customerLevelMap.get(levelId);
    }
};

}
