#pragma once
#include "game/foundation/singletons.h"

namespace zr {

enum class ZRAuthLoginPlatform { None, FaceBook, Google, Apple };
ENGINE_ENUM(ZRAuthLoginPlatform, None, FaceBook, Google, Apple)

/// Who is signed in. Kept in the preferences, but for the display name.
class ZRAuthSystem : public ZRMonoSingleton<ZRAuthSystem, kOutlivesSave> {
public:
    ZRAuthLoginPlatform LoginState = ZRAuthLoginPlatform::None;
    std::string UserId, LoginName;

    bool IsLogin() const { return LoginState != ZRAuthLoginPlatform::None; }
    bool IsLogin(ZRAuthLoginPlatform platform) const { return LoginState == platform; }
    void LoadAuthInfo();
    void SaveAuthInfo();
    void SetBMFacebookId();  ///< tells the analytics client

protected:
    void Initialize() override { LoadAuthInfo(); }
};

}
