#pragma once
#include "engine/data/json.h"
#include "game/prelude.h"

namespace zr {

/// Values that are remembered as long as their scene: above all where objects rest, so that every effect starts there
/// and returns there. All calls use the active scene's values; they go when it is unloaded.
class DataManager : public engine::Tracked {
public:
    static DataManager* GetInstance();

    void SaveUserData(const std::string& key, engine::Any value);
    engine::Any GetUserData(const std::string& key) const;  ///< none when nothing was saved
    bool ContainsUserData(const std::string& key) const;

    DataManager();

private:
    using Table = std::unordered_map<std::string, engine::Any>;
    void onLoaded(const std::string& scene, engine::SceneMode mode);
    void onUnloaded(const std::string& scene);
    const engine::Any* find(const std::string& key) const;

    std::unordered_map<std::string, Table> m_UserDataDictionary;  // by scene
};

/// The same for one object. What was never saved reads as the object's present value.
///     if (!DataManagerShortcuts::ContainsSavedLocalScale(box)) DataManagerShortcuts::SaveCurrentLocalScale(box);
class DataManagerShortcuts {
public:
    using Target = const ObjectRef&;

    static void SaveCurrentLocalPosition(Target target);
    static engine::Vec3 GetSavedLocalPositon(Target target);  ///< the exception: a log line and (0, 0, 0)
    static bool ContainsSavedLocalPositon(Target target);

    static engine::Vec3 GetSavedPosition(Target target);

    static void SaveCurrentLocalScale(Target target);
    static engine::Vec3 GetSavedLocalScale(Target target);
    static bool ContainsSavedLocalScale(Target target);
    /// What all effects do: the size of the first call in a scene stays the object's resting size.
    static engine::Vec3 RestingLocalScale(Target target);

    static void SaveCurrentRotation(Target target);
    static engine::Quat GetSavedRotation(Target target);
    static bool ContainsSavedRotation(Target target);

    /// `target` is an object or a component.
    template <class T>
    static void SaveUserData(const Ref<T>& target, const std::string& key, engine::Any value) {
        DataManager::GetInstance()->SaveUserData(userKey(target->id(), key), std::move(value));
    }
    template <class T>
    static engine::Any GetUserData(const Ref<T>& target, const std::string& key) {
        return DataManager::GetInstance()->GetUserData(userKey(target->id(), key));
    }

private:
    static std::string userKey(int id, const std::string& key);
};

/// A dictionary that can be a member of stored records: written as `{"data": "<its own JSON>"}`. The text is stored in
/// the players' saves, so its form is fixed: keys as texts (enumerations by name), in the order of the dictionary.
template <class K, class V>
class DictionaryEx : public engine::OrderedMap<K, V> {
public:
    using Base = engine::OrderedMap<K, V>;
    using Base::Base;

    std::string data;  ///< only a snapshot for storing
    FIELDS(data)

    void beforeWriting() { data = engine::toJson(static_cast<const Base&>(*this)); }
    void afterReading() {
        Base entries;
        if (!data.empty()) entries = engine::fromJson<Base>(data);
        Base::swap(entries);
    }
};

}
