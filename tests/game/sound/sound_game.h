/*
 * Gives sound tests an engine with an empty tree, event list and mixer list, which they fill by
 * name. Containers and sounds come first, since event() looks up its target when it is called;
 * fire() and advance() then run the real sound manager in simulated time. The queries players(),
 * sources() and clips() read the state of the one TSSoundScript instance. Generated clips are
 * registered as resources, so no audio files are needed.
 */
#pragma once
#include "game/game.h"
#include "game/sound/sound_log.h"
#include "game/sound/sound_manager.h"
#include "game/sound/tree/clip_references.h"
#include "game/sound/tree/tree_assets.h"
#include "game/sound/ts_sound_script.h"
#include "tests/support/test_engine.h"

/// The sound engine with a small tree of its own: containers are added by name below one another, events by their
/// actions.
class SoundGame {
public:
    using Element = std::shared_ptr<TSLibraryVestaSound::ContainerTreeElement>;

    // The engine is built before this body creates any asset. SoundObjectInit comes last, when the
    // resources already have their tree, events and mixers.
    explicit SoundGame(std::string profile = "") : engine(options(std::move(profile))) {
        using namespace TSLibraryVestaSound;
        ScriptableObjectExtension::CreateInstance<SoundGlobalSetting>("SoundGlobalSetting")->rootPath = "Audio/";
        resources = ScriptableObjectExtension::CreateInstance<TSSoundResources>(TSSoundResources::GetResPath());
        resources->InitDefault(ScriptableObjectExtension::CreateInstance<TreeAsset>("Tree"),
                               ScriptableObjectExtension::CreateInstance<EventListAsset>("Events"),
                               ScriptableObjectExtension::CreateInstance<MixerListAsset>("Mixers"));
        SoundEnterScript::SoundObjectInit();
    }

    /// A container of class T below `parent` (none: the root).
    template <class T>
    engine::Ref<T> add(const std::string& name, TSLibraryVestaSound::ContainerType type,
                       const Element& parent = nullptr) {
        const auto asset = TSLibraryVestaSound::ScriptableObjectExtension::CreateInstance<T>(name);
        // The qualified call runs the base version even if T has an Init of its own.
        asset->ContainerBase::Init(type);
        const Element above = parent ? parent : resources->mTreeAsset->RootItem();
        // One level below the parent, with ids that count from 11.
        above->add(
            std::make_shared<TSLibraryVestaSound::ContainerTreeElement>(asset, name, above->depth() + 1, ++ids_, type));
        // The element was hung into the tree alone, so the flat list has to be rebuilt from it.
        resources->mTreeAsset->TreeToList();
        return asset;
    }
    /// A sound that lasts so many seconds.
    template <class T = TSLibraryVestaSound::SoundSfxContainer>
    engine::Ref<T> sound(const std::string& name, float seconds, const Element& parent = nullptr) {
        using enum TSLibraryVestaSound::ContainerType;
        const bool music = std::is_same_v<T, TSLibraryVestaSound::BGMContainer>;
        const auto asset = add<T>(name, music ? BGM : SoundSFX, parent);
        // The path here must equal the one under which the samples are registered below, or the
        // clip would not be found.
        asset->mReferenceAudioClipBox.clipInfoList = {{name, seconds, name + ".wav"}};
        // One channel at 1000 samples a second: 0.5 s gives 500 samples, all of the same value.
        engine::resources().add(name + ".wav", engine::SoundClip::of(std::make_shared<engine::Samples>(
                                                   1000, 1, std::vector<int16_t>(size_t(seconds * 1000), 1000))));
        return asset;
    }
    Element element(const std::string& name) const {
        return resources->mTreeAsset->GetContainerTreeElementByName(name);
    }

    /// An event with one action; more can be added to the answer.
    engine::Ref<TSLibraryVestaSound::SoundEvent> event(const std::string& name,
                                                       TSLibraryVestaSound::ExecuteSoundType action,
                                                       const std::string& container = "", float fade = 0) {
        using namespace TSLibraryVestaSound;
        const auto asset = ScriptableObjectExtension::CreateInstance<SoundEvent>(name);
        // The target is resolved now, so a container added later is not picked up. The fade, in
        // seconds, is set on the action just appended.
        asset->elementList.emplace_back(action, element(container)).mFade = fade;
        // Shares the id counter with the containers, so that no id is given out twice here.
        resources->mEventListAsset->soundEventList.push_back(
            std::make_shared<EventElement>(asset, SoundEventType::SoundEvent, name, 0, ++ids_));
        return asset;
    }

    void fire(const std::string& name) { zr::SoundManager::ExecuteEvent(name); }
    void advance(double seconds) { engine.advance(seconds); }
    size_t players() const { return TSLibraryVestaSound::TSSoundScript::Instance()->Manager().PlayerCount(); }
    /// The sources that sound for an event, the newest first.
    std::vector<engine::Ref<engine::AudioSource>> sources(const std::string& event) const {
        auto all = TSLibraryVestaSound::TSSoundScript::Instance()->GetAudioSourceByEventName(event);
        // Empty entries are dropped, so that at(0) gives a real source, or throws if there is
        // none.
        std::erase(all, nullptr);
        return all;
    }
    /// The names of the clips that an event plays now.
    std::vector<std::string> clips(const std::string& event) const {
        std::vector<std::string> names;
        // Reads the name of the object that carries the source, which bears the name of its clip.
        for (const auto& source : sources(event)) names.push_back(source->object()->name());
        return names;
    }

    // Declared before resources and so destroyed after them: the reference is released while the
    // engine still exists.
    TestEngine engine;
    engine::Ref<TSLibraryVestaSound::TSSoundResources> resources;

private:
    static TestEngine::Options options(std::string profile) {
        TestEngine::Options options;
        options.classes = zr::registerGame;
        options.profile = std::move(profile);
        return options;
    }
    int ids_ = 10;
};
