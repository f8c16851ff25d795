/*
 * Sounds one container through a reusable scene object. The caller takes an object from the pool,
 * gives it the container, the end callback and the fade argument, and then calls Play, which
 * builds the fade that OnUpdate drives. When the fade reports the end of a pass, onClipStop either
 * replays or releases. Releasing clears the object, calls the end callback and hands the object
 * back to the driver. A set mElement marks the object as in use, and mIsStop forbids a further
 * pass.
 */
#include "game/sound/playback/audio_object.h"

#include "game/sound/playback/setting_caches.h"
#include "game/sound/sound_log.h"
#include "game/sound/sound_manager.h"
#include "game/sound/ts_sound_script.h"

namespace TSLibraryVestaSound {

namespace {
ICanGetClipInfo* clipInfo(const Ref<TSSoundConfig>& container) {
    auto* info = dynamic_cast<ICanGetClipInfo*>(container.get());
    if (!info) SoundLog::LogError("mSoundContainer 类型不能转换为 ICanGetClipInfo!");
    return info;
}
}

AudioObject::AudioObject() {
    mOwner = engine::create("AudioObject");
    mAudioSource = mOwner->add<engine::AudioSource>();
    mOnDestroyTrigger = mOwner->add<OnDestroyTrigger>();
}

void AudioObject::SetParent(const Place& parent, bool isForeign) {
    mOwner->setParent(parent, false);
    // The hook of the last use goes first, so an object reused under the driver no longer reacts
    // to a foreign parent.
    mOnDestroyTrigger->mOnDestroyCallBack = nullptr;
    if (!isForeign) return;
    // Held weakly, because the trigger that stores this callback is itself held by the audio
    // object.
    mOnDestroyTrigger->mOnDestroyCallBack = [self = weak_from_this()] {
        if (const auto object = self.lock()) object->ReleaseAudioObject();
    };
}
void AudioObject::ResetTrans() { mOwner->setLocalPosition({}); }

void AudioObject::SetAudioObjectInfo(const Container& element, const Ref<TSSoundConfig>& container, Callback onPlayOver,
                                     GameSaveCache& cache) {
    mAudioObjectPlayOver = std::move(onPlayOver);
    mSoundContainer = container;
    mElement = element;
    mGameSaveCache = &cache;
    // A container that gives no clip info is logged and goes on with an empty name and no clip.
    const ICanGetClipInfo* info = clipInfo(container);
    mOwner->setName(info ? info->GetClipName() : "");

    engine::AudioSource& source = *mAudioSource;
    source.setClip(info ? info->GetClip(mAudioSource) : nullptr);
    source.setVolume(cache.GetVolume(element.get()));
    source.setPitch(cache.GetPitch(element.get()));
    source.spatialBlend = container->GetIs3DSound() ? 1 : 0;
    source.minDistance = container->GetMinDistance();
    source.maxDistance = container->GetMaxDistance();
    source.spread = container->GetSpread();
    source.setGroup(container->GetMixerGroup());
}

void AudioObject::Play() {
    mIsStop = false;
    PlayFade();
}
void AudioObject::PlayFade() {
    ICanGetClipInfo* info = clipInfo(mSoundContainer);
    const TSSoundFade::Lengths lengths{mSoundContainer->ContainerDelay(), mSoundContainer->GetFadeEnter(),
                                       mSoundContainer->GetFadeOut(), mSoundContainer->GetEndBlankLength(),
                                       info ? info->GetClipLength() : 0};
    // The fade belongs to this object and gets a bare this; its lengths are read now, so later
    // changes to the container wait for the next Play.
    mTSSoundFade = std::make_unique<TSSoundFade>(mSubEventDataArg, mAudioSource, lengths, [this] { onClipStop(); });
    // A loop with nothing between its passes must not lose the frame that a new start takes.
    const LoopModeBox& loop = mSoundContainer->mLoopModeBox;
    // One length above 0 is enough to rule this out, for example an end blank of 0.1.
    mTSSoundFade->SetSeamless(mAudioSource->clip() && loop.mIsLoop && loop.mLoopsType == LoopsType::Inifinite &&
                              lengths.delay <= 0 && lengths.fadeEnter <= 0 && lengths.fadeOut <= 0 &&
                              lengths.endBlank <= 0);
    mTSSoundFade->SoundFadeVolume();
}

void AudioObject::OnUpdate(float step) {
    // The end of the clip can release the object within this call, and the end callback may drop
    // the caller's reference; this one lasts until the fade has returned.
    const auto alive = shared_from_this();
    if (mTSSoundFade) mTSSoundFade->OnUpdate(step);
}

void AudioObject::Pause(const SubEventDataArg& argument) {
    if (isRunning()) mTSSoundFade->Pause(argument);
}
void AudioObject::Resume(const SubEventDataArg& argument, float volume) {
    if (isRunning()) mTSSoundFade->Resume(argument, volume);
}
void AudioObject::Mute(const SubEventDataArg& argument) {
    if (isRunning()) mTSSoundFade->Mute(argument);
}
void AudioObject::UnMute(const SubEventDataArg& argument, float volume) {
    if (isRunning()) mTSSoundFade->UnMute(argument, volume);
}
void AudioObject::SetVolume(const SubEventDataArg& argument) {
    if (isRunning()) mTSSoundFade->SetVolume(argument);
}
void AudioObject::ResetVolume(const SubEventDataArg& argument) {
    if (isRunning()) mTSSoundFade->ResetVolume(argument);
}
void AudioObject::SetPitch(const SubEventDataArg& argument) {
    if (isRunning()) mTSSoundFade->SetPitch(argument);
}
void AudioObject::FadeStop(float fade) {
    // Set before the fade is told, so that an end reported from there releases the object instead
    // of replaying it.
    mIsStop = true;
    if (isRunning()) mTSSoundFade->FadeStop(fade);
}
void AudioObject::BreakLoop() {
    mIsStop = true;
    if (isRunning()) mTSSoundFade->SetSeamless(false);
}

float AudioObject::GetAudioPlayLengthRemain() const {
    // With a delay of 0.5, a timer at 0.2 gives -0.3 and a timer at 2 gives 1.5.
    return mTSSoundFade && mSoundContainer ? mTSSoundFade->GetTimer() - mSoundContainer->ContainerDelay() : 0;
}

void AudioObject::onClipStop() {
    if (mIsStop || !mAudioSource || !mSoundContainer || !mSoundContainer->GetIsLoop(mLoopsCount))
        return ReleaseAudioObject();
    // Volume and pitch are fetched anew for each replay; a temporary pitch from the cache wins
    // over the element's own.
    const std::optional<float> pitch = mGameSaveCache->GetVaryPitchTemporary(*mElement);
    mTSSoundFade->RePlay(mGameSaveCache->GetVolume(mElement.get()), pitch ? *pitch : mElement->GetPitch());
}

void AudioObject::ReleaseAudioObject() {
    if (!mElement) return;  // the end of a foreign parent may come on top of that of the clip
    mElement = nullptr;
    if (mAudioSource) {
        mOwner->setName("AudioObject");
        mTSSoundFade->SetSeamless(false);
        // Music is unloaded through its source, so this has to come before the clip is taken away.
        if (engine::as<BGMContainer>(mSoundContainer)) SoundManager::UnLoadAsset(mAudioSource);
        mAudioSource->setClip(nullptr);
        mAudioSource->setMuted(false);
    }
    mSoundContainer = nullptr;
    mIsStop = false;
    mLoopsCount = 0;
    // Moved out before the call, so it runs once and the object holds no callback when it returns
    // to the pool.
    if (const auto over = std::exchange(mAudioObjectPlayOver, nullptr)) over();
    if (const auto driver = TSSoundScript::Instance(); driver && MakeSureObject())
        driver->UnSpawnAudioObject(shared_from_this());
}

std::shared_ptr<AudioObject> PoolManager::Spawn() {
    std::shared_ptr<AudioObject> object;
    while (!object && !mInactiveList.empty()) {
        // Objects whose scene object is gone are dropped on the way: with a live A and a dead B at
        // the back, B is popped, then A is returned.
        if (mInactiveList.back()->MakeSureObject()) object = mInactiveList.back();
        mInactiveList.pop_back();
    }
    if (!object) object = std::make_shared<AudioObject>();
    object->ResetTrans();
    mActiveList.push_back(object);
    return object;
}

void PoolManager::UnSpawn(const std::shared_ptr<AudioObject>& object) {
    // Only an active object moves over, so returning it twice cannot list it as free twice.
    if (std::erase(mActiveList, object)) mInactiveList.push_back(object);
}

}
