#pragma once
#include <optional>

#include "game/kitchen/areas/map_supply_area.h"

namespace zr {

class AnimAreaComponent;
class CookAreaComponent;
class CookingTaskController;
class DishAreaComponent;
class LevelConfig;
class LevelStage;
class MapConfig;
class MapCookContent;
class MapDisplay;
class SpareAreaComponent;
class TrayAreaComponent;
struct LevelResult;
enum class ELevelFailedType;
enum class FTEEventType;

/// What a tap does, or would do.
struct TriggerResult {
    BasicAreaComponent* component = nullptr;
    AreaComponentAction action = AreaComponentAction::NONE;
    int priority = 0;  ///< the action's number + 1; 0 for `NONE`
};

/// The kitchen board of the running level: it owns the open areas, finds the component that can take a food, and
/// turns a tap into one action. It needs nothing but an object to sit on; a `MapDisplay` beside it makes it seen, and a
/// `LevelStage` shows its end.
/// "First" always means board order, the order of `areas`.
class Map : public engine::Component {
public:
    // Set by the cooking page before the level starts; all may be none.
    ObjectRef EffectLayer, _customerParent;
    std::vector<ObjectRef> _customerOutRefList;  ///< the left and the right exit
    std::vector<ObjectRef> _customerRefList;     ///< the takeout spots
    Ref<CookingTaskController> _gameStatusController;
    ObjectRef getEffectLayer() const { return EffectLayer; }
    Ref<CookingTaskController> getGameStatusController() const { return _gameStatusController; }

    Ref<GameFSM> fsm;
    std::shared_ptr<MapConfig> mapConfig;
    std::shared_ptr<MapDataConfig> mapDataConfig;
    std::shared_ptr<LevelConfig> levelConfig;
    bool upgradeLevelsSpecified = false;
    AreaList areas;
    bool _isGameOver = false;  ///< the level is won: taps do nothing any more
    bool isPlaySoundSFX = true;

    // Where the tutorials point
    Ref<MapSupplyArea> latelyFoodScorchedArea, latelyWorkedSuperCookArea, latelyFoodWastedArea, latelyFoodRecoveredArea;
    int latelyFoodWastedId = 0;

    // Life cycle, led by the level's state machine
    void init(GameFSM& fsm, std::shared_ptr<MapConfig> mapConfig, std::shared_ptr<MapDataConfig> mapDataConfig,
              std::shared_ptr<LevelConfig> levelConfig, bool upgradeLevelsSpecified);
    void update(float dt);  ///< seconds
    void pause();
    void resume();
    void reset();
    void dispose(bool clearobject);
    void checkUnlockAnim();        ///< celebrates the areas that the player sees for the first time
    int getMapMaxLevelId() const;  ///< the level id that decides which foods and areas exist
    int getOrderPlateLevel(int areaId) const;
    Ref<MapDisplay> display() const;
    void inputFTEEvent(FTEEventType type, const engine::Any& param1 = {}, const engine::Any& param2 = {});
    void inputInitFTEEvent(const std::shared_ptr<LevelConfig>& config);

    // Searches. The type `NONE` stands for every type; a walk ends when `cb` returns true.
    MapSupplyArea* findAreaById(int areaId) const;
    MapSupplyArea* getAreaById(const std::string& areaId) const;
    AreaList getSortedAreas(const std::vector<std::string>& areaIds) const;
    AreaList findAllAreasByFoodId(int foodId, AreaComponentType type) const;
    // … an empty `among` means all areas
    BasicAreaComponent* findComponentByType(AreaComponentType type, const ComponentTest& cb = {},
                                            const AreaList& among = {}) const;
    BasicAreaComponent* findIdleComponentByType(AreaComponentType type, const ComponentTest& cb = {},
                                                const AreaList& among = {}) const;
    bool walkComponentsByType(AreaComponentType type, const ComponentTest& cb, const AreaList& among = {}) const;
    bool walkIdleComponentsByType(AreaComponentType type, const ComponentTest& cb, const AreaList& among = {}) const;
    // … an empty `among` means no area, a missing one all
    ComponentList findAllComponentsByType(AreaComponentType type, const std::optional<AreaList>& among = {}) const;
    ComponentList findAllComponentsByType(AreaComponentType type, const ComponentTest& cb,
                                          const std::optional<AreaList>& among) const;
    bool walkAllComponents(const ComponentTest& cb, const std::optional<AreaList>& among = {}) const;

    // The first component that would take a food; an empty `among` means all areas.
    TrayAreaComponent* getCombineTrayForFood(int foodId, const AreaList& among = {}) const;
    TrayAreaComponent* getTrayForFood(int foodId, const AreaList& among = {}) const;
    TrayAreaComponent* getTrayForPlaceFood(int foodId, bool needEmpty, const AreaList& among = {}) const;
    DishAreaComponent* getDishForFood(int foodId, const AreaList& among = {}) const;
    SpareAreaComponent* getSpareForFood(int foodId, const AreaList& among = {}) const;
    CookAreaComponent* getCookerForInput(int foodId, const AreaList& among = {}) const;
    CookAreaComponent* getCookerForOutput(int foodId, const AreaList& among = {}) const;  ///< … or can make it
    AnimAreaComponent* getAnimAreaForAreaId(const std::string& areaId) const;
    std::vector<CookAreaComponent*> getCookersSupplyFood(int foodId, const AreaList& among = {}) const;

    // Moving food; false: nothing took it. With a `giver` the food is seen to fly from there.
    bool provideFoodToCombineTrayArea(int foodId, const AreaList& among = {}, const MapSupplyArea* giver = nullptr);
    bool provideFoodToTrayArea(int foodId, const AreaList& among = {}, const MapSupplyArea* giver = nullptr);
    bool provideFoodToSpareArea(int foodId, const MapSupplyArea* giver = nullptr);
    bool provideFoodToCookArea(int foodId, const MapSupplyArea* giver = nullptr);
    bool provideFoodToDishArea(int foodId);
    bool forceAddFoodInCook(int foodId);  ///< the first cooker that makes it is done at once
    /// Empties a cooker into stacks and onto trays. What finds no place is lost.
    void gatherCookFood(MapCookContent& cookContent, bool isAuto, bool ignoreAutoCook);
    void onDishAllTakeout(int inputFoodId, BasicAreaComponent* component);
    void onTrayTakeout(BasicAreaComponent* component);

    // For all areas
    void onInGameUseBoosts(const std::vector<BoostType>& boosts);
    void switchToStartScorch();
    void setLimitScorchedForCook();
    void resetLimitScorchedForCook();
    void showCookAnim(int areaId, float animTime);
    void stopCookAnim(int areaId);

    // Taps
    AreaList specifiedAreas;  ///< unless empty, the next tap that hits anything must hit one of these
    Ref<MapSupplyArea> _currentTouchArea, _currentClickArea;
    /// `isNewGuideForced` is true for every real tap. Without it a food is thrown away by a single one.
    void onTouchBegan(engine::Vec3 touchWorldPos, bool isNewGuideForced);
    std::optional<TriggerResult> getWinner(engine::Vec3 touchWorldPos) const;
    static std::optional<TriggerResult> getWinner(const ComponentList& areaComponents);
    static std::vector<TriggerResult> filterHighPriorityComponents(const ComponentList& areaComponents,
                                                                   const ActionList& disabledAction = {});
    static std::optional<TriggerResult> filterHighPriorityComponent(const ComponentList& areaComponents,
                                                                    const ActionList& disabledAction = {});
    std::optional<TriggerResult> triggerAreaComponents(const ComponentList& areaComponents,
                                                       const ActionList& disabledAction = {});
    void triggerAreaComponent(BasicAreaComponent* component, AreaComponentAction action, bool isAuto);
    void setSpecifiedAreas(const ObjectRef& target, const engine::Any& parameter);  ///< heeds an `AreaList` only

    // The end of a level, and what is asked before it. A `LevelStage` shows it.
    void onGameWin();
    void onGameFailed();
    void showGameWin(const LevelResult& result);
    void showGameFailed(const LevelResult& result);
    void saveLevelResult(const LevelResult& levelResult);
    void showLevelTarget(Callback cb);
    void showLevelBegin(const std::shared_ptr<LevelConfig>& levelConfig, int levelIndex,
                        const std::shared_ptr<MapDataConfig>& currentMap, bool bRestart);
    void showSecondChanceRequest(std::function<void(bool accepted)> cb, ELevelFailedType triggeredType);
    void showMoreTimeRequest(int priceIndex, std::function<void(bool used, bool byAd)> cb);
    void showMoreCustomerRequest(int priceIndex, std::function<void(bool used, bool byAd)> cb);
    void showMoreTimeOrCusotmerEffect(BoostType boostType, Callback cb);
    void showActivityConfirmExitRequest(std::function<void(bool accepted)> cb);
    void showAdForBoostRequest(BoostType boostType, int adBoostType, const std::string& levelId,
                               std::function<void(const std::string&)> cb);
    void onReplay();
    std::string GetLevelInfo() const;
    std::string GetLevelInfo2(const LevelResult& result) const;
    std::string _getGameFailReason() const;
    int _getFailType() const;
    void TestPass();
    void TestFail();

protected:
    void onAwake() override;
    void onDestroy() override;

private:
    LevelStage& stage();
    void initSupplyAreas();
    void addSupplyArea(const std::shared_ptr<MapSupplyConfig>& row, int level);
    void initDone();
    void _gatherCookFood(int output, MapCookContent& cookContent, bool isAuto);
    bool countQuickTap(MapSupplyArea* area);
    void hintAtOrder(BasicAreaComponent& component);
    void onReplayMsg();

    std::vector<std::unique_ptr<MapSupplyArea>> ownedAreas_;
    double _lastClickTime = 0;
    int _continuousClickCount = 0;
    std::optional<double> _lastTimeOrderFoodGuide;
};

}
