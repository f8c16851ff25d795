#pragma once
#include "engine/draw/camera.h"
#include "engine/ui/controls.h"
#include "tests/support/test_engine.h"

/// A page with a camera, an event system and one canvas, 1920 × 1080 units with its middle at (0, 0).
struct Page : TestEngine {
    engine::Ref<engine::Object> canvas, events;

    explicit Page(Options options = {}) : TestEngine(std::move(options)) {
        engine::create("camera")->add<engine::Camera>();
        camera()->setPosition({0, 0, -100});
        events = engine::create("EventSystem");
        events->add<engine::EventSystem>();
        canvas = engine::create("canvas");
        canvas->add<engine::Canvas>();
        canvas->add<engine::Raycaster>();
    }
    engine::Ref<engine::Object> camera() const { return engine::find("camera"); }

    /// An object with a frame, around a place that is measured from the middle of its parent.
    static engine::Ref<engine::Object> box(const std::string& name, const engine::Ref<engine::Object>& parent,
                                           engine::Vec2 at, engine::Vec2 size) {
        const auto object = engine::create(name, parent);
        object->makeRect().setSizeDelta(size);
        object->rect()->setAnchoredPosition(at);
        return object;
    }
    static engine::Ref<engine::Image> image(const std::string& name, const engine::Ref<engine::Object>& parent,
                                            engine::Vec2 at, engine::Vec2 size) {
        return box(name, parent, at, size)->add<engine::Image>();
    }
};
