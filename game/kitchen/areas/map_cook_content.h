#pragma once
#include "game/config/item_types.h"
#include "game/kitchen/areas/area_config.h"
#include "game/prelude.h"

namespace zr {

class CookAreaComponent;
class FoodMan;
class GameFSM;
class MapSupplyArea;

/// The phase timer of one cooker. While phase k runs, the cooker holds what phase k − 1 made: nothing in phase 0,
/// the done food in phase 1, the burnt one in phase 2.
class MapCookContent : public engine::Tracked {
public:
    static constexpr int FOOD_DONE_PHASE = 1;
    int START_SCORCH_PHASE_ID = 1, SCORCHED_PHASE_ID = 2;
    static constexpr const char* INSTANCE_COOK_TIME = "0.16";  ///< seconds of phase 0 under instant cook
    static constexpr float AUTO_COOK_TIME = 50;                ///< milliseconds until a machine starts by itself

    Ref<GameFSM> fsm;
    MapSupplyArea* area = nullptr;
    const CookComponentConfig* config = nullptr;
    CookAreaComponent* component = nullptr;
    int currentPhaseId = -1;    ///< index into `phases`; −1: idle
    std::vector<Phase> phases;  ///< the row's, with the times that boosts and difficulty give them
    bool waiting = false;       ///< the done food waits for a second cooker of the area
    bool cooking = false;       ///< busy, also while it only holds a food
    float phaseTime = 0;        ///< seconds left
    bool paused = false;
    bool limitScorched = false;  ///< a tutorial keeps done food from burning

    void init(const CookComponentConfig& config, MapSupplyArea& area, CookAreaComponent& component);
    virtual void reset();
    virtual void dispose();
    virtual void update(float dt);
    virtual void pause() { paused = true; }
    virtual void resume() { paused = false; }

    void startCook();
    bool checkAutoCook();  ///< starts a machine whose area is idle
    virtual void takeOutput(bool isThrow);

    // The foods of a phase; 0 or empty where there is no such phase or it has no formula.
    const FormulaConfig* formulaOf(int phaseId) const;
    virtual int getOutputByPhase(int phaseId) const;
    int getOutput2ByPhase(int phaseId) const { return furtherOutput(phaseId, &FormulaConfig::output2); }
    int getOutput3ByPhase(int phaseId) const { return furtherOutput(phaseId, &FormulaConfig::output3); }
    int getOutput4ByPhase(int phaseId) const { return furtherOutput(phaseId, &FormulaConfig::output4); }
    virtual std::vector<int> getAllOutputsByPhase(int phaseId) const;
    virtual std::vector<std::string> getPhaseInputs(int phaseId) const;
    int currentOutput() const { return getOutputByPhase(currentPhaseId - 1); }
    std::vector<int> currentAllOutputs() const { return getAllOutputsByPhase(currentPhaseId - 1); }
    virtual bool isOutput(int foodId) const;
    const Phase* getPhase(int index) const;  ///< null outside the list
    const Phase* getCurrentPhase() const { return getPhase(currentPhaseId); }

    bool noInput() const;          ///< it makes its food out of nothing
    bool isAutomaticCook() const;  ///< … and is idle and starts by itself
    bool isFoodDone() const { return currentPhaseId == FOOD_DONE_PHASE; }
    virtual bool isFoodScorch() const { return currentPhaseId == SCORCHED_PHASE_ID; }
    bool isWaitingRecook() const { return waiting; }
    bool canOutputRecook() const { return config->recook != 0; }
    int getAutoGatherCount() const { return autoGatherCount_; }
    int getGatherCount() const { return gatherCount_; }
    void stopWorkSound() const;

    // Boosts and tutorials
    virtual void onInGameUseBoosts(const std::vector<BoostType>& boosts);
    virtual void switchToScorch();       ///< holds its burnt food again
    virtual void switchToStartScorch();  ///< a second chance: burnt food is done again and has its full time
    virtual void switchToPhaseProgress(int phaseId, float progress);
    virtual void forceFinishCook();
    virtual void setAccelerateMultiple(int multiple);  ///< from the next phase on
    void setLimitScorched() { limitScorched = true; }
    void resetLimitScorched() { limitScorched = false; }
    bool getIsPauseForLimitScorched() const { return limitScorched && isFoodDone(); }

protected:
    virtual void initExtra();
    virtual void initPhases();
    virtual void onFoodDone();
    void setCooking(bool val);
    void switchPhase();
    void restoreRowTimes();  ///< but for instant cook, which shortens phase 0
    void showPhase(bool isThrow) const;
    static bool wasJustUsed(BoostType boost, const std::vector<BoostType>& boosts);

private:
    const FoodMan& foodMan() const;
    int furtherOutput(int phaseId, int FormulaConfig::*output) const;
    float timeOf(int phaseId) const;
    void adjustScorchTimes();
    bool maySound(const std::string& event) const;
    void playStartSounds() const;
    void announcePhase(int held, int next);
    void checkAutoGather();
    void checkAutoStartRecook();

    int autoGatherCount_ = 0, gatherCount_ = 1;  // at the area's level
};

}
