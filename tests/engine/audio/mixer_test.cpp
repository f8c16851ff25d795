/*
 * Tests the mixer's time line, its output and the AudioSource that plays through it. A voice moves
 * on in two ways: advance only lets time pass, while render also produces sound, and both have to
 * agree. The helper hear renders a stretch and reduces it to its peak and its largest jump, which
 * stand for loudness and clicks. Each call to hear thus moves the mixer on, so the order of the
 * calls is part of each test.
 */
#include "engine/audio/mixer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "engine/audio/source.h"
#include "tests/support/test_engine.h"

using engine::Mixer;

namespace {

std::shared_ptr<const engine::Samples> tone(double seconds, double frequency = 441, double loudness = 0.5) {
    std::vector<int16_t> data(size_t(std::lround(seconds * Mixer::kRate)));
    for (size_t i = 0; i < data.size(); ++i)
        data[i] = int16_t(32767 * loudness * std::sin(2 * std::numbers::pi * frequency * double(i) / Mixer::kRate));
    return std::make_shared<engine::Samples>(Mixer::kRate, 1, data);
}

struct Heard {
    float peak = 0, jump = 0;  // the loudest sample, and the largest step between two
};
Heard hear(Mixer& mixer, double seconds) {
    std::vector<float> out(size_t(2) * size_t(seconds * Mixer::kRate));
    mixer.render(out.data(), int(out.size() / 2));
    Heard heard;
    for (size_t i = 0; i < out.size(); ++i) {
        heard.peak = std::max(heard.peak, std::abs(out[i]));
        // Left and right alternate in the buffer, so the previous value of the same channel lies
        // two back.
        if (i >= 2) heard.jump = std::max(heard.jump, std::abs(out[i] - out[i - 2]));
    }
    return heard;
}

}

TEST(Mixer, SilentTimeLineFollowsTheSteps) {
    struct {
        const char* what;
        float pitch;
        // A voice that has ended reports position 0. At pitch 2 the two seconds are over after
        // one; from 1.5 the end comes after half a second; at pitch -1 the voice starts at the end
        // and stands at 2 - 1 = 1.
        double from, position;  // after one of two seconds
        bool playing;
    } cases[] = {{"plain", 1, 0, 1, true},
                 {"twice as fast ends", 2, 0, 0, false},
                 {"half", 0.5, 0, 0.5, true},
                 {"backwards from the end", -1, 0, 1, true},
                 {"standing still", 0, 0.5, 0.5, true},
                 {"from the middle", 1, 1.5, 0, false}};
    for (const auto& c : cases) {
        Mixer mixer;
        const engine::VoiceId voice = mixer.play(tone(2), {.pitch = c.pitch}, c.from);
        for (int i = 0; i < 60; ++i) mixer.advance(1.0 / 60);
        EXPECT_EQ(mixer.isPlaying(voice), c.playing) << c.what;
        EXPECT_NEAR(mixer.position(voice), c.position, 0.001) << c.what;
    }
}

TEST(Mixer, RenderingKeepsTheSameTimeAsTheSilentTimeLine) {
    for (const float pitch : {1.f, 1.5f, -0.7f}) {
        Mixer silent, loud;
        const auto samples = tone(1);
        const engine::VoiceId a = silent.play(samples, {.pitch = pitch}), b = loud.play(samples, {.pitch = pitch});
        silent.advance(0.512);
        hear(loud, 0.512);
        EXPECT_NEAR(silent.position(a), loud.position(b), 0.004) << pitch;
        // Even the slowest voice is through by now: 1.512 seconds at 0.7 cover 1.06 of its one
        // second.
        silent.advance(1);
        hear(loud, 1);
        EXPECT_EQ(silent.count(), 0);
        EXPECT_EQ(loud.count(), 0);
    }
}

TEST(Mixer, StartsStopsPausesAndLoopsWithoutAClick) {
    // The steepest step of the sine itself, with 10 % to spare; anything above it is a click. At
    // 44,100 frames a second the sine gives 0.0314, and the limit is 0.0346.
    const float steepest = 0.5f * 441 * 2 * std::numbers::pi_v<float> / Mixer::kRate * 1.1f;
    Mixer mixer;
    const engine::VoiceId voice = mixer.play(tone(0.5), {.loop = true});  // 220.5 waves: whole ones and a half
    EXPECT_LT(hear(mixer, 0.3).jump, steepest);
    mixer.pause(voice);
    EXPECT_FALSE(mixer.isPlaying(voice));
    // The voice counts as paused at once but may still fade out, so this stretch is checked only
    // for clicks and the next one for silence.
    EXPECT_LT(hear(mixer, 0.1).jump, steepest);
    EXPECT_EQ(hear(mixer, 0.1).peak, 0);
    const double paused = mixer.position(voice);
    mixer.resume(voice);
    EXPECT_LT(hear(mixer, 0.1).jump, steepest);
    EXPECT_NEAR(mixer.position(voice), paused + 0.1, 0.01);
    mixer.set(voice, {.volume = 0.2f, .pitch = 1.3f, .loop = true});
    // A higher pitch makes the wave steeper by the same factor, so the limit grows with it.
    EXPECT_LT(hear(mixer, 0.05).jump, steepest * 1.3f);
    mixer.stop(voice);
    EXPECT_FALSE(mixer.isPlaying(voice));
    EXPECT_LT(hear(mixer, 0.1).jump, steepest);
    EXPECT_EQ(hear(mixer, 0.1).peak, 0);
}

TEST(Mixer, NeverClipsHoweverManyPlay) {
    Mixer mixer;
    mixer.play(tone(3, 300, 0.9), {.volume = 0.5f});
    const float alone = hear(mixer, 0.5).peak;
    // The loudness of 0.9 at volume 0.5 gives 0.45.
    EXPECT_NEAR(alone, 0.45f, 0.01f) << "one sound passes untouched";
    // Added up without a limit, 30 tones of 0.9 could peak near 27. They last half a second, so
    // the next stretch hears them to their end, while the first tone goes on for three.
    for (int i = 0; i < 30; ++i) mixer.play(tone(0.5, 200 + 37 * i, 0.9), {});
    const float many = hear(mixer, 0.6).peak;
    EXPECT_LT(many, 1.f);
    EXPECT_GT(many, 0.8f);
    // Gives the limiter time to recover before the first tone is measured again.
    hear(mixer, 0.5);
    EXPECT_NEAR(hear(mixer, 0.3).peak, alone, 0.02f) << "the limiter lets go again";
}

TEST(Mixer, GroupsScaleWhatIsBelowThem) {
    Mixer mixer;
    const int effects = mixer.addGroup("SFX"), steps = mixer.addGroup("Steps", effects);
    mixer.setGroupVolume(effects, 0.5f);
    mixer.setGroupVolume(steps, 0.5f);
    mixer.play(tone(1), {.group = mixer.group("Steps")});
    // The volumes multiply along the chain: 0.5 for the tone, 0.5 for Steps and 0.5 for SFX make
    // 0.125.
    EXPECT_NEAR(hear(mixer, 0.5).peak, 0.125f, 0.01f);
    // An unknown name leads to the master group.
    EXPECT_EQ(mixer.group("nobody"), mixer.group("Master"));
}

TEST(AudioSource, PlaysInTheTimeOfTheFrames) {
    TestEngine game;
    engine::resources().add("ping.wav", engine::SoundClip::of(tone(0.5)));
    const auto source = engine::create("speaker")->add<engine::AudioSource>();
    source->play();
    EXPECT_FALSE(source->isPlaying()) << "without a clip";
    source->setClip(engine::load<engine::SoundClip>("ping.wav"));
    source->play();
    game.advance(0.25);
    EXPECT_NEAR(source->position(), 0.25, 0.001);
    source->pause();
    game.advance(1);
    source->resume();
    EXPECT_NEAR(source->position(), 0.25, 0.001);
    // 0.25 and 0.3 seconds pass the end of the clip at 0.5.
    game.advance(0.3);
    EXPECT_FALSE(source->isPlaying());
    source->setLooping(true);
    source->play();
    game.advance(0.75);
    // 0.75 seconds are one and a half rounds of the loop, which leaves 0.25.
    EXPECT_NEAR(source->position(), 0.25, 0.001);
    game.app().setPaused(true);
    game.advance(1);
    game.app().setPaused(false);
    // The second that went by while the app was paused does not count.
    EXPECT_NEAR(source->position(), 0.25, 0.001);
    source->object()->setActive(false);
    EXPECT_FALSE(source->isPlaying());
    // Switching the object off removes the voice from the mixer, even a looping one.
    EXPECT_EQ(engine::mixer().count(), 0);
}
