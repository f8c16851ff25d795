/*
 * Collects log lines as coloured text and shows them in an overlay window that also has a grid of
 * command buttons. The log listener only stores lines and sets flags; onFrame later builds the
 * window once and refreshes the text. The window holds two pages, log and commands, of which one
 * is active at a time. New lines, Clear and Print set changed_, and the text is laid out again
 * only while the log page is showing. Command buttons are made when the window opens, so the list
 * must be filled before that.
 */
#include "game/shell/container/daddy.h"

#include "engine/scene/template.h"
#include "engine/ui/controls.h"
#include "engine/ui/input.h"
#include "engine/ui/scroll_view.h"

namespace zr {

namespace {
constexpr float kBarHeight = 70, kPadding = 5, kCommandHeight = 150, kScrollStep = 50, kScrollPerLine = 200;
constexpr int kCommandsPerRow = 4;

/// Between these shares of its parent, and this far inside them.
ObjectRef panel(const std::string& name, const ObjectRef& parent, engine::Vec2 from = {0, 0}, engine::Vec2 to = {1, 1},
                float inset = 0) {
    const ObjectRef made = engine::create(name, parent);
    made->makeRect().setAnchors(from, to);
    // The second offset is negative because it counts from the upper right anchor: an inset of 5
    // turns an area of 100 by 100 into 90 by 90.
    made->rect()->setOffsets({inset, inset}, {-inset, -inset});
    return made;
}

Ref<engine::Text> addText(const ObjectRef& to, engine::Align align, float size) {
    const auto text = to->add<engine::Text>();
    engine::TextStyle style;
    style.font = engine::load<engine::Font>("Fonts/POETSENONE-REGULAR SDF.asset");
    style.size = size;
    style.align = align;
    text->setStyle(style);
    // Text lies on top of buttons and the scroll area, and must leave the touches to them.
    text->raycast = false;
    return text;
}

/// Returns its label.
Ref<engine::Text> addButton(const ObjectRef& to, Callback action) {
    to->add<engine::Image>()->setColor({0, 0, 0, 0.7f});
    to->add<engine::Button>()->onClick.add(std::move(action));
    const auto label = addText(panel("label", to, {0, 0}, {1, 1}, kPadding), engine::Align::Center, 24);
    label->setColor({1, 0.92156863f, 0.015686275f, 1});
    label->setText(to->name());
    return label;
}

/// Its content hangs from the top, and has no height yet.
Ref<engine::ScrollView> addScrollView(const ObjectRef& to) {
    to->add<engine::Image>()->setColor({0, 0, 0, 0});  // takes the drags
    to->add<engine::ClipRect>();
    const auto view = to->add<engine::ScrollView>();
    view->horizontal = view->elastic = false;
    view->content = panel("content", to, {0, 1}, {1, 1});
    // With the pivot at the top, added height grows downwards, and the anchored y is the distance
    // scrolled from the top.
    view->content->rect()->setPivot({0.5f, 1});
    return view;
}
}

void Daddy::Start() {
    if (!engine::findFirst<Daddy>()) engine::create("Daddy")->add<Daddy>();
}

Ref<Daddy> Daddy::Instance() {
    if (const auto found = engine::findFirst<Daddy>()) return found;
    // A prefab that is missing, or that carries no Daddy, leads on to the plain object below.
    if (const auto prefab = engine::load<engine::Template>("DaddyPrefab"))
        if (const auto made = engine::instantiate(prefab)->get<Daddy>()) return made;
    engine::logInfo("Failed to load default Daddy prefab...");
    return engine::create("ScreenLogger")->add<Daddy>();
}

void Daddy::onAwake() {
    // A second console removes its whole object, not just this component, and returns before it is
    // kept or starts to listen here.
    if (engine::findFirst<Daddy>() != this) {
        engine::logInfo("Destroying Daddy Script, already exists...");
        engine::destroy(object());
        return;
    }
    engine::keep(object());
    listen();
    // Comes after listen(), so that these lines get into the console's log too.
    for (const DaddyCommandAttribute& command : *commands) engine::logInfo("add :", command.msg);
}
void Daddy::listen() {
    // Both onAwake and onEnable come here; the check keeps a single listener, as two would store
    // each line twice.
    if (listener_ < 0) listener_ = engine::listenToLog([this](const engine::LogLine& line) { HandleLog(line); });
}
// Back at -1, the field lets a later listen() subscribe again.
void Daddy::stopListening() { engine::stopListening(std::exchange(listener_, -1)); }

// The log

void Daddy::HandleLog(const engine::LogLine& line) {
    const bool error = line.level >= engine::LogLevel::Error, warning = line.level == engine::LogLevel::Warning;
    const PrintType type = error ? PrintType::Error : warning ? PrintType::Warning : PrintType::Normal;
    const char* color = error ? "#ff6060" : warning ? "#ffe060" : "#ffffff";
    const std::string time = engine::formatDate(engine::clock().local(), "yyyy-MM-dd HH:mm:ss");
    const std::string entry = engine::format("<b>{0}</b>\n<size=14>{1}</size>\n\n", line.text, line.stack);
    lines_.push_back({type, engine::format("{0}:\n<color={1}>{2}</color>", time, color, entry)});
    // Adds up until show() uses it: three lines between two refreshes ask for 600 pixels.
    comingScroll_ += kScrollPerLine;
    // The limit holds for each kind by itself: the 201st warning drops the oldest warning, and a
    // flood of plain lines can't push out an error.
    if (std::ranges::count(lines_, type, &Line::type) > ptrdiff_t(kLines))
        lines_.erase(std::ranges::find(lines_, type, &Line::type));
    // An error only sets the flag; onFrame builds the window, so no interface is made inside the
    // log call.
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
    // The exchange stands last on purpose: while the commands are showing it isn't reached, and
    // changed_ stays set until the log page is back.
    if (window_ && isLogWindowOpen_ && std::exchange(changed_, false)) show();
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

    background_ = panel("background", window_)->add<engine::Image>();
    InspectorGUIUpdated();
    buildCommandGrid();
    buildLogView();
    // Needs both pages built, since it switches them. It applies a choice made before there was a
    // window; by default the commands show first.
    OpenOrCloseWindow(isLogWindowOpen_);
}

void Daddy::buildCommandGrid() {
    commandGrid_ = panel("commands", window_);
    const ObjectRef content = addScrollView(commandGrid_)->content;
    // Rounds up: 5 commands make (5 + 3) / 4 = 2 rows, 300 high. Without commands there are 0
    // rows, and the loop that divides by them doesn't run.
    const int rows = (int(commands->size()) + kCommandsPerRow - 1) / kCommandsPerRow;
    content->rect()->setSizeDelta({0, float(rows) * kCommandHeight});
    int index = 0;
    for (const DaddyCommandAttribute& command : *commands) {
        const engine::Vec2 cell(1.f / kCommandsPerRow, 1.f / float(rows));
        // Anchors count from the bottom, so rows are turned round. With 2 rows, command 0 starts
        // at y 0.5 and command 4 at x 0, y 0.
        const engine::Vec2 from(float(index % kCommandsPerRow) * cell.x,
                                float(rows - 1 - index / kCommandsPerRow) * cell.y);
        // The panel's name becomes the button's label.
        addButton(panel(command.msg, content, from, from + cell, kPadding), command.CommandInvoker);
        ++index;
    }
}

void Daddy::buildLogView() {
    logView_ = panel("log", window_);
    const ObjectRef lines = panel("lines", logView_);
    // Leaves the top 70 units free for the button bar.
    lines->rect()->setOffsets({kPadding, kPadding}, {-kPadding, -kBarHeight});
    scroll_ = addScrollView(lines);
    text_ = addText(scroll_->content, engine::Align::BottomLeft, 22);

    const std::pair<const char*, Callback> buttons[] = {{"Clear", [this] { Clear(); }},
                                                        {"Hide", [this] { OpenOrCloseWindow(false); }},
                                                        {"Top", [this] { scrollPos(0); }},
                                                        {"Bottom:", [this] { scrollPos(INFINITY); }},
                                                        {"Up", [this] { scrollPos(scrollPos() - kScrollStep); }},
                                                        {"Down", [this] { scrollPos(scrollPos() + kScrollStep); }},
                                                        {"Error", [this] { Print(PrintType::Error); }},
                                                        {"Warning", [this] { Print(PrintType::Warning); }},
                                                        {"Info", [this] { Print(PrintType::Normal); }},
                                                        {"All", [this] { Print(PrintType::All); }}};
    const ObjectRef bar = panel("bar", logView_, {0, 1}, {1, 1});
    bar->rect()->setOffsets({0, -kBarHeight}, {0, 0});
    const float share = 1.f / std::size(buttons);
    for (const auto& [name, action] : buttons) {
        // Read before the new panel joins the bar, the child count is this button's index: with
        // ten buttons the third starts at 0.2.
        const float left = float(bar->childCount()) * share;
        addButton(panel(name, bar, {left, 0}, {left + share, 1}, kPadding), action);
    }
    // The path depends on the button's name in the table above; rename both together. show()
    // writes the text height into this label.
    bottomLabel_ = bar->find("Bottom:/label")->get<engine::Text>();
}

float Daddy::scrollPos() const { return scroll_ ? scroll_->content->rect()->anchoredPosition().y : 0; }
void Daddy::scrollPos(float y) {
    if (!scroll_) return;
    // Content of 1000 in a window of 600 can scroll by 400, so INFINITY from the "Bottom:" button
    // ends at 400. Shorter content gives 0, which also keeps the bounds of clamp in order.
    const float end = std::max(scroll_->contentBox().size().y - scroll_->window().size().y, 0.f);
    scroll_->content->rect()->setAnchoredPosition({0, std::clamp(y, 0.f, end)});
}

// The alpha of BackgroundColor is ignored in favour of BackgroundOpacity. Before the window exists
// nothing happens; open() calls this again.
void Daddy::InspectorGUIUpdated() {
    if (background_)
        background_->setColor({BackgroundColor.r, BackgroundColor.g, BackgroundColor.b, BackgroundOpacity});
}
void Daddy::OpenOrCloseWindow(bool isOpen) {
    // Remembered even without a window, for open() to apply.
    isLogWindowOpen_ = isOpen;
    if (!window_) return;
    logView_->setActive(isOpen);
    commandGrid_->setActive(!isOpen);
}
void Daddy::show() {
    text_->setText(log(mPrintType));
    // Measured at the width of the visible area, because wrapping decides the height.
    const float heightValue = std::ceil(text_->preferredSize(scroll_->window().size().x).y);
    scroll_->content->rect()->setSizeDelta({0, heightValue});
    bottomLabel_->setText(engine::concat("Bottom:", int(heightValue)));
    // The new height must be set by now, as scrollPos clamps against it. The exchange uses up the
    // pending distance, so a mere change of filter moves nothing unless the text got too short.
    scrollPos(scrollPos() + std::exchange(comingScroll_, 0));
}

}
