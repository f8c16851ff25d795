#pragma once
#include "engine/engine.h"
#include "game/foundation/drag_manager.h"
#include "game/ui/event_trigger_listener.h"

namespace engine {
class Button;
}

/// How screens bind what can be tapped. A call adds to what is bound already: who binds again calls `ClearClick` first.
/// Without an object nothing happens.
namespace zr::GameUtil {

using ClickCallback = std::function<void(const engine::Ref<engine::Object>&, engine::PointerEvent&)>;
using TouchCallback = Sable::DragInfo::Callback;  ///< screen position, object

/// A tap that did not turn into a drag. `soundName` is a sound event, "" is silent.
void AddClickEvent(const engine::Ref<engine::Object>& go, ClickCallback clickCallback, bool enable = true,
                   const std::string& soundName = "Common_Button");
/// The same for a button, which shrinks while it is pressed.
void AddClickButtonEvent(const engine::Ref<engine::Object>& go, ClickCallback clickCallback, bool enable = true,
                         const std::string& soundEvent = "Common_Button", ClickCallback onDownCallback = {});
/// Binds the engine's own button, which decides by itself what a click is; made when there is none.
engine::Ref<engine::Button> AddVestaButtonClickEvent(const engine::Ref<engine::Object>& go,
                                                     std::function<void(const engine::Ref<engine::Button>&)> callback,
                                                     bool enable = true, const std::string& soundName = "Common_Button",
                                                     bool autoAni = true);
/// Takes all listeners and the button off, with everything bound to them, at once.
void ClearClick(const engine::Ref<engine::Object>& go);
void SetClickActive(const engine::Ref<engine::Object>& go, bool value);  ///< of an object in the world
void EventTriggerListenerEnable(const engine::Ref<engine::Object>& go, bool isEnable);

/// Follows the finger that presses the object, wherever it goes: `DragBegin`, `TouchDown`, `DragMove` in each frame,
/// `TouchUp`, `DragEnd`, and `Click` when it never moved. Any of them may be missing.
engine::Ref<EventTriggerListener> AddTouchEventX(const engine::Ref<engine::Object>& go, TouchCallback TouchDown,
                                                 TouchCallback DragBegin = {}, TouchCallback DragMove = {},
                                                 TouchCallback DragEnd = {}, TouchCallback TouchUp = {},
                                                 TouchCallback Click = {});

}

namespace Ex::Extensions {

engine::Ref<zr::EventTriggerListener> AddTouchEvent(const engine::Ref<engine::Object>& go,
                                                    zr::GameUtil::TouchCallback TouchDown,
                                                    zr::GameUtil::TouchCallback DragBegin = {},
                                                    zr::GameUtil::TouchCallback DragMove = {},
                                                    zr::GameUtil::TouchCallback DragEnd = {},
                                                    zr::GameUtil::TouchCallback TouchUp = {},
                                                    zr::GameUtil::TouchCallback Click = {});
engine::Ref<zr::EventTriggerListener> AddClickEvent(const engine::Ref<engine::Object>& go,
                                                    zr::GameUtil::TouchCallback clickCallback);

}
