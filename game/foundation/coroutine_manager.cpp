/*
 * Runs queued callbacks frame by frame and offers ready-made routines for delays, repeats and
 * downloads. A runner component does the work, and the manager creates one on a kept object so
 * that code without a component can start routines.
 */
#include "game/foundation/coroutine_manager.h"

#include "engine/net/request.h"

namespace TAMSOR {

void CoroutineRunner::AddActionToQueue(const std::string& taskName, Action action) {
    mQueuedActions[taskName].push_back(std::move(action));
}
void CoroutineRunner::AddActionToImmediate(Action action) { AddActionToQueue(IMMEDIATE_TASK, std::move(action)); }
void CoroutineRunner::ClearQueue(const std::string& taskName) {
    if (auto* queue = mQueuedActions.find(taskName)) queue->clear();
}

void CoroutineRunner::onFrame() {
    auto runNext = [](std::deque<Action>& queue) {
        // Taken out of the queue before it runs, so the action may add to its own queue or clear
        // it. An empty action does nothing but still uses up its turn.
        const Action action = std::move(queue.front());
        queue.pop_front();
        if (action) action();
    };
    // Runs until the queue is empty, so immediate work added by an immediate action is done in
    // this frame too. An action that always adds itself again would never let the loop end.
    if (auto* immediate = mQueuedActions.find(IMMEDIATE_TASK))
        while (!immediate->empty()) runNext(*immediate);
    for (const std::string& name : mQueuedActions.keys())  // a queue made meanwhile joins the next frame
        if (auto& queue = mQueuedActions[name]; !queue.empty()) runNext(queue);
}

engine::Routine CoroutineRunner::ActionOneByOne(std::shared_ptr<Actions> actions) {
    for (size_t i = 0; i < actions->size(); ++i) {
        // A copy, because the action may grow the list, and that can move its elements while one
        // of them is running.
        const Action action = (*actions)[i];
        action();
        co_await engine::nextFrame();
    }
}

engine::Routine CoroutineRunner::ActionOneByOneWithDelay(std::shared_ptr<Actions> actions, float delayTime) {
    for (size_t i = 0; i < actions->size(); ++i) {
        const Action action = (*actions)[i];
        action();
        co_await engine::seconds(delayTime);
    }
}

// The arguments are held by value, so they outlive the caller during the wait.
engine::Routine CoroutineRunner::ActionAfterDelay(Action action, float delayTime) {
    co_await engine::seconds(delayTime);
    action();
}

engine::Routine CoroutineRunner::DelayBetweenActions(Action a, float delayTime, Action b) {
    a();
    co_await engine::seconds(delayTime);
    b();
}

engine::Routine CoroutineRunner::InfiniteDoOneAction(std::function<bool()> action, float interval) {
    // Waits first, so the action runs for the first time after one whole interval.
    do co_await engine::seconds(interval);
    while (action());
}

engine::Routine CoroutineRunner::EveryFrameDoOneAction(std::function<bool()> action) {
    do co_await engine::nextFrame();
    while (action());
}

engine::Routine CoroutineRunner::WWWLoader(std::string path, std::function<void(engine::WebRequest)> onSucceed) {
    const engine::WebRequest request = engine::send({.url = path});
    co_await request;
    onSucceed(request);
}

CoroutineManager::CoroutineManager() {
    const auto host = engine::create("CoroutineRunner");
    m_Hoster = host->add<CoroutineRunner>();
    engine::keep(host);
}

void CoroutineManager::DoAction(engine::Routine routine) { Instance()->m_Hoster->startRoutine(std::move(routine)); }

}
