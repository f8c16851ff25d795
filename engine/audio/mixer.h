#pragma once
#include <array>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/audio/clip.h"

namespace engine {

using VoiceId = int;

struct VoiceParams {
    float volume = 1;
    float pitch = 1;  ///< −3 to 3; 0 stands still, negative runs backwards from the end
    float pan = 0;    ///< −1 left to 1 right
    bool muted = false;
    bool loop = false;  ///< starts again without a gap
    int group = 0;
};

/// Mixes all voices into one stereo stream that never clips, however many there are. The sound card asks for it from
/// its own thread; without one every frame moves the time line on.
class Mixer {
public:
    static constexpr int kRate = 44100;

    Mixer();

    /// For the sound card's callback: `frames` pairs of left and right.
    void render(float* stereo, int frames);
    /// The same time line without samples.
    void advance(double seconds);
    /// A sound card calls `render` from now on, or no longer: frames then leave the time line to it.
    void setDevice(bool attached) { device_ = attached; }
    void frame(double seconds) {
        if (!device_) advance(seconds);
    }

    VoiceId play(std::shared_ptr<const Samples> samples, const VoiceParams& params, double from = 0);
    void stop(VoiceId voice);
    void pause(VoiceId voice);
    void resume(VoiceId voice);
    bool isPlaying(VoiceId voice) const;  ///< false when stopped, ended or paused
    double position(VoiceId voice) const;
    void setPosition(VoiceId voice, double seconds);
    void set(VoiceId voice, const VoiceParams& params);
    int count() const;            ///< voices that play or pause
    void setPaused(bool paused);  ///< all of them stand still

    /// Groups route and scale: "Master" → "BGM", "SFX", "VO". An unknown name is the master.
    int addGroup(std::string name, int parent = 0);
    int group(std::string_view name) const;
    void setGroupVolume(int group, float volume);

private:
    static constexpr int kBlock = 64;  // frames mixed at a time
    struct Voice {
        VoiceId id;
        std::shared_ptr<const Samples> samples;
        VoiceParams params;
        double frame = 0;
        float left = 0, right = 0;  // loudness at the end of the last block
        bool paused = false, ending = false;
    };
    struct Group {
        std::string name;
        int parent;
        float volume = 1;
    };
    Voice* find(VoiceId voice);
    const Voice* find(VoiceId voice) const { return const_cast<Mixer*>(this)->find(voice); }
    void loudness(const Voice& voice, float& left, float& right) const;
    bool mix(Voice& voice, float* stereo);
    void mixBlock();

    mutable std::mutex lock_;
    std::vector<Voice> voices_;
    std::vector<Group> groups_;
    VoiceId next_ = 1;
    bool device_ = false, paused_ = false;

    // The limiter looks one block ahead, so that it is down before a peak arrives.
    std::array<float, 2 * kBlock> held_{}, ready_{};
    int given_ = kBlock;
    float heldGain_ = 1, gain_ = 1;
};

Mixer& mixer();

}
