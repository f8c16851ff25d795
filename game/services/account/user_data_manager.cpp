/*
 * Packs the preferences into one text for the cloud, restores such a text, and reads single
 * numbers out of the server's save. On the way out GetUserData collects the entries and
 * EncryptData compresses and encrypts them; on the way in DecryptData undoes both, and
 * LoadUserData takes the plain text. ParseServerData leaves the deciphered server save in
 * UpdateData, which has to be filled before the GetServer methods can give more than their
 * defaults. The account's own small values live in the preferences too, so those that belong to
 * the device are kept out by name.
 */
#include "game/services/account/user_data_manager.h"

#include "engine/data/preferences.h"
#include "game/config/item_types.h"
#include "game/foundation/util/crypt_utils.h"
#include "game/services/account/cloud_save_text.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/service_setting_asset.h"
#include "game/state/global_config.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

namespace {

using TAMSOR::CryptUtils;

/// These belong to the device, not to the player's progress.
constexpr std::string_view keyBlackList[] = {"ZRAuthLoginPlatform", "ZRUserId", "ZRUpdateTime", "ZRSentTime"};

/// A read of the wrong type returns the default, which tells the type.
std::optional<engine::Preferences::Value> probe(const std::string& key) {
    // The defaults double as markers, so no preference may hold them as its real value. An int 5
    // shows how the tests work: the text read gives the marker, the float read gives NAN, and the
    // int read gives 5.
    constexpr const char* kNoText = "zrmultivalued";
    constexpr int kNoInt = -999999;
    if (std::string text = PlayerPrefsEx::GetString(key, kNoText); text != kNoText) return text;
    if (const float number = PlayerPrefsEx::GetFloat(key, NAN); !std::isnan(number)) return number;
    if (const int number = PlayerPrefsEx::GetInt(key, kNoInt); number != kNoInt) return number;
    return std::nullopt;
}

}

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
std::string UserDataManager::storedSaveTime() const { return engine::preferences().getText("ZRUpdateTime"); }
std::string UserDataManager::sentSaveTime() const { return engine::preferences().getText("ZRSentTime"); }
void UserDataManager::sentSaveTime(const std::string& seconds) { engine::preferences().setText("ZRSentTime", seconds); }
void UserDataManager::forgetUploads() {
    for (const char* key : {"ZRUpdateTime", "ZRSentTime"}) engine::preferences().remove(key);
}

// This device's save

std::string UserDataManager::GetUserData(bool isEncrypt) const {
    const std::vector<std::string> keys = PlayerPrefsEx::getAllKeys();
    if (keys.empty()) {
        engine::logWarning("arrayKey is Null.");
        return "";
    }
    std::string save;
    for (const std::string& key : keys) {
        // Left in, the login and upload times of this device would travel to whichever device
        // loads the save.
        if (key.empty() || std::ranges::count(keyBlackList, key) > 0) continue;
        if (auto value = probe(key))
            save += CloudSaveEntry{key, *std::move(value)}.text();
        else
            engine::logError("data is error");
    }
    return isEncrypt ? EncryptData(save) : save;
}

bool UserDataManager::LoadUserData(const std::string& plain) {
    const std::vector<CloudSaveEntry> entries = CloudSaveEntry::readAll(plain);
    if (entries.empty()) {
        engine::logError("data is error");
        return false;
    }
    // Deleted only now that the text has yielded entries; the other way round, a broken save would
    // wipe the device.
    PlayerPrefsEx::DeleteAll();
    for (const CloudSaveEntry& entry : entries) {
        switch (entry.type()) {
            case EPrefTypes::String: PlayerPrefsEx::SetString(entry.key, std::get<std::string>(entry.value)); break;
            case EPrefTypes::Int: PlayerPrefsEx::SetInt(entry.key, std::get<int>(entry.value)); break;
            case EPrefTypes::Float: PlayerPrefsEx::SetFloat(entry.key, std::get<float>(entry.value)); break;
        }
    }
    return true;
}

std::string UserDataManager::EncryptData(const std::string& plain) {
    const auto settings = ServiceSettingAsset::Instance();
    // Compression has to come before encryption, since encrypted bytes hardly shrink. DecryptData
    // relies on this order.
    return CryptUtils::Encrypt(StringCompressor::CompressString(plain), settings->SelfAesKey, settings->SelfAesIv,
                               CryptUtils::EncryptType::T);
}

std::string UserDataManager::DecryptData(const std::string& secret) {
    if (secret.empty()) return "";
    const auto settings = ServiceSettingAsset::Instance();
    try {
        return StringCompressor::DecompressString(
            CryptUtils::Decrypt(secret, settings->SelfAesKey, settings->SelfAesIv, CryptUtils::EncryptType::T));
    } catch (const std::invalid_argument&) { return ""; }
}

// The server's save

bool UserDataManager::ParseServerData(const std::string& secret) {
    // Overwritten even on failure: a text that cannot be deciphered also drops the server save
    // held before, and the getters fall back to their defaults.
    UpdateData = DecryptData(secret);
    if (UpdateData.empty()) engine::logError("Data Decrypt is fail.");
    return !UpdateData.empty();
}

std::optional<int> UserDataManager::findServerNumber(const std::string& key) const {
    for (const CloudSaveEntry& entry : CloudSaveEntry::readAll(UpdateData)) {
        if (entry.key != key) continue;
        // Numbers come in both forms: MaxUnlockLevelId, for one, stores its level as text, so "12"
        // has to be parsed to 12. An empty text or a float does not end the search.
        if (const int* number = std::get_if<int>(&entry.value)) return *number;
        const auto* text = std::get_if<std::string>(&entry.value);
        if (text && !text->empty()) return engine::tryParseInt(*text);
    }
    return std::nullopt;
}

int UserDataManager::GetServerMaxUnlockLevelId() const {
    // The same fallback as in MaxUnlockLevelId, so a save without the entry counts as a fresh
    // start.
    return findServerNumber("ZRMaxUnlockLevelId").value_or(GlobalConfig::firstUnlockLevelId);
}

int UserDataManager::GetServerDiamond() const {
    return findServerNumber("GameCoin" + nameOf(CoinType::Diamond)).value_or(0);
}

}
