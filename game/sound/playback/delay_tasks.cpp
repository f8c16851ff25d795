/*
 * Runs callbacks after a delay counted in update steps, and finds sound containers by id. The
 * tasks live in one list that OnUpdate walks; CacheDelayTaskSystem wraps that list and also files
 * its tasks under a container id, so that a whole branch of the tree can be cancelled. Cancelling
 * only marks a task as Finished, and the end of an OnUpdate drops it from the list. The container
 * lookup stands apart: it asks its own map first and the tree asset when that gives nothing
 * usable.
 */
#include "game/sound/playback/delay_tasks.h"

#include "game/sound/sound_log.h"
#include "game/sound/tree/tree_assets.h"

namespace TSLibraryVestaSound {

Task TSSoundTimeSystem::AddDelayTask(engine::Seconds seconds, Callback onFinish) {
    mLinkedList.push_back(std::make_shared<DelayTask>());
    mLinkedList.back()->seconds = seconds;
    mLinkedList.back()->onFinish = std::move(onFinish);
    return mLinkedList.back();
}

void TSSoundTimeSystem::OnUpdate(engine::Seconds step) {
    mCurSeconds += step;
    // A finished task may add and remove others. Those removed are only marked until the walk is over.
    for (size_t i = 0; i < mLinkedList.size(); ++i) {
        // The copy keeps the task alive when a callback adds another and the vector moves its
        // storage. A task added that way is still reached by this walk, since size() is read anew,
        // and starts in this same step.
        const Task task = mLinkedList[i];
        if (task->timeDelayState == TimeDelayState::NoStart) {
            task->timeDelayState = TimeDelayState::Started;
            task->startTime = mCurSeconds;
            // With mCurSeconds at 10 and seconds at 0.5 the task ends at 10.5. Even with seconds
            // at 0 it fires one step later, as a step either starts a task or finishes it.
            task->endTime = mCurSeconds + task->seconds;
        } else if (task->timeDelayState == TimeDelayState::Started && task->endTime <= mCurSeconds) {
            task->timeDelayState = TimeDelayState::Finished;
            // Unfiles the task before onFinish runs, so that the callback meets the map without
            // it. Tasks added straight to this class have no such hook.
            if (task->onFinishCache) task->onFinishCache(task);
            // The exchange empties the task, so a handle kept elsewhere no longer holds what the
            // callback captured.
            engine::guarded("a delayed sound", "", std::exchange(task->onFinish, nullptr));
            SoundLog::Log("Delay Task Finished");
        }
    }
    std::erase_if(mLinkedList, [](const Task& task) { return task->timeDelayState == TimeDelayState::Finished; });
}

// Neither callback runs for a task marked here, so CacheDelayTaskSystem has to tidy its own map.
// The task must not be null.
void TSSoundTimeSystem::RemoveDelayTime(const Task& task) { task->timeDelayState = TimeDelayState::Finished; }
void TSSoundTimeSystem::RemoveAllDelayTime() {
    for (const Task& task : mLinkedList) RemoveDelayTime(task);
}

Task CacheDelayTaskSystem::AddDelayTask(int containerId, engine::Seconds seconds, Callback onFinish) {
    Task task = m_TSSoundTimeSystem.AddDelayTask(seconds, std::move(onFinish));
    // The hook captures this, so the system must stay at its address for as long as its tasks can
    // fire.
    task->onFinishCache = [this](const Task& finished) { forget(finished); };
    m_CacheCallBackDic[containerId].push_back(task);
    return task;
}

void CacheDelayTaskSystem::forget(const Task& task) {
    for (auto& [id, tasks] : m_CacheCallBackDic)
        if (std::erase(tasks, task)) {
            // An id without tasks is not kept. The erase destroys the entry that the loop stands
            // on, hence the return right after it.
            if (tasks.empty()) m_CacheCallBackDic.erase(id);
            return;
        }
}

void CacheDelayTaskSystem::RemoveDelayTime(const Task& task) {
    if (!task) return;
    m_TSSoundTimeSystem.RemoveDelayTime(task);
    forget(task);
}
// Goes depth first through the children, then cancels what is filed under the element's own id.
void CacheDelayTaskSystem::RemoveDelayTime(const TreeElement& element) {
    for (const auto& child : element.children()) RemoveDelayTime(*child);
    const auto filed = m_CacheCallBackDic.find(element.id());
    if (filed == m_CacheCallBackDic.end()) return;
    for (const Task& task : filed->second) m_TSSoundTimeSystem.RemoveDelayTime(task);
    m_CacheCallBackDic.erase(filed);
}
void CacheDelayTaskSystem::RemoveAllDelayTime() {
    m_TSSoundTimeSystem.RemoveAllDelayTime();
    // Marked tasks never call forget, so the map is emptied here in one go.
    m_CacheCallBackDic.clear();
}

RunTimeReferenceContainerManager& RunTimeReferenceContainerManager::Instance() {
    static engine::Static<RunTimeReferenceContainerManager> instance;
    return *instance;
}

// Gives a container only if it has its referenceContainer. Missing resources, a missing tree and
// an unknown id all end in the log line and null.
Container RunTimeReferenceContainerManager::search(int id) {
    const auto resources = TSSoundResources::instance();
    const auto tree = resources ? resources->treeAsset() : nullptr;
    Container found = tree ? tree->GetElementByID(id) : nullptr;
    if (found && found->referenceContainer) return found;
    SoundLog::Log("在TreeAsset通过ID寻找无效,id : ", id, "  ", found ? found->name() : "", "  ");
    return nullptr;
}

Container RunTimeReferenceContainerManager::GetElementByID(int id) {
    const auto known = cacheTreeElementDic.find(id);
    if (known != cacheTreeElementDic.end()) {
        // A remembered container counts only while it has its referenceContainer; otherwise the
        // tree is asked again and a good answer replaces the entry.
        if (known->second->referenceContainer) return known->second;
        SoundLog::LogWarning("在缓存中通过ID寻找无效,id : ", id, "  ", known->second->name(), "  ");
    }
    Container found = search(id);
    if (found) {
        if (known != cacheTreeElementDic.end()) SoundLog::Log("在TreeAsset中通过ID寻找有效,id : ", id);
        cacheTreeElementDic[id] = found;
    } else if (known != cacheTreeElementDic.end()) {
        // The useless entry stays in the map, so the next call for this id searches again.
        SoundLog::LogError("在TreeAsset通过ID寻找依旧无效,id : ", id);
    }
    return found;
}

}
