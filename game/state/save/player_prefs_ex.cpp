/*
 * Passes typed values on to the engine's preferences store and guards the reading of texts that
 * have to be parsed. Bools take the path of ints. Setters change the store, and Save has to follow
 * before a change outlasts a crash. ReadText turns a parser's failure into a false answer, after
 * it has moved the damaged text to another key.
 */
#include "game/state/save/player_prefs_ex.h"

#include "engine/core/faults.h"
#include "engine/data/preferences.h"
#include "game/services/account/user_data_manager.h"
#include "game/services/native/ts_native.h"

namespace zr {

void PlayerPrefsEx::SetString(const std::string& key, const std::string& value) {
    engine::preferences().setText(key, value);
}
std::string PlayerPrefsEx::GetString(const std::string& key, const std::string& otherwise) {
    return engine::preferences().getText(key, otherwise);
}
void PlayerPrefsEx::SetInt(const std::string& key, int value) { engine::preferences().setInt(key, value); }
int PlayerPrefsEx::GetInt(const std::string& key, int otherwise) {
    return engine::preferences().getInt(key, otherwise);
}
void PlayerPrefsEx::SetFloat(const std::string& key, float value) { engine::preferences().setFloat(key, value); }
float PlayerPrefsEx::GetFloat(const std::string& key, float otherwise) {
    return engine::preferences().getFloat(key, otherwise);
}
void PlayerPrefsEx::SetBool(const std::string& key, bool value) { SetInt(key, value); }
// Only 1 counts as true, so a stored 2 reads as false.
bool PlayerPrefsEx::GetBool(const std::string& key, bool otherwise) { return GetInt(key, otherwise) == 1; }

void PlayerPrefsEx::Save() { engine::preferences().save(); }
void PlayerPrefsEx::DeleteAll() { engine::preferences().clear(); }

std::vector<std::string> PlayerPrefsEx::getAllKeys() {
    const std::string keys = TSNative::Instance()->CallAction_Retstr(147, "");
    if (keys.empty()) return {};
    return engine::split(keys, SEPARATOR);
}

bool PlayerPrefsEx::ReadText(const std::string& key, const std::function<void(const std::string&)>& read) {
    engine::Preferences& store = engine::preferences();
    const std::string text = GetString(key);
    try {
        // An absent key also gives an empty text, and that goes on to the reader; a key that
        // exists but yields none counts as damaged.
        if (text.empty() && store.has(key)) throw engine::DataError("it is no text");
        read(text);
        return true;
    } catch (const std::runtime_error& failure) {
        engine::logFault("the stored ", key, " is damaged and starts anew: ", failure.what());
        // The copy is made before the removal, and replaces the copy of an earlier damage under
        // this key.
        if (!text.empty()) SetString(key + "_damaged", text);
        store.remove(key);
        UserDataManager::forgetUploads();
        return false;
    }
}

}
