/*
 * Declares the component through which an object starts, stops, pauses and resumes its actions.
 * The node keeps no list of its own, so destroying it asks the manager to drop what runs on the
 * object.
 */
#pragma once
#include "game/foundation/actions/cc_action_manager.h"
#include "game/foundation/actions/cc_ease.h"
#include "game/foundation/actions/cc_moves.h"
#include "game/prelude.h"

namespace zr {

/// Runs actions on its object and ends them with it. Reached by `Extensions::cc(object)`.
class CCNode final : public engine::Component {
public:
    static Ref<CCNode> create(const ObjectRef& object) { return object->getOrAdd<CCNode>(); }

    // Returns the same pointer in its own type, so the caller can keep it for stopAction.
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
    ObjectRef self() const { return object(); }
};

}
