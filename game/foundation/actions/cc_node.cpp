/*
 * Passes an object's action calls on to the shared CCActionManager, naming the node's own object
 * as the target where the manager asks for one. Starting an action goes straight to the manager,
 * while stopping, pausing and resuming go through a helper that skips the call when there is no
 * manager.
 */
#include "game/foundation/actions/cc_node.h"

namespace zr {

namespace {
/// Does nothing while the manager ends: its actions go with it.
template <class F>
void withManager(F call) {
    if (const auto manager = CCActionManager::getInstance()) call(*manager);
}
}

void CCNode::run(const CCActionPtr& action) {
    // A null action is logged and dropped; runAction still returns that null.
    if (!action) return engine::logError("Argument must be non-nil");
    CCActionManager::getInstance()->addAction(action, self(), false);
}
void CCNode::stopAllActions() {
    withManager([&](auto& m) { m.removeAllActionsFromTarget(self()); });
}
void CCNode::stopAction(const CCActionPtr& action) {
    withManager([&](auto& m) { m.removeAction(action); });
}
void CCNode::stopActionByTag(const std::string& tag) {
    withManager([&](auto& m) { m.removeActionByTag(tag, self()); });
}
void CCNode::stopAllActionsByTag(const std::string& tag) {
    withManager([&](auto& m) { m.removeAllActionsByTag(tag, self()); });
}
void CCNode::pauseTarget() {
    withManager([&](auto& m) { m.pauseTarget(self()); });
}
void CCNode::resumeTarget() {
    withManager([&](auto& m) { m.resumeTarget(self()); });
}

}
