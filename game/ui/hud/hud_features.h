#pragma once
#include "game/config/rewards.h"
#include "game/prelude.h"

namespace PopupWindow {
class PopupWindowBase;
}

namespace zr {

class EntranceIcon;
enum class StorePageType;

/// What the currency bar and the main page's HUD ask of the features that have a button or an icon there: store,
/// adverts, piggy bank, offers, activities. Whoever builds one of them fills its answers in here; until then it has
/// nothing to show.
class HudFeatures {
public:
    static HudFeatures& current();
    void use();  ///< tests put their own answers here
    virtual ~HudFeatures();

    /// Opens a popup by its class. None while nobody has built it, or when it cannot open.
    static Ref<PopupWindow::PopupWindowBase> openPopup(std::string_view popupClass);
    virtual void openStore(StorePageType page);  ///< `package` from the store button, `diamond` from the gem counter

    // Buttons
    virtual bool isAchievementUnlocked();
    virtual bool hasCompletedAchievement() { return false; }
    virtual bool areDailyTasksUnlocked();
    virtual bool isWheelOpen();

    // Adverts. The HUD offers one video, for gems or for coins.
    virtual bool canShowAds();
    virtual bool isVideoForGems() { return true; }
    virtual bool isVideoOffered(bool /*forGems*/) { return false; }
    using VideoClosed = std::function<void(bool isRewarded, const std::string& detail)>;
    virtual void showVideo(bool /*forGems*/, Callback /*started*/, VideoClosed /*closed*/) {}
    virtual void grantVideoReward(bool /*forGems*/, const std::vector<NewReward>& /*rewards*/) {}

    /// The piggy bank. Times are UTC seconds.
    struct PiggyBank {
        bool isProgressing = false;
        bool isPassLevel = false;                          ///< the player has come far enough
        bool isInFinishCD = false, isInClaimedCD = false;  ///< it rests after its end, after a purchase
        int64_t startTime = 0, claimedTime = 0;            ///< 0: none
        struct Config {
            int64_t duration = 0, nextCdTime = 0, resetCdTime = 0;
        };
        std::optional<Config> config;
    };
    virtual PiggyBank& piggyBank();
    virtual void startPiggyBank(const std::string& /*instanceId*/, int /*localId*/, int64_t /*begin*/,
                                int64_t /*end*/) {}

    /// An offer chain that sells something now.
    struct Offer {
        std::string slot;                   ///< "Beginner", "Unpaid"
        int offerType = 0;                  ///< of its row
        bool serverControlVisible = false;  ///< hidden while the server closes the gift bags
        std::string icon;                   ///< template below "Prefabs/CommonUI/"; "" for one that has none
        std::function<void(const Ref<EntranceIcon>&)> show;
    };
    virtual std::vector<Offer> offers() { return {}; }

    struct Activity {
        int id = 0, localId = 0;
        std::string name;
        bool isOpen = false, shouldShowEntranceIcon = false, isEntranceVisibleOnlyWhenOpen = false;
        Callback SetIconShow;
    };
    virtual std::vector<Activity> activities() { return {}; }
    struct IslandEvent {
        std::string activityIslandName;
        bool isHoliday = false;
    };
    virtual IslandEvent eventOf(int /*island*/) { return {}; }
    virtual std::optional<int64_t> eventDuration(int /*activityId*/, int /*localId*/) { return {}; }  ///< of its row
    virtual bool hasFinishedBeginnerActivities() { return true; }
    virtual void calculateActivities(bool /*isFirst*/) {}
};

}
