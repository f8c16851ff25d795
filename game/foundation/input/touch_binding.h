#pragma once
#include "game/foundation/input/drag_manager.h"
#include "game/foundation/input/event_trigger_listener.h"
#include "game/prelude.h"

namespace engine {
class Button;
}

/// How screens bind what can be tapped. A call adds to what is bound already: who binds again calls `ClearClick` first.
/// Without an object nothing happens.
namespace zr::GameUtil {

using ClickCallback = std::function<void(const ObjectRef&, engine::PointerEvent&)>;
using TouchCallback = Sable::DragInfo::DragCallback;  ///< screen position, object

/// A tap that did not turn into a drag. `soundName` is a sound event, "" is silent.
void AddClickEvent(const ObjectRef& go, ClickCallback clickCallback, bool enable = true,
                   const std::string& soundName = "Common_Button");
/// The same for a button, which shrinks while it is pressed.
void AddClickButtonEvent(const ObjectRef& go, ClickCallback clickCallback, bool enable = true,
                         const std::string& soundEvent = "Common_Button", ClickCallback onDownCallback = {});
/// Binds the engine's own button, which decides by itself what a click is; made when there is none.
Ref<engine::Button> AddVestaButtonClickEvent(const ObjectRef& go,
                                             std::function<void(const Ref<engine::Button>&)> callback,
                                             bool enable = true, const std::string& soundName = "Common_Button",
                                             bool autoAni = true);
/// Takes all listeners and the button off, with everything bound to them, at once.
void ClearClick(const ObjectRef& go);
void SetClickActive(const ObjectRef& go, bool value);  ///< of an object in the world
void EventTriggerListenerEnable(const ObjectRef& go, bool isEnable);

/// Follows the finger that presses the object, wherever it goes: `DragBegin`, `TouchDown`, `DragMove` in each frame,
/// `TouchUp`, `DragEnd`, and `Click` when it never moved. Any of them may be missing.
Ref<EventTriggerListener> AddTouchEventX(const ObjectRef& go, TouchCallback TouchDown, TouchCallback DragBegin = {},
                                         TouchCallback DragMove = {}, TouchCallback DragEnd = {},
                                         TouchCallback TouchUp = {}, TouchCallback Click = {});

}

namespace Ex::Extensions {

Ref<zr::EventTriggerListener> AddTouchEvent(const ObjectRef& go, zr::GameUtil::TouchCallback TouchDown,
                                            zr::GameUtil::TouchCallback DragBegin = {},
                                            zr::GameUtil::TouchCallback DragMove = {},
                                            zr::GameUtil::TouchCallback DragEnd = {},
                                            zr::GameUtil::TouchCallback TouchUp = {},
                                            zr::GameUtil::TouchCallback Click = {});
Ref<zr::EventTriggerListener> AddClickEvent(const ObjectRef& go, zr::GameUtil::TouchCallback clickCallback);

}
