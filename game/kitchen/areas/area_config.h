/*
 * Holds the settings of the kitchen areas: a common base with ids and `type`, a class for each
 * kind of component, and the timed phases of a cooker. Objects start with defaults, `unmarshal`
 * fills them from a table row, and components then share them as const. A component casts the base
 * to its own config class, so `type` and class must match.
 */
#pragma once
#include "game/kitchen/foods/food_config.h"

namespace zr {

struct TrayAreaConfigTemplate;
struct DishAreaConfigTemplate;
struct CookAreaConfigTemplate;
struct AnimAreaConfigTemplate;
struct SpareAreaConfigTemplate;
struct MapSupplyConfigTemplate;

enum class AreaComponentType { NONE = 0, COOK = 1, DISH = 2, TRAY = 3, ANIM = 4, SPARE = 5 };
enum class CookSubType { NORMAL = 0, CLEAN = 1, STIR = 2 };

/// One component of a kitchen area.
class BasicAreaConfig {
public:
    // Configs are handed around as `BasicAreaConfig`, so deletion through the base has to reach
    // the strings and lists of the derived class.
    virtual ~BasicAreaConfig() = default;
    int cookType = 0;  ///< a `CookSubType`, of cookers only
    int areaId = 0;
    std::string mapId;
    // Stays `NONE` until the `unmarshal` of a derived class sets it; the factory makes no
    // component for `NONE`.
    AreaComponentType type = AreaComponentType::NONE;
};

/// One timed phase of a cooker.
class Phase {
public:
    int id = 0;
    std::vector<std::string> time;  ///< seconds for each upgrade level
    int formulaId = 0;              ///< −1: makes nothing
    // Divides the time, so 2 halves a phase; it must not be 0.
    float accelerateMultiple = 1;

    void unmarshal(int id, const std::string& phaseTime, int phaseFormulaId);
    float getPhaseTime(int level) const;  ///< −1 without a time
    void setAccelerateMultiple(float multiple) { accelerateMultiple = multiple; }
    // The copy has its own multiple, so it can be sped up while the source phase keeps its pace.
    Phase copy() const { return *this; }
    Phase Clone() const { return copy(); }
};

class CookComponentConfig : public BasicAreaConfig {
public:
    int supplyMaterial = 0;
    std::string name;
    // When set, taps do not offer to start cooking.
    bool autoStart = false;
    std::string autoGatherCount, gatherCount, cookTypeParam;  ///< a number, or one in brackets for each area level
    std::vector<Phase> phases;  ///< none: closed; one; or cooking, burning and an end that never comes
    std::string audioBegin, audioWork, audioEnd, audioBurnt, effectInstantCook;
    int actionInstantCook = 0;
    // `throwable` lets food be thrown away before it is burnt, `foodToDishOnly` leaves stacks as
    // the only place to move it to, and `ignoreCombineFirst` skips the search for a tray where it
    // could be combined.
    bool throwable = false, foodToDishOnly = false, ignoreCombineFirst = false, autoGatherCanCombine = false;
    std::string audioPutToTray, audioWorkStop;
    // Ids of the target areas. Once a stack is named here, the cooker is not bound to trays.
    std::vector<std::string> bindDishAreas, bindTrayAreas;
    int recook = 0;

    void unmarshal(const CookAreaConfigTemplate& row);
    int getAutoGatherCount(int level) const;
    int getGatherCount(int level) const;
    int getCookTypeParam(int level) const;
};

class DishComponentConfig : public BasicAreaConfig {
public:
    std::string name;
    int supplyMaterial = 0, limit = 1, originalCount = 1;
    std::string status;
    int duration = 0, combineFirst = 0;
    std::string audioClickFood, audioFoodShow;

    void unmarshal(const DishAreaConfigTemplate& row);
};

class TrayComponentConfig : public BasicAreaConfig {
public:
    std::string name;
    std::vector<std::string> supplyMaterials, bindCookAreas;
    int autoToCook = 0;
    std::vector<std::string> destroyFoodId, destroyTime;
    int noThrow = 0;
    std::string combineOneMaterial;

    void unmarshal(const TrayAreaConfigTemplate& row);
    int getDestroyTime(int level) const;  ///< 0: the food keeps
};

class SpareComponentConfig : public BasicAreaConfig {
public:
    std::string name;
    std::vector<std::string> supplyMaterials;

    void unmarshal(const SpareAreaConfigTemplate& row);
};

class AnimComponentConfig : public BasicAreaConfig {
public:
    std::string name;
    std::vector<std::string> animTimes, supplyAreaIds;
    bool instantMoveAnim = false, adjustZOrder = false;
    int zOrderOffset = 0;
    bool halfAnim = false;

    void unmarshal(const AnimAreaConfigTemplate& row);
    float getAnimTime(int stage) const;
};

/// One area of the board and the art that shows it.
class MapSupplyConfig {
public:
    std::string mapId;
    int areaId = -1;
    std::string areaName, ccbName;
    int zorder = 0;

    void unmarshal(const MapSupplyConfigTemplate& row);
};

}
