#pragma once
#include <atomic>
#include <memory>
#include <span>
#include <string>
#include <thread>

#include "engine/data/asset.h"

namespace engine {

/// Decoded sound. A long piece is heard while its later parts are still being decoded.
class Samples {
public:
    Samples(int rate, int channels, int frames);
    Samples(int rate, int channels, std::span<const int16_t> data);  ///< complete; channels side by side

    int rate() const { return rate_; }
    int channels() const { return channels_; }
    int frames() const { return frames_; }
    double seconds() const { return double(frames_) / rate_; }
    /// One frame more than `frames()`: the first one again, so that a loop has no edge.
    const int16_t* data() const { return data_.get(); }
    int ready() const { return ready_.load(std::memory_order_acquire); }  ///< frames decoded by now
    void finish() const;                                                  ///< waits until all of them are

private:
    friend class SoundClip;
    int rate_, channels_, frames_;
    std::unique_ptr<int16_t[]> data_;  // not cleared: that would cost a frame for a long piece
    std::atomic<int> ready_ = 0;
};

/// A sound or a piece of music, `*.wav` or `*.ogg`.
class SoundClip : public Asset {
public:
    double length() const { return length_; }        ///< seconds
    std::shared_ptr<const Samples> samples() const;  ///< decoded again when they were dropped; none when that fails
    static std::unique_ptr<SoundClip> of(std::shared_ptr<const Samples> samples);
    /// Nothing when it cannot be read. A short one is decoded at once, unless it is to wait until it is played.
    static std::unique_ptr<SoundClip> read(const std::string& file, bool decodeNow = true);
    void dropUnused() override;  ///< music that does not play; effects are small and wanted at once

private:
    std::string file_;
    double length_ = 0;
    mutable std::shared_ptr<const Samples> samples_;
    mutable std::jthread decoder_;
};

}
