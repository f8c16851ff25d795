#pragma once
#include <typeindex>

#include "game/prelude.h"

namespace zr {

namespace detail {

/// The object `name` that managers live under; made when there is none.
ObjectRef bootObject(std::string_view name);
void destroyDuplicate(engine::Component& duplicate, const engine::Component& maker, std::string_view type);

using DestroyingTable = engine::Static<std::unordered_map<std::type_index, bool>>;

/// Which manager classes are being destroyed: such a class is not made again by accident while the game ends or
/// reloads. `ZRMonoSingleton` and `MonoSingleton` have a table each.
template <class Owner>
class SingletonStatus {
public:
    template <class T>
    static bool GetSingletonStatus() {
        return (*singletonStatus)[typeid(T)];
    }
    template <class T>
    static void SetToIsDestroying() {
        (*singletonStatus)[typeid(T)] = true;
    }

    static inline DestroyingTable singletonStatus;
};

}

class Initializer : public detail::SingletonStatus<Initializer> {
public:
    static void InitLoader();                                         ///< both tables; at start-up
    static void ClearSingletonStatus() { singletonStatus->clear(); }  ///< destroyed managers may be made again
    static void DestroyWithSave();  ///< all managers that say `endsWithSave`, in their order
};

}

namespace TAMSOR {
class Initializer : public zr::detail::SingletonStatus<Initializer> {
public:
    static void InitLoader() { singletonStatus->clear(); }
};
}

namespace zr {

/// What becomes of a manager when a downloaded save replaces the player's: whoever keeps anything of the old one ends.
/// The places say in which order, with the event bus last; a new manager needs none.
constexpr int kOutlivesSave = 0;
consteval int endsWithSave(int place = 43) { return place; }

namespace detail {

/// One class of managers and its instance. Nearly every file asks for managers, so their rules are no templates.
struct ManagerClass {
    const std::type_info& type;
    std::string_view name;
    DestroyingTable& destroying;
    engine::Component* (*addTo)(engine::Object&);
    bool (*includes)(const engine::Component&);
    engine::Static<Ref<engine::Component>> instance{};

    /// Finds or makes the instance below `root`. False when nothing is to be set up: it was there, or it may not be.
    bool obtain(std::string_view root);
};

template <class T, class Status>
ManagerClass& managerClass() {
    static ManagerClass one{typeid(T), engine::typeName<T>(), Status::singletonStatus,
                            [](engine::Object& object) -> engine::Component* { return object.add<T>().get(); },
                            [](const engine::Component& other) { return dynamic_cast<const T*>(&other) != nullptr; }};
    return one;
}

/// What both kinds of manager share: there is one instance, and later ones end themselves.
class Manager : public engine::Component {
public:
    void Startup() {}  ///< `X::Instance()->Startup()` makes sure that the manager exists
    virtual int saveEnd() const { return kOutlivesSave; }

protected:
    virtual void Init() {}  ///< the last step of the awake
    void onAwake() override;
    void onQuit() override;
    bool isInstance() const { return *ownClass().instance == this; }
    virtual ManagerClass& ownClass() const = 0;
};

}

/// A manager of the game: one component for the whole run, found or made by its first `Instance()`, under "ZRBoot".
/// Its set-up goes into `Initialize`, never into the constructor. Ask for the instance at each use: a full reload
/// replaces it, and while it ends there is none.
///
///     class EnergyMan : public ZRMonoSingleton<EnergyMan, endsWithSave(21)> {
template <class T, int saveEndPlace>
class ZRMonoSingleton : public detail::Manager {
public:
    static Ref<T> Instance() {
        detail::ManagerClass& own = detail::managerClass<T, Initializer>();
        if (own.obtain("ZRBoot")) static_cast<ZRMonoSingleton&>(**own.instance).Initialize();
        return static_cast<T*>(own.instance->get());
    }
    static Ref<T> getInstance() { return Instance(); }
    void DestroySelf() { engine::destroy(this->object()); }
    int saveEnd() const final { return saveEndPlace; }

protected:
    virtual void Initialize() = 0;  ///< once for each instance that `Instance()` found or made

    /// A manager that overrides this without calling it comes back at the next `Instance()`.
    void onDestroy() override {
        if (!this->isInstance()) return;
        Initializer::SetToIsDestroying<T>();
        *ownClass().instance = nullptr;
    }

private:
    detail::ManagerClass& ownClass() const final { return detail::managerClass<T, Initializer>(); }
};

/// A general-purpose manager, under "Boot". Once destroyed it stays away until the game starts again.
template <class T>
class MonoSingleton : public detail::Manager {
public:
    static Ref<T> Instance() {
        detail::ManagerClass& own = detail::managerClass<T, TAMSOR::Initializer>();
        own.obtain("Boot");
        return static_cast<T*>(own.instance->get());
    }
    virtual void Dispose() {}  ///< runs while the instance ends

protected:
    void onDestroy() override {
        if (!this->isInstance()) return;
        TAMSOR::Initializer::SetToIsDestroying<T>();
        Dispose();
        *ownClass().instance = nullptr;
    }

private:
    detail::ManagerClass& ownClass() const final { return detail::managerClass<T, TAMSOR::Initializer>(); }
};

/// A plain object that its first use makes.
template <class T>
class Singleton : public engine::Tracked {
public:
    static Ref<T> Instance() {
        std::unique_ptr<T>& instance = *m_instance;
        if (!instance) {
            instance = std::make_unique<T>();
            instance->Init();
        }
        return instance.get();
    }
    virtual void Init() {}

private:
    static inline engine::Static<std::unique_ptr<T>> m_instance;
};

}
