#pragma once
#include <memory>
#include <string>
#include <vector>

namespace zr {

struct UpgradeConfigTemplate;
struct RegionUnlockConfigTemplate;
struct LevelUnlockConfigTemplate;

/// Each kind has two names.
enum class UpgradeType { DISH = 0, Food = 0, COOK = 1, Kitchen = 1, SERVICE = 2, Service = 2 };

/// One upgrade level of one item.
class UpgradeConfig {
public:
    int id = 0, level = 0;
    std::string namekey, name, image;
    UpgradeType type = UpgradeType::DISH;
    std::vector<std::string> areaIds, foodIds;
    int cash = 0, diamond = 0, unlockLevelId = 0, recommendLevel = 0, recommendPriority = 0, showPriority = 0,
        mapId = 0;

    void unmarshal(const UpgradeConfigTemplate& row);
};

/// An item of a market with all its levels, the base level first.
class UpgradeConfigBundle {
public:
    std::vector<std::shared_ptr<UpgradeConfig>> upgradeConfigList;
    UpgradeType type = UpgradeType::DISH;
    int unlockLevel = 0;  ///< level id from which it can be bought
    int id = 0;
    bool recommend = false;  ///< the market's proposal for the next purchase

    std::shared_ptr<UpgradeConfig> getConfig(int level) const;
};

/// When a kitchen area is open.
class RegionUnlockConfig {
public:
    int id = 0;
    std::vector<std::string> level;       ///< the upgrade level that the area needs
    std::vector<std::string> levelRange;  ///< first and last level id

    void unmarshal(const RegionUnlockConfigTemplate& row);
};

/// An upgrade level that levels from `levelId` on start with.
class LevelUnlockConfig {
public:
    int upgradeId = 0, level = 0, levelId = 0;

    void unmarshal(const LevelUnlockConfigTemplate& row);
};

}
