/*
 * Remembers values by scene and key, so that effects can return objects to where they rested. The
 * shortcuts build a key from an object's id and a tag, and `DataManager` looks it up in the active
 * scene's table. Scene events create and drop these tables, so a value saved under one active
 * scene is not found under another.
 */
#include "game/foundation/util/data_manager.h"

namespace zr {

namespace {

engine::Static<DataManager> s_Instance;

// Id 42 with the scale tag gives "42[SavedLocalScale]". The target is dereferenced here, so it
// must exist.
std::string keyOf(const ObjectRef& target, std::string_view suffix) { return engine::concat(target->id(), suffix); }
constexpr std::string_view kLocalPosition = "[SavedLocalPosition]", kPosition = "[SavedPosition]",
                           kLocalScale = "[SavedLocalScale]", kRotation = "[SavedRotation]";

template <class T>
T savedOr(const ObjectRef& target, std::string_view suffix, const T& otherwise) {
    // The type asked for must be the one saved under this suffix. `otherwise` is already computed
    // by the caller, even when a saved value wins.
    const engine::Any saved = DataManager::GetInstance()->GetUserData(keyOf(target, suffix));
    return saved.isNone() ? otherwise : saved.get<T>();
}

}

DataManager* DataManager::GetInstance() { return &*s_Instance; }

DataManager::DataManager() {
    engine::sceneLoaded().add({this, &DataManager::onLoaded});
    engine::sceneUnloaded().add({this, &DataManager::onUnloaded});
}

void DataManager::onLoaded(const std::string& scene, engine::SceneMode mode) {
    // `try_emplace` leaves a table that already exists, with its values, untouched.
    if (mode == engine::SceneMode::Single) m_UserDataDictionary.try_emplace(scene);
}

void DataManager::onUnloaded(const std::string& scene) { m_UserDataDictionary.erase(scene); }

void DataManager::SaveUserData(const std::string& key, engine::Any value) {
    // The index makes a missing table, so saving also works in a scene that got none from
    // `onLoaded`. A second save under the same key replaces the first.
    m_UserDataDictionary[engine::activeScene()].insert_or_assign(key, std::move(value));
}

// Looks up without inserting, so asking never creates a table or an entry. The pointer holds only
// while the entry exists, which is why `GetUserData` hands out a copy.
const engine::Any* DataManager::find(const std::string& key) const {
    const auto table = m_UserDataDictionary.find(engine::activeScene());
    if (table == m_UserDataDictionary.end()) return nullptr;
    const auto value = table->second.find(key);
    return value == table->second.end() ? nullptr : &value->second;
}

engine::Any DataManager::GetUserData(const std::string& key) const {
    const engine::Any* value = find(key);
    return value ? *value : engine::Any();
}

bool DataManager::ContainsUserData(const std::string& key) const { return find(key) != nullptr; }

void DataManagerShortcuts::SaveCurrentLocalPosition(Target target) {
    DataManager::GetInstance()->SaveUserData(keyOf(target, kLocalPosition), target->localPosition());
}
engine::Vec3 DataManagerShortcuts::GetSavedLocalPositon(Target target) {
    // The zero fallback is not reached after this check unless the stored value itself is none.
    if (ContainsSavedLocalPositon(target)) return savedOr(target, kLocalPosition, engine::Vec3());
    engine::logInfo(engine::format("can't find {0} localPosition", target->name()));
    return {};
}
bool DataManagerShortcuts::ContainsSavedLocalPositon(Target target) {
    return DataManager::GetInstance()->ContainsUserData(keyOf(target, kLocalPosition));
}

engine::Vec3 DataManagerShortcuts::GetSavedPosition(Target target) {
    return savedOr(target, kPosition, target->position());
}

void DataManagerShortcuts::SaveCurrentLocalScale(Target target) {
    DataManager::GetInstance()->SaveUserData(keyOf(target, kLocalScale), target->localScale());
}
engine::Vec3 DataManagerShortcuts::GetSavedLocalScale(Target target) {
    return savedOr(target, kLocalScale, target->localScale());
}
bool DataManagerShortcuts::ContainsSavedLocalScale(Target target) {
    return DataManager::GetInstance()->ContainsUserData(keyOf(target, kLocalScale));
}
engine::Vec3 DataManagerShortcuts::RestingLocalScale(Target target) {
    // Saves only once. If the first call finds scale 1 and an effect then shrinks the object to
    // 0.8, the next call still returns 1. Calling `SaveCurrentLocalScale` in between would make
    // 0.8 the resting size.
    if (!ContainsSavedLocalScale(target)) SaveCurrentLocalScale(target);
    return GetSavedLocalScale(target);
}

void DataManagerShortcuts::SaveCurrentRotation(Target target) {
    DataManager::GetInstance()->SaveUserData(keyOf(target, kRotation), target->rotation());
}
engine::Quat DataManagerShortcuts::GetSavedRotation(Target target) {
    return savedOr(target, kRotation, target->rotation());
}
bool DataManagerShortcuts::ContainsSavedRotation(Target target) {
    return DataManager::GetInstance()->ContainsUserData(keyOf(target, kRotation));
}

std::string DataManagerShortcuts::userKey(int id, const std::string& key) {
    // Id 7 and key "hp" give "7[SavedUserData]hp"; the tag keeps callers' keys apart from the
    // saved positions, scales and rotations.
    return engine::concat(id, "[SavedUserData]", key);
}

}
