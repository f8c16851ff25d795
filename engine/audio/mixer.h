#pragma once
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/audio/clip.h"

namespace engine {

using VoiceId = int;

struct VoiceParams {
    float volume = 1;
    float pitch = 1;  ///< −3 to 3; 0 stands still, negative runs backwards from the end
    float pan = 0;    ///< −1 left to 1 right
    bool muted = false;
    int group = 0;
};

/// Mixes all voices into one stereo stream. The sound card asks for it from its own thread; the silent back end only
/// moves the time line on.
class Mixer {
public:
    explicit Mixer(int rate = 44100) : rate_(rate) {}

    void render(float* stereo, int frames);  ///< nothing to write to: the same time line without samples
    void advance(double seconds);

    VoiceId play(std::shared_ptr<const Samples> samples, const VoiceParams& params, double from = 0);
    void stop(VoiceId voice);
    void pause(VoiceId voice);
    void resume(VoiceId voice);
    bool isPlaying(VoiceId voice) const;  ///< false when stopped, ended or paused
    double position(VoiceId voice) const;
    void setPosition(VoiceId voice, double seconds);
    void set(VoiceId voice, const VoiceParams& params);
    int count() const;

    /// Groups route and scale: "Master" → "BGM", "SFX", "VO". An unknown name is the master.
    int addGroup(std::string name, int parent = 0);
    int group(std::string_view name) const;
    void setGroupVolume(int group, float volume);

private:
    struct Voice {
        VoiceId id;
        std::shared_ptr<const Samples> samples;
        VoiceParams params;
        double frame = 0;
        bool paused = false;
    };
    struct Group {
        std::string name;
        int parent;
        float volume = 1;
    };
    int rate_;
    mutable std::mutex lock_;
    std::vector<Voice> voices_;
    std::vector<Group> groups_;
    VoiceId next_ = 1;
};

Mixer& mixer();

}
