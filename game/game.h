#pragma once
#include "engine/app/app.h"

namespace zr {

// Every subsystem registers its own classes, in "game/<subsystem>/classes.cpp".
void registerFoundation(engine::Registry& registry);
void registerConfig(engine::Registry& registry);
void registerState(engine::Registry& registry);
void registerServices(engine::Registry& registry);
void registerShell(engine::Registry& registry);
void registerUi(engine::Registry& registry);
void registerSound(engine::Registry& registry);
void registerKitchen(engine::Registry& registry);
void registerLevel(engine::Registry& registry);
void registerWorldMap(engine::Registry& registry);
void registerLevelEntry(engine::Registry& registry);
void registerRetention(engine::Registry& registry);
void registerTutorials(engine::Registry& registry);
void registerMonetisation(engine::Registry& registry);
void registerActivities(engine::Registry& registry);
void registerDevTools(engine::Registry& registry);

/// All classes of the game that templates, popups and data files create by name.
void registerGame(engine::Registry& registry);

/// What every start of this game has in common: its id, its sorting layers, its classes and the start of its managers.
engine::Setup baseSetup();

}
