#include "game/foundation/lazy_loading.h"

namespace LazyLoading {

LazyLoadingManager* LazyLoadingManager::Instance() {
    static engine::Static<std::shared_ptr<LazyLoadingManager>> mInstance;
    if (!*mInstance) *mInstance = std::make_shared<LazyLoadingManager>();
    return mInstance->get();
}

void LazyLoadingManager::Init(int) {
    engine::logError("初始化lazyloading");
    engine::create("LazyLoading")->add<LazyLoading>();
}

LoadingRequestPtr LazyLoadingManager::RegisterRequest(std::function<void()> callBack) {
    auto request = std::make_shared<LoadingRequest>();
    request->callBack = std::move(callBack);
    const std::lock_guard lock(mutex_);
    return mRequestQueue.emplace_back(std::move(request));
}

void LazyLoadingManager::UnRegisterRequest(const LoadingRequestPtr& request) {
    if (request) request->isResponse = false;  // passed over when its turn comes
}

LoadingRequestPtr LazyLoadingManager::ResponseRequest() {
    const std::lock_guard lock(mutex_);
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
            engine::guarded("lazy loading", "", request->callBack);
        }
        co_await engine::seconds(0.3);
    }
}

void LazyLoading::onAwake() {
    engine::keep(engine::Ref<engine::Object>(object()));
    startRoutine(LazyLoadingManager::Instance()->Runner());
}

}
