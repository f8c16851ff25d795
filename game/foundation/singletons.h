#pragma once
#include <typeindex>

#include "game/prelude.h"

namespace zr {

namespace detail {

/// The object `name` that managers live under; made when there is none.
ObjectRef bootObject(std::string_view name);
void destroyDuplicate(engine::Component& duplicate, const engine::Component& maker, std::string_view type);
void keepParent(engine::Component& manager);
/// Switched on with all its parents, although the scene that it comes with may not have woken it yet.
bool isAboutToWake(const engine::Component& placed);

/// Which manager classes are being destroyed: such a class is not made again by accident while the game ends or
/// reloads. The game's own managers and those of its library have a table each.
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

protected:
    static inline engine::Static<std::unordered_map<std::type_index, bool>> singletonStatus;
};

}

class Initializer : public detail::SingletonStatus<Initializer> {
public:
    static void InitLoader();                                         ///< both tables; at start-up
    static void ClearSingletonStatus() { singletonStatus->clear(); }  ///< destroyed managers may be made again
};

}

namespace TAMSOR {
class Initializer : public zr::detail::SingletonStatus<Initializer> {
public:
    static void InitLoader() { singletonStatus->clear(); }
};
}

namespace zr {

namespace detail {

/// What both kinds of manager share: there is one instance, and later ones end themselves.
template <class T, class Status>
class Manager : public engine::Component {
public:
    void Startup() {}  ///< `X::Instance()->Startup()` makes sure that the manager exists

protected:
    virtual void Init() {}  ///< the last step of the awake

    void onAwake() override {
        T* self = static_cast<T*>(this);
        if (!*mInstance) *mInstance = self;
        for (const Ref<T>& other : engine::findAll<T>())
            if (other != *mInstance) destroyDuplicate(*other, *this, engine::typeName<T>());
        keepParent(*this);
        Init();
    }
    void onQuit() override {
        if (isInstance()) Status::template SetToIsDestroying<T>();
    }

    bool isInstance() const { return *mInstance == static_cast<const T*>(this); }

    /// Finds or makes the instance below `root`. False when nothing is to be set up: it was there, or it may not be.
    static bool obtain(std::string_view root) {
        Ref<T>& instance = *mInstance;
        if (instance || Status::template GetSingletonStatus<T>()) return false;
        const ObjectRef parent = bootObject(root);
        instance = findPlaced();
        if (!instance) {
            const ObjectRef object = engine::create(std::string(engine::simpleName(engine::typeName<T>())));
            const Ref<T> made = object->template add<T>();
            instance = made;
            object->setParent(parent);
        }
        engine::keep(parent);
        return true;
    }

    static inline engine::Static<Ref<T>> mInstance;

private:
    static Ref<T> findPlaced() {
        for (const Ref<T>& placed : engine::findAll<T>(true))
            if (isAboutToWake(*placed)) return placed;
        return nullptr;
    }
};

}

/// A manager of the game: one component for the whole run, found or made by its first `Instance()`, under "ZRBoot".
/// Its set-up goes into `Initialize`, never into the constructor. Ask for the instance at each use: a full reload
/// replaces it, and while it ends there is none.
template <class T>
class ZRMonoSingleton : public detail::Manager<T, Initializer> {
    using Base = detail::Manager<T, Initializer>;

public:
    static Ref<T> Instance() {
        if (Base::obtain("ZRBoot")) static_cast<ZRMonoSingleton&>(**Base::mInstance).Initialize();
        return *Base::mInstance;
    }
    static Ref<T> getInstance() { return Instance(); }
    void DestroySelf() { engine::destroy(this->object()); }

protected:
    virtual void Initialize() = 0;  ///< once for each instance that `Instance()` found or made

    /// A manager that overrides this without calling it comes back at the next `Instance()`.
    void onDestroy() override {
        if (!this->isInstance()) return;
        Initializer::SetToIsDestroying<T>();
        *Base::mInstance = nullptr;
    }
};

/// A general-purpose manager, under "Boot". Once destroyed it stays away until the game starts again.
template <class T>
class MonoSingleton : public detail::Manager<T, TAMSOR::Initializer> {
    using Base = detail::Manager<T, TAMSOR::Initializer>;

public:
    static Ref<T> Instance() {
        Base::obtain("Boot");
        return *Base::mInstance;
    }
    virtual void Dispose() {}  ///< runs while the instance ends

protected:
    void onDestroy() override {
        if (!this->isInstance()) return;
        TAMSOR::Initializer::SetToIsDestroying<T>();
        Dispose();
        *Base::mInstance = nullptr;
    }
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
