#include "tools/content/sound/tune.h"

#include <gtest/gtest.h>

#include <complex>
#include <numbers>

using content::synth::kRate;

namespace {

double strength(const content::synth::Mix& mix, const char* note, double from, double to) {
    const double turn = 2 * std::numbers::pi * content::synth::pitch(note) / kRate;
    std::complex<double> sum;
    for (auto i = size_t(from * kRate); i < size_t(to * kRate); ++i) sum += std::polar(double(mix.left[i]), turn * i);
    return std::abs(sum);
}

}

TEST(Tune, TheBassKeepsToTheChordAlsoOverAnotherNote) {
    const auto mix = content::playTune(R"(tempo 60
part bass bass
section only
  chords C/E
  bass   r - f -
form only)",
                                       1);
    EXPECT_GT(strength(mix, "e2", 0, 2), 5 * strength(mix, "c3", 0, 2));
    EXPECT_GT(strength(mix, "g2", 2, 4), 5 * strength(mix, "b2", 2, 4)) << "the fifth of C, not of E";
}
