#pragma once
#include "game/shell/p_base.h"
#include "game/state/events/event_dispatcher.h"
#include "game/worldmap/page/arrival_step.h"
#include "game/worldmap/page/coroutine_tasks.h"

namespace engine {
class Camera;
class ScrollView;
}

namespace zr {

class IslandConfig;
class IslandItem;
class LevelBeginController;
class LevelConfig;
class LevelItem;
class MapConfig;
class RewardNpc;
class SpriteScrollRect;

/// The main page: shows the current island in a scroll view, brings levels into view and, once the loading screen is
/// gone, runs the arrival chain one step at a time.
class MainScene : public PBase {
public:
    using Level = std::shared_ptr<LevelConfig>;
    static constexpr int particleSortingUpLayer = 55;                 ///< above the slots, in the layer "Game"
    static inline engine::Static<engine::Handlers<>> OnGuidFinished;  ///< a guide sequence of the map has ended

    static Ref<MainScene> current();  ///< null on any other page
    Ref<IslandItem> islandItem;

    PageNumber GetPageNum() const override { return PageNumber::P000; }
    void SuperAwake() override;
    void SuperStart() override;
    void OnFinishLoading() override;
    void SuperDestroy() override;

    void SetNpc();  ///< the boost figure goes to the first boost that was not taught yet, or away
    void PlayBackgroundMusic();

    // Focus. With time 0 the view jumps, and the callback runs inside the call.
    void Move2Target(engine::Vec3 worldPos, float time, Callback callback = {});
    /// A level of another island changes the island and never calls back. One of this island without a slot calls back
    /// at once.
    void Move2Level(const Level& level, float time, Callback callback = {});
    ObjectRef FindLevelGameobject(const Level& level) const;
    Level levelToReplay() const;  ///< the last one of this island that pays once more
    std::pair<ObjectRef, Ref<LevelItem>> FindLevelGameobject(int displayId) const;

    /// For a popup's "Play": ends the arrival, scrolls to the level and opens its popup.
    static void LeadToLevel(const Level& level, float time = 0.2f);
    /// Every road into a level ends here: opens the begin popup on the slot's next star, or the tip of a completed slot.
    /// When nothing opens, touch is switched on and `closeCallback` runs at once.
    static Ref<LevelBeginController> OpenLevelStartView(const Level& level, bool isAuto, Callback closeCallback = {},
                                                        bool restart = false);
    static void DispatchLevelPopup();

    /// Puts other steps in the place of the chain and starts the first.
    void runChain(std::vector<ArrivalStep> steps);
    void showLateGoods();  ///< granted while the map stands: as an arrival shows them, once nothing is in the way
    bool isChainFinished() const;  ///< or at its last step, which nothing follows

    Ref<SpriteScrollRect> _touch;
    Ref<engine::Camera> _camera;
    Ref<engine::ScrollView> view;
    Ref<engine::Template> levelFace;  ///< fills the pool from which the slots take their faces
    void fields(engine::Fields& f) override;

protected:
    void onEnable() override;
    void onDisable() override;

private:
    Subscriptions listeners();
    void chooseIsland();
    void placeIsland();
    void countReturn();
    engine::Routine buildIsland();
    engine::Routine waitForLoading();
    void onStageFinished(const std::string& stage);
    void focusFirstLevel();
    bool CheckGuidTask();  // true: a robot plays, and it gets no arrival chain

    // The chain's runner
    void onCheckNext(const engine::Any& argument);
    void waitForFreeMap(const engine::Any& argument);
    void onCheckPause() { ++checkPauseCount; }
    void onCheckResume();
    void onCheckKill();

    void OnLevelPopUp();
    void OnFindLatestFragment(std::optional<bool> isAuto);  // true: the popup counts as opened by the game
    void OnFIND_SIBLING_REOPEN();
    void pointAtFragment(const Level& level, bool isAuto);

    ObjectRef _isLand, _levels;
    std::shared_ptr<IslandConfig> _islandConfig;
    std::vector<std::shared_ptr<MapConfig>> _mapConfigs;
    std::vector<Level> _levelConfigs;
    Ref<RewardNpc> _npc;
    CoroutineTasks _tasks;

    std::vector<ArrivalStep> checkArray;
    int currentCheckIndex = 0, checkPauseCount = 0;
    bool isInChecking = false;  // an advance came during a pause and waits for its end
    bool checkFinish = false;
};

}
