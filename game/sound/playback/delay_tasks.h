#pragma once
#include "game/prelude.h"
#include "game/sound/tree/sound_event.h"

namespace TSLibraryVestaSound {

enum class TimeDelayState { NoStart, Started, Finished };

/// Something that the sound engine does later, in its own time.
struct DelayTask {
    engine::Seconds startTime = 0, seconds = 0, endTime = 0;
    Callback onFinish;
    std::function<void(const std::shared_ptr<DelayTask>&)> onFinishCache;
    TimeDelayState timeDelayState = TimeDelayState::NoStart;
};
using Task = std::shared_ptr<DelayTask>;

/// Runs tasks in the time of its steps. A task counts from the first step after it was added.
class TSSoundTimeSystem {
public:
    Task AddDelayTask(engine::Seconds seconds, Callback onFinish);
    void OnUpdate(engine::Seconds step);
    void RemoveDelayTime(const Task& task);  ///< it never runs
    void RemoveAllDelayTime();

private:
    engine::Seconds mCurSeconds = 0;
    std::vector<Task> mLinkedList;
};

/// Files the tasks by the container that they belong to, so that stopping it cancels them.
class CacheDelayTaskSystem {
public:
    Task AddDelayTask(int containerId, engine::Seconds seconds, Callback onFinish);
    void RemoveDelayTime(const Task& task);
    void RemoveDelayTime(const TreeElement& element);  ///< those of everything below it too
    void RemoveAllDelayTime();
    void OnUpdate(engine::Seconds step) { m_TSSoundTimeSystem.OnUpdate(step); }

private:
    void forget(const Task& task);
    TSSoundTimeSystem m_TSSoundTimeSystem;
    std::map<int, std::vector<Task>> m_CacheCallBackDic;
};

/// To be waited for by a routine that goes on with the next frame, whatever the sounds do.
struct WaitForNextUnpausedFrame {
    auto wait() const { return engine::nextFrame(); }
};

/// The timer of an author's tool; the game never moves it on.
struct EditorTimeUtils {
    static inline engine::Static<engine::Seconds> mCurSeconds;
    static inline engine::Static<std::vector<Task>> mLinkedList;
};

/// Finds containers by id, and remembers them.
class RunTimeReferenceContainerManager {
public:
    static RunTimeReferenceContainerManager& Instance();
    Container GetElementByID(int id);

private:
    Container search(int id);
    std::unordered_map<int, Container> cacheTreeElementDic;
};

}
