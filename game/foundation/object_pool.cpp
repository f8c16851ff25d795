/*
 * Hands out pooled items and takes them back, with one bookkeeping for scene copies and plain
 * objects. `PoolRegistry` finds a pool by name, `PoolBase` picks or makes an item and tells its
 * handlers, and the subclass supplies `make`, `spawn` and `despawn`. An entry stays in the pool
 * while its item is out; only its flag changes.
 */
#include "game/foundation/object_pool.h"

namespace RQObjectPool {

namespace {

std::string tagged(const std::string& message) { return engine::format("{0}: {1}", "[RQObjectPool]", message); }

// For a scene object the handler is sought among its components, and the first match wins; any
// other item must implement the interface itself.
template <class Handler>
Handler* handlerOf(const PoolBase::Item& item) {
    const auto object = engine::as<engine::Object>(item);
    if (!object) return dynamic_cast<Handler*>(item.get());
    for (engine::Component* component : object->components())
        if (auto* handler = dynamic_cast<Handler*>(component)) return handler;
    return nullptr;
}

}

void Log::Print(const std::string& message) { engine::logInfo(tagged(message)); }
void Log::PrintWarning(const std::string& message) { engine::logWarning(tagged(message)); }
void Log::PrintError(const std::string& message) { engine::logError(tagged(message)); }

bool PoolBase::add(const Item& obj) {
    if (owns(obj)) {
        Log::Print(engine::format("{0} already exist in {1} pool.", nameOf(obj), typeText()));
        return false;
    }
    objects.push_back({obj, {}});
    return true;
}

void PoolBase::grow(int count) {
    while (count-- > 0) add(make());
}

// A pool that may grow has enough even when nothing is free, because `allocate` then makes more.
bool PoolBase::hasEnough() const { return autoExpand || std::ranges::any_of(objects, &Entry::isFree); }

PoolBase::Item PoolBase::allocate() {
    if (!hasEnough()) {
        Log::PrintWarning(engine::format("{0} pool is too small.", typeText()));
        return handOut(make());  // never becomes part of the pool
    }
    // Growing doubles the pool: 10 entries become 20, and an empty pool gets its first one.
    // Entries whose object is gone still count towards the size but are never handed out.
    if (std::ranges::none_of(objects, &Entry::isFree)) grow(std::max(size(), 1));
    return handOut(Item(std::ranges::find_if(objects, &Entry::isFree)->object));
}

PoolBase::Item PoolBase::handOut(const Item& item) {
    if (auto* handler = handlerOf<IBeforeAllocationHandler>(item)) handler->OnBeforeAllocation(*this);
    // An extra item from a pool that is too small has no entry, so nothing is marked, and
    // `recycle` will later refuse it.
    if (auto entry = std::ranges::find(objects, item, &Entry::object); entry != objects.end()) entry->info.Allocation();
    if (auto* handler = handlerOf<IAllocationHanlder>(item))
        handler->OnAllocation(*this);
    else
        spawn(item);
    if (auto* handler = handlerOf<IAfterAllocationHandler>(item)) handler->OnAfterAllocation(*this);
    return item;
}

bool PoolBase::recycle(const Item& obj) {
    if (!owns(obj)) {
        Log::PrintWarning(engine::format("{0} is not exist in {1} pool.", nameOf(obj), typeText()));
        return false;
    }
    // Looked up anew at each use: a handler gets the pool and may make it grow, which would leave
    // an iterator kept across the call invalid.
    auto entry = [&] { return std::ranges::find(objects, obj, &Entry::object); };
    // A second recycle of the same item ends here, so its handlers do not run twice.
    if (entry()->info.isAvalible) {
        Log::PrintWarning(engine::format("{0} is not exist in {1} pool cache.", nameOf(obj), typeText()));
        return false;
    }
    if (auto* handler = handlerOf<IBeforeRecycleHandler>(obj)) handler->OnBeforeRecycle(*this);
    entry()->info.Recycle();
    if (auto* handler = handlerOf<IRecycleHandler>(obj))
        handler->OnRecycle(*this);
    else
        despawn(obj);
    if (auto* handler = handlerOf<IAfterRecycleHandler>(obj)) handler->OnAfterRecycle(*this);
    return true;
}

// `poolRoot` must exist before `grow`, because every new copy is put to rest below it. A size of
// zero or less makes no copies at first.
PrefabPool::PrefabPool(ObjectRef prefab, int size, bool expand)
    : prefab(prefab), poolRoot(engine::create("Prefab Pool")), prefabName_(prefab ? prefab->name() : "") {
    autoExpand = expand;
    grow(size);
}

ObjectRef PrefabPool::Allocation() { return engine::as<engine::Object>(allocate()); }

PoolBase::Item PrefabPool::Allocation(bool isExpand) {
    // The choice outlasts this call: a later `Allocation()` without an argument follows it too.
    autoExpand = isExpand;
    return allocate();
}

bool PrefabPool::Recycle(const Item& obj, const std::type_info& type) {
    // Only the exact type `engine::Object` passes. A reference to a component is turned down
    // without a log line, even if its object came from here.
    return type == typeid(engine::Object) && recycle(obj);
}

PoolBase::Item PrefabPool::make() {
    ObjectRef copy;
    if (prefab) {
        copy = engine::instantiate(prefab);
        copy->add<PrefabPoolObject>()->pool = this;
    } else {
        Log::PrintError("the prefab is missing, an empty object is returned");
        copy = engine::create("");
    }
    copy->setName(prefabName_);
    rest(copy);
    return copy;
}

std::string PrefabPool::typeText() const { return prefabName_; }
std::string PrefabPool::nameOf(const Item& obj) const {
    const auto object = engine::as<engine::Object>(obj);
    return object ? object->name() : "null";
}

void PrefabPool::spawn(const Item& obj) {
    const auto object = engine::as<engine::Object>(obj);
    object->setParent(nullptr);
    object->setActive(true);
}

void PrefabPool::despawn(const Item& obj) { rest(engine::as<engine::Object>(obj)); }

// New and returned copies both pass through here, so the next user starts from the same position,
// rotation and scale whatever the last one did.
void PrefabPool::rest(const ObjectRef& obj) {
    obj->setParent(poolRoot);
    obj->setPosition({});
    obj->setRotation({});
    obj->setLocalScale(1);
    obj->setActive(false);
}

void PoolEventTrigger::raise(EventTriggerType type, PoolBase& pool) {
    // Walks over a copy, so that a callback may add or remove triggers meanwhile.
    for (const Entry& entry : std::vector(triggers))
        if (entry.eventID == type) entry.callback(pool);
}

std::vector<Ref<PoolBase>> PoolRegistry::Pools() const {
    std::vector<Ref<PoolBase>> all;
    for (auto& [name, pool] : poolMap) all.emplace_back(pool.get());
    return all;
}

bool PoolRegistry::isTaken(const std::string& name) const {
    if (!poolMap.contains(name)) return false;
    Log::PrintError(name + " has already exist. please type other name for ObjectPool");
    return true;
}

Ref<PrefabPool> PoolRegistry::CreatePrefabPool(const std::string& name, const ObjectRef& prefab, int size,
                                               bool autoExpand) {
    if (isTaken(name)) return nullptr;
    const auto pool = std::make_shared<PrefabPool>(prefab, size, autoExpand);
    poolMap.set(name, pool);
    // The map is the owner; the caller gets a reference that does not keep the pool alive.
    return pool.get();
}

void PoolRegistry::AddPool(const std::string& name, std::shared_ptr<PoolBase> pool) {
    if (!isTaken(name)) poolMap.set(name, std::move(pool));
}

Ref<PoolBase> PoolRegistry::FindPoolByName(const std::string& name) const {
    if (const auto* pool = poolMap.find(name)) return pool->get();
    Log::Print(name + " pool does not exists.");
    return nullptr;
}

// Returns a shared owner, unlike `FindPoolByName`, so the pool lasts to the end of an allocation
// or recycle even if a handler clears the registry.
std::shared_ptr<PoolBase> PoolRegistry::find(const std::string& name) const {
    if (const auto* pool = poolMap.find(name)) return *pool;
    Log::PrintWarning(name + " pool does not exists.");
    return nullptr;
}

}
