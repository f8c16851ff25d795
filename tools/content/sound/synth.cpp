#include "tools/content/sound/synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <map>
#include <numbers>

namespace content::synth {

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

size_t samples(double seconds) { return size_t(std::max(0.0, seconds) * kRate); }

/// Per sample, so that a sound has faded by 60 decibels after `seconds`.
double fading(double seconds) { return std::exp(-6.908 / (std::max(seconds, 1e-4) * kRate)); }

/// No sound begins or ends with an edge.
void soften(Wave& wave, double attack, double release) {
    const size_t in = std::min(samples(attack), wave.size()), out = std::min(samples(release), wave.size());
    for (size_t i = 0; i < in; ++i) wave[i] *= float(0.5 - 0.5 * std::cos(std::numbers::pi * double(i) / double(in)));
    for (size_t i = 0; i < out; ++i)
        wave[wave.size() - 1 - i] *= float(0.5 - 0.5 * std::cos(std::numbers::pi * double(i) / double(out)));
}

struct LowPass {
    explicit LowPass(double hz) : part(float(1 - std::exp(-kTurn * std::min(hz, kRate * 0.45) / kRate))) {}
    float operator()(float in) { return state += part * (in - state); }
    float part, state = 0;
};
struct HighPass {
    explicit HighPass(double hz) : low(hz) {}
    float operator()(float in) { return in - low(in); }
    LowPass low;
};

/// Steeper, and it bears being moved while it sounds.
struct Steep {
    void at(double hz) {
        const double g = std::tan(std::numbers::pi * std::min(hz, kRate * 0.45) / kRate);
        a1 = float(1 / (1 + g * (g + kDamping)));
        a2 = float(g) * a1;
        a3 = float(g) * a2;
    }
    void run(float in) {
        const float v3 = in - second, band = a1 * first + a2 * v3;
        low = second + a2 * first + a3 * v3;
        high = in - float(kDamping) * band - low;
        first = 2 * band - first;
        second = 2 * low - second;
    }
    static constexpr double kDamping = 1.3;
    float a1 = 0, a2 = 0, a3 = 0, first = 0, second = 0, low = 0, high = 0;
};

// Struck things: bars, bells, coins. Pitch and loudness of each partial against the note, seconds that it rings at 440
// hertz.
struct Partial {
    double ratio, gain, ring;
};
struct Struck {
    std::vector<Partial> partials;
    double click = 0, clickHz = 2000;  ///< the mallet
    bool damped = false;               ///< by a finger, when the note ends; all others ring on
};
const std::map<std::string_view, Struck>& struck() {
    static const std::map<std::string_view, Struck> all{
        {"marimba", {{{1, 1, 1.1}, {3.93, 0.23, 0.25}, {9.6, 0.06, 0.07}}, 0.14, 1900}},
        {"kalimba", {{{1, 1, 1.3}, {2.01, 0.08, 0.6}, {5.4, 0.12, 0.18}, {8.9, 0.05, 0.07}}, 0.1, 2200}},
        {"celesta", {{{1, 1, 1.6}, {2, 0.1, 0.9}, {3.98, 0.12, 0.5}, {6.6, 0.03, 0.2}}, 0.03, 3000}},
        {"glock", {{{1, 1, 2.2}, {2.756, 0.2, 0.9}, {5.404, 0.06, 0.35}}, 0.03, 5000}},
        {"bell",
         {{{0.5, 0.2, 2.4}, {1, 1, 2}, {1.19, 0.16, 1.4}, {2, 0.3, 1.2}, {2.74, 0.12, 0.7}, {3.76, 0.05, 0.5}},
          0.03,
          4000}},
        {"wood", {{{1, 1, 0.11}, {1.62, 0.45, 0.07}, {2.9, 0.12, 0.04}}, 0.12, 2500}},
        {"glass", {{{1, 1, 0.8}, {2.32, 0.4, 0.45}, {4.25, 0.15, 0.25}, {6.63, 0.05, 0.12}}, 0.05, 6000}},
        {"coin",
         {{{1, 1, 0.6}, {1.41, 0.6, 0.5}, {2.13, 0.5, 0.35}, {2.91, 0.2, 0.2}, {3.77, 0.08, 0.12}}, 0.12, 6000}},
        {"pan",
         {{{1, 0.9, 0.5}, {1.58, 1, 0.45}, {2.24, 0.6, 0.33}, {2.92, 0.4, 0.25}, {3.46, 0.25, 0.18}, {4.6, 0.1, 0.1}},
          0.15,
          3500}},
        {"plate", {{{1, 1, 0.2}, {2.4, 0.55, 0.13}, {4.1, 0.25, 0.08}, {6.2, 0.08, 0.05}}, 0.12, 5000}},
        {"bass",
         {{{1, 1, 1.3}, {2, 0.7, 0.8}, {3, 0.36, 0.45}, {4, 0.18, 0.3}, {5, 0.09, 0.2}, {6, 0.05, 0.12}},
          0.2,
          700,
          true}}};
    return all;
}

Wave strike(const Struck& thing, const Note& note, Chance& chance) {
    const double reach = std::pow(440 / note.hz, 0.55) * note.ring;  // low bars ring longer
    double longest = 0;
    for (const Partial& p : thing.partials) longest = std::max(longest, p.ring * reach);
    const double finger = thing.damped ? 0.06 : 0.02;
    Wave wave(samples(std::min(longest, thing.damped ? note.length + finger : 6)));
    for (const Partial& p : thing.partials) {
        const double hz = note.hz * p.ratio * chance.around(1, p.ratio == 1 ? 0 : 0.002);
        if (hz > 15000) continue;
        const double gain = p.gain * (p.ratio <= 1 ? 1 : 0.35 + 0.65 * note.loud);  // soft mallets wake few overtones
        std::complex<double> turn = std::polar(fading(p.ring * reach), kTurn * hz / kRate), at = gain;
        const size_t length = std::min(wave.size(), samples(p.ring * reach));
        for (size_t i = 0; i < length; ++i, at *= turn) wave[i] += float(at.imag());
    }
    LowPass dull(thing.clickHz * (0.5 + note.loud));
    const double fade = fading(0.025);
    double click = thing.click * 2.5 * note.loud;
    for (size_t i = 0; i < wave.size() && click > 1e-4; ++i, click *= fade) wave[i] += dull(chance()) * float(click);
    soften(wave, 0.0012, finger);
    return wave;
}

// Plucked strings: a short noise runs round a delay line and loses its edge.
struct Plucked {
    double ring, damping;  ///< seconds at 440 hertz; 0 (bright) to 0.5 (dull)
    double softness;       ///< lowest cut of the pluck, hertz
    double body;
};
const std::map<std::string_view, Plucked>& plucked() {
    static const std::map<std::string_view, Plucked> all{{"guitar", {2.2, 0.2, 2800, 0.5}},
                                                         {"ukulele", {1.2, 0.13, 4200, 0.6}},
                                                         {"harp", {2.6, 0.12, 3600, 0.25}},
                                                         {"pizzicato", {0.45, 0.32, 2800, 0.7}}};
    return all;
}

Wave pluck(const Plucked& string, const Note& note, Chance& chance) {
    const double ring = string.ring * std::pow(440 / note.hz, 0.4) * note.ring;
    Wave wave(samples(std::min({ring, note.length + 0.25, 5.0})));
    const double period = kRate / note.hz - string.damping;
    const size_t whole = std::max<size_t>(2, size_t(period - 0.1));
    const double part = period - double(whole);
    const float allPass = float((1 - part) / (1 + part));
    Wave line(whole);
    LowPass soft(string.softness * (0.5 + 1.5 * note.loud)), softer(string.softness * 2.5);
    for (int pass = 0; pass < 2; ++pass)  // twice, so that the filter has no edge at the turn
        for (float& sample : line) sample = softer(soft(pass ? sample : chance()));
    const Wave picked = line;  // where it is plucked some overtones are missing
    for (size_t i = 0; i < whole; ++i) line[i] = picked[i] - 0.8f * picked[(i + whole * 5 / 6) % whole];
    float mean = 0, power = 1e-9f;
    for (const float sample : line) mean += sample / float(whole);
    for (float& sample : line) {
        sample -= mean;
        power += sample * sample / float(whole);
    }
    for (float& sample : line) sample *= 0.35f / std::sqrt(power);

    const auto keep = float(std::pow(10.0, -3 / (ring * note.hz)));  // of each round
    const auto damping = float(string.damping);
    float last = 0, lastIn = 0, lastOut = 0;
    LowPass body1(260), body2(130);
    for (size_t i = 0, at = 0; i < wave.size(); ++i, at = at + 1 == whole ? 0 : at + 1) {
        const float out = line[at];
        const float dull = (1 - damping) * out + damping * last;
        last = out;
        const float moved = allPass * (dull - lastOut) + lastIn;
        lastIn = dull;
        lastOut = moved;
        line[at] = moved * keep;
        wave[i] = out + float(string.body) * (body1(out) - body2(out)) * 2;
    }
    soften(wave, 0.0015, std::min(0.2, note.length * 0.5 + 0.03));
    return wave;
}

// Held notes: one period of overtones, read at the pitch of the note.
struct Held {
    std::vector<double> partials;
    double attack, release, vibrato, breath;
    int players;  ///< slightly out of tune with each other
};
const std::map<std::string_view, Held>& held() {
    static const std::map<std::string_view, Held> all{
        {"whistle", {{1, 0.06, 0.02}, 0.05, 0.09, 0.22, 0.035, 1}},
        {"flute", {{1, 0.3, 0.12, 0.04, 0.02}, 0.06, 0.1, 0.15, 0.05, 1}},
        {"clarinet", {{1, 0.05, 0.45, 0.04, 0.22, 0.03, 0.1, 0.02, 0.05}, 0.035, 0.08, 0.08, 0.012, 1}},
        {"accordion", {{1, 0.6, 0.4, 0.3, 0.16, 0.12, 0.08, 0.05, 0.03}, 0.05, 0.08, 0, 0.004, 2}},
        {"strings", {{1, 0.5, 0.3, 0.2, 0.13, 0.08, 0.05, 0.03}, 0.22, 0.35, 0.1, 0.006, 4}},
        {"pad", {{1, 0.35, 0.14, 0.07, 0.03, 0.015}, 0.5, 0.9, 0.05, 0.004, 4}},
        {"choir", {{1, 0.55, 0.25, 0.3, 0.1, 0.04, 0.03}, 0.25, 0.4, 0.2, 0.02, 4}},
        {"horn", {{1, 0.75, 0.5, 0.3, 0.18, 0.1, 0.05, 0.03}, 0.04, 0.1, 0.06, 0.006, 2}}};
    return all;
}

Wave hold(const Held& voice, const Note& note, Chance& chance) {
    constexpr int kTable = 2048;
    std::array<float, kTable + 1> period{};
    double sum = 0;
    for (size_t k = 0; k < voice.partials.size(); ++k) {
        const double gain = voice.partials[k] * std::pow(0.5 + 0.5 * note.loud, double(k));
        if (note.hz * double(k + 1) > 14000) break;
        sum += gain;
        for (int i = 0; i <= kTable; ++i) period[i] += float(gain * std::sin(kTurn * double(k + 1) * i / kTable));
    }
    Wave wave(samples(note.length + voice.release));
    LowPass air(note.hz * 3), thin(note.hz);
    for (int player = 0; player < voice.players; ++player) {
        const double cents = voice.players == 1 ? 0 : 7.0 * (2.0 * player / (voice.players - 1) - 1);
        double phase = 0.5 + 0.5 * chance(), shake = 0.5 + 0.5 * chance();
        const double shakeHz = chance.around(5.2, 0.4), drift = chance.around(0, 2);
        for (size_t i = 0; i < wave.size(); ++i) {
            const double time = double(i) / kRate;
            shake += shakeHz / kRate;
            const double depth = voice.vibrato * std::min(1.0, std::max(0.0, (time - 0.15) / 0.4));
            const double bend = (cents + drift) / 1200 + depth / 12 * std::sin(kTurn * shake);
            phase += note.hz / kRate * (1 + bend * 0.6931);
            phase -= std::floor(phase);
            const double at = phase * kTable;
            const int index = int(at);
            wave[i] += float((period[index] + (period[index + 1] - period[index]) * (at - index)) /
                             (sum * std::sqrt(voice.players)));
        }
    }
    for (float& sample : wave) {
        const float breath = air(chance());
        sample += float(voice.breath * 4) * (breath - thin(breath));
    }
    soften(wave, voice.attack * (1.4 - 0.5 * note.loud), voice.release);
    return wave;
}

// Drums and the like; made of the three kinds of noise below.
using Drum = Wave (*)(const Note&, Chance&);
void lay(Wave& wave, const Wave& other, double gain) {
    wave.resize(std::max(wave.size(), other.size()));
    for (size_t i = 0; i < other.size(); ++i) wave[i] += other[i] * float(gain);
}
const std::map<std::string_view, Drum>& drums() {
    static const std::map<std::string_view, Drum> all{
        {"kick",
         [](const Note& n, Chance& c) {
             Wave w = tone({.hz = 105, .to = 48, .glide = 0.07, .attack = 0.002, .ring = 0.32, .partials = {1, 0.15}});
             lay(w, hiss({.low = 100, .high = 900, .attack = 0.001, .ring = 0.02}, c), 0.5 * n.loud);
             return w;
         }},
        {"brush",  // swept over the skin
         [](const Note&, Chance& c) {
             return hiss({.low = 1500, .high = 7000, .attack = 0.05, .hold = 0.02, .ring = 0.22, .flutter = 0.3}, c);
         }},
        {"snare",  // tapped with the brush
         [](const Note& n, Chance& c) {
             Wave w = hiss({.low = 900, .high = 7500, .attack = 0.002, .ring = 0.17}, c);
             lay(w, tone({.hz = 210, .to = 175, .glide = 0.05, .ring = 0.1}), 0.35 * n.loud);
             return w;
         }},
        {"shaker",
         [](const Note&, Chance& c) { return hiss({.low = 5000, .high = 11000, .attack = 0.018, .ring = 0.07}, c); }},
        {"hat",
         [](const Note&, Chance& c) { return hiss({.low = 6500, .high = 12000, .attack = 0.001, .ring = 0.06}, c); }},
        {"rim", [](const Note& n, Chance& c) { return play("wood", {.hz = 820, .loud = n.loud * 0.7}, c); }},
        {"block", [](const Note& n, Chance& c) { return play("wood", {.hz = 1180, .loud = n.loud * 0.7}, c); }},
        {"bongo",
         [](const Note&, Chance&) {
             return tone(
                 {.hz = 390, .to = 330, .glide = 0.03, .attack = 0.001, .ring = 0.14, .partials = {1, 0.2, 0.08}});
         }},
        {"conga",
         [](const Note&, Chance&) {
             return tone(
                 {.hz = 235, .to = 205, .glide = 0.04, .attack = 0.0015, .ring = 0.24, .partials = {1, 0.2, 0.06}});
         }},
        {"snap",
         [](const Note&, Chance& c) { return hiss({.low = 1400, .high = 3600, .attack = 0.001, .ring = 0.06}, c); }},
        {"triangle",
         [](const Note& n, Chance& c) { return play("glock", {.hz = 4200, .loud = 0.3 * n.loud, .ring = 1.6}, c); }},
        {"clap", [](const Note&, Chance& c) {
             Wave w;
             for (const double at : {0.0, 0.011, 0.024}) {
                 Wave hand(samples(at), 0.f);
                 const Wave one = hiss({.low = 900, .high = 3200, .attack = 0.001, .ring = at > 0.02 ? 0.12 : 0.02}, c);
                 hand.insert(hand.end(), one.begin(), one.end());
                 lay(w, hand, 0.7);
             }
             return w;
         }}};
    return all;
}

}

bool isDrum(std::string_view name) { return drums().contains(name); }
bool isTuned(std::string_view name) {
    constexpr std::array kUntuned{"wood", "coin", "pan", "plate"};
    return !isDrum(name) && std::ranges::find(kUntuned, name) == kUntuned.end();
}
bool isInstrument(std::string_view name) {
    return struck().contains(name) || plucked().contains(name) || held().contains(name) || isDrum(name);
}

Wave play(std::string_view instrument, const Note& note, Chance& chance) {
    if (const auto found = struck().find(instrument); found != struck().end())
        return strike(found->second, note, chance);
    if (const auto found = plucked().find(instrument); found != plucked().end())
        return pluck(found->second, note, chance);
    if (const auto found = held().find(instrument); found != held().end()) return hold(found->second, note, chance);
    if (const auto found = drums().find(instrument); found != drums().end()) return found->second(note, chance);
    return {};
}

Wave tone(const Tone& t) {
    Wave wave(samples(t.attack + t.hold + t.ring));
    const double to = t.to > 0 ? t.to : t.hz, fade = fading(t.ring);
    double phase = 0, loud = 1, sum = 0;
    for (const double partial : t.partials) sum += partial;
    const size_t held = samples(t.attack + t.hold);
    for (size_t i = 0; i < wave.size(); ++i) {
        const double time = double(i) / kRate;
        const double way = t.glide > 0 ? 1 - std::exp(-4 * time / t.glide) : 1;
        const double bend = t.vibrato ? std::exp2(t.vibrato / 12 * std::sin(kTurn * 6 * time)) : 1;
        phase += t.hz * std::pow(to / t.hz, way) * bend / kRate;
        if (i > held) loud *= fade;
        double sample = 0;
        for (size_t k = 0; k < t.partials.size(); ++k)
            sample += t.partials[k] * std::sin(kTurn * phase * double(k + 1)) * (k ? loud : 1);
        wave[i] = float(sample / sum * loud);
    }
    soften(wave, t.attack, std::min(0.01, t.ring * 0.5));
    return wave;
}

Wave hiss(const Hiss& h, Chance& chance) {
    Wave wave(samples(h.attack + h.hold + h.ring));
    const double lowTo = h.lowTo > 0 ? h.lowTo : h.low, highTo = h.highTo > 0 ? h.highTo : h.high;
    const double fade = fading(h.ring);
    const size_t held = samples(h.attack + h.hold);
    std::array<Steep, 2> top, bottom;
    LowPass unsteady(9);
    double loud = 1, power = 1e-9;
    for (size_t i = 0; i < wave.size(); ++i) {
        if (i % 32 == 0) {
            const double way = double(i) / double(wave.size());
            for (Steep& filter : top) filter.at(h.high * std::pow(highTo / h.high, way));
            for (Steep& filter : bottom) filter.at(h.low * std::pow(lowTo / h.low, way));
        }
        if (i > held) loud *= fade;
        float sample = chance();
        for (Steep& filter : top) {
            filter.run(sample);
            sample = filter.low;
        }
        for (Steep& filter : bottom) {
            filter.run(sample);
            sample = filter.high;
        }
        power += sample * sample;
        const double steady = h.flutter > 0 ? std::max(0.0, 1 + h.flutter * 25 * unsteady(chance())) : 1;
        wave[i] = float(sample * loud * steady);
    }
    const auto even = float(0.25 / std::sqrt(power / double(wave.size())));  // as loud in every band
    for (float& sample : wave) sample *= even;
    soften(wave, h.attack, std::min(0.01, h.ring * 0.5));
    return wave;
}

Wave crackle(const Crackle& c, Chance& chance) {
    Wave wave(samples(c.length));
    const int count = int(c.perSecond * c.length);
    for (int i = 0; i < count; ++i) {
        const double middle = c.low * std::pow(c.high / c.low, 0.5 + 0.5 * chance());
        const double strength = std::pow(0.5 + 0.5 * chance(), 3);
        const Wave one = hiss({.low = middle * 0.7,
                               .high = middle * 1.4,
                               .attack = 0.0006,
                               .ring = c.ring * (0.6 + 0.4 * chance()) + 0.001},
                              chance);
        const size_t start = size_t((0.5 + 0.5 * double(chance())) * double(wave.size()));
        for (size_t k = 0; k < one.size(); ++k) wave[(start + k) % wave.size()] += one[k] * float(strength);
    }
    if (c.attack > 0 || c.fade > 0) soften(wave, c.attack, c.fade);
    return wave;
}

Mix::Mix(double seconds, bool loop) : left(size_t(std::lround(seconds * kRate))), right(left.size()), loop(loop) {}

void Mix::add(const Wave& wave, double at, double gain, double pan) {
    auto start = std::lround(at * kRate);
    const auto length = long(left.size());
    if (loop) start = (start % length + length) % length;
    start = std::max(start, 0L);
    if (!loop && size_t(start) + wave.size() > left.size()) {
        left.resize(size_t(start) + wave.size());
        right.resize(left.size());
    }
    const auto l = float(gain * std::cos((pan + 1) * std::numbers::pi / 4) * std::numbers::sqrt2);
    const auto r = float(gain * std::sin((pan + 1) * std::numbers::pi / 4) * std::numbers::sqrt2);
    for (size_t i = 0, to = size_t(start); i < wave.size(); ++i, ++to) {
        if (to == left.size()) to = 0;
        left[to] += wave[i] * l;
        right[to] += wave[i] * r;
    }
}

template <class F>
void Mix::filter(F process) {
    // The second time round the filter still holds what it heard at the end.
    const Wave dryLeft = left, dryRight = right;
    for (int pass = loop ? 0 : 1; pass < 2; ++pass)
        for (size_t i = 0; i < left.size(); ++i) {
            left[i] = dryLeft[i];
            right[i] = dryRight[i];
            process(left[i], right[i]);
        }
}

void Mix::keepBetween(double lowest, double highest) {
    HighPass lowLeft(lowest), lowRight(lowest);
    LowPass highLeft(highest), highRight(highest);
    filter([&](float& l, float& r) {
        l = highLeft(lowLeft(l));
        r = highRight(lowRight(r));
    });
}

void Mix::room(const Mix& of, double size, double wet) {
    if (wet <= 0) return;
    Wave in(of.left.size() + (loop ? 0 : samples(0.4 + 1.6 * size)));
    for (size_t i = 0; i < of.left.size(); ++i) in[i] = (of.left[i] + of.right[i]) * 0.5f;
    left.resize(std::max(left.size(), in.size()));
    right.resize(left.size());
    // Eight echoes that feed each other, each duller than the one before.
    constexpr std::array<int, 8> kLengths{1031, 1187, 1361, 1543, 1733, 1907, 2089, 2297};
    struct Echo {
        Wave line;
        size_t at = 0;
        LowPass dull{4200};
        float keep = 0;
    };
    std::array<Echo, 8> echoes;
    const double ring = 0.35 + 1.5 * size;
    for (size_t k = 0; k < 8; ++k) {
        echoes[k].line.resize(size_t(kLengths[k] * (0.55 + 0.75 * size)));
        echoes[k].keep = float(std::pow(10.0, -3.0 * double(echoes[k].line.size()) / (ring * kRate)));
    }
    HighPass clearLeft(220), clearRight(220);
    const size_t early = samples(0.012);
    // In a loop the first round only fills the room with what rings on from the end.
    for (int round = loop ? 0 : 1; round < 2; ++round)
        for (size_t i = 0; i < in.size(); ++i) {
            std::array<float, 8> out{};
            float sum = 0;
            for (size_t k = 0; k < 8; ++k) {
                Echo& e = echoes[k];
                out[k] = e.dull(e.line[e.at]) * e.keep;
                sum += out[k];
            }
            const float heard = (i >= early ? in[i - early] : loop ? in[in.size() + i - early] : 0) * 0.5f;
            for (size_t k = 0; k < 8; ++k) {
                Echo& e = echoes[k];
                e.line[e.at] = (k % 2 ? heard : -heard) + out[k] - sum * 0.25f;
                e.at = e.at + 1 == e.line.size() ? 0 : e.at + 1;
            }
            if (round == 0) continue;
            left[i] += clearLeft(out[0] + out[2] - out[4] + out[6]) * float(wet * 0.5);
            right[i] += clearRight(out[1] - out[3] + out[5] + out[7]) * float(wet * 0.5);
        }
}

void Mix::trim() {
    size_t end = left.size();
    while (end > 64 && std::abs(left[end - 1]) + std::abs(right[end - 1]) < 6e-4f) --end;
    left.resize(end);
    right.resize(end);
    soften(left, 0.0005, 0.01);
    soften(right, 0.0005, 0.01);
}

double Mix::loudness() const {
    const size_t window = samples(loop && left.size() > size_t(8 * kRate) ? 3.0 : 0.12);
    HighPass deepLeft(120), deepRight(120), sharpLeft(1800), sharpRight(1800);
    double sum = 0, most = 1e-12;
    std::vector<double> power(left.size());
    for (size_t i = 0; i < left.size(); ++i) {
        auto heard = [](float sample, HighPass& deep, HighPass& sharp) {
            const float body = deep(sample);
            return double(body + 0.6f * sharp(body));
        };
        const double l = heard(left[i], deepLeft, sharpLeft), r = heard(right[i], deepRight, sharpRight);
        power[i] = (l * l + r * r) / 2;
        sum += power[i] - (i >= window ? power[i - window] : 0);
        most = std::max(most, sum / double(window));
    }
    return 10 * std::log10(most);
}

void Mix::level(double wanted) {
    Wave peaks{1e-6f};
    for (size_t i = 0; i < left.size(); ++i) peaks.push_back(std::max(std::abs(left[i]), std::abs(right[i])));
    const auto highest = peaks.end() - 1 - long(peaks.size() / 10000);  // one spike must not hold a whole tune down
    std::ranges::nth_element(peaks, highest);
    const float peak = std::max(*highest, 1e-6f);
    constexpr float kTop = 0.9f, kKnee = 0.55f;
    const float gain = std::min(float(std::pow(10, (wanted - loudness()) / 20)), 1.3f * kTop / peak);
    for (Wave* wave : {&left, &right})
        for (float& sample : *wave) {
            sample *= gain;
            const float over = std::abs(sample) - kKnee;  // the few highest peaks are rounded off
            if (over > 0) sample = std::copysign(kKnee + (kTop - kKnee) * std::tanh(over / (kTop - kKnee)), sample);
        }
}

double pitch(std::string_view note) {
    constexpr std::string_view kNames = "c d ef g a b";
    if (note.size() < 2) return 0;
    const size_t name = kNames.find(note[0]);
    if (name == std::string_view::npos || note[0] == ' ') return 0;
    int half = int(name);
    size_t at = 1;
    if (note[at] == '#') {
        ++half;
        ++at;
    } else if (note[at] == 'b') {
        --half;
        ++at;
    }
    if (at + 1 != note.size() || note[at] < '0' || note[at] > '9') return 0;
    return 440 * std::exp2((half - 9 + 12 * (note[at] - '0' - 4)) / 12.0);
}

}
