#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "game/prelude.h"

namespace zr {

/// A small button with a picture and a word.
class IconTextButton : public engine::Component {
public:
    Ref<engine::Text> btnName;
    Ref<engine::Image> icon;
    /// What is none, empty or 0 stays as it is.
    void Set(const Ref<engine::Sprite>& iconSprite, const std::string& nameKey,
             std::function<void(const ObjectRef&, engine::PointerEvent&)> onClick, int fontSize);
    FIELDS_OF(engine::Component, btnName, icon)
};

}
