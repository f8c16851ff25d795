/*
 * Lists the sounds that neither code nor content plays, using a small made-up source tree.
 */
#include "tools/content/checks/sounds_used.h"

#include <gtest/gtest.h>

#include "engine/data/files.h"
#include "tests/support/test_folder.h"

TEST(SoundsUsed, NamesWhatNothingPlays) {
    const TestFolder folder;
    // The stray quotes must not confuse the search, and the beginning of a longer name does not
    // count as naming Wheel.
    engine::files::write(folder / "game/wheel.cpp", R"(SoundManager::ExecuteEvent("Wheel_Run"); // "it's" \" "Wheel_)");
    engine::files::write(folder / "content/Gong.anim", R"({"call": "PlayEvent", "argument": "Gong"})");
    // Wheel_Stop stands only in the list of events, which is no use of it.
    engine::files::write(folder / "content/sounds/events.json", R"({"Wheel_Stop": []})");
    EXPECT_EQ(content::soundsNeverNamed(folder / "content", {"Gong", "Wheel_Run", "Wheel_Stop", "Wheel"}),
              (std::set<std::string>{"Wheel", "Wheel_Stop"}));
}
