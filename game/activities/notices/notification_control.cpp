#include "game/activities/notices/notification_control.h"

#include "game/ui/popup/popup_window_base.h"

namespace zr {

// TODO: open the newest announcement once, when its time and its level have come.
std::pair<bool, Ref<PopupWindow::PopupWindowBase>> NotificationControl::TryPopNotification() { return {}; }

// TODO: the last row of the announcements' table.
const NotificationConfigTemplate* NotificationControl::GetLastConfig() const { return nullptr; }

}
