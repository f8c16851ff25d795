/*
 * Holds a container together with a copy of its hearing distances, taken once in InitFunc.
 */
#pragma once
#include "game/sound/containers.h"

namespace TSLibraryVestaSound {

/// Shows an author how far a container is heard.
class AudioRangeInspector : public engine::Component {
public:
    static constexpr float MINDISTANCE = 0.1f, MINOFFSET = 1;

    // The container must not be null; a later change to its distances needs another call.
    void InitFunc(const engine::Ref<TSSoundConfig>& container) {
        soundContainer = container;
        minRadius = container->GetMinDistance();
        maxRadius = container->GetMaxDistance();
    }

    engine::Ref<TSSoundConfig> soundContainer;
    float minRadius = 0, maxRadius = 0;
    FIELDS_OF(engine::Component, soundContainer, minRadius, maxRadius)
};

}
