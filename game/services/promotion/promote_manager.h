#pragma once
#include <deque>

#include "engine/host/host.h"
#include "game/foundation/singletons.h"
#include "game/services/promotion/promote_models.h"

namespace engine {
class AudioSource;
struct WebQuery;
}
namespace zr {
class JSONObject;
}

namespace TAMSOR::MoreGame {

class Initializer {
public:
    static void InitLoader();  ///< at start-up: lets the native bridge ask the manager, whose first use starts it
};

/// Runs one endless loop that fetches the promoted games, keeps two house interstitials in stock and sends reports.
/// Pictures and videos are cached on disk.
class PromoteManager : public zr::MonoSingleton<PromoteManager> {
public:
    static constexpr const char *CACHE_KEY = "more_game_texs", *MORE_GAME_REPORT_EVENT = "MORE_GAME_REPORT_EVENT";
    static constexpr size_t SaveMaxNum = 2000, SendNumPer = 5;  ///< reports that wait; that leave in one pass

    bool isDisabledByServer = false;                     ///< interstitials were refused: the loop ends
    engine::Handlers<bool> OnMoreGameEntryDataFinished;  ///< false: more games are switched off

    // Who is asking
    static std::string channel();
    static std::string appId();
    static std::string appKey() { return appId(); }
    static std::string udid();
    static std::string version();
    static std::string deviceModel() { return "IOS"; }  ///< what the service expects of every device
    static bool isChinese();
    static std::string language() { return isChinese() ? "cn" : "en"; }
    static std::string launchTime();  ///< milliseconds, counted in local time
    int sessionId();
    std::string sessionFlag() { return engine::toText(sessionId()); }

    Ref<engine::AudioSource> audioSource();  ///< of its own object, added on first use

    // The more-games icon
    bool IsEntryDataReady() const { return mMoreGameEntryDataList && !mMoreGameEntryDataList->empty(); }
    bool isMoreGameEnabled() const { return IsEntryDataReady(); }
    /// `isSelfFetchEnable`: the caller can do with an `iconUrl` whose picture has not arrived.
    DisplayModel GetRandomIcon(bool isSelfFetchEnable);
    std::optional<DisplayModel> GetEntryTexAction();
    static std::optional<DisplayModel> GetRandomDefault();
    static Ref<engine::Texture> defaultIcon();

    // A page of more games
    static inline engine::Static<std::optional<MoreGameDataModel>> mMoreGameData;
    std::vector<DisplayModel> GetBanners();
    std::vector<DisplayModel> GetTables();
    std::optional<DisplayModel> GetTexAction();

    // Pictures; the manager owns the textures
    Ref<engine::Texture> GetTexture(const std::string& url, bool isForFetching = false);  ///< null while it is fetched
    /// Stores the picture; without `isDisposeTex` it also stays in memory.
    void OnTextureFetched(const engine::Texture& texture, const std::string& url, bool isDisposeTex = true);

    // House interstitials
    bool isInterstitialReady();
    const InterstitialDataModel* currentInterstitial();                         ///< null when none is in stock
    void currentInterstitial(std::nullptr_t) { _currentInterstitial.reset(); }  ///< it was shown
    bool isIntertitialVideo();
    std::optional<DisplayInterstitialModel> GetInterstitialDisplayModel();
    static DisplayModel GetInterstitialInfo() { return {}; }
    static std::string GetVideoShortLocalPath(const std::string& url);
    static std::string GetVideoFullLocalPath(const std::string& url);  ///< deletes a file too short to be a video

    void ReportAd(const std::string& promoteAppId, const std::string& actionType, const std::string& pictureId,
                  const std::string& adSource, const std::string& adShowType, const std::string& adLocation,
                  const std::string& entranceSource, const std::string& videoName, const std::string& videoId,
                  const std::string& pictureName);

    // Its log: listeners always hear it, the game's log only while it is enabled
    static inline engine::Static<bool> isPromoteLogEnabled;
    static inline engine::Static<engine::Handlers<const std::string&>> OnRecordLogMsg;
    // `context`: the object that the line is about; the game's log names it.
    static void Log(const std::string& msg, const ObjectRef& context = nullptr);
    static void LogWarning(const std::string& msg, const ObjectRef& context = nullptr);
    static void LogError(const std::string& msg, const ObjectRef& context = nullptr);
    static void LogError(const std::exception& failure, const ObjectRef& context = nullptr) {
        LogError(std::string(failure.what()) + "\n", context);
    }

    void Dispose() override;

protected:
    void Init() override { DoInit(); }
    void onPause(bool paused) override;

private:
    // promote_manager.cpp
    void DoInit();
    engine::Routine DoWork();
    engine::Routine fetchMoreGames();
    void onMoreGames(const MoreGameEntryDataResponseModel& reply);
    engine::Routine sendReports();
    void loadReports();
    void saveReports();

    // promote_manager_pictures.cpp
    engine::Routine preloadIcons();
    engine::Routine fetchPicture(std::string url);
    engine::Routine refetchIfStale(std::string url);
    void loadCacheIndex();
    void saveCacheIndex();
    std::string cachePathOf(const std::string& url) const;
    DisplayModel displayModelOf(const MoreGameBaseItem& item);

    // promote_manager_interstitials.cpp
    engine::Routine fetchInterstitial();
    void onInterstitial(const engine::WebQuery& request, const zr::JSONObject& reply);
    void tryVideoDownload(InterstitialDataModel& advert);
    static engine::Routine downloadVideo(std::string url);

    bool isInited = false, isMoreGameEntryDataFetchFinished = false;
    int _sessionId = -1;
    [[maybe_unused]] engine::SystemLanguage mLanguage = engine::SystemLanguage::English;
    std::vector<Ref<engine::Texture>> mDefaultIcons;
    Ref<engine::AudioSource> _audioSource;
    std::optional<std::vector<MoreGameEntryData>> mMoreGameEntryDataList;
    engine::OrderedMap<std::string, std::string> mCachedTextures;  // URL to file
    std::vector<std::string> mDownloading;                         // one that failed stays, and is not asked for again
    std::unordered_map<std::string, std::unique_ptr<engine::Texture>> decoded_;  // by URL
    std::deque<InterstitialDataModel> mInterstitialData;
    std::optional<InterstitialDataModel> _currentInterstitial;
    std::deque<std::string> mReportLog;
    bool mNeedToSave = false;
};

}
