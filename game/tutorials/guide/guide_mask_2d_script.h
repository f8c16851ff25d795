#pragma once
#include "engine/ui/pointer.h"
#include "game/tutorials/guide/guide_mask.h"

namespace TAMSOR::Guidance {

/// The dark layer of a guide, with a hole over a UI rectangle.
class GuideMask2DScript : public GuideMask, public engine::PointerReceiver {
public:
    /// A tap on the hole, and one beside it, of any mask. With `clickThrough` on there are only the latter.
    static inline engine::Static<engine::Handlers<>> onClickTarget, onClickMask;

    FIELDS_OF(GuideMask, target, useBorder)

    ObjectRef Target() const { return target; }
    void Target(const ObjectRef& rectangle);  ///< none closes the hole
    Ref<engine::Sprite> Shape();              ///< without one it takes the default shape, with its border
    void Shape(const Ref<engine::Sprite>& sprite);
    bool UseBorder() const { return useBorder; }
    void UseBorder(bool use);  ///< the shape is drawn as a nine-slice picture
    engine::Canvas::Mode RootCanvasRenderMode() override;

    /// The hole glides to another target. Without `otherShape` it keeps its shape.
    void ChangeTargetAnimated(float duration, const ObjectRef& otherTarget, const Ref<engine::Sprite>& otherShape);

    bool receives(engine::PointerKind kind) const override { return kind == engine::PointerKind::Click; }
    void onPointer(engine::PointerKind kind, engine::PointerEvent& event) override;

protected:
    std::optional<Corners> targetCorners() const override;
    bool isOnTarget(engine::Vec2 screen, const Ref<engine::Camera>& camera) const override;
    engine::Vec2 screenSize() const override;
    engine::Vec2 halfReferenceSize() const override;
    void addBorder() override;
    void onAwake() override;
    void onDestroy() override;

private:
    /// Where a UI rectangle lies on its root canvas.
    struct TargetHelper {
        explicit TargetHelper(const ObjectRef& rectangle);
        bool IsValid() const { return target && rootCanvasScaler; }
        Corners CornersInRootCanvas() const;

        ObjectRef target;
        Ref<engine::CanvasScaler> rootCanvasScaler;
    };

    Points borderOf(const Points& hole, const ObjectRef& rectangle);
    bool isInHole(engine::Vec2 screen) const;

    ObjectRef target;
    bool useBorder = false;
};

}
