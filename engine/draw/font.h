#pragma once
#include <string>
#include <vector>

#include "engine/data/asset.h"

namespace engine {

/// A font: a packaged outline file (`*.ttf`, `*.otf`, `*.ttc`), or a `*.asset` that names one and the fonts that help
/// out for missing letters.
class Font : public Asset {
public:
    std::string file;                    ///< resource path of the outline file
    int face = 0;                        ///< of a collection (`*.ttc`): its writing system
    std::vector<std::string> fallbacks;  ///< resource paths of fonts
    float scale = 1, lineHeight = 1.2f;  ///< relative to the text size
    void onLoaded() override;
    FIELDS_OF(Asset, file, face, fallbacks, scale, lineHeight)
};

class Resources;
void addFontReader(Resources& resources);

}
