/*
 * Enters the UI component classes into a registry, each with its base class. Where a base has an
 * entry of its own, it comes before the classes built on it, as Graphic before Image; Component
 * and Drawable get none here.
 */
#include "engine/data/registry.h"
#include "engine/engine.h"
#include "engine/ui/collider.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/scroll_view.h"

namespace engine {

void registerUi(Registry& r) {
    r.add<Canvas, Component>();
    r.add<CanvasScaler, Component>();
    r.add<Raycaster, Component>();
    r.add<CanvasGroup, Component>();
    r.add<ClipRect, Component>();

    r.add<Graphic, Drawable>();
    r.add<Image, Graphic>();
    r.add<RawImage, Graphic>();
    r.add<Text, Graphic>();
    r.add<CustomGraphic, Graphic>();

    r.add<EventSystem, Component>();
    // Its outline() is pure virtual, so it cannot be instantiated itself; the entry serves as base
    // of the three shapes.
    r.add<Collider2D, Component>();
    r.add<BoxCollider2D, Collider2D>();
    r.add<CircleCollider2D, Collider2D>();
    r.add<PolygonCollider2D, Collider2D>();

    r.add<Control, Component>();
    r.add<Button, Control>();
    r.add<Toggle, Control>();
    r.add<Slider, Control>();
    r.add<InputField, Control>();
    r.add<Dropdown, Control>();
    // Scrollbar and ScrollView stand directly under Component, not under Control.
    r.add<Scrollbar, Component>();
    r.add<ScrollView, Component>();

    r.add<LayoutGroup, Component>();
    r.add<HorizontalLayout, LayoutGroup>();
    r.add<VerticalLayout, LayoutGroup>();
    r.add<GridLayout, LayoutGroup>();
    r.add<SizeFitter, Component>();
    r.add<LayoutItem, Component>();
    r.add<RecyclingList, Component>();
    r.add<ListItem, Component>();
}

}
