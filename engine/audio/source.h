#pragma once
#include "engine/audio/mixer.h"
#include "engine/scene/component.h"

namespace engine {

/// Plays one clip at a time.
class AudioSource : public Component {
public:
    Ref<SoundClip> clip() const { return clip_; }
    void setClip(const Ref<SoundClip>& clip);  ///< stops the old one
    void play();                               ///< from the start
    void stop();
    void pause();
    void resume();
    bool isPlaying() const;  ///< false when stopped, ended or paused
    double position() const;
    void setPosition(double seconds);

    float volume() const { return volume_; }
    void setVolume(float volume);  ///< any value is kept; the output is clamped
    float pitch() const { return pitch_; }
    void setPitch(float pitch);  ///< −3 to 3
    bool muted() const { return muted_; }
    void setMuted(bool muted);
    bool looping() const { return looping_; }
    void setLooping(bool looping);  ///< begins again by itself, without a gap
    void setGroup(std::string_view mixerGroup);

    // Where it is heard: 0 everywhere alike, 1 by its distance from the listener
    float spatialBlend = 0, minDistance = 1, maxDistance = 500;
    float spread = 0;  ///< degrees; 180 and more: from all sides
    void refresh();    ///< done by the frame for spatial sources
    static Vec3& listener();

    void fields(Fields& f) override;

protected:
    void onLateFrame() override;
    void onDisable() override;

private:
    VoiceParams params() const;
    Ref<SoundClip> clip_;
    VoiceId voice_ = 0;
    float volume_ = 1, pitch_ = 1;
    int group_ = 0;
    bool muted_ = false, looping_ = false;
};

}
