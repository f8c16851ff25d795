/*
 * Works the cheat panel through real taps, from the button that opens it to the fields and pickers
 * of its popups. Opening the panel comes first, and tap does so by itself; type and choose act on
 * whichever popup is on top, so waitFor should come before them when a row opens one.
 */
#include "tests/support/test_cheats.h"

#include "engine/ui/input.h"
#include "engine/ui/scroll_view.h"
#include "game/config/config.h"
#include "game/devtools/cheats/cheat_system.h"
#include "game/ui/hud/common_ui.h"

using namespace zr;

namespace {
ObjectRef inTopPopup(const std::string& path) {
    return PopupWindow::PopupWindowBase::getTopWindow()->object()->find(path);
}
ObjectRef findRow(const std::string& row) { return engine::findFirst<CheatSystem>()->scrollContent->find(row); }
}

std::function<void()> TestCheats::switchedOn(std::function<void()> then) {
    return [then = std::move(then)] {
        // The other preparation runs first, so that nothing in it can switch the cheats off again.
        if (then) then();
        *Config::s_isOpenCheatSystem = true;
    };
}

void TestCheats::open() {
    if (TestGame::isOpen("CheatSystem")) return;
    // The cheat button is reached through the box of the hud, which is opened only if it is
    // closed; a second tap could close it.
    if (const auto hud = *CommonUI::Instance; hud && !hud->boxBg->activeSelf()) game_.engine().tap(hud->boxBtn);
    game_.advance(0.5);
    game_.tap("CheatButton");
    waitFor("CheatSystem");
}

bool TestCheats::has(const std::string& row) { return bool(findRow(row)); }

void TestCheats::tap(const std::string& row) {
    open();
    scrollToAndTap(findRow(row));
}

void TestCheats::waitFor(const std::string& popup) {
    game_.until([&] { return TestGame::isOpen(popup); }, 3);
}

void TestCheats::type(const std::string& field, const std::string& text) {
    const ObjectRef input = inTopPopup("frame/" + field);
    // Emptied before typing, so that the new text does not join the old.
    input->get<engine::InputField>()->setText("");
    game_.engine().tap(input);
    engine::input().type(text);
    game_.advance(0.1);
}

void TestCheats::choose(const std::string& picker, const std::string& level) {
    const ObjectRef root = inTopPopup("frame/" + picker);
    game_.engine().tap(root->find("dropdown"));
    game_.advance(0.1);
    for (const auto& label : root->find("well")->getAllInChildren<engine::Text>())
        if (label->text() == level) return scrollToAndTap(label->object()->parent());
    throw std::runtime_error("the list has no level " + level);
}

void TestCheats::scrollToAndTap(const ObjectRef& entry) {
    const auto list = entry->getInParents<engine::ScrollView>();
    // Brings the entry to the height of the viewport's origin: one that lies at y -200 there makes
    // the content rise by 200. The sideways position is left alone.
    const engine::Vec3 fromMiddle = list->viewport->toLocal(entry->position());
    list->content->setLocalPosition(list->content->localPosition() - engine::Vec3(0, fromMiddle.y, 0));
    list->settle();
    game_.step();
    game_.engine().tap(entry);
}
