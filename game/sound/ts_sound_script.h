#pragma once
#include "game/prelude.h"
#include "game/sound/playback/play_container_manager.h"

namespace TSLibraryVestaSound {

/// The driver of the sound engine, on the object "TSAudio" for the whole run: it moves all sounds and delayed actions
/// on in every frame. The game fires events through `SoundManager` instead.
class TSSoundScript : public engine::Component {
public:
    static Ref<TSSoundScript> Instance();  ///< none before the start-up hook has run
    void Initialize();
    void OnUpdate(float step);

    void ExecuteSoundEvent(const Ref<SoundEvent>& event, const Place& parent);
    void PlayContainer(const std::string& eventName, const Container& element);
    void StopSound(const Ref<SoundEvent>&) {}  ///< nothing, on purpose: what stops a sound is another event
    void StopAllSound() { mContainerManager->StopAll(); }
    std::vector<Source> GetAudioSourceByEventName(std::string_view eventName) const;
    bool IsBGMMute() const { return mContainerManager->IsBGMMute(); }
    bool IsOtherMute() const { return mContainerManager->IsOtherMute(); }
    const PlayContainerManager& Manager() const { return *mContainerManager; }

    // For the players
    std::shared_ptr<AudioObject> SpawnAudioObject(const Place& parent, bool isForeign);
    void UnSpawnAudioObject(const std::shared_ptr<AudioObject>& object) { mPoolManager->UnSpawn(object); }
    void ReleaseAllInActiveAudioClips() { mPoolManager->ReleaseAllInActiveAudioClips(); }
    Task AddDelayTime(int containerId, engine::Seconds seconds, Callback callback);
    void RemoveDelayTime(const Task& task) { m_CacheDelayTaskSystem->RemoveDelayTime(task); }
    void RemoveDelayTime(const ContainerTreeElement& element) { m_CacheDelayTaskSystem->RemoveDelayTime(element); }
    void RemoveAllDelayTime() { m_CacheDelayTaskSystem->RemoveAllDelayTime(); }

protected:
    void onFrame() override { OnUpdate(engine::clock().delta); }

private:
    std::unique_ptr<PoolManager> mPoolManager;
    std::unique_ptr<CacheDelayTaskSystem> m_CacheDelayTaskSystem;
    std::unique_ptr<PlayContainerManager> mContainerManager;
};

/// Carries the start-up hook that makes the driver.
class SoundEnterScript : public engine::Component {
public:
    static void SoundObjectInit();  ///< before the first scene
};

/// Fires one event when its object awakes; the sounds hang under that object and end with it.
class TSPointAudioScript : public engine::Component {
public:
    std::string soundEventName;
    Ref<SoundEvent> soundEvent;
    FIELDS_OF(engine::Component, soundEventName, soundEvent)

protected:
    void onAwake() override;
};

}
