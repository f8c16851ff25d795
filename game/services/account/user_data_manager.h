#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// Turns all preferences into the text of a cloud save and back, and owns the small preferences of the account.
class UserDataManager : public ZRMonoSingleton<UserDataManager, kOutlivesSave> {
public:
    static constexpr int game_id = 1;  ///< at the game-centre server

    bool IsGetFirstLoginReward() const;  ///< the reward for the first sign-in is still to be given
    void IsGetFirstLoginReward(bool open);
    std::string MaxUnlockLevelId() const;  ///< the highest unlocked level
    void MaxUnlockLevelId(const std::string& levelId);
    std::string LastSaveTime() const;  ///< UTC seconds of the last upload; now when there was none
    void LastSaveTime(const std::string& seconds);
    std::string storedSaveTime() const;  ///< the same, but "" when there was none
    std::string sentSaveTime() const;    ///< of the last upload that was sent, answered or not; or ""
    void sentSaveTime(const std::string& seconds);
    static void forgetUploads();  ///< whatever the server holds counts as another device's from now on

    // This device's save
    std::string GetUserData(bool isEncrypt) const;  ///< "" when the host names no keys
    static std::string GetNullUserData() { return EncryptData(""); }
    /// Replaces all preferences, also the login and the last-save time, which no cloud save holds. Changes nothing and
    /// returns false when the text has no usable entry.
    bool LoadUserData(const std::string& plain);

    static std::string EncryptData(const std::string& plain);
    static std::string DecryptData(const std::string& secret);  ///< "" when it is no valid save

    // The server's save
    std::string UpdateData, UpdateTime;  ///< the one that was kept last, deciphered, and its time; or ""
    bool ParseServerData(const std::string& secret);
    int GetServerMaxUnlockLevelId() const;
    int GetServerDiamond() const;

protected:
    void Initialize() override {}

private:
    std::optional<int> findServerNumber(const std::string& key) const;
};

}
