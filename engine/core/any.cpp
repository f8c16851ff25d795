/*
 * Reads, edits and compares the value held in a variant. A reader hands out the held kind, or else
 * an empty value, with a warning unless the value is none. Lists and maps sit behind shared
 * pointers, so copying a value shares them until one of the copies is edited.
 */
#include "engine/core/any.h"

#include "engine/core/log.h"

namespace engine {

namespace {
// Readers return references, so their empty answers need to outlive the call.
const Any::List kNoList;
const Any::Map kNoMap;
const Any kNone;
const std::string kNoText;
}

void Any::wrongKind(std::string_view wanted) const {
    // Indexed by the variant's index: the order must match the alternatives of `value_`.
    constexpr std::string_view kNames[] = {"nothing", "a bool", "a whole number", "a number", "a text",
                                           "a list",  "a map",  "an object",      "a record"};
    logWarning("asked for ", wanted, ", but the value is ", kNames[value_.index()]);
}

bool Any::truth() const {
    if (auto* v = std::get_if<bool>(&value_)) return *v;
    if (!isNone()) wrongKind("a bool");
    return false;
}
int64_t Any::whole() const {
    if (auto* v = std::get_if<int64_t>(&value_)) return *v;
    // Converting a double beyond the range of int64_t is undefined, hence the bounds; NaN fails
    // both comparisons and also gives INT64_MIN. The fraction is cut off: -2.9 gives -2.
    if (auto* v = std::get_if<double>(&value_)) return *v > -9.2e18 && *v < 9.2e18 ? int64_t(*v) : INT64_MIN;
    if (!isNone()) wrongKind("a whole number");
    return 0;
}
double Any::number() const {
    if (auto* v = std::get_if<double>(&value_)) return *v;
    if (auto* v = std::get_if<int64_t>(&value_)) return double(*v);
    if (!isNone()) wrongKind("a number");
    return 0;
}
const std::string& Any::text() const {
    if (auto* v = std::get_if<std::string>(&value_)) return *v;
    if (!isNone()) wrongKind("a text");
    return kNoText;
}
Tracked* Any::target() const {
    if (auto* v = std::get_if<Ref<Tracked>>(&value_)) return v->get();
    if (!isNone()) wrongKind("an object");
    return nullptr;
}

const Any::List& Any::list() const& {
    if (auto* v = std::get_if<std::shared_ptr<List>>(&value_)) return **v;
    if (!isNone()) wrongKind("a list");
    return kNoList;
}
const Any::Map& Any::map() const& {
    if (auto* v = std::get_if<std::shared_ptr<Map>>(&value_)) return **v;
    if (!isNone()) wrongKind("a map");
    return kNoMap;
}

// Clones the list only when another value shares it. Fetch the reference anew after copying this
// value, as writing through an older one would change the copy too.
Any::List& Any::editList() {
    auto* v = std::get_if<std::shared_ptr<List>>(&value_);
    if (!v)
        value_ = std::make_shared<List>();
    else if (v->use_count() > 1)
        *v = std::make_shared<List>(**v);
    return *std::get<std::shared_ptr<List>>(value_);
}
Any::Map& Any::editMap() {
    auto* v = std::get_if<std::shared_ptr<Map>>(&value_);
    if (!v)
        value_ = std::make_shared<Map>();
    else if (v->use_count() > 1)
        *v = std::make_shared<Map>(**v);
    return *std::get<std::shared_ptr<Map>>(value_);
}

// A miss is silent, so chains work: in `v["a"]["b"]` a missing "a" gives none, and none has no
// "b".
const Any& Any::operator[](std::string_view member) const& {
    auto* map = std::get_if<std::shared_ptr<Map>>(&value_);
    const Any* found = map ? (*map)->find(member) : nullptr;
    return found ? *found : kNone;
}
bool Any::has(std::string_view member) const { return isMap() && map().contains(member); }

bool Any::operator==(const Any& other) const {
    // Must precede the index check: a whole 2 equals a 2.0 although their kinds differ.
    if (isNumber() && other.isNumber()) return number() == other.number();
    if (value_.index() != other.value_.index()) return false;
    if (isList()) return list() == other.list();
    if (isMap()) return map() == other.map();
    // Records are equal only when they share one box, as copies of a value do; two boxes with the
    // same content differ.
    if (auto* box = std::get_if<Box>(&value_)) return box->data == std::get<Box>(other.value_).data;
    if (auto* v = std::get_if<Ref<Tracked>>(&value_)) return *v == std::get<Ref<Tracked>>(other.value_);
    if (isText()) return text() == other.text();
    return isNone() || truth() == other.truth();
}

}
