/*
 * Drives one audio source along a time line of phases: wait, start, fade in, play on, fade out,
 * stop, then a callback. OnUpdate runs the step of the current state and only then adds the
 * frame's time; a step whose end time is reached sets the next state and runs it in the same
 * frame. Pause, mute and volume requests put a ramp in place of the phase and remember where to go
 * back. SoundFadeVolume or RePlay has to come first, since nothing runs in the Default state.
 */
#include "game/sound/playback/sound_fade.h"

#include <cmath>

namespace TSLibraryVestaSound {

using State = TSAudioSoundState;

namespace {
constexpr float m_VerifyTime = 5;  // seconds between two looks at where the clip really is
}

// The source must exist and already carry its full volume, which becomes the level the fades aim
// for. A source at 0 counts as muted from the start.
TSSoundFade::TSSoundFade(const SubEventDataArg& argument, const Ref<engine::AudioSource>& source,
                         const Lengths& lengths, Callback onClipStop)
    : mAudioSource(source),
      mOnClipStopCallBack(std::move(onClipStop)),
      mSubEventDataArg(argument),
      lengths_(lengths),
      mMaxVolume(source->volume()),
      mIsMute(source->volume() <= 0) {}

void TSSoundFade::SoundFadeVolume() {
    mTimer = 0;
    mState = State::Delay;
    mPlayTimeNode = lengths_.delay;
}

// The pitch applies at once, but the volume is heard only when a later step reads mMaxVolume.
void TSSoundFade::SetLoopVolume(float volume, float pitch) {
    mMaxVolume = volume;
    mAudioSource->setPitch(pitch);
}
void TSSoundFade::RePlay(float volume, float pitch) {
    SetLoopVolume(volume, pitch);
    mSubEventDataArg.timeLength = 0;
    mEndBlankTimeNode = lengths_.delay + lengths_.clip;
    mStopTimeNode = mEndBlankTimeNode + lengths_.endBlank;
    SoundFadeVolume();
}

void TSSoundFade::SetSeamless(bool seamless) {
    mIsSeamless = seamless;
    if (mAudioSource) mAudioSource->setLooping(seamless);
}

/// Frames and clip drift apart: the timer goes where the clip is.
void TSSoundFade::VerifyTimer() {
    // During a stop the timer runs on frame time alone, so the fade set by FadeStop is not
    // shifted.
    if (mIsStopping || !mAudioSource->isPlaying()) return;
    float played = float(mAudioSource->position()) + lengths_.delay;
    // A clip that repeats by itself may be a little before or behind this time line at the turn.
    if (mIsSeamless && lengths_.clip > 0) played -= std::round((played - mTimer) / lengths_.clip) * lengths_.clip;
    // With a seamless clip of 10 seconds, no delay and the timer at 10.05, a position of 0.02
    // becomes 10.02, so the end of the loop is still noticed.
    mTimer = played;
}

void TSSoundFade::OnUpdate(float step) {
    // A completed pause halts the timer too, until Resume or FadeStop lifts it.
    if (mIsPause || mState == State::Default) return;
    if (!mAudioSource) return stepStop();
    switch (mState) {
        case State::Delay:
            if (mTimer >= mPlayTimeNode) stepPlay();
            break;
        case State::FadeEnter: stepFadeEnter(); break;
        case State::Normal: stepNormal(); break;
        case State::FadeOut: stepFadeOut(); break;
        case State::EndBlank: stepEndBlank(); break;
        case State::Pause: stepPause(); break;
        case State::Resume: stepResume(); break;
        case State::Mute: stepMute(); break;
        case State::UnMute: stepUnMute(); break;
        case State::SetVolume:
        case State::ResetVolume: stepVolume(); break;
        case State::Play:
        case State::Stop:
        case State::Default: break;  // these last no frame
    }
    mTimer += step;
    m_VerifyTimer += step;
    if (m_VerifyTimer >= m_VerifyTime && mAudioSource) {
        m_VerifyTimer = 0;
        VerifyTimer();
    }
}

void TSSoundFade::stepPlay() {
    // A seamless clip is already running when its next loop begins; starting it again would break
    // the sound at the turn.
    if (!mIsSeamless || !mAudioSource->isPlaying()) mAudioSource->play();
    mState = State::FadeEnter;
    VerifyTimer();
    // The longer fade counts, but no more than the clip: 2 seconds from the action and 0.5 from
    // the container on a clip of 1.5 give 1.5.
    m_FadeEnterLength = std::min(std::max(mSubEventDataArg.timeLength, lengths_.fadeEnter), lengths_.clip);
    mNormalTimeNode = mTimer + m_FadeEnterLength;
    mAudioSource->setVolume(m_FadeEnterLength > 0 ? 0 : mMaxVolume);
    stepFadeEnter();
}

void TSSoundFade::stepFadeEnter() {
    const float playFade = mSubEventDataArg.timeLength;
    if (mTimer < mNormalTimeNode) {
        const float time = mTimer - lengths_.delay;
        // With a linear action fade of 2 seconds and a container fade of 4, one second in gives
        // 0.5 * 0.25, an eighth of the full volume.
        const float ofPlay = playFade > 0 ? RuntimeUtils::EvaluateIn(mSubEventDataArg.ease, time, playFade) : 1;
        const float ofBoth = RuntimeUtils::EvaluateIn(CurveEase::Linear, time, std::max(playFade, lengths_.fadeEnter));
        return mAudioSource->setVolume(ofPlay * ofBoth * mMaxVolume);
    }
    mState = State::Normal;
    VerifyTimer();
    m_FadeOutLength = std::min(std::max(lengths_.fadeOut, playFade), lengths_.clip);
    // With a delay of 1, a clip of 10 and a fade-out length of 2, the fade-out begins at 1 + 8 =
    // 9.
    mFadeOutTimeNode = lengths_.delay + std::max(lengths_.clip - m_FadeOutLength, 0.f);
    mAudioSource->setVolume(mMaxVolume);
    stepNormal();
}

void TSSoundFade::stepNormal() {
    if (mTimer < mFadeOutTimeNode) return;
    mState = State::FadeOut;
    VerifyTimer();
    mEndBlankTimeNode = mFadeOutTimeNode + m_FadeOutLength;
    // The fade starts from the volume heard now, which a ramp may have changed. It is stored
    // because the source's own volume sinks with each step.
    mFadeOutVolume = mAudioSource->volume();
    stepFadeOut();
}

void TSSoundFade::stepFadeOut() {
    if (mTimer >= mEndBlankTimeNode || mAudioSource->volume() <= 0) {
        mState = State::EndBlank;
        VerifyTimer();
        mStopTimeNode = mFadeOutTimeNode + m_FadeOutLength;
        return stepEndBlank();
    }
    const float time = mTimer - mFadeOutTimeNode;
    // A fade of length 0 takes no part. One second into linear fades of 2 and 4 leaves 0.5 * 0.75
    // = 0.375 of the starting volume.
    auto left = [&](float fade) {
        return fade > 0 ? 1 - RuntimeUtils::EvaluateIn(mSubEventDataArg.ease, time, fade) : 1;
    };
    mAudioSource->setVolume(left(lengths_.fadeOut) * left(mSubEventFadeOutDuration) * mFadeOutVolume);
}

void TSSoundFade::stepEndBlank() {
    if (mTimer >= mStopTimeNode) stepStop();
}

void TSSoundFade::stepStop() {
    // A seamless clip plays on into its next loop; only the callback learns of the end.
    if (mAudioSource && !mIsSeamless) mAudioSource->stop();
    // Set before the callback: if that starts the next loop with RePlay, a later assignment would
    // wipe out the new Delay state.
    mState = State::Default;
    mOnClipStopCallBack();
}

TSSoundFade::Ramp TSSoundFade::ramp(const SubEventDataArg& argument, float from, float to) const {
    return {argument, mTimer, mTimer + argument.timeLength, from, to, mState};
}
// A ramp of length 0 gives 1 at once, because EvaluateIn tests for the end before it divides.
float TSSoundFade::progress(const Ramp& ramp) const {
    return RuntimeUtils::EvaluateIn(ramp.argument.ease, mTimer - ramp.start, ramp.argument.timeLength);
}
bool TSSoundFade::isOver(const Ramp& ramp) const { return mTimer >= ramp.end; }

/// The phase to go on with after a ramp that begins now and replaces the running one.
State TSSoundFade::interrupted() const {
    // An unmute halfway through a mute goes back to the phase below the mute. Going back to Mute
    // would finish that ramp and silence the source again.
    switch (mState) {
        case State::Resume: return mPause.before;
        case State::Mute: return mMute.before;
        case State::UnMute: return mUnMute.before;
        case State::SetVolume:
        case State::ResetVolume: return mSetVolume.before;
        default: return mState;
    }
}

void TSSoundFade::Pause(const SubEventDataArg& argument) {
    if (mIsPause || mState == State::Pause) return;
    const Ramp earlier = mPause;
    mPause = ramp(argument, mAudioSource->volume(), 0);
    if (mState == State::Resume) {  // the earlier pause is not made up for yet
        // A sound paused in Normal at 10 and paused again during its resume keeps Normal and 10;
        // otherwise it would later return to the Resume ramp.
        mPause.before = earlier.before;
        mTimer = mPause.start = earlier.start;
        mPause.end = mPause.start + argument.timeLength;
    }
    mState = State::Pause;
    if (argument.timeLength <= 0) stepPause();  // at once: a resume in the same frame must find it paused
}
void TSSoundFade::stepPause() {
    const float volume = mPause.from * (1 - progress(mPause));
    mAudioSource->setVolume(volume);
    if (!isOver(mPause) && volume > 0) return;
    mIsPause = true;
    mAudioSource->pause();
}

void TSSoundFade::Resume(const SubEventDataArg& argument, float volume) {
    if (!mIsPause) return;  // also while the pause still fades
    mIsPause = false;
    // The way back stays in mPause, which must therefore remain intact until this ramp ends.
    mResume = ramp(argument, 0, volume);
    mState = State::Resume;
    mAudioSource->resume();
}
void TSSoundFade::stepResume() {
    const float volume = mResume.to * progress(mResume);
    mAudioSource->setVolume(volume);
    if (!isOver(mResume) && volume < mResume.to) return;
    mState = mPause.before;
    mTimer = mPause.start;  // both ramps do not count
}

void TSSoundFade::Mute(const SubEventDataArg& argument) {
    if (mIsMute) return;
    mIsMute = true;
    if (mIsPause) return mAudioSource->setMuted(true);  // no ramp runs now, and none would after the resume
    // A mute that cuts off an unmute must not return to it, or the sound would rise again.
    const State before = mState == State::UnMute ? mUnMute.before : mState;
    mMute = ramp(argument, mAudioSource->volume(), 0);
    mMute.before = before;
    mState = State::Mute;
}
void TSSoundFade::stepMute() {
    const float volume = mMute.from * (1 - progress(mMute));
    mAudioSource->setVolume(volume);
    if (!isOver(mMute) && volume > 0) return;
    mState = mMute.before;
    // The phase that goes on may write volumes again, as a fade-in does; the source's own switch
    // keeps it silent then.
    mAudioSource->setMuted(true);
}

void TSSoundFade::UnMute(const SubEventDataArg& argument, float volume) {
    if (!mIsMute) return;
    mIsMute = false;
    const State before = interrupted();
    mUnMute = ramp(argument, 0, volume);
    mUnMute.before = before;
    mState = State::UnMute;
    mAudioSource->setMuted(false);
}
void TSSoundFade::stepUnMute() {
    const float volume = mUnMute.to * progress(mUnMute);
    mAudioSource->setVolume(volume);
    if (!isOver(mUnMute) && volume < mUnMute.to) return;
    mState = mUnMute.before;
    // The target becomes the full volume, so a fade-in that goes on afterwards aims for it too.
    mAudioSource->setVolume(mMaxVolume = mUnMute.to);
}

void TSSoundFade::SetVolume(const SubEventDataArg& argument) {
    if (mState == State::SetVolume && !mIsMute) mAudioSource->setVolume(mSetVolume.to);  // the running one is over
    // Read before mSetVolume is replaced, since a running volume ramp keeps its way back there.
    const State before = interrupted();
    mSetVolume = ramp(argument, mAudioSource->volume(), argument.setData);
    mSetVolume.before = before;
    mState = State::SetVolume;
}
void TSSoundFade::ResetVolume(const SubEventDataArg& argument) {
    const State before = interrupted();
    mSetVolume = ramp(argument, mAudioSource->volume(), argument.setData);
    mSetVolume.before = before;
    mState = State::ResetVolume;
}
void TSSoundFade::stepVolume() {
    const Ramp& r = mSetVolume;
    float volume = r.from + (r.to - r.from) * progress(r);
    const bool there = r.to > r.from ? volume >= r.to : volume <= r.to;
    // Decided before mState changes below. While muted, a set volume only updates mMaxVolume at
    // its end, whereas a reset also writes to the source.
    const bool audible = mState == State::ResetVolume || !mIsMute;
    if (isOver(r) || there) {
        mMaxVolume = volume = r.to;
        mState = r.before;
    }
    if (audible) mAudioSource->setVolume(volume);
}

void TSSoundFade::SetPitch(const SubEventDataArg& argument) {
    mAudioSource->setPitch(argument.setData);
    const float rest = lengths_.clip - mTimer;
    if (argument.setData != 0 && rest > 0) mStopTimeNode += rest / std::abs(argument.setData) - rest;
}

void TSSoundFade::FadeStop(float fade) {
    // Without this the clip would go on repeating and stepStop would leave it running.
    SetSeamless(false);
    mIsStopping = true;
    mIsPause = false;
    m_FadeOutLength = mSubEventFadeOutDuration = fade;
    mFadeOutTimeNode = mTimer;
    mEndBlankTimeNode = std::min(lengths_.delay + lengths_.clip + lengths_.endBlank, mTimer + fade);
    lengths_.endBlank = 0;
    mFadeOutVolume = mAudioSource->volume();
    // Takes the place of any phase or ramp, with no way back to it.
    mState = State::FadeOut;
}

}
