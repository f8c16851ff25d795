#pragma once
#include "game/prelude.h"

namespace TSLibraryVestaSound {

/// The settings of the whole sound engine, packaged as "SoundGlobalSetting".
class SoundGlobalSetting : public engine::Asset {
public:
    static Ref<SoundGlobalSetting> Instance();  ///< none, with an error line, when it is not packaged

    const std::string& RootPath() const { return rootPath; }
    void DefaultInit(std::string path) { rootPath = std::move(path); }
    void VerifyPath(std::string path) { rootPath = std::move(path); }
    void Init() {}
    void Reset();  ///< what a fresh asset holds

    bool soundLog = false;  ///< switches all of `SoundLog`
    float timeToBGM = 15;
    std::string rootPath;  ///< the folder below which all sound assets lie
    FIELDS_OF(engine::Asset, soundLog, timeToBGM, rootPath)
};

/// The only way in which the sound engine speaks about failures; silent unless the settings switch it on. The parts of
/// a text are only put together when it is.
class SoundLog {
public:
    static bool IsOn();
    template <class... Parts>
    static void Log(const Parts&... parts) {
        if (IsOn()) engine::logInfo("SoundLog : ", LogFormat(engine::concat(parts...), "#EE8404"));
    }
    template <class... Parts>
    static void LogWarning(const Parts&... parts) {
        if (IsOn()) engine::logWarning("SoundLog : ", parts...);
    }
    template <class... Parts>
    static void LogError(const Parts&... parts) {
        if (IsOn()) engine::logError("SoundLog : ", parts...);
    }
    static std::string LogFormat(std::string_view text, std::string_view color = "");  ///< each line in this colour
};

}
