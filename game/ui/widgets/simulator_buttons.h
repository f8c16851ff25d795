#pragma once
#include "engine/ui/controls.h"
#include "engine/ui/scroll_view.h"
#include "game/prelude.h"

namespace zr {

enum class SimulatorButtonType { None, Common, Level };
ENGINE_ENUM(SimulatorButtonType, None, Common, Level)

/// Base of the entrances on the world map. What a button has no part for is skipped.
class SimulatorButtonBase : public engine::Component {
public:
    int tag = 0;
    Ref<engine::Image> bg;
    Ref<engine::Button> button;
    SimulatorButtonType mSimulatorButtonType = SimulatorButtonType::None;
    Ref<engine::Text> textName;

    virtual void setColor(engine::Color color) { bg->setColor(color); }
    void AddClick(engine::Handler<> action) {
        if (button) button->onClick.add(std::move(action));
    }
    void setClickEnable(bool enable) {
        if (button) button->interactable = enable;
    }
    void RefreshName(const std::string& name) {
        if (textName) textName->setText(name);
    }
    void RefreshVisible(bool visible) { object()->setActive(visible); }
    FIELDS_OF(engine::Component, tag, bg, button, mSimulatorButtonType, textName)
};

class SimulatorButtonCommon : public SimulatorButtonBase {};

/// Holds the parts of a list of such buttons.
class SimulatorSystem : public engine::Component {
public:
    ObjectRef baseItem, scrollContent;
    Ref<engine::ScrollView> mScrollRect;
    FIELDS_OF(engine::Component, baseItem, scrollContent, mScrollRect)
};

}
