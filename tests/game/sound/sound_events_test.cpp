/*
 * Plays events against small trees built with SoundGame and follows what becomes of them in
 * simulated time. The tests declare sounds and events, fire events by name, advance the clock and
 * then read the sources' volume, position and state, or the number of players left. Much depends
 * on timing: moments are chosen between the edges of delays, fades and clips, so a changed length
 * in one place shifts the expectations after it. A final player count of 0 shows that nothing
 * lingers.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "tests/game/sound/sound_game.h"
#include "tests/support/test_folder.h"

using namespace TSLibraryVestaSound;
using enum ExecuteSoundType;

TEST(SoundEvents, RunASoundAlongItsTimeLine) {
    SoundGame game;
    const auto ping = game.sound("ping", 2);
    // The delay puts the start at 0.5 s. The fade-in ends at 0.9, the fade-out begins at 2.1, and
    // the two-second clip ends at 2.5.
    ping->mSoundSourceConfig->mDelay = 0.5f;
    ping->mSoundConfig.mFadeEnter = 0.4f;
    ping->mSoundConfig.mFadeOut = 0.4f;
    ping->mSoundSourceConfig->mVolume = 0.8f;
    game.event("Ping", Play, "ping");
    // The event is called "Ping": a colon in the fired name is ignored.
    game.fire("Pi:ng");
    // At 0.7 and 2.3 s a fade is half done, so 0.8 becomes 0.4. At 0.4 s the sound still waits,
    // but its source already has its full volume set.
    struct {
        double until;
        bool playing;
        float volume;
    } moments[] = {{0.4, false, 0.8f}, {0.7, true, 0.4f}, {1.5, true, 0.8f}, {2.3, true, 0.4f}};
    double now = 0;
    for (const auto& moment : moments) {
        // Advances by the distance from the previous moment, so the table can hold absolute times.
        game.advance(moment.until - std::exchange(now, moment.until));
        const auto source = game.sources("Ping").at(0);
        EXPECT_EQ(source->isPlaying(), moment.playing) << moment.until;
        EXPECT_NEAR(source->volume(), moment.volume, 0.06) << moment.until;
    }
    game.advance(0.3);
    EXPECT_EQ(game.players(), 0u);
    EXPECT_EQ(engine::mixer().count(), 0);
}

TEST(SoundEvents, StopEndsALoopWithItsFade) {
    SoundGame game;
    game.sound("hiss", 0.5f)->mLoopModeBox.Endless();
    game.event("Hiss", Play, "hiss");
    game.event("Hiss_Stop", Stop, "hiss", 0.4f);
    game.fire("Hiss");
    game.advance(1.7);
    // Keeping the source lets the test inspect it after its player is gone.
    const auto source = game.sources("Hiss").at(0);
    EXPECT_TRUE(source->isPlaying());
    // 1.7 s are three rounds of 0.5 s and 0.2 s of the fourth.
    EXPECT_NEAR(source->position(), 0.2, 0.03) << "loops lose no time";
    game.fire("Hiss_Stop");
    game.advance(0.2);
    // Half of the stop's 0.4 s fade has passed.
    EXPECT_NEAR(source->volume(), 0.5, 0.06);
    game.advance(0.3);
    EXPECT_EQ(game.players(), 0u);
    EXPECT_FALSE(source->isPlaying());
}

TEST(SoundEvents, LoopsAreCountedAndWaitTheirDelay) {
    SoundGame game;
    const auto bell = game.sound("bell", 0.3f);
    bell->mSoundSourceConfig->mDelay = 0.2f;
    // The delay comes before each round: three times 0.2 + 0.3 s ends at 1.5 s, between the two
    // checks at 1.4 and 1.65. A single delay would end the sound at 1.1 s.
    bell->mLoopModeBox = {true, LoopsType::NoOfLoops, 3};
    game.event("Bell", Play, "bell");
    game.fire("Bell");
    game.advance(1.4);
    EXPECT_EQ(game.players(), 1u);
    game.advance(0.25);
    EXPECT_EQ(game.players(), 0u);
}

TEST(SoundEvents, PauseSilencesItsFolderOnlyAndResumeGoesOn) {
    SoundGame game;
    game.add<MixerContainer>("Kitchen", ContainerType::ActorMixer);
    game.sound("pan", 5, game.element("Kitchen"));
    game.sound("click", 5);
    game.event("Pan", Play, "pan");
    game.event("Click", Play, "click");
    game.event("Pause", Pause, "Kitchen");
    game.event("Resume", Resume, "Kitchen");
    game.fire("Pan");
    game.fire("Click");
    game.advance(1);
    // Pauses do not add up: after three of them a single Resume must be enough.
    for (int cooker = 0; cooker < 3; ++cooker) game.fire("Pause");
    game.advance(2);
    const auto pan = game.sources("Pan").at(0), click = game.sources("Click").at(0);
    EXPECT_FALSE(pan->isPlaying());
    EXPECT_TRUE(click->isPlaying());
    game.fire("Resume");
    game.advance(0.1);
    EXPECT_TRUE(pan->isPlaying());
    EXPECT_EQ(pan->volume(), 1);
    // One second before the pause and 0.1 s after it; the two paused seconds do not count.
    EXPECT_NEAR(pan->position(), 1.1, 0.05);
    game.fire("Pause");
    game.fire("Resume");
    game.advance(0.1);
    EXPECT_TRUE(pan->isPlaying()) << "within one frame";
    game.fire("Pause");
    game.advance(0.1);
    game.fire("Pan");  // what is paused goes on instead of playing twice
    game.advance(0.1);
    // The pan and the click, with no second pan. About 3.7 s of the pan are left, so the five
    // seconds below outlast both.
    EXPECT_EQ(game.players(), 2u);
    game.advance(5);
    EXPECT_EQ(game.players(), 0u);
}

TEST(SoundEvents, StopCancelsWhatWasStillToCome) {
    SoundGame game;
    // Two kinds of waiting: this delay belongs to the container, the one for "Later" to the
    // event's action.
    game.add<RandomContainer>("group", ContainerType::RandomContainer)->mSoundSourceConfig->mDelay = 0.5f;
    game.sound("late", 1, game.element("group"));
    game.event("Later", Play, "late")->elementList[0].mSubEventDelay = 0.5f;
    game.event("Group", Play, "group");
    game.event("Stop", Stop, "group");
    game.fire("Later");
    game.fire("Group");
    game.advance(0.3);
    // The action of "Later" is still pending and has no player yet, so the one counted is the
    // group's.
    EXPECT_EQ(game.players(), 1u) << "the group waits for its first child";
    // Stopping the group also reaches its child "late", whose pending action must be dropped as
    // well.
    game.fire("Stop");
    game.advance(1);
    EXPECT_EQ(game.players(), 0u);
    // The stop cancels what was pending, not later firings: this one starts after 0.5 s and sounds
    // at 0.7.
    game.fire("Later");
    game.advance(0.7);
    EXPECT_EQ(game.sources("Later").size(), 1u);
}

TEST(SoundEvents, MutexRefusesWhatBeganTooRecently) {
    SoundGame game;
    game.sound("coin", 1);
    for (const auto& [name, window] : {std::pair("Rare", 0.5f), {"Often", 0.2f}})
        game.event(name, Play, "coin")->elementList[0].mMutexList.push_back({{}, window});
    for (const char* name : {"Rare", "Often"})
        game.resources->GetSoundEventByName(name)
            ->elementList[0]
            .mMutexList[0]
            .referenceContainerBox.RefreshReferenceContainerBox(game.element("coin"));
    // The coin starts at 0 s. At 0.3 s "Rare" is refused, as its window is 0.5 s, while "Often"
    // passes with 0.2. The refused attempt must not count as a start, or it would block "Often"
    // too.
    game.fire("Often");
    game.advance(0.3);
    game.fire("Rare");
    EXPECT_EQ(game.players(), 1u);
    game.fire("Often");
    EXPECT_EQ(game.players(), 2u);
}

TEST(SoundEvents, GroupsGoOnUntilEachChildPlayedInEachRound) {
    SoundGame game;
    const auto group = game.add<SequenceContainer>("song", ContainerType::SequenceContainer);
    group->mPlayModeType = PlayModeType::Continue;
    group->mLoopModeBox = {true, LoopsType::NoOfLoops, 2};
    for (const char* part : {"a", "b", "c"}) game.sound(part, 0.2f, game.element("song"));
    game.event("Song", Play, "song");
    game.fire("Song");
    std::string heard;
    // The bound of 200 steps ends the loop even if the group never does.
    for (int i = 0; i < 200 && game.players(); ++i) {
        game.engine.step();
        for (const std::string& clip : game.clips("Song"))
            if (clip.size() == 1 && !heard.ends_with(clip)) heard += clip;
    }
    EXPECT_EQ(heard, "abcabc");
    EXPECT_EQ(game.players(), 0u);
}

TEST(SoundEvents, NothingStaysBehindOfGroupsWithoutASound) {
    SoundGame game;
    game.add<RandomContainer>("empty", ContainerType::RandomContainer);
    game.add<BlendContainer>("blend", ContainerType::BlendContainer);
    game.add<SwitchContainer>("switch", ContainerType::SwitchContainer);
    // Gives the blend a child that has no sound either, so a group that is not empty is covered as
    // well.
    game.add<SwitchContainer>("inner", ContainerType::SwitchContainer, game.element("blend"));
    for (const char* name : {"empty", "blend", "switch"}) {
        game.event(engine::concat("Play ", name), Play, name);
        game.fire(engine::concat("Play ", name));
        // No step lies between firing and counting, so the player must be gone when the event
        // returns.
        EXPECT_EQ(game.players(), 0u) << name;
    }
}

TEST(SoundEvents, VolumeActionsReachWhatPlaysAndWhatComes) {
    SoundGame game;
    game.add<MixerContainer>("folder", ContainerType::ActorMixer)->mSoundSourceConfig->mVolume = 0.5f;
    game.sound("tune", 5, game.element("folder"));
    game.event("Tune", Play, "tune");
    // The action's 0.2 s are a ramp: from 0.5 to 0.4 it stands at 0.45 halfway.
    game.event("Quiet", SetVolume, "tune", 0.2f)->elementList[0].mSetData = 0.4f;
    game.event("Reset", ResetVolume, "tune", 0.2f);
    game.fire("Tune");
    game.advance(0.1);
    const auto source = game.sources("Tune").at(0);
    EXPECT_FLOAT_EQ(source->volume(), 0.5f);
    game.fire("Quiet");
    game.advance(0.1);
    EXPECT_NEAR(source->volume(), 0.45, 0.02);
    game.advance(0.2);
    EXPECT_FLOAT_EQ(source->volume(), 0.4f);
    game.fire("Tune");
    game.advance(0.1);
    // The first entry is the newest source. It starts at the 0.4 set on the sound times the
    // folder's 0.5, while the older one was brought to 0.4 itself.
    EXPECT_FLOAT_EQ(game.sources("Tune").at(0)->volume(), 0.2f) << "of its folder's half";
    game.fire("Reset");
    game.advance(0.3);
    EXPECT_FLOAT_EQ(source->volume(), 0.5f);
    game.advance(5);
    EXPECT_EQ(game.players(), 0u) << "a ramp returns to the phase that it interrupted";
}

TEST(SoundEvents, TheSwitchesOfThePlayerSurviveARestart) {
    const TestFolder temporary;
    const std::string profile = temporary;
    // The first game must find no saved switches.
    std::filesystem::remove_all(profile);
    auto prepare = [](SoundGame& game) {
        game.sound<BGMContainer>("music", 3);
        game.sound("effect", 3);
        game.event("Music", Play, "music");
        game.event("Effect", Play, "effect");
        game.event("MuteOther", MuteOther);
        game.event("UnMuteOther", UnMuteOther);
    };
    {
        SoundGame game(profile);
        prepare(game);
        game.fire("Music");
        game.fire("Effect");
        game.advance(0.5);
        game.fire("MuteOther");
        game.advance(0.1);
        EXPECT_TRUE(game.sources("Effect").at(0)->muted());
        EXPECT_FALSE(game.sources("Music").at(0)->muted());
    }
    SoundGame game(profile);
    prepare(game);
    game.fire("Music");
    game.fire("Effect");
    game.advance(0.5);
    const auto effect = game.sources("Effect").at(0);
    // MuteOther was not fired in this game, so the silence comes from the profile. The effect runs
    // on unheard, and UnMuteOther makes it audible without a new start.
    EXPECT_EQ(effect->volume(), 0);
    EXPECT_EQ(game.sources("Music").at(0)->volume(), 1);
    game.fire("UnMuteOther");
    game.advance(0.1);
    EXPECT_EQ(effect->volume(), 1);
    EXPECT_TRUE(effect->isPlaying());
}

TEST(SoundEvents, WhatIsSwitchedOffInAPauseStaysSilentAfterIt) {
    SoundGame game;
    game.sound("pan", 3)->mSoundSourceConfig->mDelay = 0.5f;
    game.event("Pan", Play, "pan");
    game.event("Pause", PauseAll);
    game.event("Resume", ResumeAll);
    game.event("MuteOther", MuteOther);
    game.event("UnMuteOther", UnMuteOther);
    game.fire("Pan");
    game.advance(0.1);
    // The pause falls into the 0.5 s delay, so the sound is switched off before it has begun.
    // Resuming must not bring its volume back.
    for (const char* event : {"Pause", "MuteOther", "Resume"}) {
        game.fire(event);
        game.advance(0.1);
    }
    game.advance(1);
    const auto pan = game.sources("Pan").at(0);
    EXPECT_TRUE(pan->isPlaying());
    // Silence may come from the mute flag or from a volume of 0; either will do.
    EXPECT_TRUE(pan->muted() || pan->volume() == 0);
    game.fire("UnMuteOther");
    game.advance(0.1);
    EXPECT_FALSE(pan->muted());
    EXPECT_EQ(pan->volume(), 1);
}

TEST(SoundEvents, APauseInTheFrameOfAResumeStillLetsTheSoundEnd) {
    SoundGame game;
    game.sound("pan", 2);
    game.event("Pan", Play, "pan");
    game.event("Pause", PauseAll);
    game.event("Resume", ResumeAll);
    game.fire("Pan");
    game.advance(0.5);
    game.fire("Pause");
    game.advance(0.5);
    game.fire("Resume");
    // Within one frame the later event wins: the sound stays paused for another half second. The
    // last Resume then has 1.5 s left to play, well within the three seconds.
    game.fire("Pause");
    game.advance(0.5);
    game.fire("Resume");
    game.advance(3);
    EXPECT_EQ(game.players(), 0u);
}

TEST(SoundEvents, SoundsOfAPlaceEndWithIt) {
    SoundGame game;
    game.sound("fire", 1)->mLoopModeBox.Endless();
    game.event("Fire", Play, "fire");
    const auto stove = engine::create("stove");
    zr::SoundManager::ExecuteEvent("Fire", stove);
    game.advance(0.5);
    // The player hangs below the object given with the event, so it is destroyed with it although
    // the loop is endless.
    EXPECT_EQ(stove->childCount(), 1);
    engine::destroy(stove);
    game.advance(0.1);
    EXPECT_EQ(game.players(), 0u);
    EXPECT_EQ(engine::mixer().count(), 0);
    // A destroyed player must not be handed out again: the same event, fired without a place, has
    // to sound.
    game.fire("Fire");
    game.advance(0.1);
    EXPECT_TRUE(game.sources("Fire").at(0)->isPlaying());
}

TEST(SoundEvents, FadesFollowTheirCurves) {
    struct {
        CurveEase ease;
        float time, progress;  // of two seconds
    } cases[] = {{CurveEase::Linear, 0.5f, 0.25f},
                 {CurveEase::Linear, 3, 1},
                 {CurveEase::SCurve, 0.5f, 0.125f},
                 {CurveEase::SCurve, 1.5f, 0.875f},
                 {CurveEase::Logarithmic1, 1.995f, 1},
                 {CurveEase::Exponential2, 0, 0},
                 {CurveEase::Sine, 1, 0.875f},
                 {CurveEase::ReciprocalSine, 1, 0.125f},
                 {CurveEase::Logarithmic2, 2 / 3.f, 0.5f},
                 {CurveEase(9), 0.1f, 1}};
    for (const auto& c : cases)
        EXPECT_NEAR(RuntimeUtils::EvaluateIn(c.ease, c.time, 2), c.progress, 1e-5) << int(c.ease) << " at " << c.time;
}
