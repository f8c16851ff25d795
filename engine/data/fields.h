#pragma once
#include <cstddef>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/clock.h"
#include "engine/core/math.h"
#include "engine/core/ordered_map.h"
#include "engine/core/ref.h"

/// Every component, record and data asset lists its fields once, and that one list serves templates, copies, data
/// assets, JSON, table rows and the content check:
///
///     struct Order { int dish = 0; float patience = 20; FIELDS(dish, patience) };
///     class Guest : public engine::Component { ...; FIELDS_OF(engine::Component, mood, orders) };
///
/// The function may also be written out, to leave a field out of files or to be called by name:
///
///     void fields(engine::Fields& f) override {
///         engine::Component::fields(f);
///         f("seat", seat, engine::Required)("face", face, engine::NotStored);
///         f.message("OnCalled", &Guest::OnCalled);
///     }
///
/// The list is read off an object made for this alone: constructors only set defaults.
namespace engine {

class Component;
class Fields;
struct TypeInfo;

enum class Kind : uint8_t {
    Bool,
    Int,
    Int64,
    Float,
    Double,
    Text,
    Enum,
    Vec2,
    Vec3,
    Vec4,
    Border,
    Rect,
    Color,
    Any,
    List,     ///< std::vector
    Map,      ///< OrderedMap; keys are texts, whole numbers or enumerations
    Record,   ///< anything with a field list
    Pointer,  ///< std::shared_ptr or std::optional of a record or a plain value: may be none
    Ref,      ///< a scene object, a component or an asset
    Opaque,   ///< known to nobody but its class: neither copied nor written
};

/// Names and values of an enumeration.
struct EnumNames {
    struct Item {
        std::string_view name;
        int value;
    };
    std::vector<Item> items;
    std::string_view nameOf(int value) const;  ///< "" when there is none
    std::optional<int> valueOf(std::string_view name) const;
};

/// What can be done with a member whatever its type, without knowing that type.
struct FieldType {
    Kind kind;
    size_t size;
    const FieldType* item = nullptr;  ///< of a list, a map or a pointer
    const FieldType* key = nullptr;   ///< of a map
    const TypeInfo& (*record)() = nullptr;
    const EnumNames& (*names)() = nullptr;
    std::string_view target;  ///< class of a reference, as written in code; see `setRef`
    size_t (*count)(const void* list) = nullptr;
    void* (*at)(void* list, size_t index) = nullptr;
    void (*resize)(void* list, size_t count) = nullptr;
    void (*each)(const void* map, const std::function<void(const void* key, const void* value)>&) = nullptr;
    void* (*insert)(void* map, const void* key) = nullptr;
    void (*clear)(void* mapOrPointer) = nullptr;
    void* (*make)(void* pointer) = nullptr;  ///< fills a pointer with a new value
    const void* (*look)(const void* pointer) = nullptr;
    void* (*create)() = nullptr;  ///< a value of this type on its own, and its end
    void (*destroy)(void*) = nullptr;
    void (*copy)(void* to, const void* from) = nullptr;
};

enum FieldFlags { Plain = 0, Required = 1, NotStored = 2 };

struct Field {
    std::string name;
    size_t offset;
    const FieldType* type;
    int flags;
    void* in(void* object) const { return static_cast<char*>(object) + offset; }
    const void* in(const void* object) const { return static_cast<const char*>(object) + offset; }
};

/// What is known of a class: its fields (those of the base first) and the methods that answer messages.
struct TypeInfo {
    std::string_view cppName;
    const std::type_info* type = nullptr;
    size_t size = 0;
    std::vector<Field> fields;
    struct Message {
        std::string name;
        std::function<void(Component&, const Any&)> call;
    };
    std::vector<Message> messages;
    void* (*cast)(Tracked*) = nullptr;       ///< the object as this class, when a Ref may lead to it
    Tracked* (*create)() = nullptr;          ///< none for records and abstract classes
    void (*beforeWriting)(void*) = nullptr;  ///< the record's own `beforeWriting()`, when it has one
    void (*afterReading)(void*) = nullptr;

    const Field* field(std::string_view name) const;
    const Message* message(std::string_view name) const;
};

template <class T>
const FieldType& fieldType();
template <class T>
const TypeInfo& typeInfo();

/// Takes the field list of a class down. Only `fields` functions meet it.
class Fields {
public:
    Fields(TypeInfo& into, void* object) : into_(into), object_(static_cast<char*>(object)) {}

    template <class M>
    Fields& operator()(const char* name, M& member, int flags = Plain) {
        static_assert(!std::is_same_v<M, std::vector<bool>>, "a std::vector<bool> has no items to point at: use int");
        add(name, reinterpret_cast<char*>(&member) - object_, fieldType<M>(), flags);
        return *this;
    }
    /// A method that can be called by this name, with one argument or none.
    template <class T, class R, class... A>
    Fields& message(const char* name, R (T::*method)(A...)) {
        static_assert(sizeof...(A) <= 1, "a message carries one argument at most");
        addMessage(name, [method](Component& component, const Any& argument) {
            T& self = dynamic_cast<T&>(component);
            if constexpr (sizeof...(A) == 0)
                (self.*method)();
            else
                (self.*method)(argument.get<std::decay_t<A>>()...);
        });
        return *this;
    }

private:
    void add(const char* name, ptrdiff_t offset, const FieldType& type, int flags);
    void addMessage(const char* name, std::function<void(Component&, const Any&)> call);
    TypeInfo& into_;
    char* object_;
};

template <class T>
concept HasFields = requires(T& object, Fields& f) { object.fields(f); };

/// The names that `ENGINE_ENUM` made known.
template <class E>
const EnumNames& enumNames() {
    return enumNames(static_cast<const E*>(nullptr));
}

namespace detail {

template <class T, template <class...> class Template>
inline constexpr bool isA = false;
template <template <class...> class Template, class... A>
inline constexpr bool isA<Template<A...>, Template> = true;

template <class T>
concept HasNames = requires { enumNames(static_cast<const T*>(nullptr)); };

void remember(const TypeInfo& info);  // so that references find their class by its name in code

template <class T>
constexpr Kind plainKind() {
    if constexpr (std::is_same_v<T, bool>)
        return Kind::Bool;
    else if constexpr (std::is_enum_v<T>)
        return Kind::Enum;
    else if constexpr (std::is_integral_v<T> && sizeof(T) == 4)
        return Kind::Int;
    else if constexpr (std::is_integral_v<T> && sizeof(T) == 8)
        return Kind::Int64;
    else if constexpr (std::is_same_v<T, float>)
        return Kind::Float;
    else if constexpr (std::is_same_v<T, double>)
        return Kind::Double;
    else if constexpr (std::is_same_v<T, std::string>)
        return Kind::Text;
    else if constexpr (std::is_same_v<T, Vec2>)
        return Kind::Vec2;
    else if constexpr (std::is_same_v<T, Vec3>)
        return Kind::Vec3;
    else if constexpr (std::is_same_v<T, Vec4>)
        return Kind::Vec4;
    else if constexpr (std::is_same_v<T, Border>)
        return Kind::Border;
    else if constexpr (std::is_same_v<T, Rect>)
        return Kind::Rect;
    else if constexpr (std::is_same_v<T, Color>)
        return Kind::Color;
    else if constexpr (std::is_same_v<T, Any>)
        return Kind::Any;
    else if constexpr (HasFields<T>)
        return Kind::Record;
    else
        return Kind::Opaque;
}

template <class T>
FieldType describe() {
    FieldType t{.kind = plainKind<T>(), .size = sizeof(T)};
    t.create = []() -> void* { return new T(); };
    t.destroy = [](void* value) { delete static_cast<T*>(value); };
    if constexpr (std::is_copy_assignable_v<T>) {
        t.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    }
    if constexpr (std::is_enum_v<T>) {
        static_assert(sizeof(T) == sizeof(int), "enumerations keep the default int base");
        if constexpr (HasNames<T>)
            t.names = []() -> const EnumNames& { return enumNames(static_cast<const T*>(nullptr)); };
    }
    if constexpr (isA<T, Ref>) {
        t.kind = Kind::Ref;
        t.target = typeName<typename T::Target>();
    } else if constexpr (isA<T, std::vector>) {
        using Item = typename T::value_type;
        t.kind = Kind::List;
        t.item = &fieldType<Item>();
        t.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
        t.at = [](void* list, size_t i) -> void* { return &(*static_cast<T*>(list))[i]; };
        t.resize = [](void* list, size_t count) { static_cast<T*>(list)->resize(count); };
    } else if constexpr (isA<T, OrderedMap>) {
        using K = typename T::key_type;
        t.kind = Kind::Map;
        t.key = &fieldType<K>();
        t.item = &fieldType<typename T::mapped_type>();
        t.each = [](const void* map, const std::function<void(const void*, const void*)>& f) {
            for (auto& entry : *static_cast<const T*>(map)) f(&entry.key, &entry.value);
        };
        t.insert = [](void* map, const void* key) -> void* {
            return &(*static_cast<T*>(map))[*static_cast<const K*>(key)];
        };
        t.clear = [](void* map) { static_cast<T*>(map)->clear(); };
    } else if constexpr (isA<T, std::shared_ptr> || isA<T, std::optional>) {
        using Item = std::decay_t<decltype(**static_cast<T*>(nullptr))>;
        t.kind = Kind::Pointer;
        t.item = &fieldType<Item>();
        t.clear = [](void* p) { static_cast<T*>(p)->reset(); };
        t.make = [](void* p) -> void* {
            if constexpr (isA<T, std::optional>)
                return &static_cast<T*>(p)->emplace();
            else
                return const_cast<std::remove_const_t<Item>*>((*static_cast<T*>(p) = std::make_shared<Item>()).get());
        };
        t.look = [](const void* p) -> const void* {
            auto& pointer = *static_cast<const T*>(p);
            return pointer ? &*pointer : nullptr;
        };
    } else if constexpr (HasFields<T>) {
        t.record = &typeInfo<T>;
    }
    return t;
}

template <class T>
TypeInfo readFields() {
    TypeInfo info{.cppName = typeName<T>(), .type = &typeid(T), .size = sizeof(T)};
    if constexpr (HasFields<T> && std::is_default_constructible_v<T>) {
        T sample = T();
        Fields f(info, &sample);
        sample.fields(f);
    }
    if constexpr (std::is_base_of_v<Tracked, T>)
        info.cast = [](Tracked* from) -> void* { return dynamic_cast<T*>(from); };
    if constexpr (std::is_base_of_v<Tracked, T> && !std::is_abstract_v<T> && std::is_default_constructible_v<T>)
        info.create = []() -> Tracked* { return new T(); };
    if constexpr (requires(T& r) { r.beforeWriting(); })
        info.beforeWriting = [](void* record) { static_cast<T*>(record)->beforeWriting(); };
    if constexpr (requires(T& r) { r.afterReading(); })
        info.afterReading = [](void* record) { static_cast<T*>(record)->afterReading(); };
    return info;
}

}

template <class T>
const FieldType& fieldType() {
    static const FieldType type = detail::describe<T>();
    return type;
}

template <class T>
const TypeInfo& typeInfo() {
    static const TypeInfo& info = []() -> const TypeInfo& {
        static const TypeInfo read = detail::readFields<T>();
        if (read.cast) detail::remember(read);
        return read;
    }();
    return info;
}

/// Lets a reference member lead to `to`. Only the name of the member's class is needed, so headers declare the classes
/// that they refer to and nothing more. Answers false when `to` is of another class, or that class was never
/// registered.
bool setRef(void* field, const FieldType& type, Tracked* to);
Tracked* getRef(const void* field);
/// Visits every reference inside a value, however deep.
void eachRef(void* value, const FieldType& type, const std::function<void(void* field, const FieldType& type)>& visit);

const TypeInfo* classNamed(std::string_view cppName);  ///< "zr::Guest"; none when nobody used the class yet
const TypeInfo* classOf(const Tracked& object);        ///< of the object's very own class

}

// The list macros repeat one step for every argument: up to 80 fields, up to 1,300 names of an enumeration.
#define ENGINE_PARENS ()
#define ENGINE_EXPAND5(...) ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(__VA_ARGS__))))
#define ENGINE_EXPAND4(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) ENGINE_EXPAND0(ENGINE_EXPAND0(ENGINE_EXPAND0(ENGINE_EXPAND0(__VA_ARGS__))))
#define ENGINE_EXPAND0(...) __VA_ARGS__
#define ENGINE_EACH(step, with, ...) __VA_OPT__(ENGINE_EXPAND3(ENGINE_EACH_STEP(step, with, __VA_ARGS__)))
#define ENGINE_EACH_OF_MANY(step, with, ...) __VA_OPT__(ENGINE_EXPAND5(ENGINE_EACH_STEP(step, with, __VA_ARGS__)))
#define ENGINE_EACH_STEP(step, with, first, ...) \
    step(with, first) __VA_OPT__(ENGINE_EACH_AGAIN ENGINE_PARENS(step, with, __VA_ARGS__))
#define ENGINE_EACH_AGAIN() ENGINE_EACH_STEP
#define ENGINE_FIELD(list, member) list(#member, member);
#define ENGINE_ENUM_ITEM(type, value) {#value, int(type::value)},

/// The fields of a record without a base.
#define FIELDS(...) \
    void fields(engine::Fields& f) { ENGINE_EACH(ENGINE_FIELD, f, __VA_ARGS__) }
/// The fields of a component or an asset, behind those of its base.
#define FIELDS_OF(Base, ...)                      \
    void fields(engine::Fields& f) override {     \
        Base::fields(f);                          \
        ENGINE_EACH(ENGINE_FIELD, f, __VA_ARGS__) \
    }
/// Makes the names of an enumeration known. Stands in its namespace, before the first use as a field.
#define ENGINE_ENUM(Type, ...)                                                                            \
    [[maybe_unused]] inline const engine::EnumNames& enumNames(const Type*) {                             \
        static const engine::EnumNames names{{ENGINE_EACH_OF_MANY(ENGINE_ENUM_ITEM, Type, __VA_ARGS__)}}; \
        return names;                                                                                     \
    }
