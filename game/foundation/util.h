#pragma once
#include "engine/engine.h"

namespace zr::Util {

/// The list with the same items: records that are pointed to are shared.
template <class T>
std::vector<T> copyArray(const std::vector<T>& inputList) {
    return inputList;
}

/// The index, or the last one behind the end; -1 for an empty list. Nothing guards its lower end.
template <class T>
int getValidIndexForArray(const std::vector<T>& list, int index) {
    return list.empty() ? -1 : std::min(index, int(list.size()) - 1);
}

}
