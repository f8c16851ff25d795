#pragma once
#include "game/foundation/util/game_util.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/save_part.h"

namespace zr {

/// One key of the save, and how a part is written there and read back.
template <class Part>
struct SaveRow {
    std::string key;
    std::function<void(const Part&)> write;
    std::function<void(Part&)> read;  ///< without a stored value, or with a damaged one: the default
};

/// How each kind of value is stored. Numbers that must survive exactly are texts, all records are JSON.
namespace save_form {
inline void store(const std::string& key, int value) { PlayerPrefsEx::SetInt(key, value); }
inline void store(const std::string& key, bool value) { PlayerPrefsEx::SetBool(key, value); }
inline void store(const std::string& key, const std::string& value) { PlayerPrefsEx::SetString(key, value); }
inline void store(const std::string& key, int64_t value) { PlayerPrefsEx::SetString(key, engine::toText(value)); }
inline void store(const std::string& key, double value) { PlayerPrefsEx::SetString(key, engine::toText(value)); }
template <class T>
void store(const std::string& key, const T& record) {
    PlayerPrefsEx::SetJson(key, record);
}

inline void load(const std::string& key, int& value) { value = PlayerPrefsEx::GetInt(key, value); }
inline void load(const std::string& key, bool& value) { value = PlayerPrefsEx::GetBool(key, value); }
inline void load(const std::string& key, std::string& value) { value = PlayerPrefsEx::GetString(key, value); }
inline void load(const std::string& key, int64_t& value) {
    PlayerPrefsEx::ReadText(key, [&](auto& text) {
        if (!text.empty()) value = engine::parseInt64(text);
    });
}
inline void load(const std::string& key, double& value) {
    PlayerPrefsEx::ReadText(key, [&](auto& text) {
        if (!text.empty()) value = GameUtil::doubleParse(text);
    });
}
template <class T>
void load(const std::string& key, T& record) {
    record = PlayerPrefsEx::GetJson<T>(key, std::move(record));
}
}

/// What a new player has: the members as their header begins them.
template <class Part>
const Part& newPlayersSave() {
    struct Unwritten : Part {
        void save(std::string_view) const override {}
    };
    static const Unwritten part;
    return part;
}

/// A member under its key. Without a stored value it is a new player's.
template <class T, class Part>
SaveRow<Part> saveRow(const std::string& key, T Part::*member) {
    return {key, [=](const Part& part) { save_form::store(key, part.*member); },
            [=](Part& part) {
                T stored = newPlayersSave<Part>().*member;
                save_form::load(key, stored);
                part.*member = std::move(stored);
            }};
}

/// The same for what each run begins without.
template <class T, class Part>
SaveRow<Part> writtenOnly(const std::string& key, T Part::*member) {
    return {key, saveRow(key, member).write, [](Part&) {}};
}

}
