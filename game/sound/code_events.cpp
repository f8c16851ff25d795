/*
 * Keeps callbacks by event type and runs them synchronously, inside the call that fires the event.
 */
#include "game/sound/code_events.h"

#include "game/sound/sound_log.h"

namespace TSLibraryVestaSound {

CodeEventManager& CodeEventManager::Instance() {
    static engine::Static<CodeEventManager> instance;
    return *instance;
}

void CodeEventManager::RegisterEvent(CodeEventType type, const CodeEventDelegate& callback) {
    auto& callbacks = mEventDic[type].mCallBackList;
    // An equal callback is warned about and dropped, so one event never runs it twice.
    if (std::ranges::find(callbacks, callback) != callbacks.end())
        return SoundLog::LogWarning("重复注册事件: ", int(type));
    callbacks.push_back(callback);
}

void CodeEventManager::ExecuteCodeEvent(CodeEventType type, const CodeEventArg& argument) {
    // A lookup with find adds no empty entry for a type nobody registered.
    const auto known = mEventDic.find(type);
    if (known == mEventDic.end()) return;
    const auto callbacks = known->second.mCallBackList;  // a callback may register another
    for (const CodeEventDelegate& callback : callbacks | std::views::reverse) callback(argument);
}

}
