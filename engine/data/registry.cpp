/*
 * Keeps the classes that data may name. `classes_` owns the entries in order of registration, and
 * the two maps point into it, by name and by C++ type. `derives` climbs from a class to its base
 * by name, and `derived` asks it for each entry.
 */
#include "engine/data/registry.h"

#include <algorithm>

#include "engine/core/log.h"

namespace engine {

void Registry::add(Class entry, const TypeInfo& base) {
    if (find(entry.name)) throw std::logic_error(concat("the class name ", entry.name, " is given twice"));
    // A base that is not registered yet leaves `base` empty, so parents have to be added before
    // their children.
    if (const Class* parent = find(*base.type)) entry.base = parent->name;
    classes_.push_back(std::make_unique<Class>(std::move(entry)));
    // The key is a view into the entry's own name, which stays put because the entry lies on the
    // heap.
    byName_[classes_.back()->name] = classes_.back().get();
    byType_[std::type_index(*classes_.back()->info->type)] = classes_.back().get();
}

const Registry::Class* Registry::find(std::string_view name) const {
    const auto it = byName_.find(name);
    return it == byName_.end() ? nullptr : it->second;
}
const Registry::Class* Registry::find(const std::type_info& type) const {
    const auto it = byType_.find(std::type_index(type));
    return it == byType_.end() ? nullptr : it->second;
}
const Registry::Class* Registry::findCpp(std::string_view cppName) const {
    const auto it = std::ranges::find_if(classes_, [&](auto& c) { return c->info->cppName == cppName; });
    return it == classes_.end() ? nullptr : it->get();
}
bool Registry::derives(const Class& from, const Class& base) const {
    // The climb ends at a base name that finds no entry.
    for (const Class* c = &from; c; c = find(c->base))
        if (c == &base) return true;
    return false;
}
std::vector<const Registry::Class*> Registry::derived(const Class& base) const {
    std::vector<const Class*> all;
    for (auto& c : classes_)
        if (derives(*c, base)) all.push_back(c.get());
    return all;
}

}
