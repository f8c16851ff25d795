/*
 * Holds small components that share no state: a splash picture, a panel fitted by its anchors, a
 * sorting layer for renderers and an input field that empties itself. The splash is driven by
 * static calls, Show first and then Hide, with one static reference between them. The others start
 * from their own frame callbacks, and the sorting one can also be called from outside.
 */
#include "game/shell/container/screen_helpers.h"

#include "engine/data/files.h"
#include "engine/draw/screen.h"
#include "engine/ui/controls.h"

namespace zr {

// Splash

void StaticSplash::Show(const std::string& splashPath) {
    if (*shown) return engine::logError("仅能存在一个静态Splash!");
    const auto object = engine::create("__StaticSplash__");
    engine::keep(object);
    *shown = object->add<StaticSplash>();
    (*shown)->build(splashPath);
}
void StaticSplash::Hide() {
    if (!*shown) return engine::logError("需要先调用StaticSplash.Show");
    // The reference is emptied before the fade starts, so a new Show is accepted while the old
    // picture is still fading.
    std::exchange(*shown, nullptr)->fadeOut();
}

void StaticSplash::build(const std::string& splashPath) {
    object()->makeRect();
    const auto canvas = object()->add<engine::Canvas>();
    canvas->mode = engine::Canvas::Mode::Overlay;
    canvas->setSortingLayer("Watermark");
    object()->add<engine::CanvasScaler>();
    canvas->fit();

    const auto quad = engine::create("__splashQuad", object());
    const auto image = quad->add<engine::RawImage>();
    const engine::Vec2 room = object()->makeRect().size();
    const char* name = room.x > room.y ? "/Default-Landscape.png" : "/Default-Portrait.png";
    const std::string path = splashPath + name;
    image->texture = engine::load<engine::Texture>(path);
    engine::Vec2 size = room;
    // Without a picture the quad keeps the size of the canvas.
    if (const auto picture = image->texture) {  // covers the screen, cut off at two sides
        const engine::Vec2 own(float(picture->width()), float(picture->height()));
        // The larger ratio wins: a picture of 1000 by 1000 in a room of 1920 by 1080 is scaled by
        // 1.92 to 1920 by 1920, which leaves 840 of its height outside.
        size = own * std::max(room.x / own.x, room.y / own.y);
    }
    quad->makeRect().setSizeDelta(size);
}

void StaticSplash::fadeOut() {
    const auto image = getInChildren<engine::RawImage>();
    // The whole object goes, canvas and quad together, but only once the delay and the fade are
    // over.
    engine::alphaTo(image, 0, 0.3).delay(0.15).onComplete([self = engine::Ref<engine::Object>(object())] {
        engine::destroy(self);
    });
}

// Safe area

bool SafeAreaUGUI::IsIphoneXSeries() {
    const auto [low, high] = std::minmax(float(engine::screen().width), float(engine::screen().height));
    return high / low > 1.8277777f;
}

void SafeAreaUGUI::onAwake() {
    if (object()->rect()) {
        Panel = object();
        Refresh();
        return;
    }
    engine::logError("Cannot apply safe area - no RectTransform found on ", name());
    engine::destroy(engine::Ref<engine::Object>(object()));
}

void SafeAreaUGUI::Refresh() {
    if (!Panel) return;
    const float width = float(engine::screen().width), height = float(engine::screen().height);
    engine::Rect area{0, 0, width, height};
    if (IsIphoneXSeries())
        area = width > height ? engine::Rect{100, 0, width - 200, height} : engine::Rect{0, 100, width, height - 200};
    if (area == LastSafeArea) return;
    // Stored before the switches apply, because the test above compares full areas.
    LastSafeArea = area;
    if (!ConformX) area.x = 0, area.width = width;
    if (!ConformY) area.y = 0, area.height = height;
    // Anchors are shares of the screen: an area of {0, 100, 1000, 1800} on 1000 by 2000 gives (0,
    // 0.05) and (1, 0.95).
    Panel->rect()->setAnchors({area.x / width, area.y / height},
                              {(area.x + area.width) / width, (area.y + area.height) / height});
    engine::logInfo(
        engine::format("New safe area applied to {0}: x={1}, y={2}, w={3}, h={4} on full extents w={5}, h={6}", name(),
                       area.x, area.y, area.width, area.height, width, height));
}

// Sorting

void SortLayerHelperScript::onAwake() {
    // The first frame runs this again, which also catches renderers that were added after waking.
    if (!autoSet) return;
    AutoGetContent();
    ResetValue();
}
void SortLayerHelperScript::AutoGetContent() { renderers = object()->getAllInChildren<engine::Renderer>(); }
void SortLayerHelperScript::ResetValue() {
    for (const auto& renderer : renderers) {
        if (!renderer) continue;
        renderer->setSortingLayer(layerName);
        renderer->setSortingOrder(layerValue);
    }
}
// Gathers again, so renderers added since the last call get the name and the order too.
void SortLayerHelperScript::LayerName(const std::string& name) {
    layerName = name;
    AutoGetContent();
    ResetValue();
}
// Works on the list as last gathered. If nothing has been gathered yet, the value is just stored
// for a later ResetValue.
void SortLayerHelperScript::LayerValue(int value) {
    layerValue = value;
    ResetValue();
}

void FocusInputFields::onFirstFrame() {
    // Connected with this component as the owner; without an input field beside it nothing
    // happens.
    if (const auto field = get<engine::InputField>()) field->onSelected.connect(this, [this] { OnSelect(); });
}
void FocusInputFields::OnSelect() {
    if (const auto field = get<engine::InputField>()) field->setText("");
}

}
