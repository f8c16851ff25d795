#include "engine/app/parts.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/renderer.h"
#include "engine/draw/visible.h"
#include "engine/ui/graphic.h"

namespace engine {

namespace {

void collect(DrawList& list) {
    const Ref<Camera> camera = Camera::main();
    const Matrix page = camera ? camera->toScreen() : Matrix(), overlay = overlayToScreen();
    for (const Seen& thing : seenThings()) {
        Drawable& drawable = thing.renderer ? static_cast<Drawable&>(*thing.renderer) : *thing.graphic;
        const Matrix& toWorld = drawable.object()->toWorld();
        if (!thing.overlay && (!camera || !camera->shows(toWorld.origin.z))) continue;
        if (thing.alpha <= 0) continue;
        list.setView(thing.overlay ? overlay : page);  // particles place themselves by it
        list.setSpace(list.view() * toWorld);
        list.setClip(thing.clip);
        list.setAlpha(thing.alpha);
        list.setMaterial(drawable.paintedWith().get());
        guarded("drawing", drawable, [&] { thing.renderer ? thing.renderer->draw(list) : thing.graphic->draw(list); });
    }
}

void drawInto(Painter& painter, const std::function<void()>& beforeShown) {
    static Static<DrawList> list;  // keeps its memory from frame to frame
    list->clear();
    collect(*list);
    const Ref<Camera> camera = Camera::main();
    painter.begin(camera ? camera->background : Color(0, 0, 0));
    list->paint(painter);
    if (beforeShown) beforeShown();
    painter.end();
}

}

void drawWorld(Painter& painter) { drawInto(painter, {}); }

Pixels renderToPixels(int width, int height) {
    Painter* painter = App::current()->parts().painter.get();
    Pixels result(width, height);
    if (painter) drawInto(*painter, [&] { result = painter->readBack().scaledTo(width, height); });
    return result;
}

}
