#pragma once
#include <deque>
#include <mutex>

#include "engine/engine.h"

/// Work that may wait its turn: one callback every 0.3 s, so that a list that flies by does not load all it passes.
namespace LazyLoading {

struct LoadingRequest {
    bool isResponse = true;  ///< false: answered or cancelled
    std::function<void()> callBack;
};
using LoadingRequestPtr = std::shared_ptr<LoadingRequest>;

class LazyLoadingManager {
public:
    static LazyLoadingManager* Instance();

    /// Adds one more routine that answers: the more lists, the faster.
    void Init(int defaultSize);
    LoadingRequestPtr RegisterRequest(std::function<void()> callBack);  ///< from any thread
    void UnRegisterRequest(const LoadingRequestPtr& request);
    engine::Routine Runner();

private:
    LoadingRequestPtr ResponseRequest();
    std::mutex mutex_;
    std::deque<LoadingRequestPtr> mRequestQueue;
};

/// Hosts one answering routine.
class LazyLoading : public engine::Component {
protected:
    void onAwake() override;
};

}
