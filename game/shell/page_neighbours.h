#pragma once
/// What pages ask of subsystems that are built later: adverts, tutorials, daily tasks, tests, support.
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

void forgetEditorLevel();  ///< a level that developers began in
void startCustomerSupport();

}
