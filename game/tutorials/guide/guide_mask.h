#pragma once
#include "game/prelude.h"

namespace TAMSOR::Guidance {

class GuideMask2DScript;
class GuideMask3DScript;

/// The masks that awoke last.
struct GuideUtility {
    static inline engine::Static<Ref<GuideMask2DScript>> active2DMask;
    static inline engine::Static<Ref<GuideMask3DScript>> active3DMask;
};

/// What both guide masks share: a tinted layer over the whole root canvas with one hole, in which the picture `shape`
/// decides what is tinted. All points are in the root canvas's space.
///
/// Vertices 0 to 3 are the screen's corners and 4 to 7 the hole's, both clockwise from the top left. A hole with a
/// nine-slice border has 8 to 11 as its inner corners and 12 to 19 on its edges.
class GuideMask : public engine::CustomGraphic, public engine::RaycastFilter {
public:
    using Points = std::vector<engine::Vec2>;
    using Corners = std::array<engine::Vec2, 4>;  ///< bottom left, top left, top right, bottom right

    bool clickThrough = true;  ///< taps on the target reach what lies below
    Ref<engine::Camera> overlayEventCamara;
    FIELDS_OF(CustomGraphic, clickThrough, overlayEventCamara, shape, size)

    static Ref<engine::Sprite> DefaultShape();

    float Size();  ///< the hole's scale about the target's centre, at most `MaxSize`
    void Size(float scale);
    float MaxSize() const;  ///< the scale at which the hole reaches the farthest edge of the screen
    bool IsValid() const;   ///< a mask on a world canvas draws nothing and catches every tap
    virtual engine::Canvas::Mode RootCanvasRenderMode();
    const Points& Vertices() const { return vertices; }
    const Points& UV() const { return uv; }
    std::span<const int> triangles() const;
    void RefreshMesh();

    /// The hole shrinks from `MaxSize` to `finalSize`, but not below 1.
    void StartZoomIn(float duration, float finalSize);
    engine::Routine ZoomIn(float duration, float finalSize);

    bool isHit(engine::Vec2 screen, const Ref<engine::Camera>& camera) const final;
    void draw(engine::DrawList& list) override;

protected:
    virtual std::optional<Corners> targetCorners() const = 0;
    virtual bool isOnTarget(engine::Vec2 screen, const Ref<engine::Camera>& camera) const = 0;
    virtual engine::Vec2 screenSize() const = 0;
    virtual engine::Vec2 halfReferenceSize() const = 0;  ///< of the screen that `MaxSize` reckons with
    virtual void addBorder() {}                          ///< appends the vertices from 8 on

    Ref<engine::Canvas> rootCanvas() const;
    Points holeAround(const Corners& target);  ///< vertices 4 to 7
    /// Moves the vertices from 4 on to `end`, then calls `arrived`.
    void glideTo(Points end, float duration, Callback arrived);

    void fill(CustomGraphic::Shape& mesh) override;
    void onEnable() override;
    void onDisable() override;

    engine::Canvas::Mode rootCanvasRenderMode = engine::Canvas::Mode::Camera;
    Ref<engine::Sprite> shape;
    float size = 1;
    Points vertices = Points(8), uv = Points(8);

private:
    engine::Routine ChangeTarget(Points end, float duration, Callback arrived);
    void writeMaterial();

    engine::RoutineHandle zoom_, glide_;
};

}
