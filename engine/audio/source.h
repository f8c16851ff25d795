#pragma once
#include "engine/audio/mixer.h"
#include "engine/scene/component.h"

namespace engine {

/// Plays one clip at a time. Whoever wants a loop plays it again.
class AudioSource : public Component {
public:
    Ref<SoundClip> clip() const { return clip_; }
    void setClip(const Ref<SoundClip>& clip);  ///< stops the old one
    void play();                               ///< from the start
    void stop();
    void pause();
    void resume();
    bool isPlaying() const;
    double position() const;
    void setPosition(double seconds);

    float volume() const { return volume_; }
    void setVolume(float volume);  ///< any value is kept; the output is clamped
    float pitch() const { return pitch_; }
    void setPitch(float pitch);
    bool muted() const { return muted_; }
    void setMuted(bool muted);
    void setGroup(std::string_view mixerGroup);

    // Where it is heard: 0 everywhere alike, 1 by its distance from the listener
    float spatialBlend = 0, minDistance = 1, maxDistance = 500, spread = 0;
    static Vec3 listener;
    void refresh();  ///< done by the frame for spatial sources

protected:
    void onDisable() override;
    void onDestroy() override;

private:
    VoiceParams params() const;
    Ref<SoundClip> clip_;
    VoiceId voice_ = 0;
    float volume_ = 1, pitch_ = 1;
    int group_ = 0;
    bool muted_ = false;
};

}
