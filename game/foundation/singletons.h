#pragma once
#include <typeindex>

#include "engine/engine.h"

namespace zr {

/// Which manager classes are being destroyed: such a class is not made again by accident while the game ends or
/// reloads.
class Initializer {
public:
    template <class T>
    static bool GetSingletonStatus() {
        return isEnding(typeid(T));
    }
    template <class T>
    static void SetToIsDestroying() {
        setEnding(typeid(T));
    }
    static void InitLoader();            ///< both tables; at start-up
    static void ClearSingletonStatus();  ///< the game's own managers may be made again; those of the library stay ended

protected:
    static bool isEnding(std::type_index type);
    static void setEnding(std::type_index type);
};

namespace detail {
/// The root object `name` that managers live under; made when there is none.
engine::Ref<engine::Object> bootObject(std::string_view name);
void destroyDuplicate(engine::Component& duplicate, const engine::Component& maker, std::string_view type);
void keepParent(engine::Component& manager);
std::string simpleName(std::string_view cppName);
}

/// A manager of the game: one component for the whole run, found or made by its first `Instance()`, under "ZRBoot".
/// Its set-up goes into `Initialize`, never into the constructor. Ask for the instance at each use: a full reload
/// replaces it, and while it ends there is none.
template <class T>
class ZRMonoSingleton : public engine::Component {
public:
    static engine::Ref<T> Instance() {
        engine::Ref<T>& instance = *instance_;
        if (instance || Initializer::GetSingletonStatus<T>()) return instance;
        const engine::Ref<engine::Object> parent = detail::bootObject("ZRBoot");
        instance = engine::findFirst<T>();
        if (!instance) {
            const engine::Ref<engine::Object> object = engine::create(detail::simpleName(engine::typeName<T>()));
            const engine::Ref<T> made = object->template add<T>();
            instance = made;
            object->setParent(parent);
        }
        static_cast<ZRMonoSingleton&>(*instance).Initialize();
        engine::keep(parent);
        return instance;
    }
    static engine::Ref<T> getInstance() { return Instance(); }
    void Startup() {}  ///< `X::Instance()->Startup()` makes sure that the manager exists
    void DestroySelf() { engine::destroy(engine::Ref<engine::Object>(object())); }

protected:
    virtual void Init() {}          ///< the last step of the awake
    virtual void Initialize() = 0;  ///< once for each instance that `Instance()` found or made

    void onAwake() override {
        T* self = static_cast<T*>(this);
        if (!*instance_) *instance_ = self;
        for (const engine::Ref<T>& other : engine::findAll<T>())
            if (other != *instance_) detail::destroyDuplicate(*other, *this, engine::typeName<T>());
        detail::keepParent(*this);
        Init();
    }
    void onDestroy() override {
        if (*instance_ != static_cast<T*>(this)) return;
        Initializer::SetToIsDestroying<T>();
        *instance_ = nullptr;
    }
    void onQuit() override {
        if (*instance_ == static_cast<T*>(this)) Initializer::SetToIsDestroying<T>();
    }

private:
    static inline engine::Static<engine::Ref<T>> instance_;
};

}
