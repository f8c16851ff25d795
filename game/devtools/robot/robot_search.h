#pragma once
#include <algorithm>
#include <map>
#include <vector>

// How both robots search their tables.
namespace zr::robotSearch {

/// Null when none passes the test.
template <class T>
T* firstOf(const std::vector<T*>& all, const auto& test) {
    const auto found = std::ranges::find_if(all, [&](const T* one) { return test(*one); });
    return found == all.end() ? nullptr : *found;
}

/// Empty for a key without an entry.
template <class Key, class List>
const List& listOf(const std::map<Key, List>& lists, Key key) {
    static const List none;
    const auto found = lists.find(key);
    return found == lists.end() ? none : found->second;
}

template <class T>
bool has(const std::vector<T>& all, const T& one) {
    return std::ranges::find(all, one) != all.end();
}

}
