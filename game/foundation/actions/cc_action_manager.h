#pragma once
#include "game/foundation/actions/cc_action.h"
#include "game/foundation/singletons.h"

namespace zr {

/// Steps all running actions once per frame. Inside an action's callback everything here may be called: what is added
/// to the same object still steps in this frame, what is removed never steps again.
class CCActionManager : public ZRMonoSingleton<CCActionManager, endsWithSave(32)> {
public:
    using Target = const ObjectRef&;

    void addAction(CCActionPtr action, Target target, bool paused);  ///< starts it at once
    // None of these stops the actions that it removes: they end where they are.
    void removeAllActions();
    void removeAllActionsFromTarget(Target target);
    void removeAction(const CCActionPtr& action);
    void removeActionByTag(const std::string& tag, Target target);  ///< the first one
    void removeAllActionsByTag(const std::string& tag, Target target);
    void clearAllActions();  ///< at a page switch

    CCActionPtr getActionByTag(const std::string& tag, Target target) const;
    int getNumberOfRunningActionsInTarget(Target target) const;
    int numberOfRunningActionsInTarget(Target target) const { return getNumberOfRunningActionsInTarget(target); }

    void pauseTarget(Target target) { setPaused(target, true); }
    void resumeTarget(Target target) { setPaused(target, false); }
    std::vector<ObjectRef> pauseAllRunningActions();  ///< those that it paused
    void resumeTargets(const std::vector<ObjectRef>& targets);

    void update(float dt);

protected:
    void Initialize() override {}
    void onFrame() override { update(engine::clock().delta); }
    /// In place of the base's: this manager may be made again at once.
    void onDestroy() override { removeAllActions(); }

private:
    /// The actions of one object, in the order of adding.
    struct _hashElement {
        std::vector<CCActionPtr> actions;
        ObjectRef target;
        int actionIndex = 0;
        CCActionPtr currentAction;
        bool currentActionSalvaged = false;  // removed during its own step
        bool paused = false;
    };
    using Element = std::shared_ptr<_hashElement>;

    Element find(Target target) const;
    void remove(_hashElement& element, size_t index);
    void clear(_hashElement& element);
    void walk(_hashElement& element, float dt);
    void setPaused(Target target, bool paused);

    std::vector<Element> _targets;  // an emptied one loses its target and leaves the list after the frame's walk
    Element _currentTarget;         // being walked
};

}
