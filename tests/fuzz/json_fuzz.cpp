// Feeds broken texts to everything that reads JSON: trees, records, templates and curves. Built and run like
// "nrbf_fuzz.cpp", with the package's templates as a beginning:
//
//   mkdir /tmp/texts && cp build/content/Prefabs/Widgets/*.prefab /tmp/texts
//
// What it finds becomes a row in tests/engine/data/data_test.cpp or tests/engine/scene/template_test.cpp.
#include "engine/app/app.h"
#include "engine/data/json.h"
#include "engine/engine.h"
#include "engine/scene/template.h"

namespace {
struct Inner {
    float part = 0;
    std::vector<Inner> more;
    FIELDS(part, more)
};
struct Outer {
    int number = 0;
    int64_t large = 0;
    bool flag = false;
    std::string text;
    engine::Color color;
    engine::Vec3 place;
    std::vector<Inner> list;
    engine::OrderedMap<int, Inner> map;
    std::shared_ptr<Inner> maybe;
    engine::Any anything;
    FIELDS(number, large, flag, text, color, place, list, map, maybe, anything)
};
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static engine::App* app = [] {
        engine::setLogOutput(false);
        return new engine::App({});
    }();
    const std::string_view text(reinterpret_cast<const char*>(data), size);
    try {
        const engine::Any tree = engine::parseJson(text);
        if (!(engine::parseJson(engine::writeJson(tree)) == tree)) __builtin_trap();
        engine::curveKeys(tree);
        engine::Template file;
        file.tree = tree;
        file.isScene = tree.has("roots");
        engine::check(file);
        app->step(0);
        const auto outer = engine::fromJson<Outer>(text);
        engine::fromRecordJson<Outer>(engine::toRecordJson(outer));
    } catch (const engine::DataError&) {}
    return 0;
}
