#pragma once
#include "game/tutorials/guide/guide_mask.h"

namespace TAMSOR::Guidance {

/// A guide mask whose hole lies over a sprite in the world and has its shape. The camera must be centred on the origin.
/// It reports no taps.
class GuideMask3DScript : public GuideMask {
public:
    FIELDS_OF(GuideMask, target, targetCamera)

    Ref<engine::SpriteRenderer> Target();  ///< also takes over the sprite that the target shows now
    void Target(const Ref<engine::SpriteRenderer>& sprite);
    Ref<engine::Camera> TargetCamera() const { return targetCamera; }
    void TargetCamera(const Ref<engine::Camera>& camera);

    void ChangeTargetAnimated(float duration, const Ref<engine::SpriteRenderer>& otherTarget);

protected:
    std::optional<Corners> targetCorners() const override { return CornersInMaskCanvas(target); }
    bool isOnTarget(engine::Vec2 screen, const Ref<engine::Camera>& camera) const override;
    engine::Vec2 screenSize() const override;
    engine::Vec2 halfReferenceSize() const override { return screenSize() / 2; }
    void onAwake() override;
    void onDestroy() override;

private:
    std::optional<Corners> CornersInMaskCanvas(const Ref<engine::SpriteRenderer>& sprite) const;
    void takeTargetShape();

    Ref<engine::SpriteRenderer> target;
    Ref<engine::Camera> targetCamera;
};

}
