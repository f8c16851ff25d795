#pragma once
#include <string>

#include "engine/core/math.h"

namespace zr {

struct TutorialConfigTemplate;

/// One tip that a tutorial shows.
class TutorialConfig {
public:
    std::string id, note, tips;  ///< `tips` is a text key
    engine::Vec2 pos;
    std::string anim;
    bool needFormula = false;
    std::string image;
    bool autoAujustPos = false;  ///< the box stands beside what the tip is about, not at `pos`

    void unmarshal(const TutorialConfigTemplate& row);
    bool isFoodBurnt() const { return id == "27" || id == "9902"; }  ///< the cook looks worried
};

}
