#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <numbers>

#include "engine/core/text.h"
#include "tools/content/sound/tune.h"

using content::synth::Mix;
using engine::concat;

namespace {

/// One section, a bar of which takes four seconds.
Mix play(const std::string& part, const std::string& lines) {
    return content::playTune(concat("tempo 60\npart any ", part, "\nsection only\n", lines, "\nform only"), 1);
}

double strength(const Mix& mix, const char* note, double from, double to) {
    const double turn = 2 * std::numbers::pi * content::synth::pitch(note) / content::synth::kRate;
    std::complex<double> sum;
    for (auto i = size_t(from * content::synth::kRate); i < size_t(to * content::synth::kRate); ++i)
        sum += std::polar(double(mix.left[i]), turn * double(i));
    return std::abs(sum);
}

}

TEST(Tune, TheBassLeadsEachChordInAndKeepsToIt) {
    struct Case {
        const char *chords, *line;
        double at;
        const char *heard, *wrong;
    };
    for (const Case& c : {Case{"C/E", "r - f -", 0, "e2", "c3"},
                          {"C/E", "r - f -", 2, "g2", "b2"},
                          {"C | C", "r - | f -", 4, "g3", "c3"},
                          {"C | G", "r - | f -", 4, "g2", "d3"},
                          {"Dm7 G7", "r - f -", 2, "g2", "d3"},
                          {"Dm7 G7", "r - - -", 2, "g2", "d3"}}) {
        const Mix bass = play("bass", concat("chords ", c.chords, "\nany ", c.line));
        EXPECT_GT(strength(bass, c.heard, c.at + 0.1, c.at + 1.9), 4 * strength(bass, c.wrong, c.at + 0.1, c.at + 1.9))
            << c.line << " over " << c.chords;
    }
}

TEST(Tune, AHeldChordFollowsTheHarmony) {
    const Mix pad = play("strings", "chords F G | F\nany * - - - | - - - -");
    EXPECT_GT(strength(pad, "c4", 0.3, 2), 5 * strength(pad, "b3", 0.3, 2));
    EXPECT_GT(strength(pad, "b3", 2.5, 4), 5 * strength(pad, "c4", 2.5, 4));
    EXPECT_GT(strength(pad, "c4", 4.6, 8), 5 * strength(pad, "b3", 4.6, 8)) << "also into the next bar";
}

TEST(Tune, ItsRoomRingsOnOverTheEndOfTheLoop) {
    const char* line = "any . . . [. . . c5]";
    auto heardAfterIt = [&](const char* part) { return strength(play(part, line), "c5", 0.2, 0.5); };
    EXPECT_GT(heardAfterIt("clarinet room 0.4"), 10 * heardAfterIt("clarinet"));
}
