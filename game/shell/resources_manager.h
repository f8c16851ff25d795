#pragma once
#include "engine/core/promise.h"
#include "engine/engine.h"
#include "engine/scene/template.h"

namespace zr {

/// The one place through which the game asks for an asset by its path. None when it exists nowhere.
class ResourcesManager {
public:
    template <class T>
    static engine::Ref<T> Load(const std::string& asset, bool /*logError*/ = true) {
        return engine::load<T>(asset);
    }
    template <class T>
    static engine::Ref<T> TryLoad(const std::string& asset) {
        return engine::load<T>(asset);
    }

    /// Called when loading fails; its argument goes on with true (again) or false (give up).
    using RetryHook = std::function<void(std::function<void(bool)>)>;
    template <class T>
    static engine::Promise<engine::Ref<T>> LoadPromise(const std::string& asset, RetryHook /*onClickRetry*/ = {},
                                                       int /*retryCount*/ = 0) {
        engine::Promise<engine::Ref<T>> promise;
        if (asset.empty())
            promise.reject("asset path is NullOrEmpty");
        else
            engine::resources().loadAsync<T>(asset, [promise, asset](engine::Ref<T> found) mutable {
                if (found)
                    promise.resolve(found);
                else
                    promise.reject(engine::concat("there is no asset ", asset));
            });
        return promise;
    }
};

}
