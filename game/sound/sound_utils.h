#pragma once
#include "game/prelude.h"

namespace engine {
class AudioMixer;
enum class SystemLanguage;
}

namespace TSLibraryVestaSound {

enum class ContainerType;
enum class ExecuteSoundType;
class ContainerTreeElement;
class EventListAsset;
class MixerListAsset;
class TreeAsset;
class TSSoundResources;

/// The shape of a fade. The table of `EvaluateIn`, not the name, says how each one runs.
enum class CurveEase { Logarithmic1, Sine, Logarithmic2, Linear, SCurve, Exponential1, ReciprocalSine, Exponential2 };
ENGINE_ENUM(CurveEase, Logarithmic1, Sine, Logarithmic2, Linear, SCurve, Exponential1, ReciprocalSine, Exponential2)

/// The languages that a voice may have clips for.
enum class SoundSystemLanguage {
    Afrikaans,
    Arabic,
    Basque,
    Belarusian,
    Bulgarian,
    Catalan,
    Chinese,
    Czech,
    Danish,
    Dutch,
    English,
    Estonian,
    Faroese,
    Finnish,
    French,
    German,
    Greek,
    Hebrew,
    Hungarian,
    Icelandic,
    Indonesian,
    Italian,
    Japanese,
    Korean,
    Latvian,
    Lithuanian,
    Norwegian,
    Polish,
    Portuguese,
    Romanian,
    Russian,
    SerboCroatian,
    Slovak,
    Slovenian,
    Spanish,
    Swedish,
    Thai,
    Turkish,
    Ukrainian,
    Vietnamese,
    ChineseSimplified,
    ChineseTraditional,
    Unknown
};
ENGINE_ENUM(SoundSystemLanguage, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish,
            Dutch, English, Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian,
            Italian, Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian,
            SerboCroatian, Slovak, Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified,
            ChineseTraditional, Unknown)

class RuntimeUtils {
public:
    /// How far a fade of `duration` seconds has come after `time` seconds: 0 to 1.
    static float EvaluateIn(CurveEase ease, float time, float duration);
    static int GetSoundLanguageCount() { return int(SoundSystemLanguage::Unknown); }
    static SoundSystemLanguage SystemLanguageToSoundSystemLanguage(engine::SystemLanguage language);
    static SoundSystemLanguage GetNowLanguage();  ///< asked anew each time: the player may change it
};

/// An event that every game has: it stands outside the event tree.
struct DefaultEventData {
    std::string defaultName;  ///< with the ending of its file
    ExecuteSoundType defaultType;
};

/// Where the sound assets lie, and how an author's tool names new ones.
class SoundFileUtil {
public:
    static std::string Root();  ///< as the settings say
    static std::string GetContainerFolder() { return Root() + "TSSound/Containers/"; }
    static std::string GetEventFolder() { return Root() + "TSSound/Events/"; }
    static std::string GetAudioMixerFolder() { return Root() + "TSSound/AudioMixers/"; }
    static std::string SoundMixerPath() { return GetAudioMixerFolder() + "SoundMixer.mixer"; }
    // An author's tool opens its files with these; in the game the assets come from the package, and there is none.
    static Ref<TSSoundResources> LoadTSResourceAsset();
    static Ref<TreeAsset> LoadTreeAsset();
    static Ref<EventListAsset> LoadEventListAsset();
    static Ref<MixerListAsset> LoadMixerListAsset();
    static Ref<engine::AudioMixer> LoadDefaultMixer();
    static std::string LoadDefaultMasterGroup();  ///< "" when there is no default mixer

    static constexpr std::string_view masterGroupName = "Master";
    static constexpr std::string_view AudioMixerGroupNameArray[] = {"BGM", "SFX", "VO"};
    static const std::vector<DefaultEventData>& defaultEventAssetArray();

    /// Path of the asset and name of its element. A number at the end of the name is raised by one, and "0" is added to
    /// a name without one.
    using PathAndName = std::pair<std::string, std::string>;
    static std::string_view GetContainerName(ContainerType type);  ///< when an author gives none; "" for a clip
    static PathAndName GetContainerPath(ContainerType type, std::string_view name);
    static PathAndName GetSoundEventPath(std::string_view name);
    static PathAndName GetMixerPath(std::string_view name);
    /// A new container is heard through the group of its parent, unless it keeps its own.
    static void UpdateAudioMixerByParent(ContainerTreeElement& element, const ContainerTreeElement* parent);
};

/// Something that is set up once, when it is created rather than loaded.
struct INeedInitSerialize {
    virtual ~INeedInitSerialize() = default;
    virtual void Init() = 0;
};

class ScriptableObjectExtension {
public:
    /// A new asset under this path, set up by its own `Init`. Nothing is written to the disk.
    template <class T>
    static Ref<T> CreateInstance(const std::string& path) {
        auto made = std::make_unique<T>();
        const Ref<T> asset(made.get());
        adopt(path, std::move(made));
        asset->Init();
        return asset;
    }
    // Marks for an author's tool, which saves what changed
    static void OnDataChange(const engine::Asset& /*object*/, bool /*isJustTag*/ = false) {}
    static void OnDataChangeAndSave(const engine::Asset& /*object*/) {}

private:
    static void adopt(const std::string& path, std::unique_ptr<engine::Asset> asset);
};

struct StringExtension {
    static bool LowerIsEqual(std::string_view a, std::string_view b) { return engine::lower(a) == engine::lower(b); }
};

/// Mixer groups are known by their names.
class AudioMixerExtension {
public:
    static std::string GetAudioMixerGroupByName(const Ref<engine::AudioMixer>& mixer, std::string_view name);
    static std::string GetAudioMixerMasterGroup(const Ref<engine::AudioMixer>& mixer) {
        return GetAudioMixerGroupByName(mixer, "Master");
    }
};

}
