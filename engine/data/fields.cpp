/*
 * Keeps the registry of classes and works on their fields without knowing the types at compile
 * time. Field lists fill a TypeInfo through Fields, and remember then enters it under its name in
 * code and its C++ type. classOf, classNamed and setRef search that shared registry, so a class is
 * found only after its typeInfo has been used.
 */
#include "engine/data/fields.h"

#include <algorithm>
#include <cstring>
#include <typeindex>
#include <unordered_map>

#include "engine/core/faults.h"
#include "engine/core/log.h"

namespace engine {

std::string_view EnumNames::nameOf(int value) const {
    auto item = std::ranges::find(items, value, &Item::value);
    return item == items.end() ? "" : item->name;
}
std::optional<int> EnumNames::valueOf(std::string_view name) const {
    auto item = std::ranges::find(items, name, &Item::name);
    if (item == items.end()) return std::nullopt;
    return item->value;
}

const Field* TypeInfo::field(std::string_view name) const {
    auto found = std::ranges::find(fields, name, &Field::name);
    return found == fields.end() ? nullptr : &*found;
}
const TypeInfo::Message* TypeInfo::message(std::string_view name) const {
    // The last one wins: a class may answer a message of its base in its own way.
    auto found = std::ranges::find(messages.rbegin(), messages.rend(), name, &Message::name);
    return found == messages.rend() ? nullptr : &*found;
}

void Fields::add(const char* name, ptrdiff_t offset, const FieldType& type, int flags) {
    // The offset must hold for every object of the class, so a member reached through a pointer or
    // reference is refused. In a class of 24 bytes, an int at offset 24 would end at 28 and
    // throws.
    if (offset < 0 || size_t(offset) + type.size > into_.size)
        throw std::logic_error(concat(into_.cppName, "::", name, " is no member of the object itself"));
    into_.fields.push_back({name, size_t(offset), &type, flags});
}
void Fields::addMessage(const char* name, std::function<void(Component&, const Any&)> call) {
    into_.messages.push_back({name, std::move(call)});
}

namespace {
// Facts about the code, not about a game: kept for the life of the process. Classes of unnamed namespaces may share a
// name.
struct Classes {
    std::unordered_multimap<std::string_view, const TypeInfo*> byName;
    std::unordered_map<std::type_index, const TypeInfo*> byType;
};
Classes& classes() {
    // Never deleted, so lookups still work while other static objects are being destroyed.
    static Classes& all = *new Classes();
    return all;
}
// Lets setRef and getRef handle a Ref whose class is known only by name; it must match the layout
// of Ref member for member.
struct RawRef {  // what every Ref looks like
    void* target;
    uint32_t slot, generation;
};
}

// Stores the address and a view of the name, so info must outlive the registry's use; typeInfo
// passes a static.
void detail::remember(const TypeInfo& info) {
    classes().byName.emplace(info.cppName, &info);
    classes().byType.emplace(*info.type, &info);
}

const TypeInfo* classNamed(std::string_view cppName) {
    const auto it = classes().byName.find(cppName);
    return it == classes().byName.end() ? nullptr : it->second;
}
const TypeInfo* classOf(const Tracked& object) {
    // typeid gives the dynamic type: an object of an unregistered derived class finds nothing,
    // even when its base is registered.
    const auto it = classes().byType.find(typeid(object));
    return it == classes().byType.end() ? nullptr : it->second;
}

void eachRef(void* value, const FieldType& type, const std::function<void(void*, const FieldType&)>& visit) {
    switch (type.kind) {
        case Kind::Ref: return visit(value, type);
        case Kind::List:
            for (size_t i = 0; i < type.count(value); ++i) eachRef(type.at(value, i), *type.item, visit);
            return;
        case Kind::Map:
            // each hands out const values, but visit may want to change a reference in place. Only
            // the values are visited, not the keys.
            type.each(value,
                      [&](const void*, const void* item) { eachRef(const_cast<void*>(item), *type.item, visit); });
            return;
        case Kind::Record:
            for (const Field& field : type.record().fields) eachRef(field.in(value), *field.type, visit);
            return;
        default: return;  // what a pointer leads to is shared, not owned
    }
}

bool setRef(void* field, const FieldType& type, Tracked* to) {
    static_assert(sizeof(RawRef) == sizeof(Ref<Tracked>));
    RawRef raw{};
    if (to) {
        const Ref<Tracked> plain(to);
        std::memcpy(&raw, &plain, sizeof raw);
        // Slot and generation hold for any class, but the pointer does not: with several bases,
        // the target's address may differ from that of its Tracked part. So cast works it out
        // anew.
        raw.target = nullptr;
        const auto [from, end] = classes().byName.equal_range(type.target);
        if (from == end) logFault("the class ", type.target, " of a reference was never registered");
        // Several classes may share the name; the first one that the object really is wins.
        for (auto it = from; it != end && !raw.target; ++it) raw.target = it->second->cast(to);
        // Leaves before the field is written, so a refused object keeps the old reference in
        // place. A null `to` skips all this and clears the field.
        if (!raw.target) return false;
    }
    std::memcpy(field, &raw, sizeof raw);
    return true;
}

Tracked* getRef(const void* field) {
    RawRef raw;
    std::memcpy(&raw, field, sizeof raw);
    // Goes by slot and generation, as the stored pointer is typed for a class that is unknown
    // here.
    return detail::targetOf(raw.slot, raw.generation);
}

}
