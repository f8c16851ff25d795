#pragma once
#include "game/shell/p_base.h"

namespace zr {

class CookingTaskController;
class LevelConfig;
class Map;

/// The cooking page. It builds the kitchen of the level that was entered last, starts that level behind the loading
/// screen and shows its target once the screen is gone. Leaving the page leaves the level.
class CookingScene : public PBase {
public:
    /// The page was opened by itself, not by the launch or a page switch: it plays its own `levelId`.
    static inline engine::Static<bool> s_isLanunchEditorLevelId{[] { return true; }};

    std::string _islandId = "1";
    std::string levelId = "5011";
    Ref<Map> map;
    Ref<engine::Text> title;           ///< names the level for developers
    bool isStartLevelSuccess = false;  ///< false: there was no energy, and the kitchen stays idle
    std::string mapId;                 ///< of `levelId`, also when the level borrows another map's kitchen
    Ref<CookingTaskController> _gameStatusController;

    PageNumber GetPageNum() const override { return PageNumber::P001; }
    void SuperAwake() override;
    void SuperStart() override;
    void OnFinishLoading() override;
    void SuperDestroy() override;

    void PlayBackgroundMusic();
    void RefreshCutomerOutPosition();  ///< puts the exits beyond the screen's edges, however wide it is

    void fields(engine::Fields& f) override;

private:
    void loadIsland();
    void chooseLevel();
    void placeKitchen(const LevelConfig& level);
    void placeTopBar(const LevelConfig& level);
    void showDeveloperAids(const LevelConfig& level);
};

}
