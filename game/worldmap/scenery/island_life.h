#pragma once
#include "game/prelude.h"

namespace engine {
class Skeleton;
}

/// What moves beside the road. Each figure and effect stands in a holder of its own, which has the scale 100.
namespace zr {

/// Gives the figures below it their skeletons, one each frame, and lets them alternate between two idle animations.
class NPCGenarater : public engine::Component {
public:
    struct DesStruct {
        std::string name, path;  ///< of a holder; of the skeleton for its figure
        FIELDS(name, path)
    };
    std::string ani1 = "aniIdle1", ani2 = "aniIdle2";
    std::vector<DesStruct> description;
    FIELDS_OF(engine::Component, ani1, ani2, description)

    void LoadDataBtname(const Ref<engine::Skeleton>& figure, const std::string& name);
    void PlayAni(const Ref<engine::Skeleton>& figure);

protected:
    void onFirstFrame() override;

private:
    engine::Routine dress(std::vector<Ref<engine::Skeleton>> figures);
};

/// Switches the holders of the particle effects below it off while they are far from the view.
class ParticleActive : public engine::Component {
protected:
    void onLateFrame() override;
};

/// The same for figures.
class SkeletonActive : public engine::Component {
protected:
    void onLateFrame() override;
};

}
