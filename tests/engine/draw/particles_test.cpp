#include "engine/draw/particles.h"

#include "tests/support/test_engine.h"

using namespace engine;

namespace {

TEST(Particles, BurstsEndAndLoopsEndWhenTheyAreStopped) {
    TestEngine engine;
    const Ref<Object> effect = create("effect");  // the root has no system itself
    EXPECT_TRUE(haveParticlesStopped(effect));
    const Ref<ParticleSystem> burst = create("burst", effect)->add<ParticleSystem>();
    burst->loop = false;
    burst->duration = 0.5f;
    burst->rate = 0;
    burst->bursts = {{0.1f, 5}};
    const Ref<ParticleSystem> loop = create("loop", effect)->add<ParticleSystem>();
    burst->restart(false);
    loop->restart(false);
    engine.advance(0.3);
    EXPECT_EQ(burst->count(), 5);
    EXPECT_FALSE(haveParticlesStopped(effect));
    engine.advance(3);
    EXPECT_TRUE(burst->hasStopped(false));
    EXPECT_GT(loop->count(), 5);
    stopParticles(effect);
    engine.step();
    EXPECT_FALSE(haveParticlesStopped(effect)) << "living particles finish";
    engine.advance(1.1);
    EXPECT_TRUE(haveParticlesStopped(effect));
    playParticles(effect);
    engine.advance(0.3);
    EXPECT_EQ(burst->count(), 5);
}

TEST(Particles, ALoopRepeatsItsBursts) {
    TestEngine engine;
    const Ref<ParticleSystem> glow = create("glow")->add<ParticleSystem>();
    glow->rate = 0;
    glow->duration = 0.4f;
    glow->life = {0.8f, 0.8f};
    glow->bursts = {{0, 1}};
    glow->prewarm = true;
    glow->restart(false);
    for (int i = 0; i < 300; ++i) {
        engine.step();
        ASSERT_GT(glow->count(), 0) << i;
    }
}

TEST(Particles, TrailsStayBehindAndSizesIgnoreTheCanvas) {
    TestEngine engine;
    const Ref<Object> icon = create("icon");
    icon->setLocalScale(0.01f);
    const Ref<ParticleSystem> trail = create("trail", icon)->add<ParticleSystem>();
    trail->speed = {0, 0};
    trail->size = {1, 1};
    trail->rate = 60;
    trail->worldSpace = true;
    for (int i = 0; i < 30; ++i) {
        icon->setPosition({float(i) / 10, 0});
        engine.step();
    }
    EXPECT_NEAR(trail->bounds().x, -0.5f, 0.1f);
    EXPECT_NEAR(trail->bounds().right(), 3.4f, 0.1f);
    EXPECT_NEAR(trail->bounds().height, 1, 0.01f);
}

}
