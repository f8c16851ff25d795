#pragma once
// What all game code starts from, and its precompiled header. Keep it stable: a change here builds the whole game anew.
#include "engine/draw/renderer.h"
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"

using engine::Ref;
using ObjectRef = Ref<engine::Object>;
using Callback = std::function<void()>;
