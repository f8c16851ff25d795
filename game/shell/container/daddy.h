#pragma once
#include <deque>

#include "game/prelude.h"

namespace engine {
class ScrollView;
}

namespace zr {

/// A console for testers, above everything: the log, and a button for each command. It exists where a scene carries it
/// or `Start` makes it, and opens for eight fingers or an error.
class Daddy : public engine::Component {
public:
    enum class PrintType { Error, Warning, Normal, All };
    struct DaddyCommandAttribute {
        std::string msg;  ///< on the button
        Callback CommandInvoker;
    };

    float BackgroundOpacity = 0.5f;
    engine::Color BackgroundColor{0, 0, 0, 1};
    void InspectorGUIUpdated();  ///< applies a changed background
    FIELDS_OF(engine::Component, BackgroundOpacity, BackgroundColor)

    static void Start();
    static Ref<Daddy> Instance();  ///< the one of the scenes, else one from "DaddyPrefab", else a plain one
    static inline engine::Static<std::vector<DaddyCommandAttribute>> commands;  ///< those that a build offers

    void OpenOrCloseWindow(bool isOpen);  ///< the log, or the commands
    void Clear();
    void Print(PrintType type);
    bool isOpen() const { return isOpen_; }
    std::string log(PrintType type) const;
    float scrollPos() const;  ///< of the log, in pixels from its top
    void scrollPos(float y);

protected:
    void onAwake() override;
    void onFrame() override;
    void onEnable() override { listen(); }
    void onDisable() override { stopListening(); }
    void onDestroy() override { stopListening(); }

private:
    static constexpr size_t kLines = 200;  // of each kind; older ones go
    void listen();
    void stopListening();
    void HandleLog(const engine::LogLine& line);
    void open();
    void buildCommandGrid();
    void buildLogView();
    void show();

    struct Line {
        PrintType type;
        std::string text;
    };
    std::deque<Line> lines_;
    PrintType mPrintType = PrintType::All;
    ObjectRef window_, commandGrid_, logView_;
    Ref<engine::Image> background_;
    Ref<engine::ScrollView> scroll_;
    Ref<engine::Text> text_, bottomLabel_;
    float comingScroll_ = 0;  // by new lines, once they are shown
    bool isOpen_ = false, isLogWindowOpen_ = false, changed_ = false;
    int listener_ = -1;
};

}
