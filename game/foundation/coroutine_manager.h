#pragma once
#include <deque>

#include "game/foundation/singletons.h"
#include "game/prelude.h"

namespace engine {
class WebRequest;
}

namespace TAMSOR {

/// Runs routines for code that is no component, and queued work a little in each frame.
class CoroutineRunner : public engine::Component {
public:
    using Action = Callback;
    using Actions = std::vector<Action>;
    static constexpr const char* IMMEDIATE_TASK = "immediate";

    void AddActionToQueue(const std::string& taskName, Action action);  ///< each queue runs one action a frame
    void AddActionToImmediate(Action action);                           ///< all of them in the next frame
    void ClearQueue(const std::string& taskName);

    // Ready-made routines, for `CoroutineManager::DoAction`. Times are scaled seconds.
    static engine::Routine ActionOneByOne(std::shared_ptr<Actions> actions);  ///< one a frame; the list may grow
    static engine::Routine ActionOneByOneWithDelay(std::shared_ptr<Actions> actions, float delayTime);
    static engine::Routine ActionAfterDelay(Action action, float delayTime);
    template <class T>
    static engine::Routine ActionAfterDelay(std::function<void(T)> action, float delayTime, T para) {
        return ActionAfterDelay([action = std::move(action), para = std::move(para)] { action(para); }, delayTime);
    }
    static engine::Routine DelayBetweenActions(Action a, float delayTime, Action b);
    static engine::Routine InfiniteDoOneAction(std::function<bool()> action, float interval);  ///< until it says false
    static engine::Routine EveryFrameDoOneAction(std::function<bool()> action);
    static engine::Routine WWWLoader(std::string path, std::function<void(engine::WebRequest)> onSucceed);

protected:
    void onFrame() override;

private:
    engine::OrderedMap<std::string, std::deque<Action>> mQueuedActions;
};

class CoroutineManager : public zr::Singleton<CoroutineManager> {
public:
    CoroutineManager();
    static void DoAction(engine::Routine routine);

private:
    Ref<CoroutineRunner> m_Hoster;
};

}
