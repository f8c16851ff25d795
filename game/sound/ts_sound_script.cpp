/*
 * Creates the sound driver and hands its calls to the container manager, the audio pool or the
 * delayed tasks. SoundObjectInit has to come first: Initialize publishes the instance and builds
 * these three parts, which the other methods use without a null check.
 */
#include "game/sound/ts_sound_script.h"

#include "game/sound/sound_manager.h"

namespace TSLibraryVestaSound {

namespace {
engine::Static<Ref<TSSoundScript>> mInstance;
}

Ref<TSSoundScript> TSSoundScript::Instance() { return *mInstance; }

void TSSoundScript::Initialize() {
    *mInstance = this;
    mPoolManager = std::make_unique<PoolManager>();
    m_CacheDelayTaskSystem = std::make_unique<CacheDelayTaskSystem>();
    mContainerManager = std::make_unique<PlayContainerManager>();
    engine::keep(object());
}

void TSSoundScript::OnUpdate(float step) {
    // Containers move before delayed actions, so the manager's update reaches whatever such an
    // action starts in the next frame.
    mContainerManager->OnUpdate(step);
    m_CacheDelayTaskSystem->OnUpdate(step);
}

void TSSoundScript::ExecuteSoundEvent(const Ref<SoundEvent>& event, const Place& parent) {
    mContainerManager->ExecuteSoundEvent(event, parent);
}
void TSSoundScript::PlayContainer(const std::string& eventName, const Container& element) {
    // The manager takes sub-events, so a bare container is wrapped as a Play action.
    mContainerManager->PlayContainer(eventName, SubSoundEvent(ExecuteSoundType::Play, element));
}
std::vector<Source> TSSoundScript::GetAudioSourceByEventName(std::string_view eventName) const {
    return mContainerManager->GetAudioSourceByEventName(eventName);
}

std::shared_ptr<AudioObject> TSSoundScript::SpawnAudioObject(const Place& parent, bool isForeign) {
    const auto audio = mPoolManager->Spawn();
    audio->SetParent(parent, isForeign);
    return audio;
}
Task TSSoundScript::AddDelayTime(int containerId, engine::Seconds seconds, Callback callback) {
    return m_CacheDelayTaskSystem->AddDelayTask(containerId, seconds, std::move(callback));
}

void SoundEnterScript::SoundObjectInit() { engine::create("TSAudio")->add<TSSoundScript>()->Initialize(); }

void TSPointAudioScript::onAwake() {
    // An empty name fires nothing; otherwise the own object is passed as the parent of the sounds.
    if (!soundEventName.empty()) SoundManager::ExecuteEvent(soundEventName, object());
}

}
