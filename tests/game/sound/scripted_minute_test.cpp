/*
 * Renders the packaged sounds into memory and measures the samples. A Recording starts the game
 * with its content and sound system; each frame() steps the game once and appends what the mixer
 * renders for a sixtieth of a second. One test compares the loudness of each cooker's work sound
 * with a floor, the other plays a scripted minute and searches it for overload, gaps and clicks.
 * Events fired before a frame() call can be heard from that frame on.
 */
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>

#include "game/config/tables/kitchen.h"
#include "game/game.h"
#include "game/sound/sound_manager.h"
#include "game/sound/ts_sound_script.h"
#include "tests/support/test_engine.h"

namespace {

constexpr int kRate = engine::Mixer::kRate;

/// Hears the packaged sounds as players do.
struct Recording {
    TestEngine game{options()};
    std::vector<float> heard;  // left, right, left …

    // The member game is built before this body runs, so the classes and content named in
    // options() are in place when the resources are preloaded.
    Recording() {
        TSLibraryVestaSound::SoundEnterScript::SoundObjectInit();
        zr::SoundManager::PreloadTSSoundResources();
        engine::mixer().setDevice(true);
    }
    static TestEngine::Options options() {
        TestEngine::Options options;
        options.classes = zr::registerGame;
        options.content = {CONTENT_FOLDER};
        return options;
    }
    void frame() {
        constexpr int kFrame = kRate / 60;
        game.step();
        // The buffer grows first and the pointer is taken afterwards, since resize may move the
        // samples. A frame holds kFrame values for each of two channels.
        heard.resize(heard.size() + 2 * kFrame);
        engine::mixer().render(heard.data() + heard.size() - 2 * kFrame, kFrame);
    }
    /// In decibels, of `count` samples.
    double loudness(size_t from, size_t count) const {
        // The mean of the squares: a steady 0.1 gives 0.01 and so -20 dB. Silence gives minus
        // infinity, which fails any lower bound. count must not be 0.
        double power = 0;
        for (size_t i = from; i < from + count; ++i) power += heard[i] * heard[i];
        return 10 * std::log10(power / double(count));
    }
};

void fire(const std::string& event) { zr::SoundManager::ExecuteEvent(event); }

}

TEST(ShippedSounds, EveryCookerIsHeardAtWorkOverTheMusic) {
    Recording kitchen;
    for (const auto* cooker : zr::CookAreaConfigTemplateByte::Lis()) {
        if (cooker->audioWork.empty()) continue;
        // Starts an empty recording, so that each cooker is measured alone.
        kitchen.heard.clear();
        fire(cooker->audioWork);
        for (int i = 0; i < 3 * 60; ++i) kitchen.frame();
        EXPECT_GT(kitchen.loudness(0, kitchen.heard.size()), -40) << cooker->audioWork << "; the music lies at -28";
        fire(cooker->audioWorkStop);
        // A second for the stopped sound to die away before the next cooker is measured.
        for (int i = 0; i < 60; ++i) kitchen.frame();
    }
}

/// A minute in the diner with the sounds that players hear. SOUND_MINUTE=/tmp/minute.wav keeps the recording.
TEST(ShippedSounds, AMinuteOfPlayHasNoClickGapOrOverload) {
    Recording minute;
    const std::vector<float>& heard = minute.heard;
    for (const char* tune : {"BGM_Map5", "BGM_LevelFinish"})
        engine::load<engine::SoundClip>(engine::concat("Audio/Clips/", tune))->samples()->finish();

    fire("BGM_Map5");
    for (int i = 0; i < 60 * 60; ++i) {
        // `frames` counts frames, `from` and `to` are seconds, with `to` excluded. every(400, 1,
        // 52) fires at frames 401, 801 and so on up to 2801; frame 1 is too early, as the range
        // begins at 60.
        auto every = [&](int frames, int from, int to, const char* event) {
            if (i >= from * 60 && i < to * 60 && i % frames == from % frames) fire(event);
        };
        every(400, 1, 52, "P000Cooking_GuestTip");
        every(97, 2, 52, "Kitchen_Pick");
        every(290, 3, 50, "Kitchen_Fry_Begin");
        every(290, 3, 50, "Kitchen_Fry");
        // Frying begins at frames 293, 583 and so on, and stops 227 frames later, at 520 first.
        // The bound of 400 keeps out frame 230, when nothing fries yet.
        if (i > 400 && i % 290 == 230) {
            fire("Kitchen_Fry_Stop");
            fire("Kitchen_Done");
        }
        every(173, 6, 52, "Kitchen_ToTray");
        every(211, 8, 52, "P000Cooking_GetFood");
        every(211, 8, 52, "P000Cooking_ManyCoins");
        every(480, 12, 50, "P000Cooking_Hit_02");
        if (i >= 30 * 60 && i < 30 * 60 + 40 && i % 2 == 0) fire("Common_CoinFly");  // twenty at once
        // The pause lasts from second 35 to 38, and the regular events above go on firing
        // meanwhile.
        if (i == 35 * 60) {
            fire("Common_Button");
            fire("PauseSFX");
            fire("Common_PopupNormal");
        }
        if (i == 38 * 60) {
            fire("Common_Close");
            fire("ResumeSFX");
        }
        if (i == 42 * 60) fire("P000Cooking_CountDown");
        if (i == 52 * 60) {
            fire("P000Cooking_CountDown_Stop");
            fire("Stopall_SFX");
        }
        if (i == 53 * 60) {
            fire("Common_Celebrate");
            fire("BGM_LevelFinish");
        }
        minute.frame();
    }

    if (const char* file = std::getenv("SOUND_MINUTE")) {
        SF_INFO info{};
        info.samplerate = kRate;
        info.channels = 2;
        info.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
        SNDFILE* out = sf_open(file, SFM_WRITE, &info);
        // libsndfile counts frames here, each with a left and a right sample, hence half the size.
        sf_writef_float(out, heard.data(), sf_count_t(heard.size() / 2));
        sf_close(out);
    }
    float peak = 0;
    for (const float sample : heard) peak = std::max(peak, std::abs(sample));
    EXPECT_LT(peak, 0.98f);
    constexpr size_t kWindow = kRate;  // half a second of both channels
    // Begins with the second window, so the half second in which the tune sets in is not judged.
    for (size_t from = kWindow; from + kWindow <= heard.size(); from += kWindow)
        EXPECT_GT(minute.loudness(from, kWindow), -45) << "a gap at " << double(from) / 2 / kRate << " s";
    // A click is a step that nothing around it prepares.
    for (size_t i = 40; i + 40 < heard.size(); i += 1) {
        // Two places back lies the previous sample of the same channel.
        const float step = std::abs(heard[i] - heard[i - 2]);
        if (step < 0.12f) continue;
        float around = 0;
        // Looks at the 19 steps nearest in the same channel, ten before and nine after. A step of
        // 0.3 passes if one of them exceeds 0.075, as in loud, busy sound; alone in a quiet
        // stretch it counts as a click.
        for (size_t k = i - 20; k < i + 20; k += 2)
            if (k != i) around = std::max(around, std::abs(heard[k] - heard[k - 2]));
        EXPECT_LT(step, 4 * around) << "a click at " << double(i) / 2 / kRate << " s";
    }
}
