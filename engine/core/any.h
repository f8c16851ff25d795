#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <typeinfo>
#include <variant>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/core/ref.h"

namespace engine {

/// A value of any kind, for event arguments and for trees of data: none, truth, whole number, number, text, list, map,
/// a reference, or any record that can be copied. Asked for another kind than it holds, it logs and answers an empty
/// one.
class Any {
public:
    using List = std::vector<Any>;
    using Map = OrderedMap<std::string, Any>;

    Any() = default;
    Any(std::nullptr_t) {}
    Any(bool value) : value_(value) {}
    Any(int value) : value_(int64_t(value)) {}
    Any(uint32_t value) : value_(int64_t(value)) {}
    Any(int64_t value) : value_(value) {}
    Any(long long value) : value_(int64_t(value)) {}
    Any(float value) : value_(double(value)), single_(true) {}
    Any(double value) : value_(value) {}
    Any(const char* value) : value_(std::string(value)) {}
    Any(std::string_view value) : value_(std::string(value)) {}
    Any(std::string value) : value_(std::move(value)) {}
    Any(List value) : value_(std::make_shared<List>(std::move(value))) {}
    Any(Map value) : value_(std::make_shared<Map>(std::move(value))) {}
    template <class T>
    Any(const Ref<T>& target) : Any(target.get()) {}
    template <class T>
        requires std::is_base_of_v<Tracked, T>
    Any(T* target) {
        if (target) value_ = Ref<Tracked>(target);
    }
    template <class T>
    Any(T*) = delete;  // would pass as a bool
    template <class T>
        requires((std::is_class_v<T> || std::is_enum_v<T>) && !std::is_same_v<T, Any>)
    Any(T record) {
        if constexpr (std::is_enum_v<T>)
            value_ = int64_t(record);
        else
            value_ = Box{&typeid(T), std::make_shared<T>(std::move(record))};
    }

    bool isNone() const { return value_.index() == 0; }
    bool isBool() const { return std::holds_alternative<bool>(value_); }
    bool isInteger() const { return std::holds_alternative<int64_t>(value_); }
    bool isNumber() const { return isInteger() || std::holds_alternative<double>(value_); }
    bool isText() const { return std::holds_alternative<std::string>(value_); }
    bool isList() const { return std::holds_alternative<std::shared_ptr<List>>(value_); }
    bool isMap() const { return std::holds_alternative<std::shared_ptr<Map>>(value_); }

    /// The value as `T`: bool, int, int64_t, float, double, std::string, List, Map, an enumeration, Ref<X> or the very
    /// record that was put in. Integers and floats convert to each other.
    template <class T>
    T get() const {
        if constexpr (std::is_enum_v<T>)
            return T(whole());
        else if constexpr (std::is_same_v<T, bool>)
            return truth();
        else if constexpr (std::is_integral_v<T>)
            return T(whole());
        else if constexpr (std::is_floating_point_v<T>)
            return T(number());
        else if constexpr (std::is_same_v<T, std::string>)
            return text();
        else if constexpr (std::is_same_v<T, List>)
            return list();
        else if constexpr (std::is_same_v<T, Map>)
            return map();
        else
            return record(static_cast<T*>(nullptr));
    }
    /// The record in place, or nothing when something else is inside.
    template <class T>
    const T* peek() const {
        auto* box = std::get_if<Box>(&value_);
        return box && *box->type == typeid(T) ? static_cast<const T*>(box->data.get()) : nullptr;
    }

    const List& list() const&;  ///< an empty one when this is no list
    const Map& map() const&;
    List list() && { return std::as_const(*this).list(); }  // a loop over `parseJson(text).list()` must not dangle
    Map map() && { return std::as_const(*this).map(); }
    /// Becomes an empty list first when it is something else; copies of this value stay as they were.
    List& editList();
    Map& editMap();
    /// A member of a map; none when it has no such member or is no map.
    const Any& operator[](std::string_view member) const&;
    Any operator[](std::string_view member) && { return std::as_const(*this)[member]; }
    bool has(std::string_view member) const;
    bool isSingle() const { return single_; }  ///< a float: written with its few digits

    /// Plain values, lists and maps are compared by content, the rest by identity.
    bool operator==(const Any& other) const;

private:
    struct Box {
        const std::type_info* type;
        std::shared_ptr<void> data;
    };
    bool truth() const;
    int64_t whole() const;
    double number() const;
    const std::string& text() const;
    Tracked* target() const;
    void wrongKind(std::string_view wanted) const;

    template <class X>
    Ref<X> record(Ref<X>*) const {
        X* found = dynamic_cast<X*>(target());
        if (!found && !isNone() && target()) wrongKind(typeName<X>());
        return Ref<X>(found);
    }
    template <class T>
    T record(T*) const {
        if (const T* found = peek<T>()) return *found;
        if (!isNone()) wrongKind(typeName<T>());
        return T();
    }

    std::variant<std::monostate, bool, int64_t, double, std::string, std::shared_ptr<List>, std::shared_ptr<Map>,
                 Ref<Tracked>, Box>
        value_;
    bool single_ = false;
};

}
