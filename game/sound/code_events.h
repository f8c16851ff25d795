/*
 * Declares a small event hub: callbacks are registered under a type and run when that type is
 * fired. The one shared instance keeps them, and it offers no way to remove one.
 */
#pragma once
#include "game/prelude.h"

/// How the sound data tell that they changed.
namespace TSLibraryVestaSound {

enum class CodeEventType {
    SelectAudioElement,
    SelectEvent,
    SelectSubEvent,
    ClearSelectSubEvent,
    OnlySetContainerInspector,
    ClearSelectContainer,
    ClearSelectEvent,
    UpdateContainerSoundWindow,
    RefreshSubContainerTreeView,
    RefreshSoundTree,
    ClearTempCache,
    SelectEventByID,
    OnDataChange_EventListAsset,
    OnDataChange_ContainerAndMixer,
    OnDataChange_Container,
    OnDataChange_MixerListAsset,
    OnDataChange_Event,
    OnDataChange_SubEvent
};

// Carries no data, so a callback learns nothing from it beyond the fact that its event was fired.
struct CodeEventArg {};
using CodeEventDelegate = engine::Handler<const CodeEventArg&>;

struct EventTypeValue {
    // In order of registration; with A added before B, B runs first.
    std::vector<CodeEventDelegate> mCallBackList;
};

class CodeEventManager {
public:
    static CodeEventManager& Instance();
    void RegisterEvent(CodeEventType type, const CodeEventDelegate& callback);     ///< once each
    void ExecuteCodeEvent(CodeEventType type, const CodeEventArg& argument = {});  ///< the last one first

private:
    std::map<CodeEventType, EventTypeValue> mEventDic;
};

}
