/*
 * Shows one full-screen picture on an overlay canvas of its own and fades it out on request. Show
 * builds the object and keeps it in a static reference; Hide empties that reference and starts the
 * fade, which destroys the object at its end. Calls out of turn only log an error.
 */
#include "game/shell/container/static_splash.h"

#include "engine/draw/screen.h"
#include "engine/ui/controls.h"

namespace zr {

void StaticSplash::Show(const std::string& splashPath) {
    if (*shown) return engine::logError("仅能存在一个静态Splash!");
    const auto object = engine::create("__StaticSplash__");
    engine::keep(object);
    *shown = object->add<StaticSplash>();
    (*shown)->build(splashPath);
}
void StaticSplash::Hide() {
    if (!*shown) return engine::logError("需要先调用StaticSplash.Show");
    // Emptied first, so Show may build the next splash while this one fades.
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
    // A square room counts as portrait.
    const char* name = room.x > room.y ? "/Default-Landscape.png" : "/Default-Portrait.png";
    const std::string path = splashPath + name;
    image->texture = engine::load<engine::Texture>(path);
    engine::Vec2 size = room;
    if (const auto picture = image->texture) {  // covers the screen, cut off at two sides
        const engine::Vec2 own(float(picture->width()), float(picture->height()));
        // The larger ratio fills both directions: 1000 by 1000 in a room of 1080 by 1920 is scaled
        // by 1.92, and 840 of the width falls outside.
        size = own * std::max(room.x / own.x, room.y / own.y);
    }
    quad->makeRect().setSizeDelta(size);
}

void StaticSplash::fadeOut() {
    const auto image = getInChildren<engine::RawImage>();
    engine::alphaTo(image, 0, 0.3).ease(engine::Ease::Linear).delay(0.15).onComplete([self = ObjectRef(object())] {
        engine::destroy(self);
    });
}

}
