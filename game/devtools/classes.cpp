/*
 * Makes the developer tools known to the engine's registry: the cheat button and the layout
 * helpers as plain components, the popups together with the path of their prefab.
 */
#include "game/devtools/cheats/cheat_button.h"
#include "game/devtools/cheats/cheat_system.h"
#include "game/devtools/cheats/developer_popups.h"
#include "game/devtools/cheats/level_input_popups.h"
#include "game/devtools/layout/island_editor.h"
#include "game/devtools/layout/test_sorting.h"
#include "game/game.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/ui/widgets/toggle_image.h"

namespace zr {

void registerDevTools(engine::Registry& r) {
    r.add<CheatButton, engine::Component>();
    addPopup<CheatSystem>(r, "Prefabs/CheatSystem.prefab");
    addPopup<CheatAchievementSystem>(r, "Prefabs/CheatAchievementSystem.prefab");
    addPopup<PopupAutoLevelInput>(r, "Prefabs/PopupWindows/PopupAutoLevelInput.prefab");
    addPopup<PopupGotoLevelInput>(r, "Prefabs/PopupWindows/PopupGotoLevelInput.prefab");
    addPopup<PopupUUID>(r, "Prefabs/PopupWindows/PopupUUID.prefab");
    // The prefab's file name differs from the class name here, so the one cannot be derived from
    // the other.
    addPopup<AutoJumpPop>(r, "NoAdsAndOthers/Prefabs/FreedomJumpPop.prefab");

    r.add<IsLandEditor, engine::Component>();
    r.add<testSorting, engine::Component>();
}

}
