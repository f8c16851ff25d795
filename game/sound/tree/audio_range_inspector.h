/*
 * Ties a sound container to a copy of its hearing range.
 */
#pragma once
#include "game/prelude.h"
#include "game/sound/tree/containers.h"

namespace TSLibraryVestaSound {

/// Shows an author how far a container is heard.
class AudioRangeInspector : public engine::Component {
public:
    static constexpr float MINDISTANCE = 0.1f, MINOFFSET = 1;

    void InitFunc(const Ref<TSSoundConfig>& container) {
        // Must not be null. The radii are copied once, so later changes need another call; a
        // container without 3D sound gives 1 and 500.
        soundContainer = container;
        minRadius = container->GetMinDistance();
        maxRadius = container->GetMaxDistance();
    }

    Ref<TSSoundConfig> soundContainer;
    float minRadius = 0, maxRadius = 0;
    FIELDS_OF(engine::Component, soundContainer, minRadius, maxRadius)
};

}
