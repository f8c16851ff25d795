#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// The small preferences of the player's account.
class UserDataManager : public ZRMonoSingleton<UserDataManager> {
public:
    bool IsGetFirstLoginReward() const;  ///< the reward for the first sign-in is still to be given
    void IsGetFirstLoginReward(bool open);
    std::string MaxUnlockLevelId() const;  ///< the highest unlocked level
    void MaxUnlockLevelId(const std::string& levelId);
    std::string LastSaveTime() const;  ///< UTC seconds of the last upload; now when there was none
    void LastSaveTime(const std::string& seconds);

    std::string UpdateData, UpdateTime;  ///< the server's save that was kept last, deciphered, and its time; or ""
    // TODO: rewrite all preferences from the text of a cloud save.
    void LoadUserData(const std::string& /*plain*/) {}

protected:
    void Initialize() override {}
};

}
