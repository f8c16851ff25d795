#include "game/shell/container/daddy.h"

#include "engine/ui/controls.h"
#include "engine/ui/input.h"

namespace zr {

Ref<Daddy> Daddy::Instance() {
    if (const auto found = engine::findFirst<Daddy>()) return found;
    return engine::create("Daddy")->add<Daddy>();
}

void Daddy::onAwake() {
    if (engine::findFirst<Daddy>() != this) {
        engine::logInfo("Destroying Daddy Script, already exists...");
        engine::destroy(object());
        return;
    }
    engine::keep(object());
    listener_ = engine::listenToLog([this](const engine::LogLine& line) { HandleLog(line); });
}
void Daddy::onDestroy() {
    if (listener_ >= 0) engine::stopListening(listener_);
}

// The log

void Daddy::HandleLog(const engine::LogLine& line) {
    const bool error = line.level >= engine::LogLevel::Error, warning = line.level == engine::LogLevel::Warning;
    const PrintType type = error ? PrintType::Error : warning ? PrintType::Warning : PrintType::Normal;
    const char* color = error ? "#ff6060" : warning ? "#ffe060" : "#ffffff";
    const std::string time = engine::formatDate(engine::clock().local(), "HH:mm:ss");
    lines_.push_back({type, engine::concat(time, " <color=", color, ">", line.text, "</color>\n")});
    if (std::ranges::count(lines_, type, &Line::type) > ptrdiff_t(kLines))
        lines_.erase(std::ranges::find(lines_, type, &Line::type));
    isOpen_ = isOpen_ || error;
    changed_ = true;
}
std::string Daddy::log(PrintType type) const {
    std::string all;
    for (const Line& line : lines_)
        if (type == PrintType::All || line.type == type) all += line.text;
    return all;
}
void Daddy::Clear() {
    lines_.clear();
    changed_ = true;
}
void Daddy::Print(PrintType type) {
    mPrintType = type;
    changed_ = true;
}

// The window

void Daddy::onFrame() {
    if (engine::input().touches().size() > 7) isOpen_ = true;
    if (isOpen_ && !window_) open();
    if (window_ && std::exchange(changed_, false)) show();
}

void Daddy::open() {
    window_ = engine::create("window", object());
    window_->makeRect();
    const auto canvas = window_->add<engine::Canvas>();
    canvas->mode = engine::Canvas::Mode::Overlay;
    canvas->setSortingLayer("Watermark");
    canvas->setSortingOrder(1000);
    window_->add<engine::CanvasScaler>();
    window_->add<engine::Raycaster>();
    canvas->fit();

    const auto background = engine::create("background", window_);
    background->makeRect().setAnchors({0, 0}, {1, 1});
    background->rect()->setOffsets({0, 0}, {0, 0});
    background_ = background->add<engine::Image>();
    background_->raycast = false;
    InspectorGUIUpdated();

    const auto text = engine::create("log", window_);
    text->makeRect().setAnchors({0, 0}, {1, 1});
    text->rect()->setOffsets({20, 20}, {-20, -90});
    view_ = text->add<engine::Text>();
    engine::TextStyle style;
    style.font = engine::load<engine::Font>("Fonts/POETSENONE-REGULAR SDF.asset");
    style.size = 22;
    style.align = engine::Align::BottomLeft;
    view_->setStyle(style);
    view_->raycast = false;

    const std::pair<const char*, Callback> buttons[] = {{"Clear", [this] { Clear(); }},
                                                        {"Hide", [this] { OpenOrCloseWindow(!isLogWindowOpen_); }},
                                                        {"Error", [this] { Print(PrintType::Error); }},
                                                        {"Warning", [this] { Print(PrintType::Warning); }},
                                                        {"Info", [this] { Print(PrintType::Normal); }},
                                                        {"All", [this] { Print(PrintType::All); }}};
    float x = 90;
    for (const auto& [name, action] : buttons) button(name, {std::exchange(x, x + 170), -45}, action);

    commandGrid_ = engine::create("commands", window_);
    commandGrid_->makeRect().setAnchors({0, 0}, {1, 1});
    commandGrid_->rect()->setOffsets({0, 0}, {0, 0});
    for (size_t i = 0; i < commands->size(); ++i) {
        const engine::Vec2 at{90 + 170 * float(i % 4), -130 - 70 * float(i / 4)};
        button((*commands)[i].msg, at, (*commands)[i].CommandInvoker)->setParent(commandGrid_);
    }
    OpenOrCloseWindow(true);
}

ObjectRef Daddy::button(const std::string& text, engine::Vec2 at, Callback action) {
    const auto made = engine::create(text, window_);
    engine::UiRect& frame = made->makeRect();
    frame.setAnchors({0, 1}, {0, 1});
    frame.setSizeDelta({160, 60});
    frame.setAnchoredPosition(at);
    made->add<engine::Image>()->setColor({0, 0, 0, 0.7f});
    made->add<engine::Button>()->onClick.add(std::move(action));
    const auto label = engine::create("label", made);
    label->makeRect().setSizeDelta({150, 50});
    const auto words = label->add<engine::Text>();
    engine::TextStyle style = view_->style();
    style.align = engine::Align::Center;
    words->setStyle(style);
    words->setText(text);
    words->raycast = false;
    return made;
}

void Daddy::InspectorGUIUpdated() {
    if (background_)
        background_->setColor({BackgroundColor.r, BackgroundColor.g, BackgroundColor.b, BackgroundOpacity});
}
void Daddy::OpenOrCloseWindow(bool isOpen) {
    isLogWindowOpen_ = isOpen;
    if (!window_) return;
    view_->object()->setActive(isOpen);
    commandGrid_->setActive(!isOpen);
}
void Daddy::show() { view_->setText(log(mPrintType)); }

}
