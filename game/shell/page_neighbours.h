#pragma once
#include <string>

/// What pages ask of subsystems that are built later: adverts, tutorials, daily tasks, tests, popups and the HUD.
/// Whoever builds one fills its answers in here.
namespace zr::neighbours {

// Adverts
void startAdvertRules();
void startAdverts();
void forgetFreeReward();  ///< the video that was ready belongs to the page that is left
void hideBanner();

// Tutorials
void prepareGuide();
bool isGuideShown();
bool isTutorialHoldingBackKey();  ///< one runs in the level, and it is neither a new food's nor a mere hint

// Daily tasks
void startDailyTasks();
bool isTaskGiftOpening();

void applyTestGroups();    ///< A/B groups of the save record
void forgetEditorLevel();  ///< a level that developers began in
void createMainHud();
void startCustomerSupport();

// Popups
void closeSecondStack();
void prepareSecondStack();
void askToQuit();
bool showBlockedAccount();
/// Shows the update prompt. Answers whether the player has dismissed it; asked every frame.
bool isUpdatePromptDone(bool isForced);

}
