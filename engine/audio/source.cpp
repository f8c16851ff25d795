/*
 * Drives at most one mixer voice from a component's sound settings. Playing starts a voice with
 * the parameters computed from the fields; most setters store their value and then send the full
 * set again. A voice number of 0 means there is none, and stopping returns to it. Spatial sources
 * send their parameters in every late frame, since distance depends on positions that may change
 * without a setter.
 */
#include "engine/audio/source.h"

#include "engine/core/static.h"

namespace engine {

Vec3& AudioSource::listener() {
    static Static<Vec3> place;
    return *place;
}

void AudioSource::fields(Fields& f) {
    Component::fields(f);
    f("clip", clip_)("volume", volume_)("pitch", pitch_)("mute", muted_)("loop", looping_);
    f("spatialBlend", spatialBlend)("minDistance", minDistance)("maxDistance", maxDistance)("spread", spread);
}

VoiceParams AudioSource::params() const {
    VoiceParams params{.volume = std::clamp(volume_, 0.f, 1.f),
                       .pitch = std::clamp(pitch_, -3.f, 3.f),
                       .muted = muted_,
                       .loop = looping_,
                       .group = group_};
    if (spatialBlend > 0) {
        const Vec3 away = object()->position() - listener();
        // The floor of 0.001 keeps the division below valid when both distances are equal or
        // swapped.
        const float distance = away.length(), range = std::max(maxDistance - minDistance, 0.001f);
        // With distances 1 and 500, a source 250.5 away gives 0.5; a blend of 1 then halves the
        // volume, a blend of 0.5 leaves 0.75 of it.
        const float heard = 1 - std::clamp((distance - minDistance) / range, 0.f, 1.f);
        params.volume *= lerp(1.f, heard, spatialBlend);
        if (distance > 0.001f) params.pan = away.x / distance * std::clamp(1 - spread / 180, 0.f, 1.f) * spatialBlend;
    }
    return params;
}

void AudioSource::refresh() {
    if (voice_) mixer().set(voice_, params());
}
void AudioSource::onLateFrame() {
    if (spatialBlend > 0) refresh();
}
void AudioSource::onDisable() { stop(); }

void AudioSource::setClip(const Ref<SoundClip>& clip) {
    if (clip_ == clip) return;
    stop();
    clip_ = clip;
}

void AudioSource::play() {
    stop();
    if (clip_ && isActiveAndEnabled()) voice_ = mixer().play(clip_->samples(), params());
}
void AudioSource::stop() {
    // The number is zeroed before the mixer is called, so a second stop does nothing.
    if (voice_) mixer().stop(std::exchange(voice_, 0));
}
void AudioSource::pause() { mixer().pause(voice_); }
void AudioSource::resume() { mixer().resume(voice_); }
bool AudioSource::isPlaying() const { return voice_ && mixer().isPlaying(voice_); }
double AudioSource::position() const { return voice_ ? mixer().position(voice_) : 0; }
void AudioSource::setPosition(double seconds) { mixer().setPosition(voice_, seconds); }

void AudioSource::setVolume(float volume) {
    volume_ = volume;
    refresh();
}
void AudioSource::setPitch(float pitch) {
    pitch_ = pitch;
    refresh();
}
void AudioSource::setMuted(bool muted) {
    muted_ = muted;
    refresh();
}
void AudioSource::setLooping(bool looping) {
    looping_ = looping;
    refresh();
}
void AudioSource::setGroup(std::string_view mixerGroup) {
    group_ = mixer().group(mixerGroup);
    refresh();
}

}
