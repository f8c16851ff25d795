#pragma once
#include "engine/data/json.h"
#include "game/foundation/singletons.h"
#include "game/prelude.h"

namespace zr {

/// The player's stored values. Nothing survives a crash before `Save`, which writes all of them at once.
class PlayerPrefsEx {
public:
    static constexpr std::string_view SEPARATOR = "##@##";  ///< between the keys in the host's list

    static void SetString(const std::string& key, const std::string& value);
    static std::string GetString(const std::string& key, const std::string& otherwise = "");
    static void SetInt(const std::string& key, int value);
    static int GetInt(const std::string& key, int otherwise = 0);
    static void SetFloat(const std::string& key, float value);
    static float GetFloat(const std::string& key, float otherwise = 0);
    static void SetBool(const std::string& key, bool value);  ///< stored as 1 or 0
    static bool GetBool(const std::string& key, bool otherwise = false);

    static void Save();
    static void DeleteAll();
    static std::vector<std::string> getAllKeys();  ///< from the host, which knows them all
    static void _SaveKey(const std::string&) {}

    /// Hands the text under `key` to `read`; "" when there is none. A text that it cannot read (a DataError or ParseError)
    /// is logged and put aside under the key with "_damaged" behind it, and the answer is false: the caller goes on with
    /// its default. The cloud save may still hold what was lost, so it is not overwritten before the player was asked.
    static bool ReadText(const std::string& key, const std::function<void(const std::string&)>& read);
    /// The record or list that is stored as JSON under `key`; `otherwise` when there is none or it is damaged.
    template <class T>
    static T GetJson(const std::string& key, T otherwise = T()) {
        ReadText(key, [&](const std::string& text) {
            if (!text.empty()) otherwise = engine::fromRecordJson<T>(text);
        });
        return otherwise;
    }
    template <class T>
    static void SetJson(const std::string& key, const T& value) {
        SetString(key, engine::toRecordJson(value));
    }
};

/// The same by the type of the value.
class StorageController : public ZRMonoSingleton<StorageController, endsWithSave(18)> {
public:
    void setItem(const std::string& key, const std::string& value) { PlayerPrefsEx::SetString(key, value); }
    void setItem(const std::string& key, const char* value) { PlayerPrefsEx::SetString(key, value); }
    void setItem(const std::string& key, float value) { PlayerPrefsEx::SetFloat(key, value); }
    void setItem(const std::string& key, int value) { PlayerPrefsEx::SetInt(key, value); }
    std::string getItem(const std::string& key, const std::string& otherwise) {
        return PlayerPrefsEx::GetString(key, otherwise);
    }
    std::string getItem(const std::string& key, const char* otherwise) {
        return PlayerPrefsEx::GetString(key, otherwise);
    }
    float getItem(const std::string& key, float otherwise) { return PlayerPrefsEx::GetFloat(key, otherwise); }
    int getItem(const std::string& key, int otherwise) { return PlayerPrefsEx::GetInt(key, otherwise); }

    static std::string _getKey(const std::string& key) { return key; }

protected:
    void Initialize() override {}
};

}
