#pragma once
#include "engine/ui/canvas.h"
#include "game/prelude.h"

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
/// A missing object is the caller's fault and throws, but for the calls that are marked "null-safe": those do nothing.
namespace Ex::Extensions {

// Objects
bool IsVisible(const ObjectRef& go);  ///< with all its parents
ObjectRef Show(const ObjectRef& go);
ObjectRef Hide(const ObjectRef& go);
template <class T>
Ref<T> Show(const Ref<T>& obj) {
    obj->object()->setActive(true);
    return obj;
}
template <class T>
Ref<T> Hide(const Ref<T>& obj) {
    obj->object()->setActive(false);
    return obj;
}
ObjectRef ShowGracefully(const ObjectRef& obj);               ///< null-safe
ObjectRef HideGracefully(const ObjectRef& obj);               ///< null-safe
void setVisible(const ObjectRef& oriObject, bool isVisible);  ///< null-safe
void setPosition(const ObjectRef& o, engine::Vec3 world);
engine::Vec3 getPosition(const ObjectRef& o);
void setLocalPosition(const ObjectRef& o, float posX, float posY);
engine::Vec3 getLocalPosition(const ObjectRef& o);
void setScale(const ObjectRef& o, float scale);
void setContentSize(const ObjectRef& o, float x, float y);
void setLocalZOrder(const ObjectRef& o, int ZOrder);  ///< of all renderers in it, the same for each; null-safe
/// Under `partent`, at the place and with the local scale of the original. Null-safe.
ObjectRef Clone(const ObjectRef& oriObject, const ObjectRef& partent, bool active);
ObjectRef FindGameObject(const ObjectRef& parent, const std::string& name);  ///< null-safe
/// At the end of the frame: until then they are counted. Null-safe.
void removeAllChildren(const ObjectRef& parent);
Ref<zr::CCNode> cc(const ObjectRef& oriObject);

// Looks
void fillAmount(const Ref<engine::Image>& image, float value);
void setPercentage(const Ref<engine::Image>& image, float value);
void fillAmount(const Ref<engine::SpriteRenderer>& sprite, float value);
void setString(const Ref<engine::Text>& text, const std::string& value);  ///< null-safe
engine::Tween DOValue(const Ref<engine::Image>& image, float endValue, float duration);
Ref<engine::TrackEntry> Play(const Ref<engine::Skeleton>& skeleton, const std::string& name, bool loop,
                             int trackIndex = 0);

// Sorting of UI objects: each gets a canvas of its own, and a raycaster so that it can still be tapped. Null-safe.
Ref<engine::Canvas> GetUICanvas(const ObjectRef& obj);
Ref<engine::Raycaster> GetGraphRaycast(const ObjectRef& obj);
ObjectRef SetUIOrder(const ObjectRef& obj, int order);
ObjectRef SetUISortingName(const ObjectRef& obj, const std::string& sortingName);
ObjectRef SetUISorting(const ObjectRef& obj, int order, const std::string& sortingName);
/// The object's own renderer gets `order` on top of its own; with `includeChild` all in the tree count on from `order`.
void SetSortingLayer(const ObjectRef& go, const std::string& layerName, int order, bool includeChild);

// Rewards
template <class View, class Data>
Ref<View> AddRewardChild(const ObjectRef& obj, const Ref<View>& templete, const Data& data) {
    const Ref<View> view = engine::instantiate(templete, obj);
    view->object()->setActive(true);
    view->InitData(data);
    return view;
}
template <class View = zr::RewardDataView>
ObjectRef RemoveRewardInChilds(const ObjectRef& obj) {
    for (const auto& view : obj->getAllInChildren<View>()) engine::destroy(view->object());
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
