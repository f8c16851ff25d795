/*
 * Moves the login's platform and user id between memory and the preferences, and brings facebookId
 * in the analytics settings up to date after each load or store.
 */
#include "game/services/account/zr_auth_system.h"

#include "engine/data/preferences.h"
#include "game/services/analytics/brightmoor_setting_asset.h"

namespace zr {

void ZRAuthSystem::LoadAuthInfo() {
    LoginState = ZRAuthLoginPlatform(engine::preferences().getInt("ZRAuthLoginPlatform"));
    UserId = engine::preferences().getText("ZRUserId");
    SetBMFacebookId();
}
void ZRAuthSystem::SaveAuthInfo() {
    engine::preferences().setInt("ZRAuthLoginPlatform", int(LoginState));
    engine::preferences().setText("ZRUserId", UserId);
    SetBMFacebookId();
}
void ZRAuthSystem::SetBMFacebookId() {
    std::string& id = BrightmoorSettingAsset::Instance()->facebookId;
    // Only None clears the id; a FaceBook login with user id 42 gives "fb,42".
    if (LoginState == ZRAuthLoginPlatform::None)
        id = "";
    else if (LoginState == ZRAuthLoginPlatform::FaceBook && !UserId.empty())
        id = "fb," + UserId;
}

}
