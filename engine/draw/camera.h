#pragma once
#include <optional>

#include "engine/draw/texture.h"
#include "engine/scene/component.h"

namespace engine {

/// Sees the world without perspective. A page has one, centred on the origin, that shows 100 pixels a unit.
class Camera : public Component {
public:
    bool matchScreen = true;  ///< keeps the half-height at screen height / 200
    Color background{0, 0, 0, 1};
    float near = 0.1f, far = 200;

    float halfHeight() const;
    void setHalfHeight(float units);  ///< ends `matchScreen`

    Matrix toScreen() const;  ///< from the world to design pixels
    Vec3 screenToWorld(Vec2 screen, float z = 0) const;
    Vec2 worldToScreen(Vec3 world) const;
    Vec3 viewportToWorld(Vec2 viewport, float z = 0) const;  ///< 0 to 1 from the lower left corner
    bool shows(float z) const;

    static Ref<Camera> main();  ///< the first active one; none when the scenes have none
    void fields(Fields& f) override;

protected:
    void onEnable() override;
    void onDisable() override;

private:
    float halfHeight_ = 5.4f;
};

std::optional<Matrix> worldToScreen();  ///< of the main camera
/// Overlay canvases lie in the world like all others, and are seen as a page's camera would see them.
Matrix overlayToScreen();

/// A screen point in a UI object's own space; nothing when its canvas cannot tell (no camera).
std::optional<Vec2> screenToRect(const Object& uiObject, Vec2 screen);
bool isScreenPointInside(const Object& uiObject, Vec2 screen);
Vec2 worldToScreen(const Object& object);  ///< its own point on the screen, also on overlay canvases

Pixels renderToPixels(int width, int height);  ///< all that is visible now, drawn once more

}
