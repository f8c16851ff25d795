#pragma once
#include "game/foundation/singletons.h"

namespace zr {

enum class BMLevelStartSource {
    None,
    FirstGameLaunch,
    MainSceneAutoPopupLevelWindow,
    MainSceneManualPopupLevelWindow,
    FailWindowClickReplay
};
enum class BMUpgradeEnterType { levelinfoBtnEnter = 1, failPopWindowEnter, mainSceneClickEnter };
enum class BMGetBoostSource {
    clickCooker = 1,
    completeLevel,
    fail2Buy,
    storeBoostBuy,
    storePackageRewrd,
    checkIn,
    mysteryChest,
    DailyTaskGift,
    unlockMap,
    failWatchAd,
    ActivityGet,
    FaceBookLogin,
    FaceBoolCallFriend = 14,
    TurntableGet,
    WelcomeBack,
    Notification
};
enum class BMUseBoostSource { levelInfo = 1, pauseWindow, reviveBoostPop, useInLevel };
enum class BMPurchaseEntry { store = 1, outOfEnergy, packageWinowPop };
enum class BMPowerSource { UI = 51, LevelStart, Retry };

/// What analytics events need to know and their senders cannot see: where the player came from, and how long the level
/// was really played. One screen sets a source, the event that follows reads it.
class BMUtils : public ZRMonoSingleton<BMUtils, kOutlivesSave> {
public:
    enum class IapAction { Start = 1, Success, Failed };
    enum class IapFailedReason { Cancel = 1, PayFailed, Restore };
    enum class IapSource {
        StoreFromSetting = 1,
        ClickFirstBuy,
        NewHand,
        ClickSpeedUpHatch,
        ClickContinueGame,
        ClickZeroGift
    };

    // Sources
    BMPurchaseEntry bmPurchaseEntry = BMPurchaseEntry::store;
    int BMGemPurchaseIsFirst = -1, BMGemRecommend = -1;  ///< for the next purchase report, which sets them back to -1
    int useBoostLevelId = 0, getBoostLevelId = 0;
    std::string purchaseKey, activityId;
    zr::BMUpgradeEnterType BMUpgradeEnterType() const { return _bmUpgradeEnterType; }
    void BMUpgradeEnterType(zr::BMUpgradeEnterType type) { _bmUpgradeEnterType = type; }
    zr::BMGetBoostSource BMGetBoostSource() const { return _bmGetBoostSource; }
    void BMGetBoostSource(zr::BMGetBoostSource source) { _bmGetBoostSource = source; }
    zr::BMUseBoostSource BMUseBoostSource() const { return _bmUseBoostSource; }
    void BMUseBoostSource(zr::BMUseBoostSource source) { _bmUseBoostSource = source; }
    zr::BMPowerSource BMPowerSource() const { return _bmPowerSource; }
    void BMPowerSource(zr::BMPowerSource source) { _bmPowerSource = source; }
    BMLevelStartSource GetBMLevelStartSource() const { return _bmLevelStartSource; }
    void SetBMLevelStartSource(BMLevelStartSource source) { _bmLevelStartSource = source; }
    int getStartGameSource() const { return m_startGameSource; }
    void setStartGameSource(int source) { m_startGameSource = source; }

    // The server's clock
    static int GetServerTimeNow();  ///< whole UTC seconds
    static double GetServerTimeNowMilliseconds();
    static engine::Date GetServerDateTimeNow();  ///< UTC, to the second
    static int64_t GetTimeStampL();

    // The network, as texts and numbers of the events
    static std::string GetBMAdsNetState();
    static int GetCurrentNetworkStyle();  ///< 1 Wi-Fi, 2 another network, 3 none

    // Play time, without what passes in the background or inside an advert
    double m_Playtime = 0;          ///< of the session, in seconds
    double m_PlayMiniGametime = 0;  ///< of the level
    double playtime() const { return m_Playtime; }
    double playminigametime() const { return m_PlayMiniGametime; }
    std::string gameName() const { return m_GameName.value_or(""); }
    const std::string& minigameName() const { return m_miniGameName; }
    void StartGame(const std::string& gameName);
    void EndGame(const std::string& gameName);
    void StartMiniGame(const std::string& minigameName);
    void EndMiniGame(const std::string& minigameName);
    void SettlePlayTime();
    void EnterPage(const std::string& pageNumber, const std::string& lastPageNumber);
    std::string GetPagePlayTimeDictString() const;  ///< "{P000:12,P001:3,}"

    // Items chosen for a level
    void AddSelectedItemsToList(const std::string& itemKey);
    void removeItemsFromList(const std::string& itemKey);
    void ClearItemKeyByCategory(const std::string& category);  ///< all keys that begin with it
    void ClearAllRecordSelectedItemsKey();
    const std::vector<std::string>& GetAllRecordSelectedItemsKey();
    void printCurrentAllRecordItemsKey();

    // Purchases
    void TrackIap(IapAction action, const std::string& iapID, std::optional<IapFailedReason> reason, IapSource source);
    void SetIapSource(IapSource source);
    int GetIapSource();  ///< -1 when none was stored

protected:
    void Init() override;
    void Initialize() override {}
    void onPause(bool paused) override;
    void onQuit() override;

private:
    bool isRunning() const { return !m_GameName || !m_GameName->empty(); }  // no name yet counts as running
    void bookPage();
    void restartSpans();

    zr::BMLevelStartSource _bmLevelStartSource = zr::BMLevelStartSource::None;
    zr::BMUpgradeEnterType _bmUpgradeEnterType = zr::BMUpgradeEnterType::levelinfoBtnEnter;
    zr::BMGetBoostSource _bmGetBoostSource = zr::BMGetBoostSource::clickCooker;
    zr::BMUseBoostSource _bmUseBoostSource = zr::BMUseBoostSource::levelInfo;
    zr::BMPowerSource _bmPowerSource = zr::BMPowerSource::UI;
    int m_startGameSource = 1;
    // Where the spans begin that are not counted yet, in UTC seconds of the server's clock
    int64_t m_SessionStartTime = 0, m_SessionMiniGameStartTime = 0, m_PageSessionStartTime = 0;
    double mainappPlaytime = 0, m_TempPagePlayTime = 0;
    std::optional<std::string> m_GameName;
    std::string m_miniGameName, m_CurrentPage;
    engine::OrderedMap<std::string, double> m_PagePlayTimeDict;
    std::vector<std::string> m_recordMiniGameSelectedAllItems;
};

ENGINE_ENUM(BMUtils::IapSource, StoreFromSetting, ClickFirstBuy, NewHand, ClickSpeedUpHatch, ClickContinueGame,
            ClickZeroGift)

}
