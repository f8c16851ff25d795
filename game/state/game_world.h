#pragma once
#include "game/config/level_config.h"
#include "game/foundation/singletons.h"
#include "game/monetisation/billing/shop_product.h"

namespace zr {

class PBase;

/// Why the main page was entered; it decides what happens there first.
enum class EnterMainSceneReason {
    none,
    pause,    ///< out of energy
    success,  ///< from the win popup
    fail,
    upgrade,  ///< to the market
    cheat,
    islandChange,
    islandChangeForPopLevel
};

/// What the game remembers of the running session between its pages.
class GameWorld : public ZRMonoSingleton<GameWorld, endsWithSave(23)> {
public:
    static constexpr const char* levelPoolname = "levelspPool";
    static constexpr const char* clickPoolname = "clickPool";
    // Names of analytics events
    static constexpr const char *BMEnter = "enter", *BMnewGuide = "newGuide", *BMlevelStart = "levelStart",
                                *BMlevelEnd = "levelEnd", *BMgetItem = "getItem", *BMuseItem = "useItem",
                                *BMupgrade = "upgrade", *BMuseCoin = "useCoin", *BMuuseDiamond = "useDiamond",
                                *BMgetCoin = "getCoin", *BMgetDiamond = "getDiamond", *BMFuncPopup = "funcPopup",
                                *BMShop = "shop", *BMPay = "pay", *BMClickButton = "clickButton",
                                *BMAnnouncement = "announcement";

    Ref<PBase> currentScene;                   ///< the main page while it is there
    std::shared_ptr<LevelConfig> newestLevel;  ///< the level to play next
    EnterMainSceneReason enterMainSceneReason = EnterMainSceneReason::none;
    std::string changeIslandPopLevelid;  ///< the level that opens on the other island

    std::vector<RewardData> waitingForAddRewards;  ///< granted already; the main page still has to show them
    bool IsADDoubleCoin = false, IsUseDoubleCoin = false;
    bool marketUIClosePopCoin = true, backPopCoin = false;  ///< free coins may be offered
    int successCount = 0;                                   ///< wins in a row
    int packagePopCount = 0, back2MainsceneCount = 0, pauseExitCount = 0;
    int64_t lastenterStoreTime = 0;  ///< UTC seconds
    ObjectRef lacunchCanvas;

    /// The level that was played last on the current island, over restarts.
    std::shared_ptr<LevelConfig> LastEnterLevel();
    void LastEnterLevel(const std::shared_ptr<LevelConfig>& level);
    /// The same for a level that may be on another island: that becomes the current one, with its coins and its music.
    void moveTo(const std::shared_ptr<LevelConfig>& level);
    int64_t LastenterStoreTime() const { return lastenterStoreTime; }
    void LastenterStoreTime(int64_t time) { lastenterStoreTime = time; }
    static int ScreenWidth();
    static int ScreenHeight();

    /// The gates of the lucky wheel and of the announcement, components below this one's object.
    static inline engine::Static<Ref<engine::Component>> turnTableControl, notificationControl;

protected:
    void Initialize() override;

private:
    std::shared_ptr<LevelConfig> lastEnterLevel;
};

}
