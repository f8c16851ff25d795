/*
 * Declares a component that is a thin front for the action manager, bound to the object it sits
 * on. It is fetched or added on demand, so repeated calls to create for one object share a node.
 */
#pragma once
#include "game/foundation/cc_action_manager.h"
#include "game/foundation/cc_ease.h"
#include "game/foundation/cc_moves.h"

namespace zr {

/// Runs actions on its object and ends them with it. Reached by `Extensions::cc(object)`.
class CCNode final : public engine::Component {
public:
    static engine::Ref<CCNode> create(const engine::Ref<engine::Object>& object) { return object->getOrAdd<CCNode>(); }

    // A template only to keep the caller's type; the work is in the untyped run.
    template <class T>
    std::shared_ptr<T> runAction(const std::shared_ptr<T>& action) {
        run(action);
        return action;
    }
    void stopAllActions();
    void stopAction(const CCActionPtr& action);
    void stopActionByTag(const std::string& tag);
    void stopAllActionsByTag(const std::string& tag);
    void pauseTarget();
    void resumeTarget();

protected:
    void onDestroy() override { stopAllActions(); }

private:
    void run(const CCActionPtr& action);
    engine::Ref<engine::Object> self() const { return object(); }
};

}
