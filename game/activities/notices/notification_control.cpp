/*
 * Picks the last row of the announcement table and decides whether its popup may open now. The
 * gate needs a row, a network, the server's switch, a start time and level that are reached, and
 * no saved flag for the row's key. The flag lives in the player's preferences and is set from the
 * popup when its gift is collected, so an announcement left uncollected passes the gate again.
 */
#include "game/activities/notices/notification_control.h"

#include "game/activities/notices/notification_pop.h"
#include "game/config/tables/general.h"
#include "game/foundation/util/game_util.h"
#include "game/services/native/ts_native.h"
#include "game/services/server_config_manager.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

std::pair<bool, Ref<NotificationPop>> NotificationControl::TryPopNotification() {
    const auto popup = CanOpenNotificition() ? PopupWindow::PopupWindowFactory::Create<NotificationPop>() : nullptr;
    if (!popup) return {};
    // The dereference relies on the gate above, which yields a popup only when there is a last
    // row.
    popup->Init(*GetLastConfig());
    return {true, popup};
}

bool NotificationControl::CanOpenNotificition() {
    const auto* row = GetLastConfig();
    return row && TSNative::Instance()->IsNetworkAvailable() && IsServerOpen() && IsConfigOpen(*row) &&
           !IsAlreadyPoped(row->key);
}

bool NotificationControl::IsServerOpen() { return ServerConfigManager::getInstance()->IsOpenNotice(); }

const NotificationConfigTemplate* NotificationControl::GetLastConfig() {
    const auto rows = NotificationConfigTemplateByte::Lis();
    return rows.empty() ? nullptr : rows.back();
}

bool NotificationControl::IsConfigOpen(const NotificationConfigTemplate& row) {
    const auto start = engine::tryParseInt(row.startTime);
    // A start text that does not parse keeps the row closed, and so does a start equal to the
    // current time.
    return start && *start < GameUtil::GetTimeStampL() && LevelHelper::isLevelPass(row.unlocklevel);
}

bool NotificationControl::IsAlreadyPoped(const std::string& key) {
    return PlayerPrefsEx::GetBool(NotificationSavePrefix + key);
}

void NotificationControl::SetNoftificationPop(const std::string& key, bool poped) {
    PlayerPrefsEx::SetBool(NotificationSavePrefix + key, poped);
}

}
