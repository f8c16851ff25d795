#include "game/services/account/user_data_manager.h"

#include "engine/data/preferences.h"
#include "game/services/analytics/bm_utils.h"
#include "game/state/global_config.h"

namespace zr {

bool UserDataManager::IsGetFirstLoginReward() const {
    return engine::preferences().getInt("IsGetFirstLoginReward", 1) == 1;
}
void UserDataManager::IsGetFirstLoginReward(bool open) { engine::preferences().setInt("IsGetFirstLoginReward", open); }
std::string UserDataManager::MaxUnlockLevelId() const {
    return engine::preferences().getText("ZRMaxUnlockLevelId", engine::toText(zr::GlobalConfig::firstUnlockLevelId));
}
void UserDataManager::MaxUnlockLevelId(const std::string& levelId) {
    engine::preferences().setText("ZRMaxUnlockLevelId", levelId);
}
std::string UserDataManager::LastSaveTime() const {
    return engine::preferences().getText("ZRUpdateTime", engine::toText(BMUtils::GetTimeStampL()));
}
void UserDataManager::LastSaveTime(const std::string& seconds) {
    engine::preferences().setText("ZRUpdateTime", seconds);
}

}
