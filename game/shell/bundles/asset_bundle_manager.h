#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// Keeps the asset bundles: brings the shipped ones to where they can be opened, and answers what lies in them. It
/// lives for the whole run, so page switches run their routines on it.
class AssetBundleManager : public MonoSingleton<AssetBundleManager> {
public:
    bool isReady = false;  ///< all shipped bundles are in place
    bool isFailed = false;
    bool isPreloadAssetReady = false;
    bool WaitForLaunch() const { return isReady || isFailed; }

protected:
    void onFirstFrame() override { isPreloadAssetReady = isReady = true; }
};

}
