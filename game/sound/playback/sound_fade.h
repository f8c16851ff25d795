#pragma once
#include "engine/audio/source.h"
#include "game/prelude.h"
#include "game/sound/tree/sound_event.h"

namespace TSLibraryVestaSound {

enum class TSAudioSoundState {
    Default,  ///< not running
    Delay,
    Play,
    FadeEnter,
    Normal,
    FadeOut,
    EndBlank,
    Stop,
    Pause,  ///< this and the following ones are ramps that actions ask for; they lead back to the phase before
    Resume,
    Mute,
    UnMute,
    SetVolume,
    ResetVolume
};

/// The time line of one sound: it waits, starts the clip, fades it in and out, and runs the ramps of pause, mute and
/// volume. Its timer counts from 0 with the delay in it, and follows the clip while that plays.
class TSSoundFade {
public:
    struct Lengths {  ///< seconds
        float delay = 0, fadeEnter = 0, fadeOut = 0, endBlank = 0, clip = 0;
    };
    TSSoundFade(const SubEventDataArg& argument, const Ref<engine::AudioSource>& source, const Lengths& lengths,
                Callback onClipStop);

    void SoundFadeVolume();  ///< starts
    /// Starts the next loop; only the container's own fades count then.
    void RePlay(float volume, float pitch);
    void SetLoopVolume(float volume, float pitch);  ///< the full volume from now on
    void OnUpdate(float step);

    void Pause(const SubEventDataArg& argument);
    void Resume(const SubEventDataArg& argument, float volume);
    void Mute(const SubEventDataArg& argument);
    void UnMute(const SubEventDataArg& argument, float volume);
    void SetVolume(const SubEventDataArg& argument);
    void ResetVolume(const SubEventDataArg& argument);
    void SetPitch(const SubEventDataArg& argument);
    void FadeStop(float fade);

    /// The clip repeats by itself, without the gap of a frame, until this is switched off.
    void SetSeamless(bool seamless);
    bool IsMute() const { return mIsMute; }
    float GetTimer() const { return mTimer; }
    TSAudioSoundState GetState() const { return mState; }

private:
    struct Ramp {
        SubEventDataArg argument;
        float start = 0, end = 0;
        float from = 0, to = 0;                                ///< volumes
        TSAudioSoundState before = TSAudioSoundState::Normal;  ///< what it interrupted
    };
    Ramp ramp(const SubEventDataArg& argument, float from, float to) const;
    float progress(const Ramp& ramp) const;
    bool isOver(const Ramp& ramp) const;
    TSAudioSoundState interrupted() const;
    void VerifyTimer();

    // A phase that ends goes straight on to the next one.
    void stepPlay();
    void stepFadeEnter();
    void stepNormal();
    void stepFadeOut();
    void stepEndBlank();
    void stepStop();
    void stepPause();
    void stepResume();
    void stepMute();
    void stepUnMute();
    void stepVolume();

    Ref<engine::AudioSource> mAudioSource;
    Callback mOnClipStopCallBack;
    SubEventDataArg mSubEventDataArg;  // of the action that started the sound
    Lengths lengths_;
    float mTimer = 0, m_VerifyTimer = 0;
    TSAudioSoundState mState = TSAudioSoundState::Default;
    float mMaxVolume = 1;
    bool mIsMute = false, mIsPause = false, mIsSeamless = false, mIsStopping = false;
    float m_FadeEnterLength = 0, m_FadeOutLength = 0, mSubEventFadeOutDuration = 0, mFadeOutVolume = 0;
    float mPlayTimeNode = 0, mNormalTimeNode = 0, mFadeOutTimeNode = 0, mEndBlankTimeNode = 0, mStopTimeNode = 0;
    Ramp mPause, mResume, mMute, mUnMute, mSetVolume;
};

}
