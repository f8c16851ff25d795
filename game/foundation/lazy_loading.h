#pragma once
#include <deque>
#include <mutex>

#include "game/prelude.h"

/// Work that may wait its turn: one callback every 0.3 s, so that a list that flies by does not load all it passes.
namespace LazyLoading {

struct LoadingRequest {
    bool isInPool = true;
    bool isResponse = false;  ///< still waits for its answer
    Callback callBack;

    void PutIn();
    void TakeOut();
};
using LoadingRequestPtr = std::shared_ptr<LoadingRequest>;

/// Keeps answered and cancelled requests for the next ones.
class RequestPool {
public:
    explicit RequestPool(int defaultSize) { mPool.reserve(size_t(std::clamp(defaultSize, 0, 100))); }
    LoadingRequestPtr Spawn();
    void UnSpawn(const LoadingRequestPtr& item);  ///< only takes back its own

private:
    std::vector<LoadingRequestPtr> mPool;
};

class LazyLoadingManager {
public:
    static LazyLoadingManager* Instance();

    /// Adds one more routine that answers: the more lists, the faster.
    void Init(int defaultSize);
    LoadingRequestPtr RegisterRequest(Callback callBack);  ///< from any thread
    void UnRegisterRequest(const LoadingRequestPtr& request);
    engine::Routine Runner();

private:
    LoadingRequestPtr ResponseRequest();
    std::mutex mutex_;
    std::deque<LoadingRequestPtr> mRequestQueue;
    std::vector<LoadingRequestPtr> mReleaseList;  // given back after the next answer
    RequestPool mPool{0};
};

/// Hosts one answering routine.
class LazyLoading : public engine::Component {
protected:
    void onAwake() override;
};

}
