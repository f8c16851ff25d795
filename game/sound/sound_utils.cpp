/*
 * Helpers for the sound code: easing curves, the choice of the sound language, and access to sound
 * assets and mixer groups. EvaluateIn turns elapsed time into a share from 0 to 1, which the fades
 * multiply with volumes. A missing setting or mixer group is answered with a default or an empty
 * string.
 */
#include "game/sound/sound_utils.h"

#include <cmath>

#include "engine/audio/audio_mixer.h"
#include "engine/host/host.h"
#include "game/foundation/setting_asset.h"
#include "game/sound/sound_log.h"
#include "game/sound/tree/tree_assets.h"

namespace TSLibraryVestaSound {

float RuntimeUtils::EvaluateIn(CurveEase ease, float time, float duration) {
    // Also covers a duration of 0, which the lines below would divide by.
    if (time >= duration) return 1;
    constexpr double kQuarter = 1.5707964;
    const float p = time / duration, q = time / (duration * 0.5f);
    switch (ease) {
        case CurveEase::Logarithmic1:
            // The formula itself ends at 1 - 1/1024, so the last 0.01 before the end counts as 1.
            return std::abs(time - duration) < 0.01f ? 1 : float(1 - std::pow(2.0, -10.0 * time / duration));
        case CurveEase::Sine: return (p - 1) * (p - 1) * (p - 1) + 1;
        case CurveEase::Logarithmic2: return float(std::sin(p * kQuarter));
        case CurveEase::Linear: return p;
        // Two parabolas meet in the middle: a quarter of the way gives 0.125, three quarters give
        // 0.875.
        case CurveEase::SCurve: return q < 1 ? 0.5f * q * q : -0.5f * ((q - 1) * (q - 3) - 1);
        case CurveEase::Exponential1: return float(1 - std::cos(p * kQuarter));
        case CurveEase::ReciprocalSine: return p * p * p;
        // The power would give 1/1024 at time 0, so the start is set to exactly 0.
        case CurveEase::Exponential2: return time == 0 ? 0 : float(std::pow(2.0, 10.0 * (p - 1)));
    }
    return 1;
}

SoundSystemLanguage RuntimeUtils::SystemLanguageToSoundSystemLanguage(engine::SystemLanguage language) {
    // Languages are matched by enumerator name, not by number; renaming one on one side only makes
    // it fall back to English.
    const std::string_view name = enumNames(&language).nameOf(int(language));
    if (const auto same = engine::enumNames<SoundSystemLanguage>().valueOf(name); same && !name.empty())
        return SoundSystemLanguage(*same);
    SoundLog::LogError("转化失败,采用默认的音效语言");
    return SoundSystemLanguage::English;
}

SoundSystemLanguage RuntimeUtils::GetNowLanguage() {
    const auto setting = zr::SettingReader::ScriptableObject();
    return SystemLanguageToSoundSystemLanguage(setting ? setting->Language : engine::SystemLanguage::English);
}

std::string SoundFileUtil::Root() {
    const auto setting = SoundGlobalSetting::Instance();
    return setting ? setting->RootPath() : "";
}
Ref<TSSoundResources> SoundFileUtil::LoadTSResourceAsset() { return nullptr; }
Ref<TreeAsset> SoundFileUtil::LoadTreeAsset() { return nullptr; }
Ref<EventListAsset> SoundFileUtil::LoadEventListAsset() { return nullptr; }
Ref<MixerListAsset> SoundFileUtil::LoadMixerListAsset() { return nullptr; }
Ref<engine::AudioMixer> SoundFileUtil::LoadDefaultMixer() { return engine::load<engine::AudioMixer>(SoundMixerPath()); }
std::string SoundFileUtil::LoadDefaultMasterGroup() {
    const auto mixer = LoadDefaultMixer();
    return mixer ? AudioMixerExtension::GetAudioMixerMasterGroup(mixer) : "";
}

void ScriptableObjectExtension::adopt(const std::string& path, std::unique_ptr<engine::Asset> asset) {
    // Audio/Sfx/Click.asset is named Click. Without a slash rfind gives npos, and adding 1 wraps
    // it to 0, the start of the path.
    const size_t from = path.rfind('/') + 1, dot = path.rfind('.');
    asset->setName(path.substr(from, dot != std::string::npos && dot > from ? dot - from : dot));
    // Ownership passes on here, so the name has to be set before.
    engine::resources().add(path, std::move(asset));
}

std::string AudioMixerExtension::GetAudioMixerGroupByName(const Ref<engine::AudioMixer>& mixer, std::string_view name) {
    // The mixer must not be null; only a missing group is answered, with a log line and an empty
    // string.
    if (mixer->has(name)) return std::string(name);
    SoundLog::LogError("未找到", name);
    return "";
}

}
