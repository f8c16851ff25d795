/*
 * Listens to synthesised tunes and effects by measuring how strongly a given pitch sounds in a
 * stretch of time. The tune tests write a short score, render it through play() and compare a note
 * that must be heard with one that must not, or the same note in two renderings. The last test
 * renders nothing: it reads the shipped effect recipes and compares their notes with the scale of
 * the place where they are heard.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <numbers>

#include "engine/core/text.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "tools/content/sound/effect.h"
#include "tools/content/sound/tune.h"

using content::synth::Mix;
using engine::concat;

namespace {

/// One section, a bar of which takes four seconds.
Mix play(const std::string& part, const std::string& lines) {
    return content::playTune(concat("tempo 60\npart any ", part, "\nsection only\n", lines, "\nform only"), 1);
}

// Turns a pointer at the note's frequency and adds it up, weighted with the samples of the left
// channel. A tone of that pitch adds up in one direction, others cancel out. The sum grows with
// the length of the stretch, so only stretches of equal length compare. Both times are seconds and
// must lie inside the mix.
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
    // The line asks for root (r) or fifth (f), yet a new chord comes first. C/E begins on its e,
    // while its fifth is still the g of C. In the fourth case the bar asks for a fifth, but G is
    // new there, so g2 is due and not d3. In the last one even a held note moves when G7 begins,
    // at 2 seconds.
    for (const Case& c : {Case{"C/E", "r - f -", 0, "e2", "c3"},
                          {"C/E", "r - f -", 2, "g2", "b2"},
                          {"C | C", "r - | f -", 4, "g3", "c3"},
                          {"C | G", "r - | f -", 4, "g2", "d3"},
                          {"Dm7 G7", "r - f -", 2, "g2", "d3"},
                          {"Dm7 G7", "r - - -", 2, "g2", "d3"}}) {
        // The stretch leaves out 0.1 seconds at either end of the half bar, where the neighbouring
        // notes would blur the result.
        const Mix bass = play("bass", concat("chords ", c.chords, "\nany ", c.line));
        EXPECT_GT(strength(bass, c.heard, c.at + 0.1, c.at + 1.9), 4 * strength(bass, c.wrong, c.at + 0.1, c.at + 1.9))
            << c.line << " over " << c.chords;
    }
}

TEST(Tune, AHeldChordFollowsTheHarmony) {
    // The chord is struck once and held for two bars, while the harmony is F until 2 seconds, G
    // until 4 and F again until 8. F contains c and no b, G contains b and no c, which tells them
    // apart.
    const Mix pad = play("strings", "chords F G | F\nany * - - - | - - - -");
    EXPECT_GT(strength(pad, "c4", 0.3, 2), 5 * strength(pad, "b3", 0.3, 2));
    EXPECT_GT(strength(pad, "b3", 2.5, 4), 5 * strength(pad, "c4", 2.5, 4));
    EXPECT_GT(strength(pad, "c4", 4.6, 8), 5 * strength(pad, "b3", 4.6, 8)) << "also into the next bar";
}

TEST(Tune, ItsRoomRingsOnOverTheEndOfTheLoop) {
    // The bracket divides the fourth beat into four, so c5 sounds from 3.75 to 4 seconds, right at
    // the end. Whatever is heard of it at 0.2 seconds has been carried round to the start.
    const char* line = "any . . . [. . . c5]";
    auto heardAfterIt = [&](const char* part) { return strength(play(part, line), "c5", 0.2, 0.5); };
    EXPECT_GT(heardAfterIt("clarinet room 0.4"), 10 * heardAfterIt("clarinet"));
}

TEST(Tune, ItsBassRestsWhereTheScoreRests) {
    const Mix bass = play("bass", "any c3 . . .");
    // Both stretches last 0.9 seconds. The note has the first beat, and the second must hold less
    // than a thousandth of it.
    EXPECT_LT(strength(bass, "c3", 1.1, 2), strength(bass, "c3", 0, 0.9) / 1000);
}

TEST(Effect, VariesWhatRingsButNotItsNotes) {
    auto heard = [](const char* instrument, uint32_t seed) {
        const engine::Any recipe = engine::parseJson(
            concat(R"({"vary": 1, "layers": [{"play": ")", instrument, R"(", "notes": "a4", "ring": 4}]})"));
        return strength(content::playEffect(recipe, seed), "a4", 0, 0.4);
    };
    // The celesta may differ by a fifth at most between the two seeds. For the pan the logarithm
    // must differ by more than 0.5, a factor of about 1.65 either way.
    EXPECT_NEAR(heard("celesta", 1) / heard("celesta", 3), 1, 0.2);
    EXPECT_GT(std::abs(std::log(heard("pan", 1) / heard("pan", 3))), 0.5);
}

/// content/sounds/README.md tells in which keys they play.
TEST(ShippedEffects, HaveNoNoteThatClashesWithTheMusicOfTheirPlace) {
    constexpr const char *kAnywhere = "d e g a", *kIslands = "c d e g a b", *kInD = "d e f# g a b c#";
    // The first prefix that fits wins, so the longer Common_PopupNormal must stand before Common_.
    // The four notes of kAnywhere occur in each of the other scales.
    const std::vector<std::pair<std::string, std::string>> scales{{"Common_PopupNormal", kAnywhere},
                                                                  {"Common_", kIslands},
                                                                  {"AchievementPanel_", kIslands},
                                                                  {"Kitchen_", kAnywhere},
                                                                  {"P000Cooking_", kAnywhere},
                                                                  {"Porch_", "g a b c d e f#"},
                                                                  {"Ember_", "d e f g a bb c"},
                                                                  {"Wharf_", kInD},
                                                                  {"Lagoon_", kInD}};
    for (const char* file : {"Interface", "Kitchen", "Rewards"}) {
        const auto text = engine::files::read(concat(SOURCE_FOLDER "/content/sounds/SFX/", file, ".json"));
        for (const auto& [event, recipe] : engine::parseJson(text.value()).map()) {
            if (event == "Kitchen_BurnWarning" || event == "Kitchen_Burnt") continue;  // they shall stand out
            const auto scale = std::ranges::find_if(scales, [&](const auto& s) { return event.starts_with(s.first); });
            // An event whose prefix has no scale ends the test, so a new group of effects needs an
            // entry above.
            ASSERT_NE(scale, scales.end()) << event;
            const auto fitting = engine::split(scale->second, " ");
            for (const engine::Any& layer : recipe["layers"].list()) {
                // Layers without an instrument, or with an untuned one, have no pitch that could
                // clash.
                if (!layer.has("play") || !content::synth::isTuned(layer["play"].get<std::string>())) continue;
                // A dot is a rest. Otherwise the last character is the octave and is cut off: f#4
                // is looked up as f#.
                for (const std::string& note : engine::split(layer["notes"].get<std::string>(), " "))
                    EXPECT_TRUE(note == "." || std::ranges::count(fitting, note.substr(0, note.size() - 1)))
                        << event << " plays " << note;
            }
        }
    }
}
