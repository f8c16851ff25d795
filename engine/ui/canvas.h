#pragma once
#include "engine/draw/camera.h"
#include "engine/draw/sorting.h"
#include "engine/scene/component.h"

namespace engine {

/// A surface for graphics. A root canvas sets its own rectangle to the screen's size / factor; a nested one draws
/// inside its parent unless it overrides the sorting. All graphics of a canvas are one item in the order of drawing.
class Canvas : public Component {
public:
    enum class Mode {
        Camera,   ///< on the plane z = 0 of the main camera: shares places and sorting with the world
        Overlay,  ///< above everything, also without a camera
        World,    ///< wherever its object stands
    };
    Mode mode = Mode::Camera;

    // Kept also while they do not matter yet: on inactive or not overriding canvases.
    const Sorting& sorting() const { return sorting_; }
    std::string_view sortingLayer() const { return sorting_.layerName(); }
    int sortingOrder() const { return sorting_.order; }
    bool setSortingLayer(std::string_view name) { return sorting_.setLayer(name); }
    void setSortingOrder(int order) { sorting_.order = order; }
    bool overridesSorting() const { return override_; }
    void setOverrideSorting(bool override) { override_ = override; }

    bool isRoot() const;
    Ref<Canvas> root() const;
    Ref<Camera> camera() const;  ///< none for an overlay, and when the scenes have none
    float scaleFactor() const;   ///< design pixels of one canvas unit
    Rect pixelRect() const;
    void fit();            ///< takes screen size and scaler over; done when it awakes
    static void fitAll();  ///< done by every layout step

    void fields(Fields& f) override;

protected:
    void onAwake() override { fit(); }
    void onEnable() override;
    void onDisable() override;

private:
    Sorting sorting_;
    bool override_ = false;
};
ENGINE_ENUM(Canvas::Mode, Camera, Overlay, World)

/// How large a canvas unit is: factor = (width / reference width)^(1−match) × (height / reference height)^match.
class CanvasScaler : public Component {
public:
    Vec2 reference{1920, 1080};
    float match = 1;
    FIELDS_OF(Component, reference, match)
};

/// Lets the graphics of its own canvas be hit by pointers. Without one a canvas is only seen.
class Raycaster : public Component {};

/// Fades and closes everything below it.
class CanvasGroup : public Component {
public:
    float alpha = 1;             ///< multiplies downwards; 0 stops nothing
    bool interactable = true;    ///< off: buttons, toggles, sliders and fields below are silent; listeners are not
    bool blocksRaycasts = true;  ///< off: pointers pass through all below
    FIELDS_OF(Component, alpha, interactable, blocksRaycasts)

    // What all groups on an object and above it say together
    static bool isInteractable(const Object& object);
    static bool blocks(const Object& object);
};

/// Clips its descendants to its own rectangle, for drawing and for pointers.
class ClipRect : public Component {};

}
