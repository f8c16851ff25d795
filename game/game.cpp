/*
 * Puts together the engine setup, which carries two functions to be run later: `registerGame`,
 * which passes one registry through the subsystems in a fixed order, and `InitLoader`, which is
 * due after the first scene.
 */
#include "game/game.h"

#include "game/foundation/singletons.h"

namespace zr {

void registerGame(engine::Registry& registry) {
    registerFoundation(registry);
    registerConfig(registry);
    registerState(registry);
    registerServices(registry);
    registerShell(registry);
    registerUi(registry);
    registerSound(registry);
    registerKitchen(registry);
    registerLevelEntry(registry);  // before the level, whose popups derive from its own
    registerLevel(registry);
    registerWorldMap(registry);
    registerRetention(registry);
    registerTutorials(registry);
    registerMonetisation(registry);
    registerActivities(registry);
    registerDevTools(registry);
}

engine::Setup baseSetup() {
    engine::Setup setup;
    setup.applicationId = "com.copperladle.game";
    setup.sortingLayers = {"Game",     "GameUI",   "EffectLayer",     "CustomerFood", "FlyFood",
                           "AnchorUI", "PopupUI",  "PopupUINewGuide", "PopupUI1",     "PopupUI2",
                           "PopupUI3", "PopupUI4", "PopupUI5",        "Loading",      "Watermark"};
    // Stored, not called: the registry that it needs comes from whoever runs the setup.
    setup.classes = registerGame;
    setup.afterFirstScene = {&Initializer::InitLoader};
    return setup;
}

}
