#pragma once
#include <typeinfo>

#include "game/foundation/singletons.h"
#include "game/prelude.h"

/// Pools keep things that are shown often: handed out and taken back instead of made and destroyed.
///
///     ObjectPoolManager::getInstance()->CreatePrefabPool("clickPool", effect, 10, true);
///     auto spark = ObjectPoolManager::getInstance()->AllocationFromPool("clickPool");   // none: there is no such pool
///     ObjectPoolManager::getInstance()->RecycleFromPool("clickPool", spark);
namespace RQObjectPool {

class PoolBase;

// A pooled object, or a component on it, may want to know. The two without "Before" and "After" also take the place of
// the usual showing and hiding.
struct IBeforeAllocationHandler {
    virtual ~IBeforeAllocationHandler() = default;
    virtual void OnBeforeAllocation(PoolBase& pool) = 0;
};
struct IAllocationHanlder {
    virtual ~IAllocationHanlder() = default;
    virtual void OnAllocation(PoolBase& pool) = 0;
};
struct IAfterAllocationHandler {
    virtual ~IAfterAllocationHandler() = default;
    virtual void OnAfterAllocation(PoolBase& pool) = 0;
};
struct IBeforeRecycleHandler {
    virtual ~IBeforeRecycleHandler() = default;
    virtual void OnBeforeRecycle(PoolBase& pool) = 0;
};
struct IRecycleHandler {
    virtual ~IRecycleHandler() = default;
    virtual void OnRecycle(PoolBase& pool) = 0;
};
struct IAfterRecycleHandler {
    virtual ~IAfterRecycleHandler() = default;
    virtual void OnAfterRecycle(PoolBase& pool) = 0;
};

struct Log {
    static void Print(const std::string& message);
    static void PrintWarning(const std::string& message);
    static void PrintError(const std::string& message);
};

struct PoolObjectInfo {
    bool isAvalible = true;
    void Allocation() { isAvalible = false; }
    void Recycle() { isAvalible = true; }
};

/// What both kinds of pool share: who is out, who is free, and when the pool grows.
class PoolBase : public engine::Tracked {
public:
    using Item = Ref<engine::Tracked>;
    int size() const { return int(objects.size()); }
    bool autoExpand = false;
    virtual Item Allocation(bool isExpand) = 0;
    virtual bool Recycle(const Item& obj, const std::type_info& type) = 0;

protected:
    virtual Item make() = 0;
    virtual std::string typeText() const = 0;
    virtual std::string nameOf(const Item& obj) const = 0;
    virtual void spawn(const Item& obj) = 0;
    virtual void despawn(const Item& obj) = 0;
    bool add(const Item& obj);
    void grow(int count);
    Item allocate();
    bool hasEnough() const;
    Item handOut(const Item& item);
    bool recycle(const Item& obj);
    bool owns(const Item& obj) const { return obj && std::ranges::find(objects, obj, &Entry::object) != objects.end(); }

private:
    struct Entry {
        Item object;
        PoolObjectInfo info;
        bool isFree() const { return info.isAvalible && object; }  // its scene may have taken it along
    };
    std::vector<Entry> objects;  // in the order of adding
};

/// Copies of one scene object. Those at rest wait switched off below "Prefab Pool"; all of them belong to the scene.
class PrefabPool final : public PoolBase {
public:
    PrefabPool(ObjectRef prefab, int size, bool autoExpand);
    ObjectRef Allocation();
    Item Allocation(bool isExpand) override;
    bool Recycle(const ObjectRef& obj) { return recycle(obj); }
    bool Recycle(const Item& obj, const std::type_info& type) override;

private:
    Item make() override;
    std::string typeText() const override;
    std::string nameOf(const Item& obj) const override;
    void spawn(const Item& obj) override;
    void despawn(const Item& obj) override;
    void rest(const ObjectRef& obj);

    ObjectRef prefab, poolRoot;
    std::string prefabName_;
};

/// Objects without a place in the scene; the pool owns them. `T` is `Tracked`.
template <class T>
class Pool final : public PoolBase {
public:
    Pool(int size, bool expand) {
        if (size < 0) {
            Log::PrintError(engine::format(
                "{0} pool can not allocation {1} object.\npool size must be positive interger.", typeText(), 0));
            return;
        }
        autoExpand = expand;
        grow(size);
    }
    void AddPoolObject(std::unique_ptr<T> obj) {
        const Item item = obj.get();
        owned_.push_back(std::move(obj));
        add(item);
    }
    Ref<T> Allocation() { return engine::as<T>(allocate()); }
    Item Allocation(bool) override { return hasEnough() ? allocate() : handOut(make()); }
    bool Recycle(const Ref<T>& obj) { return recycle(obj); }
    bool Recycle(const Item& obj, const std::type_info& type) override {
        return type == typeid(T) && owns(obj) && recycle(obj);
    }

private:
    Item make() override { return owned_.emplace_back(std::make_unique<T>()).get(); }
    std::string typeText() const override { return std::string(engine::simpleName(engine::typeName<T>())); }
    std::string nameOf(const Item&) const override { return typeText(); }
    void spawn(const Item&) override {}
    void despawn(const Item&) override {}
    std::vector<std::unique_ptr<T>> owned_;
};

/// Tells the pool of a copy.
class PrefabPoolObject final : public engine::Component {
public:
    const Ref<PrefabPool>& Pool() const { return pool; }  ///< none once the pool was forgotten

private:
    friend class PrefabPool;
    Ref<PrefabPool> pool;
};

enum class EventTriggerType { Allocation, Recycle, BeforeAllocation, BeforeRecycle, AfterAllocation, AfterRecycle };

/// Hands all six moments on to callbacks. Takes the place of the usual showing and hiding.
class PoolEventTrigger : public engine::Component,
                         public IBeforeAllocationHandler,
                         public IAllocationHanlder,
                         public IAfterAllocationHandler,
                         public IBeforeRecycleHandler,
                         public IRecycleHandler,
                         public IAfterRecycleHandler {
public:
    struct Entry {
        EventTriggerType eventID;
        engine::Handlers<PoolBase&> callback;
    };
    std::vector<Entry> triggers;

    void OnBeforeAllocation(PoolBase& pool) override { raise(EventTriggerType::BeforeAllocation, pool); }
    void OnAllocation(PoolBase& pool) override { raise(EventTriggerType::Allocation, pool); }
    void OnAfterAllocation(PoolBase& pool) override { raise(EventTriggerType::AfterAllocation, pool); }
    void OnBeforeRecycle(PoolBase& pool) override { raise(EventTriggerType::BeforeRecycle, pool); }
    void OnRecycle(PoolBase& pool) override { raise(EventTriggerType::Recycle, pool); }
    void OnAfterRecycle(PoolBase& pool) override { raise(EventTriggerType::AfterRecycle, pool); }

private:
    void raise(EventTriggerType type, PoolBase& pool);
};

/// Pools by name.
class PoolRegistry {
public:
    std::vector<Ref<PoolBase>> Pools() const;
    std::vector<std::string> PoolNames() const { return poolMap.keys(); }

    // None, with an error line, when the name is taken: the first pool stays.
    Ref<PrefabPool> CreatePrefabPool(const std::string& name, const ObjectRef& prefab, int size, bool autoExpand);
    template <class T>
    Ref<Pool<T>> CreatePool(const std::string& name, int size, bool autoExpand) {
        if (isTaken(name)) return nullptr;
        auto pool = std::make_shared<Pool<T>>(size, autoExpand);
        AddPool(name, pool);
        return pool.get();
    }
    void AddPool(const std::string& name, std::shared_ptr<PoolBase> pool);

    Ref<PoolBase> FindPoolByName(const std::string& name) const;
    /// The pool grows from then on when it is empty.
    template <class T = engine::Object>
    Ref<T> AllocationFromPool(const std::string& name) {
        const auto pool = find(name);
        return pool ? engine::as<T>(pool->Allocation(true)) : nullptr;
    }
    template <class T = engine::Object>
    bool RecycleFromPool(const std::string& name, const Ref<T>& obj) {
        const auto pool = find(name);
        return pool && pool->Recycle(obj, typeid(T));
    }

protected:
    void forget() { poolMap.clear(); }

private:
    bool isTaken(const std::string& name) const;
    std::shared_ptr<PoolBase> find(const std::string& name) const;  // with a warning
    engine::OrderedMap<std::string, std::shared_ptr<PoolBase>> poolMap;
};

class ObjectPoolManager : public zr::ZRMonoSingleton<ObjectPoolManager, zr::endsWithSave(13)>, public PoolRegistry {
public:
    /// Forgets all pools. Their objects stay as they are and go with their scene.
    void Clear() { forget(); }

protected:
    void Initialize() override {}
};

class ObjectPool : public zr::ZRMonoSingleton<ObjectPool, zr::endsWithSave(12)>, public PoolRegistry {
public:
    template <class T>
    Ref<Pool<T>> CreatePool(const std::string& name, int size, bool /*autoExpand*/ = false) {
        return PoolRegistry::CreatePool<T>(name, size, false);
    }

protected:
    void Initialize() override {}
};

}
