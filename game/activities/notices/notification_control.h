#pragma once
#include "game/prelude.h"

namespace zr {

class NotificationPop;
struct NotificationConfigTemplate;

/// Decides whether the newest announcement is shown: at every arrival, until its gift is taken.
class NotificationControl : public engine::Component {
public:
    static constexpr const char* NotificationSavePrefix = "NotificationSavePrefix_";

    /// Whether it opened the announcement, and its popup, which moves the arrival chain on.
    std::pair<bool, Ref<NotificationPop>> TryPopNotification();
    static bool CanOpenNotificition();
    static bool IsServerOpen();
    static const NotificationConfigTemplate* GetLastConfig();  ///< null for an empty table
    static bool IsConfigOpen(const NotificationConfigTemplate& row);
    static bool IsAlreadyPoped(const std::string& key);
    static void SetNoftificationPop(const std::string& key, bool poped);
    static bool NotificationAssetReady() { return true; }
};

}
