#pragma once
#include "game/prelude.h"

namespace engine {
class Skeleton;
}

namespace zr {

/// A figure that crosses the map, now from one side, now from the other.
class Whales : public engine::Component {
public:
    Ref<engine::Skeleton> whalesSke;
    ObjectRef fromPos, endPos;
    bool isfrom = true;
    FIELDS_OF(engine::Component, whalesSke, fromPos, endPos, isfrom)

protected:
    void onAwake() override;

private:
    void jump();
};

}
