/*
 * Spreads queued callbacks over time. `RegisterRequest` takes a request from the pool and queues
 * it; each routine started by a `LazyLoading` component takes the first one still wanted, runs its
 * callback and then waits. Answered and cancelled requests meet in the release list, from which
 * the routine gives them back to the pool.
 */
#include "game/foundation/lazy_loading.h"

namespace LazyLoading {

void LoadingRequest::PutIn() {
    callBack = nullptr;
    isInPool = true;
    isResponse = false;
}
void LoadingRequest::TakeOut() {
    isInPool = false;
    isResponse = true;
}

LoadingRequestPtr RequestPool::Spawn() {
    // One that its old owner still holds must not become another's: that owner may yet cancel it.
    const auto free =
        std::ranges::find_if(mPool, [](const auto& item) { return item->isInPool && item.use_count() == 1; });
    // Copies the pointer, since a reference into the vector would not survive its next growth.
    const auto request = free == mPool.end() ? mPool.emplace_back(std::make_shared<LoadingRequest>()) : *free;
    request->TakeOut();
    return request;
}
void RequestPool::UnSpawn(const LoadingRequestPtr& item) {
    if (std::ranges::find(mPool, item) != mPool.end()) item->PutIn();
}

LazyLoadingManager* LazyLoadingManager::Instance() {
    static engine::Static<std::shared_ptr<LazyLoadingManager>> mInstance;
    if (!*mInstance) *mInstance = std::make_shared<LazyLoadingManager>();
    return mInstance->get();
}

void LazyLoadingManager::Init(int defaultSize) {
    engine::logError("初始化lazyloading");
    {
        const std::lock_guard lock(mutex_);
        // Requests of the replaced pool stay alive through the queue and their owners. They are
        // still answered, but `UnSpawn` no longer takes them back.
        mPool = RequestPool(defaultSize);
    }
    engine::create("LazyLoading")->add<LazyLoading>();
}

LoadingRequestPtr LazyLoadingManager::RegisterRequest(Callback callBack) {
    const std::lock_guard lock(mutex_);
    const LoadingRequestPtr request = mPool.Spawn();
    request->callBack = std::move(callBack);
    return mRequestQueue.emplace_back(request);
}

void LazyLoadingManager::UnRegisterRequest(const LoadingRequestPtr& request) {
    if (!request) return;
    request->isResponse = false;  // passed over when its turn comes
    mReleaseList.push_back(request);
}

LoadingRequestPtr LazyLoadingManager::ResponseRequest() {
    const std::lock_guard lock(mutex_);
    // Cancelled requests cost no waiting time: with four of them in front, the fifth request is
    // answered in the same turn.
    while (!mRequestQueue.empty()) {
        const LoadingRequestPtr next = std::move(mRequestQueue.front());
        mRequestQueue.pop_front();
        if (next->isResponse) return next;
    }
    return nullptr;
}

engine::Routine LazyLoadingManager::Runner() {
    for (;;) {
        if (const LoadingRequestPtr request = ResponseRequest()) {
            request->isResponse = false;
            // Emptying the callback first lets go of what it captured, even while the owner still
            // holds the request.
            engine::guarded("lazy loading", "", std::exchange(request->callBack, nullptr));
            mReleaseList.push_back(request);
        }
        for (const LoadingRequestPtr& request : std::exchange(mReleaseList, {})) {
            const std::lock_guard lock(mutex_);
            mPool.UnSpawn(request);
        }
        co_await engine::seconds(0.3);
    }
}

void LazyLoading::onAwake() {
    engine::keep(ObjectRef(object()));
    startRoutine(LazyLoadingManager::Instance()->Runner());
}

}
