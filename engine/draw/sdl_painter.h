#pragma once
#include <memory>

#include "engine/draw/painter.h"

struct SDL_Window;

namespace engine {

/// Draws into a window, which must outlive the painter. Throws std::runtime_error when there is no OpenGL.
std::unique_ptr<Painter> makeSdlPainter(SDL_Window* window, bool waitForScreen);

}
