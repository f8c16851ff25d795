#pragma once
#include <functional>
#include <initializer_list>
#include <list>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

namespace detail {
template <class K>
struct KeyHash : std::hash<K> {};
template <>
struct KeyHash<std::string> {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
}

/// A map that lists its entries in the order in which they were first added. A new value keeps the entry's place;
/// taking a key out and adding it again moves it to the end. References to values stay good until their entry is
/// removed.
template <class K, class V>
class OrderedMap {
public:
    struct Entry {
        const K key;
        V value;
    };
    using key_type = K;
    using mapped_type = V;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<K, V>> entries) {
        for (auto& [key, value] : entries) set(key, value);
    }
    OrderedMap(const OrderedMap& other) {
        for (auto& [key, value] : other) set(key, value);
    }
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept {
        swap(other);
        return *this;
    }
    void swap(OrderedMap& other) noexcept {
        entries_.swap(other.entries_);
        index_.swap(other.index_);
    }

    template <class Key>
    V* find(const Key& key) {
        auto it = index_.find(key);
        return it == index_.end() ? nullptr : &it->second->value;
    }
    template <class Key>
    const V* find(const Key& key) const {
        return const_cast<OrderedMap*>(this)->find(key);
    }
    template <class Key>
    bool contains(const Key& key) const {
        return find(key) != nullptr;
    }
    /// The value, or `otherwise` where there is none.
    template <class Key>
    V get(const Key& key, V otherwise = V()) const {
        const V* value = find(key);
        return value ? *value : std::move(otherwise);
    }
    V& operator[](const K& key) {
        if (V* value = find(key)) return *value;
        return set(key, V());
    }
    V& set(const K& key, V value) {
        if (V* old = find(key)) return *old = std::move(value);
        entries_.push_back({key, std::move(value)});
        index_.emplace(key, std::prev(entries_.end()));
        return entries_.back().value;
    }
    template <class Key>
    bool erase(const Key& key) {
        auto it = index_.find(key);
        if (it == index_.end()) return false;
        entries_.erase(it->second);
        index_.erase(it);
        return true;
    }
    void clear() {
        index_.clear();
        entries_.clear();
    }
    size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }
    std::vector<K> keys() const {
        std::vector<K> all;
        for (auto& entry : entries_) all.push_back(entry.key);
        return all;
    }

    auto begin() { return entries_.begin(); }
    auto end() { return entries_.end(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    Entry& front() { return entries_.front(); }
    const Entry& front() const { return entries_.front(); }
    Entry& back() { return entries_.back(); }
    const Entry& back() const { return entries_.back(); }

    bool operator==(const OrderedMap& other) const {
        return std::equal(begin(), end(), other.begin(), other.end(),
                          [](auto& a, auto& b) { return a.key == b.key && a.value == b.value; });
    }

private:
    using List = std::list<Entry>;
    List entries_;
    std::unordered_map<K, typename List::iterator, detail::KeyHash<K>, std::equal_to<>> index_;
};

}
