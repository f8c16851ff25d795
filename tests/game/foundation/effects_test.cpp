/*
 * Plays the effects on one icon and interrupts them at awkward moments. The rule behind most cases
 * is that an effect begun again starts from the resting size or angle, not from the one it was
 * caught in, so that repeats don't add up. Particle effects are checked for their drawing order
 * and for being gone afterwards, and cooking sounds by the log lines they leave.
 */
#include "engine/draw/particles.h"
#include "engine/scene/template.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/data_manager.h"
#include "game/foundation/util/extensions.h"
#include "game/game.h"
#include "game/sound/sound_log.h"
#include "game/sound/ts_sound_script.h"
#include "tests/support/test_engine.h"

using namespace engine;
using namespace zr;

namespace {

struct Effects : testing::Test {
    TestEngine engine;
    Ref<Object> icon = create("icon");
    // The effects look up these curves in the resources, so they are added before a test begins.
    void SetUp() override {
        typeInfo<Curve>();
        for (const char* name : {"Huxi", "QTan"})
            resources().add(concat("AnimationCurves/", name), std::make_unique<Curve>());
    }
    float size() const { return icon->localScale().x; }
    // Angles read back from 0 to 360; this turns 350 into -10, so that a tilt to either side can
    // be compared with 0.
    float tilt() const {
        const float angle = icon->angles().z;
        return angle > 180 ? angle - 360 : angle;
    }
};

TEST_F(Effects, BegunAgainReplaceTheRunningOneFromTheRestingSize) {
    icon->setLocalScale(2);
    GameUtil::PlayBreathAction(icon, 1.5f, 1);
    engine.advance(0.5);
    EXPECT_NEAR(size(), 2.5f, 0.1f);
    GameUtil::PlayBreathAction(icon, 1.5f, 1);
    // The second start puts the size back from about 2.5 to 2 before any frame passes. The count
    // of 1 below shows that the first tween was replaced.
    EXPECT_EQ(size(), 2);
    engine.advance(0.5);
    EXPECT_NEAR(size(), 2.5f, 0.1f);
    EXPECT_EQ(tweens().count(), 1);
    const float now = size();
    Interaction::StopBreathAction(icon);
    engine.advance(0.2);
    // Stopping this effect leaves the size where it was, unlike the tip and dot effects below,
    // which go back to their angle.
    EXPECT_EQ(size(), now);
}

TEST_F(Effects, PopBackToTheRestingSizeAndThenAnswer) {
    icon->setActive(false);
    int answers = 0;
    auto answer = [&] {
        // By the time of the answer the size must be exactly at rest, so that a callback may start
        // the next effect.
        EXPECT_EQ(size(), 1);
        ++answers;
    };
    EXPECT_EQ(GameUtil::PlayQAction(icon, 1.2f, 0.3f, true, answer), 0.3f);
    EXPECT_TRUE(icon->isActive());
    engine.advance(0.4);
    EXPECT_EQ(answers, 1);
    // An unknown curve name plays nothing, returns a length of 0 and never answers: the final
    // count of 2 has no room for it.
    EXPECT_EQ(GameUtil::PlayQAction(icon, "nowhere", 1.2f, 0.3f, true, answer), 0);
    EXPECT_FLOAT_EQ(GameUtil::playCCQAction(icon, answer), 0.2f);
    engine.advance(0.1);
    // Begins while the pop of 0.2 s is half done. That one's answer is lost, and only this one's
    // comes.
    EXPECT_FLOAT_EQ(GameUtil::playCCQAction2(icon, answer), 0.18f);
    engine.advance(0.4);
    EXPECT_EQ(answers, 2) << "the first of two pops was replaced";
}

TEST_F(Effects, ATipStoppedInMidSwingStandsAsAtFirst) {
    icon->setAngles({0, 0, 10});
    for (int i = 0; i < 10; ++i) {
        // A repeating tip has no end and returns -1 as its length. Each start must show the angle
        // of 10 at once.
        EXPECT_EQ(Interaction::PlayTipEx(icon, 1, /*loopCount=*/3, /*intervalTime=*/1, /*isRepeat=*/true, 1), -1);
        EXPECT_NEAR(tilt(), 10, 1e-3f);
        // The two waits catch the swing at different moments, and the check after them makes sure
        // that it really is tilted then.
        engine.advance(i % 2 ? 0.08 : 0.15);
        EXPECT_GT(std::abs(tilt() - 10), 0.5f);
    }
    Interaction::StopTipEx(icon);
    EXPECT_NEAR(tilt(), 10, 1e-3f);
    // Without repeat the call returns the real length, so one second is enough to see it end.
    EXPECT_FLOAT_EQ(Interaction::PlayTipEx(icon, 1, /*loopCount=*/3, /*intervalTime=*/0, /*isRepeat=*/false, 1), 0.66f);
    engine.advance(1);
    EXPECT_NEAR(tilt(), 10, 1e-2f);
}

TEST_F(Effects, ShakesLeaveNoTilt) {
    Interaction::PlayNewDotAnim(icon, 5);
    engine.advance(0.1);
    EXPECT_GT(std::abs(tilt()), 1);
    Interaction::StopNewDotAnim(icon);
    EXPECT_EQ(tilt(), 0);
    icon->setAngles({0, 0, 20});
    // Starts 0.13 s apart must still end at 20 degrees, so none may take the tilt it finds for the
    // resting angle.
    for (int i = 0; i < 3; ++i) {
        Interaction::PlayShakeRotateEffect(icon, 1, 3, 8, 0.2f, false);
        engine.advance(0.13);
    }
    engine.advance(1.2);
    EXPECT_NEAR(tilt(), 20, 1e-3f);
}

TEST_F(Effects, MoveInFromTheLeftOrBelowAndOutToTheRight) {
    icon->setLocalPosition({3, 2});
    std::string said;
    // Moving in from the right is not offered: the tween has no length and 'x' is never said.
    EXPECT_FALSE(Interaction::MoveIn(
                     icon, [&] { said += 'x'; }, Interaction::RIGHT, 0.2f)
                     .duration() > 0);
    Interaction::MoveIn(
        icon, [&] { said += 'i'; }, Interaction::LEFT, 0.2f);
    // The icon jumps outside at once, before the first frame, and then returns to the place it had
    // before the call.
    EXPECT_FLOAT_EQ(icon->localPosition().x, -10.8f);
    engine.advance(0.3);
    EXPECT_EQ(icon->localPosition(), Vec3(3, 2));
    Interaction::MoveOut(
        icon, [&] { said += icon->isActive() ? 'x' : 'o'; }, Interaction::RIGHT, 0.2f);
    engine.advance(0.3);
    EXPECT_EQ(said, "io");
}

TEST_F(Effects, ParticlesAreSortedPlayedAndGone) {
    auto effect = std::make_unique<Template>();
    // One system on the root and one on its child, both without loop: emission ends after 0.2 s
    // and the last particle 0.1 s later.
    effect->tree = parseJson(
        R"({"name": "puff", "active": false, "components": [{"type": "ParticleSystem", "loop": false, "duration": 0.2, "life": [0.1, 0.1]}],
        "children": [{"name": "a", "components": [{"type": "ParticleSystem", "loop": false, "duration": 0.2, "life": [0.1, 0.1]}]}]})");
    resources().add("Particles/puff.prefab", std::move(effect));
    auto orders = [](const Ref<Object>& object) {
        std::string text;
        for (const auto& r : object->getAllInChildren<Renderer>(true))
            text += concat(r->sortingLayer(), r->sortingOrder(), " ");
        return text;
    };
    const auto one = GameUtil::PlayParticleFromResource("Particles/puff", icon, {1, 0}, 2, "Game", 0, true);
    // Each text lists the root first and the child second. From a base of 10 the child gets 11,
    // and the sequence variant raises the root to 20.
    EXPECT_EQ(orders(one), "Game0 Game0 ");
    EXPECT_EQ(orders(ParticleUtil::PlayParticleFromResource("Particles/puff", icon, {}, /*scale=*/1, "Game", 10,
                                                            /*autoDestroy=*/true)),
              "Game10 Game11 ");
    EXPECT_EQ(orders(ParticleUtil::playEffectInSequence("Particles/puff.prefab", icon, "Game", 10)), "Game20 Game11 ");
    EXPECT_EQ(icon->childCount(), 3);
    engine.advance(0.15);
    // At 0.15 s the effect is still emitting and must exist; at 0.65 s all three have removed
    // themselves from the icon.
    EXPECT_TRUE(one);
    engine.advance(0.5);
    EXPECT_EQ(icon->childCount(), 0);
    EXPECT_FALSE(
        ParticleUtil::PlayParticleFromResource("nothing", icon, {}, /*scale=*/1, "Game", 1, /*autoDestroy=*/true));
    // The name gets its ".prefab" added when it has none, as the log shows.
    EXPECT_TRUE(engine.hasLogged("[nothing.prefab]Can't find ParticleSystem Component"));
}

TEST(WorkSounds, EndWithTheLastCookerOfTheirKind) {
    TestEngine engine({.classes = registerGame});
    auto setting = std::make_unique<TSLibraryVestaSound::SoundGlobalSetting>();
    setting->soundLog = true;  // it tells the unknown events that are asked for
    resources().add("SoundGlobalSetting", std::move(setting));
    TSLibraryVestaSound::SoundEnterScript::SoundObjectInit();
    auto stopsAfter = [&](const char* area) {
        GameUtil::stopAudioWork("frying", area, "hush");
        // Counts in the whole log, so the numbers add up over the calls: 1 and then 2 mean one
        // request each.
        return std::ranges::count_if(engine.log(), [](auto& line) { return line.text.ends_with("SoundEvent : hush"); });
    };
    GameUtil::addAudioCount("frying", "1");
    GameUtil::addAudioCount("frying", "2");
    EXPECT_EQ(stopsAfter("1"), 0);
    // Area 2 is still frying, so stopping area 1 again must not silence it.
    EXPECT_EQ(stopsAfter("1"), 0) << "stopped already";
    EXPECT_EQ(stopsAfter("2"), 1);
    // With no cooker left, another stop asks for the event once more.
    EXPECT_EQ(stopsAfter("2"), 2);

    const auto silent = GameUtil::AddVestaButtonClickEvent(
        create("button"), [](auto&) {}, true, "");
    silent->onClick();
    EXPECT_TRUE(engine.log().back().text.ends_with("SoundEvent : ")) << "the event without a name is asked for, too";
}

}
