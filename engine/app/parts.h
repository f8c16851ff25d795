#pragma once
#include <deque>
#include <mutex>

#include "engine/app/app.h"
#include "engine/audio/mixer.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/data/registry.h"
#include "engine/data/resources.h"
#include "engine/draw/painter.h"
#include "engine/draw/screen.h"
#include "engine/host/host.h"
#include "engine/motion/routine.h"
#include "engine/motion/tween.h"
#include "engine/net/request.h"
#include "engine/scene/world.h"
#include "engine/ui/input.h"

namespace engine {

/// The single services of a running game, in the order in which they are made; they end in the reverse order.
struct App::Parts {
    explicit Parts(Setup& setup);

    Folders folders;
    Clock clock;
    Random random, decoration;
    Registry registry;
    Preferences preferences;
    Resources resources;
    Device device;
    Screen screen;
    Input input;
    Mixer mixer;
    Web web;
    std::unique_ptr<Host> host;
    std::unique_ptr<Painter> painter;
    Tweens tweens;
    Routines routines;
    std::unique_ptr<World> world;

    std::vector<std::function<void()>> afterFirstScene;
    int64_t aheadOfMachine = 0;  // the game's wall clock may begin at another time
    Seconds lastTimedSave = 0;
    bool isProfileTemporary;  // made by the game itself, and deleted at its end
    bool realTime, paused = false, focused = true, quitAsked = false, quitting = false, hasQuit = false;
};

}
