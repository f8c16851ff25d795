/*
 * Answers what pages ask of other subsystems: most calls do nothing or say no, while the guide is
 * read from the save and the editor level flag is cleared.
 */
#include "game/shell/page_neighbours.h"

#include "game/level/page/cooking_scene.h"

#include "game/state/save/player_prefs_ex.h"

namespace zr::neighbours {

void startAdvertRules() {}
void startAdverts() {}
void forgetFreeReward() {}
void hideBanner() {}

void prepareGuide() {}
// -1 means no guide, and so does a missing key.
bool isGuideShown() { return PlayerPrefsEx::GetInt("GuiderMan_CurrentGuid", -1) != -1; }
bool isTutorialHoldingBackKey() { return false; }

void startDailyTasks() {}
bool isTaskGiftOpening() { return false; }

void forgetEditorLevel() { *CookingScene::s_isLanunchEditorLevelId = false; }
void startCustomerSupport() {}

}
