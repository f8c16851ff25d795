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
    r.add<Canvas, Component>("Canvas");
    r.add<CanvasScaler, Component>("CanvasScaler");
    r.add<Raycaster, Component>("Raycaster");
    r.add<CanvasGroup, Component>("CanvasGroup");
    r.add<ClipRect, Component>("ClipRect");

    r.add<Graphic, Drawable>("Graphic");
    r.add<Image, Graphic>("Image");
    r.add<RawImage, Graphic>("RawImage");
    r.add<Text, Graphic>("Text");
    r.add<CustomGraphic, Graphic>("CustomGraphic");

    r.add<EventSystem, Component>("EventSystem");
    r.add<Collider2D, Component>("Collider2D");
    r.add<BoxCollider2D, Collider2D>("BoxCollider2D");
    r.add<CircleCollider2D, Collider2D>("CircleCollider2D");
    r.add<PolygonCollider2D, Collider2D>("PolygonCollider2D");

    r.add<Control, Component>("Control");
    r.add<Button, Control>("Button");
    r.add<Toggle, Control>("Toggle");
    r.add<Slider, Control>("Slider");
    r.add<InputField, Control>("InputField");
    r.add<Dropdown, Control>("Dropdown");
    r.add<Scrollbar, Component>("Scrollbar");
    r.add<ScrollView, Component>("ScrollView");

    r.add<LayoutGroup, Component>("LayoutGroup");
    r.add<HorizontalLayout, LayoutGroup>("HorizontalLayout");
    r.add<VerticalLayout, LayoutGroup>("VerticalLayout");
    r.add<GridLayout, LayoutGroup>("GridLayout");
    r.add<SizeFitter, Component>("SizeFitter");
    r.add<LayoutItem, Component>("LayoutItem");
    r.add<RecyclingList, Component>("RecyclingList");
    r.add<ListItem, Component>("ListItem");
}

}
