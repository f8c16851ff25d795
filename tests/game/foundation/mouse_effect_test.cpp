/*
 * Checks that a tap on an empty place shows the effect there, on the expected sorting layer, and
 * that it goes back to its pool when it has finished.
 */
#include "game/foundation/effects/mouse_effect.h"

#include "engine/draw/particles.h"
#include "engine/draw/screen.h"
#include "engine/scene/template.h"
#include "game/foundation/input/input_manager.h"
#include "tests/support/test_page.h"

using namespace engine;
using namespace zr;

namespace {

TEST(MouseEffect, SparklesWhereNothingWasTapped) {
    Page page;
    InputManager::getInstance();
    auto burst = std::make_unique<Template>();
    burst->tree = parseJson(R"({"name": "burst", "children": [
        {"name": "a", "components": [{"type": "ParticleSystem", "loop": false, "duration": 0.1, "life": [0.1, 0.1]}]}]})");
    // Taken before the move below, after which burst is empty.
    const Ref<Template> eff = burst.get();
    resources().add("burst.prefab", std::move(burst));
    create("effect")->add<MouseEffect>()->eff = eff;
    page.step();
    page.tap(Vec2(1060, 540));
    const Ref<Object> shown = find("burst");
    ASSERT_TRUE(shown);
    // 100 pixels right of the middle at 960 are one unit in the world.
    EXPECT_NEAR(shown->position().x, 1, 1e-4f);
    EXPECT_EQ(shown->getInChildren<ParticleSystem>()->sortingLayer(), "PopupUI2");
    // The burst lasts 0.1 seconds and its particles live 0.1 more, so half a second is ample.
    page.advance(0.5);
    EXPECT_TRUE(shown && !shown->isActive()) << "back in its pool";
}

}
