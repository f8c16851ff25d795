#pragma once
#include "game/prelude.h"

namespace PopupWindow {
class PopupWindowBase;
}

namespace zr {

struct NotificationConfigTemplate;

/// Decides whether the newest announcement is shown.
class NotificationControl : public engine::Component {
public:
    /// Whether it opened the announcement, and its popup, which moves the arrival chain on.
    std::pair<bool, Ref<PopupWindow::PopupWindowBase>> TryPopNotification();
    const NotificationConfigTemplate* GetLastConfig() const;  ///< null for an empty table
};

}
