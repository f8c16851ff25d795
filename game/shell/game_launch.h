#pragma once
#include "game/foundation/util/game_util.h"
#include "game/prelude.h"

namespace engine {
class Image;
class Text;
}

namespace zr {

/// Marks the first launch of the process and when it began.
class VestaGameLaunch : public engine::Component {
public:
    static inline engine::Static<int64_t> s_GameLaunchStartTime;  ///< Unix seconds
    static inline engine::Static<bool> s_FirstGameLaunch;         ///< no page has finished loading yet
    static void hideRuntimeDebugNumber() {}

protected:
    void onAwake() override { *s_FirstGameLaunch = true; }
    void onFirstFrame() override;
};

/// What the launch shows: version, progress bar and its line. The full reload looks the same.
class ZRLaunchSceneScript : public engine::Component {
public:
    Ref<engine::Image> ProgressBar_EN, ProgressBar;  ///< the second one is the bar in use
    Ref<engine::Text> _loading, version;
    Ref<engine::Text> LoadingText;  ///< optional, like the three below
    std::string loadingStr;
    int loadingStrLength = 0, updateCount = 0;
    FIELDS_OF(engine::Component, ProgressBar_EN, LoadingText, loadingStr, loadingStrLength, updateCount, _loading,
              version)

    void ProgressTo(float p);  ///< 0 to 1
    void RefreshLoading(float progress);
    engine::Routine ProgressToCoroutine(float p);

protected:
    void onAwake() override;
    void onDestroy() override;
};

/// Brings the game from its cold start to the first page: the first level for a new player, else the island map.
class GameLaunchPrefab : public engine::Component {
public:
    Ref<ZRLaunchSceneScript> mLaunchSceneScript;
    std::string sceneName = "Main";
    Ref<engine::Text> loadingProgress, loadingTip;
    Ref<engine::Image> logo;
    ObjectRef _EventSystem;
    FIELDS_OF(engine::Component, sceneName, loadingProgress, loadingTip, logo, _EventSystem)

    /// For developers and tests: the page or level to begin with, instead of the player's own.
    struct Begin {
        std::string page, level;
    };
    static inline engine::Static<Begin> begin;

protected:
    void onAwake() override;
    void onFirstFrame() override;

private:
    engine::Routine launch();
    engine::Routine loadGameData();
    engine::Routine enterFirstPage();
    void createApplicationObject();
    void chooseFirstPage();
};

/// One store shows a logo of its own.
class SwitchHuaweiLogo : public engine::Component {
public:
    ObjectRef logo, logo_huawei;
    FIELDS_OF(engine::Component, logo, logo_huawei)

protected:
    void onAwake() override;
};

namespace start {
void prepare();  ///< the start-up hook of every game, before the first scene

// Steps that the launch and the full reload share
void showLogo(const Ref<engine::Image>& logo);  ///< in the player's language
engine::Routine touchTables();                  ///< loads the tables marked `atLaunch`, a few a frame
void loadIslands();                             ///< the level lists of all islands
void repairNewestLevel();                       ///< an empty one would lock the player out
PageNumber chooseFirstPage();
void askForOwnedItems();
}

}
