#include "engine/data/registry.h"
#include "engine/engine.h"
#include "engine/scene/template.h"

namespace engine {

// In "classes.cpp" of each folder.
void registerMotion(Registry& registry);
void registerDrawing(Registry& registry);
void registerUi(Registry& registry);
void registerAudio(Registry& registry);

void registerEngine(Registry& registry) {
    typeInfo<Object>();  // fields may refer to plain objects
    typeInfo<Component>();
    typeInfo<Asset>();
    registry.add<Curve, Asset>();
    registry.add<TextAsset, Asset>();
    registry.add<Template, Asset>();
    registerMotion(registry);
    registerDrawing(registry);
    registerUi(registry);
    registerAudio(registry);
}

}
