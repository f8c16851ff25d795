#pragma once
#include "engine/engine.h"
#include "engine/ui/canvas.h"

namespace engine {
class Image;
class Skeleton;
class SpriteRenderer;
class Text;
class TrackEntry;
}

namespace zr {
class CCNode;
class RewardDataView;
}

/// Short words for what game code does with objects, texts and lists all the time. `zr::Extensions` is the same scope.
/// Where nothing else is said a missing object makes a call do nothing.
namespace Ex::Extensions {

using ObjectRef = const engine::Ref<engine::Object>&;

// Objects
bool IsVisible(ObjectRef go);  ///< with all its parents
engine::Ref<engine::Object> Show(ObjectRef go);
engine::Ref<engine::Object> Hide(ObjectRef go);
template <class T>
engine::Ref<T> Show(const engine::Ref<T>& obj) {
    obj->object()->setActive(true);
    return obj;
}
template <class T>
engine::Ref<T> Hide(const engine::Ref<T>& obj) {
    obj->object()->setActive(false);
    return obj;
}
engine::Ref<engine::Object> ShowGracefully(ObjectRef obj);
engine::Ref<engine::Object> HideGracefully(ObjectRef obj);
void setVisible(ObjectRef oriObject, bool isVisible);
void setPosition(ObjectRef o, engine::Vec3 world);
engine::Vec3 getPosition(ObjectRef o);
void setLocalPosition(ObjectRef o, float posX, float posY);
engine::Vec3 getLocalPosition(ObjectRef o);
void setScale(ObjectRef o, float scale);
void setContentSize(ObjectRef o, float x, float y);
void setLocalZOrder(ObjectRef o, int ZOrder);  ///< of all renderers in it, the same for each
/// Under `partent`, at the place and with the local scale of the original.
engine::Ref<engine::Object> Clone(ObjectRef oriObject, ObjectRef partent, bool active);
engine::Ref<engine::Object> FindGameObject(ObjectRef parent, const std::string& name);
void removeAllChildren(ObjectRef parent);  ///< at the end of the frame: until then they are counted
engine::Ref<zr::CCNode> cc(ObjectRef oriObject);

// Looks
void fillAmount(const engine::Ref<engine::Image>& image, float value);
void setPercentage(const engine::Ref<engine::Image>& image, float value);
void fillAmount(const engine::Ref<engine::SpriteRenderer>& sprite, float value);
void setString(const engine::Ref<engine::Text>& text, const std::string& value);
engine::Tween DOValue(const engine::Ref<engine::Image>& image, float endValue, float duration);
engine::Ref<engine::TrackEntry> Play(const engine::Ref<engine::Skeleton>& skeleton, const std::string& name, bool loop,
                                     int trackIndex = 0);

// Sorting of UI objects: each gets a canvas of its own, and a raycaster so that it can still be tapped.
engine::Ref<engine::Canvas> GetUICanvas(ObjectRef obj);
engine::Ref<engine::Raycaster> GetGraphRaycast(ObjectRef obj);
engine::Ref<engine::Object> SetUIOrder(ObjectRef obj, int order);
engine::Ref<engine::Object> SetUISortingName(ObjectRef obj, const std::string& sortingName);
engine::Ref<engine::Object> SetUISorting(ObjectRef obj, int order, const std::string& sortingName);
/// The object's own renderer gets `order` on top of its own; with `includeChild` all in the tree count on from `order`.
void SetSortingLayer(ObjectRef go, const std::string& layerName, int order, bool includeChild);

// Rewards
template <class View, class Data>
engine::Ref<View> AddRewardChild(ObjectRef obj, const engine::Ref<View>& templete, const Data& data) {
    const engine::Ref<View> view = engine::instantiate(templete, obj);
    view->object()->setActive(true);
    view->InitData(data);
    return view;
}
template <class View = zr::RewardDataView>
engine::Ref<engine::Object> RemoveRewardInChilds(ObjectRef obj) {
    for (const auto& view : obj->getAllInChildren<View>()) engine::destroy(engine::Ref<engine::Object>(view->object()));
    return obj;
}

// Texts and values
inline bool IsNullOrEmpty(const std::string& value) { return value.empty(); }
std::string GetLeft(const std::string& str, const std::string& s);       ///< up to the first `s`, which must be there
std::vector<std::string> SplitEx(const std::string& src, char splitCh);  ///< keeps empty pieces; "" has none at all
std::vector<int> ListString2Int(const std::vector<std::string>& list);   ///< throws at one that is no whole number
std::vector<float> ListString2Float(const std::vector<std::string>& list);
std::string DealString(const std::string& in_str);       ///< line breaks and other escapes of a table text
std::string GetLocalizationStr(const std::string& key);  ///< in the player's language, or the key itself
bool EqualsEx(const engine::Any& ori, int equalValue);   ///< only a whole number equals one
/// 5 equals "5", and a list equals a whole number that it contains; a text equals no list.
bool EqualsEx(const engine::Any& ori, const engine::Any& equalValue);
int IndexOfEx(const engine::Any& ori, const engine::Any& equalValue);  ///< of a text in a text; -1 otherwise

// Lists
template <class T>
std::vector<T> concat(const std::vector<T>& list, const std::vector<T>& concatList) {
    std::vector<T> all = list;
    all.insert(all.end(), concatList.begin(), concatList.end());
    return all;
}
template <class T, class F>
std::vector<T> filter(const std::vector<T>& list, F cb) {
    std::vector<T> kept;
    std::ranges::copy_if(list, std::back_inserter(kept), cb);
    return kept;
}
template <class T, class F>
std::vector<T> map(const std::vector<T>& list, F callback) {
    std::vector<T> mapped;
    for (const T& item : list) mapped.push_back(callback(item));
    return mapped;
}
template <class K, class V>
std::vector<K> keys(const engine::OrderedMap<K, V>& dictionary) {
    return dictionary.keys();
}
template <class T>
T shift(std::vector<T>& collection) {  ///< takes the first item out; there must be one
    if (collection.empty()) throw std::out_of_range("shift of an empty list");
    T first = std::move(collection.front());
    collection.erase(collection.begin());
    return first;
}
/// Mixes the list in place. No item stays where it was.
template <class T>
std::vector<T>& shuffle(std::vector<T>& collection) {
    for (int i = int(collection.size()) - 1; i > 0; --i)
        std::swap(collection[i], collection[engine::random().range(0, i)]);
    return collection;
}

}

namespace zr {
namespace Extensions = Ex::Extensions;
}
