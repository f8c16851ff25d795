#pragma once
#include <memory>
#include <vector>

#include "engine/data/asset.h"

namespace engine {

struct Samples {
    int rate = 44100, channels = 1;
    std::vector<float> data;  ///< channels side by side
    int frames() const { return channels ? int(data.size()) / channels : 0; }
    double seconds() const { return rate ? double(frames()) / rate : 0; }
};

/// A sound or a piece of music, `*.wav` or `*.ogg`.
class SoundClip : public Asset {
public:
    double length() const { return length_; }        ///< seconds
    std::shared_ptr<const Samples> samples() const;  ///< read again when they were dropped
    void drop() { samples_ = nullptr; }
    static std::unique_ptr<SoundClip> of(std::shared_ptr<const Samples> samples);
    static std::unique_ptr<SoundClip> read(const std::string& file);  ///< nothing when it cannot be read

private:
    std::string file_;
    double length_ = 0;
    mutable std::shared_ptr<const Samples> samples_;
};

}
