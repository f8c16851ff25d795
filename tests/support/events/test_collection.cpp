#include "tests/support/events/test_collection.h"

#include "game/activities/activity_id.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/hud/entrance_icon.h"

TestGame::Options TestCollection::options(int localId) {
    const auto prepare = [localId] {
        TestIsland::wonUpTo(12)();
        TestEvents::skipBeginnerPhase();
        TestEvents::setCalendar({{zr::ActivityId::COMMON_COLLECTION, localId, -1}});
    };
    return {.page = "Main", .prepare = prepare};
}

void TestCollection::openPopup(TestGame& game) {
    game.engine().tap((*zr::CommonUI::Instance)->activityControl->object());
    game.until([] { return TestGame::isOpen(kPopup); }, 2);
}

void TestCollection::takeGift(TestGame& game) {
    game.until([] { return TestGame::isOpen("StoreCongratulationGet"); }, 15);
    game.advance(1);
    game.tap("confirm");
}

bool TestCollection::hasChainEnded(TestGame& game) {
    for (const engine::LogLine& line : std::views::reverse(game.engine().log()))
        if (line.text.find("> args: ") != std::string::npos) return line.text.starts_with("CheckFinal");
    return false;
}

void TestCollection::enterLevel(TestGame& game, int slot) {
    TestIsland island(game);
    island.tapSlot(slot);
    island.waitFor("LevelBeginController");
    game.advance(1.5);  // Start takes no tap at first
    game.tap("frame/start");
    game.until([] { return TestGame::page() == "P001_Chef" && TestGame::isIdle(); }, 15);
}
