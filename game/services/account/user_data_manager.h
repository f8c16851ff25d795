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

protected:
    void Initialize() override {}
};

}
