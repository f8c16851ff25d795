#include "game/ui/panels/loading_scene_script.h"

#include "engine/scene/template.h"
#include "game/game.h"
#include "tests/support/test_engine.h"

using namespace engine;

namespace {

TEST(LoadingSceneScript, CanBeAskedForAgainWhenItIsOver) {
    TestEngine engine{{.classes = zr::registerGame}};
    for (const char* name : {"Map", "Kitchen", "Between"}) {
        auto scene = std::make_unique<Template>();
        scene->isScene = true;
        scene->tree =
            parseJson(std::string_view(name) == "Between"
                          ? R"({"roots": [{"name": "loader", "components": [{"type": "LoadingSceneScript"}]}]})"
                          : R"({"roots": []})");
        resources().add(concat(name, ".scene"), std::move(scene));
    }
    for (const char* target : {"Map", "Kitchen"}) {
        zr::LoadingSceneScript::Load(target, "Between", 0.1f);
        zr::LoadingSceneScript::Load("Between", "Between", 0);  // not while one is under way
        engine.until([&] { return bool(find("loader")); }, 1);
        engine.until([&] { return !find("loader"); }, 2);
        EXPECT_EQ(activeScene(), target);
        EXPECT_EQ(loadedScenes().size(), 1u);
    }
}

}
