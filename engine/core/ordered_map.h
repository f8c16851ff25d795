#pragma once
#include <functional>
#include <initializer_list>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

namespace detail {

/// An entry's place in the order, and among the entries of equal hash.
struct MapLink {
    MapLink* previous = nullptr;
    MapLink* next = nullptr;
    MapLink* chain = nullptr;
    size_t hash = 0;
};

/// Order and hash table of a map, the same code for all keys and values: the game has hundreds of kinds of maps, and
/// each file that names one would otherwise compile a hash table of its own.
class MapIndex {
public:
    MapIndex() = default;
    MapIndex(const MapIndex&) = delete;
    void swap(MapIndex& other) noexcept;

    MapLink* candidate(size_t hash) const {  ///< the first that may have this hash; go on with `following`
        return buckets_.empty() ? first : buckets_[hash % buckets_.size()];
    }
    MapLink* following(const MapLink& link) const { return buckets_.empty() ? link.next : link.chain; }
    void append(MapLink& link);
    void remove(MapLink& link);
    void forget();  ///< the links have gone

    MapLink *first = nullptr, *last = nullptr;
    size_t count = 0;

private:
    void rehash(size_t buckets);
    std::vector<MapLink*> buckets_;  // none for the many small maps: they are walked through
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

private:
    struct Node : detail::MapLink {
        Entry entry;
        Node(const K& key, V value) : entry{key, std::move(value)} {}
    };
    template <class E>
    class Iterator {
    public:
        using iterator_category = std::bidirectional_iterator_tag;
        using value_type = Entry;
        using difference_type = ptrdiff_t;
        using pointer = E*;
        using reference = E&;
        Iterator() = default;
        Iterator(const detail::MapIndex* index, detail::MapLink* at) : index_(index), at_(at) {}
        operator Iterator<const Entry>() const { return {index_, at_}; }
        E& operator*() const { return static_cast<Node*>(at_)->entry; }
        E* operator->() const { return &**this; }
        Iterator& operator++() { return at_ = at_->next, *this; }
        Iterator operator++(int) { return std::exchange(*this, std::next(*this)); }
        Iterator& operator--() { return at_ = at_ ? at_->previous : index_->last, *this; }
        Iterator operator--(int) { return std::exchange(*this, std::prev(*this)); }
        bool operator==(const Iterator& other) const { return at_ == other.at_; }

    private:
        const detail::MapIndex* index_ = nullptr;
        detail::MapLink* at_ = nullptr;
    };

public:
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
    ~OrderedMap() { clear(); }
    void swap(OrderedMap& other) noexcept { index_.swap(other.index_); }

    template <class Key>
    V* find(const Key& key) {
        Node* node = nodeOf(key);
        return node ? &node->entry.value : nullptr;
    }
    template <class Key>
    const V* find(const Key& key) const {
        return const_cast<OrderedMap*>(this)->find(key);
    }
    template <class Key>
    bool contains(const Key& key) const {
        return nodeOf(key) != nullptr;
    }
    /// The value, or `otherwise` where there is none.
    template <class Key>
    V get(const Key& key, V otherwise = V()) const {
        const V* value = find(key);
        return value ? *value : std::move(otherwise);
    }
    V& operator[](const K& key) {
        if (V* value = find(key)) return *value;
        return add(key, V());
    }
    V& set(const K& key, V value) {
        if (V* old = find(key)) return *old = std::move(value);
        return add(key, std::move(value));
    }
    template <class Key>
    bool erase(const Key& key) {
        Node* node = nodeOf(key);
        if (!node) return false;
        index_.remove(*node);
        delete node;
        return true;
    }
    void clear() {
        detail::MapLink* at = index_.first;
        index_.forget();
        while (at) delete static_cast<Node*>(std::exchange(at, at->next));
    }
    size_t size() const { return index_.count; }
    bool empty() const { return index_.count == 0; }
    std::vector<K> keys() const {
        std::vector<K> all;
        for (auto& entry : *this) all.push_back(entry.key);
        return all;
    }

    using iterator = Iterator<Entry>;
    using const_iterator = Iterator<const Entry>;
    iterator begin() { return {&index_, index_.first}; }
    iterator end() { return {&index_, nullptr}; }
    const_iterator begin() const { return {&index_, index_.first}; }
    const_iterator end() const { return {&index_, nullptr}; }
    Entry& front() { return static_cast<Node*>(index_.first)->entry; }
    const Entry& front() const { return static_cast<const Node*>(index_.first)->entry; }
    Entry& back() { return static_cast<Node*>(index_.last)->entry; }
    const Entry& back() const { return static_cast<const Node*>(index_.last)->entry; }

    bool operator==(const OrderedMap& other) const {
        if (size() != other.size()) return false;
        for (auto a = begin(), b = other.begin(); a != end(); ++a, ++b)
            if (!(a->key == b->key && a->value == b->value)) return false;
        return true;
    }

private:
    template <class Key>
    static size_t hashOf(const Key& key) {
        if constexpr (std::is_same_v<K, std::string>)
            return std::hash<std::string_view>()(key);
        else
            return std::hash<K>()(key);
    }
    template <class Key>
    Node* nodeOf(const Key& key) const {
        if (empty()) return nullptr;
        const size_t hash = hashOf(key);
        for (detail::MapLink* at = index_.candidate(hash); at; at = index_.following(*at))
            if (at->hash == hash && static_cast<Node*>(at)->entry.key == key) return static_cast<Node*>(at);
        return nullptr;
    }
    V& add(const K& key, V value) {
        Node* node = new Node(key, std::move(value));
        node->hash = hashOf(key);
        index_.append(*node);
        return node->entry.value;
    }
    detail::MapIndex index_;
};

}
