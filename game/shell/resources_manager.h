#pragma once
#include "engine/core/promise.h"
#include "engine/scene/template.h"
#include "game/prelude.h"

namespace zr {

/// The one place through which the game asks for an asset by its path, with or without its ending. It looks into the
/// packaged resources first and then, when the settings say so, into the asset bundles. None when it exists nowhere.
class ResourcesManager {
public:
    template <class T>
    static Ref<T> Load(const std::string& asset, bool logError = true) {
        return Ref<T>(dynamic_cast<T*>(load(asset, engine::typeInfo<T>(), logError).get()));
    }
    /// The same, but an asset whose bundle is missing is fetched in the background, so that a later call may find it.
    template <class T>
    static Ref<T> TryLoad(const std::string& asset) {
        return Ref<T>(dynamic_cast<T*>(tryLoad(asset, engine::typeInfo<T>()).get()));
    }

    /// Called when loading fails; its argument goes on with true (again) or false (give up).
    using RetryHook = std::function<void(std::function<void(bool)>)>;
    /// Loads without holding the frame up.
    template <class T>
    static engine::Promise<Ref<T>> LoadPromise(const std::string& asset, RetryHook onClickRetry = {},
                                               int /*retryCount*/ = 0) {
        engine::Promise<Ref<T>> promise;
        loadPromise(asset, engine::typeInfo<T>(), std::move(onClickRetry))
            .then([promise](const Ref<engine::Asset>& found) mutable {
                promise.resolve(Ref<T>(dynamic_cast<T*>(found.get())));
            })
            .fail([promise](const std::string& reason) mutable { promise.reject(reason); });
        return promise;
    }

    /// What paths inside bundles begin with: "assets/…/".
    static std::string BASE_PATH();

private:
    using Asset = Ref<engine::Asset>;
    static Asset load(const std::string& asset, const engine::TypeInfo& type, bool logError);
    static Asset tryLoad(const std::string& asset, const engine::TypeInfo& type);
    static engine::Promise<Asset> loadPromise(const std::string& asset, const engine::TypeInfo& type, RetryHook retry);
};

namespace GameUtil {
template <class T>
engine::Promise<Ref<T>> LoadPromise(const std::string& asset, ResourcesManager::RetryHook onClickRetry = {},
                                    int retryCount = 0) {
    return ResourcesManager::LoadPromise<T>(asset, std::move(onClickRetry), retryCount);
}
}

}
