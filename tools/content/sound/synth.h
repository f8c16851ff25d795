#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Instruments and noises made of numbers. The same input gives the same samples on every machine.
namespace content::synth {

constexpr int kRate = 44100;
/// Part of every recipe: raise it when an instrument sounds different, so that all clips are made anew.
constexpr int kVersion = 4;

using Wave = std::vector<float>;

class Chance {
public:
    explicit Chance(uint32_t seed) : state_(seed * 2654435761u + 1) {}
    float operator()() {  ///< −1 to 1
        state_ ^= state_ << 13;
        state_ ^= state_ >> 17;
        state_ ^= state_ << 5;
        return float(int32_t(state_)) * (1.f / 2147483648.f);
    }
    double around(double middle, double width) { return middle + width * (*this)(); }

private:
    uint32_t state_;
};

struct Note {
    double hz = 440;
    double length = 0.3;  ///< seconds that it is held; most of what is struck rings on
    double loud = 1;      ///< 0 to 1; soft notes are duller, too
    double ring = 1;      ///< how long it rings, against what is usual for the instrument
};

bool isInstrument(std::string_view name);
bool isDrum(std::string_view name);   ///< its pitch does not matter
bool isTuned(std::string_view name);  ///< one hears a note, which can clash with music; a plate or a coin only rings
Wave play(std::string_view instrument, const Note& note, Chance& chance);

/// A voice that glides from one pitch to another.
struct Tone {
    double hz = 440, to = 0, glide = 0.1;
    double attack = 0.003, hold = 0, ring = 0.2;  ///< seconds; `ring` is how long it takes to fade
    std::vector<double> partials{1};              ///< loudness of the tone and its overtones
    double vibrato = 0;                           ///< semitones
};
Wave tone(const Tone& tone);

/// Air: noise between two pitches, which may wander.
struct Hiss {
    double low = 500, high = 2000, lowTo = 0, highTo = 0;
    double attack = 0.01, hold = 0, ring = 0.2;
    double flutter = 0;  ///< how unsteady it is, 0 to 1
};
Wave hiss(const Hiss& hiss, Chance& chance);

/// Many tiny bursts at random moments: frying, paper, applause.
struct Crackle {
    double perSecond = 50, length = 1;
    double low = 1000, high = 8000, ring = 0.01;
    double attack = 0, fade = 0;  ///< seconds at both ends of the whole
};
Wave crackle(const Crackle& crackle, Chance& chance);

/// Two channels. In a loop everything that would ring beyond the end is heard at the start instead.
class Mix {
public:
    Mix(double seconds, bool loop);
    void add(const Wave& wave, double at, double gain, double pan = 0);
    void room(const Mix& of, double size, double wet);  ///< adds the echoes of a mix; 0 to 1 each
    void keepBetween(double lowest, double highest);    ///< pitches; cuts what is below and above
    void trim();                                        ///< without the silence at the end
    double loudness() const;                            ///< decibels, as the ear weighs it, where it is loudest
    void level(double loudness);                        ///< less when it would clip

    Wave left, right;
    const bool loop;

private:
    template <class F>
    void filter(F process);  // in a loop over the end into the start
};

double pitch(std::string_view note);  ///< "c4", "f#5", "bb3" in hertz; 0 when it is none

}
