#pragma once
#include "engine/host/host.h"
#include "game/foundation/singletons.h"
#include "game/prelude.h"

namespace zr {

enum class DeployTargetEnum { Oppo, WebHtml, Vivo, Tamsor, Wechat, InstantGame };
ENGINE_ENUM(DeployTargetEnum, Oppo, WebHtml, Vivo, Tamsor, Wechat, InstantGame)

/// Places on the screen that a hidden command is tapped at.
enum class CommandPosEnum { LeftTop, Top, RightTop, Right, RightBottom, Bottom, LeftBottom, Left };
ENGINE_ENUM(CommandPosEnum, LeftTop, Top, RightTop, Right, RightBottom, Bottom, LeftBottom, Left)

struct keyValuePair {
    std::string key, value;
    FIELDS(key, value)
};

/// One distribution channel. Only `channelType` is read; the rest is kept for the people who publish.
struct H5ChannelAds {
    std::string channelNameRemark;
    DeployTargetEnum channelType = DeployTargetEnum::Oppo;
    std::string appID, appSecret;
    std::vector<std::string> ads;
    bool IsKeepDataVestaWebFile = false, IsKeepCodeVestaWebFile = false;
    FIELDS(channelNameRemark, channelType, appID, appSecret, ads, IsKeepDataVestaWebFile, IsKeepCodeVestaWebFile)
};

/// The game's settings, authored as "SettingAsset.asset" and read through `SettingReader`. Changes last for this run.
class SettingAsset : public engine::Asset {
public:
    enum class WebResLoadFrom { LocalStreamingAssets, LocalServer, CDNServer };

    engine::SystemLanguage Language = engine::SystemLanguage::English;  ///< decides the variant of every table
    bool isSingleGameApp = false;
    bool isLoadFromAssetBundle = false;
    std::string GameName = "GameTemplate";  ///< folder in the paths of bundles and of the sound settings
    std::string MainAppName;
    bool isUseProductionServerInDebug = false;
    std::vector<std::string> nativeInstallGame;
    bool IsNeedHotFix = true;
    bool IsRealtimeHotFix = false;
    bool IsStaging = true;
    bool IsEducationalApp = false;
    bool IsUsingServer = false;
    bool IsClearCache = false;
    std::vector<keyValuePair> PromoteGames;
    bool IsLogEnabled = false;
    std::vector<CommandPosEnum> CommandPostions;
    bool IsParentControlEnable = false;
    bool isChineseStoreEnable = false;
    bool showHealthNotice = false;
    bool showTamsorGameCode = false;
    WebResLoadFrom ResLoadFrom = WebResLoadFrom::LocalServer;
    std::string LocalBaseUrl, CDNBaseUrl, InstantGameCDN;
    std::string RootFolder, BuildTime;
    DeployTargetEnum DeployTarget = DeployTargetEnum::Oppo;
    std::vector<H5ChannelAds> channels;

    const H5ChannelAds* GetCurrent() const;  ///< of the deploy target; none when nobody wrote it down
    std::string GetBaseUrl() const;          ///< of the web resources
    std::string PingUrl() const;             ///< the host that tells whether web resources can be reached

    FIELDS_OF(engine::Asset, Language, isSingleGameApp, isLoadFromAssetBundle, GameName, MainAppName,
              isUseProductionServerInDebug, nativeInstallGame, IsNeedHotFix, IsRealtimeHotFix, IsStaging,
              IsEducationalApp, IsUsingServer, IsClearCache, PromoteGames, IsLogEnabled, CommandPostions,
              IsParentControlEnable, isChineseStoreEnable, showHealthNotice, showTamsorGameCode, ResLoadFrom,
              LocalBaseUrl, CDNBaseUrl, InstantGameCDN, RootFolder, BuildTime, DeployTarget, channels)
};
ENGINE_ENUM(SettingAsset::WebResLoadFrom, LocalStreamingAssets, LocalServer, CDNServer)

/// Reads one settings asset on first use. A sub-game's own asset goes before the main one.
template <class Reader, class T>
class IScriptableObjectReader {
public:
    virtual ~IScriptableObjectReader() = default;
    virtual std::string ScriptableObjectAssetNameInResources() const = 0;
    virtual std::string SubGameScriptableObjectAssetNameInResources() const = 0;

    /// None, with an error line, when neither is packaged; the next call tries again.
    static Ref<T> ScriptableObject() {
        Ref<T>& asset = *s_asset;
        const Reader reader;
        if (!asset) asset = engine::load<T>(reader.SubGameScriptableObjectAssetNameInResources());
        if (!asset) {
            const std::string name = reader.ScriptableObjectAssetNameInResources();
            asset = engine::load<T>(name);
            if (!asset) engine::logError("Resources 资源目录中无法找到 配置文件 -> ", name);
        }
        return asset;
    }

private:
    static inline engine::Static<Ref<T>> s_asset;
};

class SettingReader : public IScriptableObjectReader<SettingReader, SettingAsset> {
public:
    std::string ScriptableObjectAssetNameInResources() const override { return "SettingAsset"; }
    std::string SubGameScriptableObjectAssetNameInResources() const override { return "SubGameSettingAsset"; }
};

class IInitialize {
public:
    virtual ~IInitialize() = default;
    virtual void OnCreatedRuntime() = 0;
};

/// A settings asset that is named after its own class; a missing one reads as a blank one.
///     class TimeSettingAsset : public BaseSettingAsset<TimeSettingAsset> { … };
template <class T>
class BaseSettingAsset : public engine::Asset, public IInitialize {
public:
    void OnCreatedRuntime() override {}  ///< runs at every access, not only after loading

    static Ref<T> Instance() {
        Ref<T>& instance = *_instance;
        if (!instance) {
            const std::string name = std::string(engine::simpleName(engine::typeName<T>()));
            instance = engine::load<T>(name);
            if (!instance) {
                auto blank = std::make_unique<T>();
                instance = blank.get();
                engine::resources().add(name, std::move(blank));
            }
        }
        static_cast<IInitialize&>(*instance).OnCreatedRuntime();
        return instance;
    }
    static void Instance(const Ref<T>& other) { *_instance = other; }

private:
    static inline engine::Static<Ref<T>> _instance;
};

}

namespace cc {
struct sys {
    static constexpr bool isNative = true;  ///< the game runs as an app, not inside a web page
};
}
