#pragma once
#include "game/prelude.h"
#include "game/sound/playback/sound_fade.h"
#include "game/sound/tree/clip_references.h"

namespace TSLibraryVestaSound {

class GameSaveCache;

/// Tells that its object is going.
class OnDestroyTrigger : public engine::Component {
public:
    Callback mOnDestroyCallBack;

protected:
    void onDestroy() override {
        if (mOnDestroyCallBack) mOnDestroyCallBack();
    }
};

/// What one container sounds through: a scene object with an audio source, used again and again.
class AudioObject : public std::enable_shared_from_this<AudioObject> {
public:
    AudioObject();
    void SetParent(const Place& parent, bool isForeign);  ///< under a foreign one the sound ends with it
    void ResetTrans();
    bool MakeSureObject() const { return bool(mOwner); }

    void SetAudioObjectInfo(const Container& element, const Ref<TSSoundConfig>& container, Callback onPlayOver,
                            GameSaveCache& cache);
    void SetSubEventFadeInfo(const SubEventDataArg& argument) { mSubEventDataArg = argument; }
    void Play();
    void OnUpdate(float step);

    void Pause(const SubEventDataArg& argument);
    void Resume(const SubEventDataArg& argument, float volume);
    void Mute(const SubEventDataArg& argument);
    void UnMute(const SubEventDataArg& argument, float volume);
    void SetVolume(const SubEventDataArg& argument);
    void ResetVolume(const SubEventDataArg& argument);
    void SetPitch(const SubEventDataArg& argument);
    void ResetPitch(const SubEventDataArg& argument) { SetPitch(argument); }  ///< `setData` is the container's own one
    void FadeStop(float fade);
    void BreakLoop();  ///< plays to the end of the clip

    float GetAudioPlayLengthRemain() const;  ///< seconds since the clip began; below 0 before that
    Source GetAudioSource() const { return mAudioSource; }
    bool IsMute() const { return mTSSoundFade && mTSSoundFade->IsMute(); }
    const TSSoundFade* Fade() const { return mTSSoundFade.get(); }

private:
    bool isRunning() const { return mTSSoundFade && mAudioSource; }
    void PlayFade();
    void onClipStop();
    void ReleaseAudioObject();

    Place mOwner;
    Source mAudioSource;
    Ref<OnDestroyTrigger> mOnDestroyTrigger;
    Callback mAudioObjectPlayOver;
    Ref<TSSoundConfig> mSoundContainer;
    Container mElement;
    GameSaveCache* mGameSaveCache = nullptr;
    std::unique_ptr<TSSoundFade> mTSSoundFade;
    SubEventDataArg mSubEventDataArg;
    bool mIsStop = false;  ///< no further loop
    int mLoopsCount = 0;
};

/// Keeps the audio objects; makes a new one only when none is free.
class PoolManager {
public:
    std::shared_ptr<AudioObject> Spawn();
    void UnSpawn(const std::shared_ptr<AudioObject>& object);
    void ReleaseAllInActiveAudioClips() {}  ///< the packaged resources free their clips themselves

private:
    std::vector<std::shared_ptr<AudioObject>> mInactiveList, mActiveList;
};

}
