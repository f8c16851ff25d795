#pragma once
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/core/ref.h"
#include "engine/data/fields.h"

namespace engine {

class Asset;

/// A class name without its namespaces.
constexpr std::string_view simpleName(std::string_view cppName) { return cppName.substr(cppName.rfind(':') + 1); }

/// The classes that templates, popups and data files create by name. Each subsystem adds its own in one function that
/// the game's start calls:
///
///     void registerRetention(engine::Registry& r) { r.add<TaskRow, engine::Component>(); }
///
/// Names are the simple ones; where two classes share a name, the second one carries its namespace. A name given twice
/// is refused.
class Registry {
public:
    struct Class {
        std::string name;
        std::string base;  ///< "" for a class directly below Component or Asset
        const TypeInfo* info;
        bool isComponent;
    };

    template <class T, class Base>
    void add(std::string name = std::string(simpleName(typeName<T>()))) {
        static_assert(std::is_base_of_v<Base, T>);
        add({std::move(name), "", &typeInfo<T>(), std::is_base_of_v<Component, T>}, typeInfo<Base>());
    }

    const Class* find(std::string_view name) const;  ///< none when nobody registered it
    const Class* find(const std::type_info& type) const;
    const Class* findCpp(std::string_view cppName) const;  ///< by its full name in code
    template <class T>
    const Class* find() const {
        return find(typeid(T));
    }
    bool derives(const Class& from, const Class& base) const;
    std::vector<const Class*> derived(const Class& base) const;  ///< with `base` itself, in order of registration
    const std::vector<std::unique_ptr<Class>>& all() const { return classes_; }

private:
    void add(Class entry, const TypeInfo& base);
    std::vector<std::unique_ptr<Class>> classes_;
    std::unordered_map<std::string_view, Class*> byName_;
    std::unordered_map<std::type_index, Class*> byType_;
};

Registry& registry();
void registerEngine(Registry& registry);  ///< all classes of the engine itself; done by every start

}
