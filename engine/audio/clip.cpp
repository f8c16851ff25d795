#include "engine/audio/clip.h"

#include <sndfile.h>

#include <algorithm>
#include <climits>

#include "engine/core/faults.h"
#include "engine/core/log.h"

namespace engine {

namespace {
constexpr double kLong = 8;      // seconds; longer pieces are decoded beside the game
constexpr int kPiece = 1 << 14;  // frames decoded at a time

using File = std::unique_ptr<SNDFILE, decltype(&sf_close)>;
File open(const std::string& path, SF_INFO& info) { return {sf_open(path.c_str(), SFM_READ, &info), &sf_close}; }
}

Samples::Samples(int rate, int channels, int frames)
    : rate_(rate),
      channels_(channels),
      frames_(frames),
      data_(std::make_unique_for_overwrite<int16_t[]>(size_t(frames + 1) * channels)) {}

Samples::Samples(int rate, int channels, std::span<const int16_t> data)
    : Samples(rate, channels, int(data.size()) / channels) {
    std::ranges::copy(data, data_.get());
    std::copy_n(data_.get(), channels, data_.get() + size_t(frames_) * channels);
    ready_ = frames_;
}

void Samples::finish() const {
    for (int now = ready(); now < frames_; now = ready()) ready_.wait(now);
}

std::unique_ptr<SoundClip> SoundClip::of(std::shared_ptr<const Samples> samples) {
    auto clip = std::make_unique<SoundClip>();
    clip->length_ = samples->seconds();
    clip->samples_ = std::move(samples);
    return clip;
}

std::unique_ptr<SoundClip> SoundClip::read(const std::string& file, bool decodeNow) {
    SF_INFO info{};
    if (!open(file, info) || info.frames <= 0 || info.frames >= INT_MAX / 2 || info.channels > 2) return nullptr;
    auto clip = std::make_unique<SoundClip>();
    clip->file_ = file;
    clip->length_ = double(info.frames) / info.samplerate;
    if (decodeNow && clip->length_ <= kLong) clip->samples();
    return clip;
}

void SoundClip::dropUnused() {
    if (length_ > kLong && !file_.empty() && samples_.use_count() == 1) samples_ = nullptr;
}

std::shared_ptr<const Samples> SoundClip::samples() const {
    if (samples_ || file_.empty()) return samples_;
    SF_INFO info{};
    File file = open(file_, info);
    if (!file || info.frames <= 0 || info.frames >= INT_MAX / 2 || info.channels > 2) {
        logFault(file_, " cannot be read any more");
        return nullptr;
    }
    const auto samples = std::make_shared<Samples>(info.samplerate, info.channels, int(info.frames));
    auto decode = [samples, file = std::move(file)](const std::stop_token& stop) {
        const int channels = samples->channels_, frames = samples->frames_;
        int16_t* to = samples->data_.get();
        int at = 0;
        while (at < frames && !stop.stop_requested()) {
            const auto count = sf_readf_short(file.get(), to + size_t(at) * channels, std::min(kPiece, frames - at));
            if (count <= 0) break;
            if (at == 0) std::copy_n(to, channels, to + size_t(frames) * channels);
            samples->ready_.store(at += int(count), std::memory_order_release);
            samples->ready_.notify_all();
        }
        std::fill(to + size_t(at) * channels, to + size_t(frames + (at == 0)) * channels, 0);  // what was not decoded
        samples->ready_ = frames;
        samples->ready_.notify_all();
    };
    if (samples->seconds() <= kLong)
        decode(std::stop_token());
    else
        decoder_ = std::jthread(std::move(decode));
    return samples_ = samples;
}

}
