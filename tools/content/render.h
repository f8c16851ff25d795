#pragma once
#include <string>
#include <vector>

namespace content {

extern const char* const kRenderHelp;

/// Paints a template, scene, sprite, atlas, skeleton or effect into a PNG file, without a display. `words` are those
/// behind "render"; answers the exit code.
int render(const std::vector<std::string>& words);

}
