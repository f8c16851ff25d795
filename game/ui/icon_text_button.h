#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace zr {

/// A small button with a picture and a word.
class IconTextButton : public engine::Component {
public:
    engine::Ref<engine::Text> btnName;
    engine::Ref<engine::Image> icon;
    /// What is none, empty or 0 stays as it is.
    void Set(const engine::Ref<engine::Sprite>& iconSprite, const std::string& nameKey,
             std::function<void(const engine::Ref<engine::Object>&, engine::PointerEvent&)> onClick, int fontSize);
    FIELDS_OF(engine::Component, btnName, icon)
};

}
