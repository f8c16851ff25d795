/*
 * Loads and keeps the sound settings, whose switch decides whether the sound log speaks, and wraps
 * log text in colour tags.
 */
#include "game/sound/sound_log.h"

#include "game/foundation/setting_asset.h"

namespace TSLibraryVestaSound {

Ref<SoundGlobalSetting> SoundGlobalSetting::Instance() {
    static engine::Static<Ref<SoundGlobalSetting>> instance;
    // Only a successful load is kept; while the asset is missing, each call tries again and
    // repeats the error.
    if (!*instance) *instance = engine::load<SoundGlobalSetting>("SoundGlobalSetting");
    // Not through the sound log, which asks this setting whether it may speak.
    if (!*instance) engine::logError("GlobalSetting is invalid! Please create it in editor!");
    return *instance;
}

void SoundGlobalSetting::Reset() {
    engine::logInfo("reset");
    const auto setting = zr::SettingReader::ScriptableObject();
    rootPath = engine::concat("Assets/Game/", setting ? setting->GameName : "", "/Audio/");
    soundLog = true;
}

bool SoundLog::IsOn() {
    const auto setting = SoundGlobalSetting::Instance();
    return setting && setting->soundLog;
}

std::string SoundLog::LogFormat(std::string_view text, std::string_view color) {
    if (color.empty()) return std::string(text);
    auto colored = [&](std::string_view line) { return engine::concat("<color=", color, ">", line, "</color>"); };
    if (text.find('\n') == std::string_view::npos) return colored(text);
    // Each line gets its own tags and a line break, so this result ends with a break, unlike the
    // single-line one.
    std::string all;
    for (const std::string& line : engine::split(text, "\n")) all += colored(line) + "\n";
    return all;
}

}
