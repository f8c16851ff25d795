#pragma once
#include "game/prelude.h"
#include "game/services/account/zr_auth_system.h"

namespace zr {

/// The player's account and its cloud save. There is no sign-in yet, so nobody is ever signed in and nothing is saved.
class NetworkManager : public ZRMonoSingleton<NetworkManager> {
public:
    bool isLoginFaceBook = false;             ///< a sign-in is running
    bool IsShowChooseProfileWindows = false;  ///< the player chooses between two saves
    bool IsForceDowning = false;              ///< the chosen save is on its way; also a refused answer ends it
    bool IsForceDownUserDataSuccess = false;

    void CheckMailAndAutoUploadData() {}
    bool IsLogin(ZRAuthLoginPlatform platform) { return ZRAuthSystem::getInstance()->IsLogin(platform); }
    void LoginAuthSystem(ZRAuthLoginPlatform /*platform*/, int /*popupSrc*/) {}
    /// Moves the arrival chain on when its dialog closes; without a dialog in the next frame.
    void ShowAutoLoginRewardDialog(ZRAuthLoginPlatform platform);
    void LogoutAuthSystem() {}
    void UploadUserDataInSilently() {}
    void UploadNullUserDataInSilently(const Callback& done = {}) {
        if (done) done();
    }
    void ForceDownUserDataSilentlyRecycle() {}

protected:
    void Initialize() override {}
};

}
