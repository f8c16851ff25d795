#pragma once
#include "game/foundation/singletons.h"
#include "game/state/events/common_event.h"

namespace zr {

/// Who hears of an event, and its one argument of any kind. Written `{this, &CurrencyUi::onCoins}`; such a subscription
/// ends by itself with a component or another tracked object, a lambda's with `listener.ownedBy(owner)`.
using EventListener = engine::Handler<const engine::Any&>;

/// The game's event bus. Whoever changes shared state announces it here, and all who care are called at once, the
/// oldest subscription first, before the announcement returns. A listener that throws ends the dispatch.
class EventDispatcher : public ZRMonoSingleton<EventDispatcher> {
public:
    /// A listener is subscribed to an event at most once; subscribing again moves it to the end. One that is added
    /// during a dispatch hears the next one, one that is removed still hears the running one.
    void addEventListener(CommonEvent event, EventListener listener);
    void removeEventListener(CommonEvent event, const EventListener& listener);
    void dispatchEvent(CommonEvent event, const engine::Any& argument = {});

protected:
    void Initialize() override {}

private:
    std::unordered_map<int, engine::Handlers<const engine::Any&>> OnEventDispatcherDelegate;
};

/// Short for the bus's own operation; nobody hears it while the game ends.
void dispatch(CommonEvent event, const engine::Any& argument = {});

}
