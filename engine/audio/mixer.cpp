#include "engine/audio/mixer.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {
constexpr float kSilent = 1e-4f;
constexpr float kGlide = 0.16f;     // part of the way to a new loudness in one block: a jump takes some 20 ms
constexpr float kEndGlide = 0.45f;  // what stops is gone after 20 ms, without a click
constexpr float kKnee = 0.7f, kCeiling = 0.97f;  // louder than the knee is pressed together, nothing passes the ceiling
constexpr float kRelease = 0.01f;                // the limiter lets go within a fifth of a second

/// By how much a block with this peak has to be turned down.
float limit(float peak) {
    if (peak <= kKnee) return 1;
    const float room = kCeiling - kKnee;
    return (kKnee + room * std::tanh((peak - kKnee) / room)) / peak;
}

/// Adds `count` frames, `step` apart in the clip, with the loudness gliding from `left`, `right` by the slopes.
template <int Channels>
void add(const int16_t* data, double frame, double step, float* to, int count, float left, float right, float slopeLeft,
         float slopeRight) {
    if (step == 1 && frame == std::floor(frame)) {
        const int16_t* from = data + size_t(frame) * Channels;
        for (int i = 0; i < count; ++i, from += Channels, to += 2) {
            to[0] += float(from[0]) * left;
            to[1] += float(from[Channels - 1]) * right;
            left += slopeLeft;
            right += slopeRight;
        }
        return;
    }
    // Fixed point keeps the inner loop free of conversions between integers and floats.
    constexpr double kOne = 4294967296.0;
    auto at = uint64_t(int64_t(frame * kOne));
    const auto by = uint64_t(int64_t(step * kOne));
    for (int i = 0; i < count; ++i, at += by, to += 2) {
        const int16_t* from = data + size_t(at >> 32) * Channels;
        const float part = float(uint32_t(at) >> 8) * (1 / 16777216.f);
        const float a = from[0], b = from[Channels - 1];
        to[0] += (a + (float(from[Channels]) - a) * part) * left;
        to[1] += (b + (float(from[2 * Channels - 1]) - b) * part) * right;
        left += slopeLeft;
        right += slopeRight;
    }
}
}

Mixer::Mixer() : groups_{{"Master", -1}} {}

Mixer::Voice* Mixer::find(VoiceId voice) {
    const auto found = std::ranges::find(voices_, voice, &Voice::id);
    return found == voices_.end() || found->ending ? nullptr : &*found;
}

void Mixer::loudness(const Voice& voice, float& left, float& right) const {
    left = right = 0;
    const VoiceParams& p = voice.params;
    if (p.muted || voice.paused || voice.ending) return;
    float all = std::clamp(p.volume, 0.f, 1.f) / 32768;
    for (int g = p.group; g >= 0; g = groups_[g].parent) all *= groups_[g].volume;
    left = all * std::min(1.f, 1 - p.pan);
    right = all * std::min(1.f, 1 + p.pan);
}

/// One block of a voice. Answers whether it goes on.
bool Mixer::mix(Voice& voice, float* stereo) {
    float left = 0, right = 0;
    loudness(voice, left, right);
    // Exactly zero at last: a glide that never ends would reach numbers that the processor is slow with.
    if (left == 0 && voice.left * 32768 < kSilent) voice.left = 0;
    if (right == 0 && voice.right * 32768 < kSilent) voice.right = 0;
    const bool falling = voice.paused || voice.ending;
    if (falling && voice.left == 0 && voice.right == 0) return !voice.ending;
    const float glide = falling ? kEndGlide : kGlide;
    const float slopeLeft = (left - voice.left) * glide / kBlock, slopeRight = (right - voice.right) * glide / kBlock;

    const Samples& samples = *voice.samples;
    const int frames = samples.frames(), known = samples.ready();
    const double step = double(voice.params.pitch) * samples.rate() / kRate;
    for (int done = 0; done < kBlock;) {
        int count = kBlock - done;
        if (step != 0) {
            const double room = step > 0 ? frames - voice.frame : voice.frame;
            count = std::min<double>(count, std::max(1.0, std::ceil(room / std::abs(step))));
        }
        const double last = voice.frame + step * (count - 1);
        // A voice that outruns the decoder waits for it.
        if (known < frames && std::max(last, voice.frame) + 1 >= known) return true;
        if (std::max(voice.left, voice.right) > 0 || std::max(left, right) > 0) {
            const auto adder = samples.channels() == 1 ? add<1> : add<2>;
            adder(samples.data(), voice.frame, step, stereo + size_t(2) * done, count, voice.left, voice.right,
                  slopeLeft, slopeRight);
        }
        voice.left += slopeLeft * float(count);
        voice.right += slopeRight * float(count);
        voice.frame += step * count;
        done += count;
        if (step > 0 ? voice.frame >= frames : voice.frame < 0) {
            if (!voice.params.loop) return false;
            voice.frame += step > 0 ? -frames : frames;
        }
    }
    return true;
}

void Mixer::mixBlock() {
    std::array<float, 2 * kBlock> mixed{};
    if (!paused_ || gain_ > 0) std::erase_if(voices_, [&](Voice& voice) { return !mix(voice, mixed.data()); });
    float peak = 0;
    for (const float sample : mixed) peak = std::max(peak, std::abs(sample));
    const float wanted = paused_ ? 0 : limit(peak);
    const float next = std::min({heldGain_, wanted, gain_ + (1 - gain_) * kRelease});
    const float slope = (next - gain_) / kBlock;
    for (int i = 0; i < kBlock; ++i, gain_ += slope) {
        ready_[2 * i] = held_[2 * i] * gain_;
        ready_[2 * i + 1] = held_[2 * i + 1] * gain_;
    }
    gain_ = next;
    held_ = mixed;
    heldGain_ = wanted;
}

void Mixer::render(float* stereo, int frames) {
    const std::scoped_lock lock(lock_);
    while (frames > 0) {
        if (given_ == kBlock) {
            mixBlock();
            given_ = 0;
        }
        const int count = std::min(frames, kBlock - given_);
        stereo = std::copy_n(ready_.data() + size_t(2) * given_, 2 * count, stereo);
        given_ += count;
        frames -= count;
    }
}

void Mixer::advance(double seconds) {
    const std::scoped_lock lock(lock_);
    if (paused_) return;
    std::erase_if(voices_, [&](Voice& voice) {
        if (voice.ending) return true;
        if (voice.paused) return false;
        const double frames = voice.samples->frames();
        voice.frame += seconds * voice.params.pitch * voice.samples->rate();
        if (voice.frame >= 0 && voice.frame < frames) return false;
        if (!voice.params.loop) return true;
        voice.frame -= std::floor(voice.frame / frames) * frames;
        return false;
    });
}

VoiceId Mixer::play(std::shared_ptr<const Samples> samples, const VoiceParams& params, double from) {
    if (!samples || samples->frames() == 0) return 0;
    const std::scoped_lock lock(lock_);
    const double frames = samples->frames();
    Voice voice{next_++, std::move(samples), params};
    voice.frame = std::clamp(from * voice.samples->rate(), 0.0, frames - 1);
    if (params.pitch < 0 && from <= 0) voice.frame = frames - 1;
    if (from <= 0) loudness(voice, voice.left, voice.right);  // the first sound keeps its edge; the middle fades in
    voices_.push_back(std::move(voice));
    return voices_.back().id;
}

void Mixer::stop(VoiceId voice) {
    const std::scoped_lock lock(lock_);
    if (Voice* v = find(voice)) v->ending = true;
}
void Mixer::pause(VoiceId voice) {
    const std::scoped_lock lock(lock_);
    if (Voice* v = find(voice)) v->paused = true;
}
void Mixer::resume(VoiceId voice) {
    const std::scoped_lock lock(lock_);
    if (Voice* v = find(voice)) v->paused = false;
}
bool Mixer::isPlaying(VoiceId voice) const {
    const std::scoped_lock lock(lock_);
    const Voice* v = find(voice);
    return v && !v->paused;
}
double Mixer::position(VoiceId voice) const {
    const std::scoped_lock lock(lock_);
    const Voice* v = find(voice);
    return v ? v->frame / v->samples->rate() : 0;
}
void Mixer::setPosition(VoiceId voice, double seconds) {
    const std::scoped_lock lock(lock_);
    Voice* v = find(voice);
    if (!v) return;
    v->frame = std::clamp(seconds * v->samples->rate(), 0.0, double(v->samples->frames() - 1));
    v->left = v->right = 0;
}
void Mixer::set(VoiceId voice, const VoiceParams& params) {
    const std::scoped_lock lock(lock_);
    if (Voice* v = find(voice)) v->params = params;
}
int Mixer::count() const {
    const std::scoped_lock lock(lock_);
    return int(std::ranges::count(voices_, false, &Voice::ending));
}
void Mixer::setPaused(bool paused) {
    const std::scoped_lock lock(lock_);
    paused_ = paused;
}

int Mixer::addGroup(std::string name, int parent) {
    const std::scoped_lock lock(lock_);
    const auto known = std::ranges::find(groups_, name, &Group::name);
    if (known != groups_.end()) return int(known - groups_.begin());
    groups_.push_back({std::move(name), parent});
    return int(groups_.size()) - 1;
}
int Mixer::group(std::string_view name) const {
    const std::scoped_lock lock(lock_);
    const auto known = std::ranges::find(groups_, name, &Group::name);
    return known == groups_.end() ? 0 : int(known - groups_.begin());
}
void Mixer::setGroupVolume(int group, float volume) {
    const std::scoped_lock lock(lock_);
    if (group >= 0 && group < int(groups_.size())) groups_[group].volume = volume;
}

}
