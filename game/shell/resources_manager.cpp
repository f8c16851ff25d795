#include "game/shell/resources_manager.h"

namespace zr {

ResourcesManager::Asset ResourcesManager::load(const std::string& asset, const engine::TypeInfo& type, bool) {
    return engine::resources().load(asset, type);
}
ResourcesManager::Asset ResourcesManager::tryLoad(const std::string& asset, const engine::TypeInfo& type) {
    return engine::resources().load(asset, type);
}
engine::Promise<ResourcesManager::Asset> ResourcesManager::loadPromise(const std::string& asset,
                                                                       const engine::TypeInfo& type, RetryHook) {
    engine::Promise<Asset> promise;
    if (asset.empty()) {
        promise.reject("asset path is NullOrEmpty");
        return promise;
    }
    engine::resources().loadAsync(asset, type, [promise, asset](Asset found) mutable {
        if (found)
            promise.resolve(found);
        else
            promise.reject("there is no asset " + asset);
    });
    return promise;
}

}
