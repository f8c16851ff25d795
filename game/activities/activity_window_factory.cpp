/*
 * Opens an exit confirmation popup by its class name, and answers in its place if there is no such
 * popup.
 */
#include "game/activities/activity_window_factory.h"

#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void ActivityWindowFactory::ShowActivityExitConfirmWindows(const std::string& name,
                                                           const std::shared_ptr<IActivity>& activity,
                                                           const std::shared_ptr<LevelConfig>& levelConfig,
                                                           const std::shared_ptr<GameFSM>& fsm, bool abort,
                                                           std::function<void(bool)> cb, Callback GoOn) {
    const auto* known = engine::registry().find(name);
    const auto made = known ? PopupWindow::PopupWindowFactory::Create(*known->info) : nullptr;
    // Null both for an unknown name and for a class that is not a PopupWindowBase, so either one
    // leads to the refusal below.
    if (const auto popup = engine::as<PopupWindow::PopupWindowBase>(made)) {
        popup->createAndPopup(activity, levelConfig, fsm, abort, std::move(cb), std::move(GoOn));
        popup->Show();
    } else if (cb) {
        cb(false);
    }
}

}
