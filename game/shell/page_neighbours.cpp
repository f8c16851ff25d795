#include "game/shell/page_neighbours.h"

#include "game/state/player_prefs_ex.h"
#include "game/ui/account_popups.h"
#include "game/ui/application_popups.h"
#include "game/ui/common_ui.h"
#include "game/ui/popup_window_factory.h"
#include "game/ui/popup_window_manager.h"

namespace zr::neighbours {

using PopupWindow::PopupWindowFactory;

void startAdvertRules() {}
void startAdverts() {}
void forgetFreeReward() {}
void hideBanner() {}

void prepareGuide() {}
bool isGuideShown() { return PlayerPrefsEx::GetInt("GuiderMan_CurrentGuid", -1) != -1; }
bool isTutorialHoldingBackKey() { return false; }

void startDailyTasks() {}
bool isTaskGiftOpening() { return false; }

void applyTestGroups() {}
void forgetEditorLevel() {}
void createMainHud() { CommonUI::Create(); }
void startCustomerSupport() {}

void closeSecondStack() { PopupWindowManager::Instance()->closeAll(); }
void prepareSecondStack() { PopupWindowManager::Instance()->InitBlackOverLay(); }

void askToQuit() {
    if (const auto question = PopupWindow::PopupCommonYesOrNo::create()) question->Show();
}

bool showBlockedAccount() {
    const auto notice = PopupWindowFactory::Create<PopupWindow::BlockAccount>();
    if (notice) notice->Show("Watermark");
    return bool(notice);
}

bool isUpdatePromptDone(bool isForced) {
    static engine::Static<bool> isAsked;
    static engine::Static<engine::Ref<PopupWindow::PopupUpdateTips>> prompt;
    if (!std::exchange(*isAsked, true)) {
        *prompt = PopupWindowFactory::Create<PopupWindow::PopupUpdateTips>();
        if (!*prompt) return true;
        (*prompt)->Show();
        (*prompt)->RefreshUI(isForced);
    }
    return !*prompt || (*prompt)->IsPass;
}

}
