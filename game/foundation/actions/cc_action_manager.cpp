/*
 * Keeps one element per object with the actions running on it, and steps them once per update. The
 * elements are visited from last to first, the actions of each in the order of adding, and an
 * action leaves when it is done or its step fails. Callbacks may add or remove actions in the
 * middle of this, so remove corrects the index of the walk and marks the action being stepped.
 * Emptied elements stay in the list until the end of update, which keeps its indices valid.
 */
#include "game/foundation/actions/cc_action_manager.h"

namespace zr {

CCActionManager::Element CCActionManager::find(Target target) const {
    // Emptied elements have a null target, so a null search would otherwise match one of them.
    if (!target) return nullptr;
    const auto found = std::ranges::find(_targets, target, [](const Element& e) { return e->target; });
    return found == _targets.end() ? nullptr : *found;
}

void CCActionManager::addAction(CCActionPtr action, Target target, bool paused) {
    if (!action) return engine::logError("ccAction is null");
    if (!target) return engine::logError("target is null");
    Element element = find(target);
    if (!element) {
        // An element added during update lands behind the index, which runs downwards, so a new
        // object's actions are first stepped in the next frame.
        element = _targets.emplace_back(std::make_shared<_hashElement>());
        element->target = target;
        // The paused argument counts only for a new element; an object that already has one keeps
        // its state.
        element->paused = paused;
    }
    element->actions.push_back(action);
    action->startWithTarget(target);
}

void CCActionManager::remove(_hashElement& element, size_t index) {
    // Tells walk that the action is already out of the list, so that it neither stops it nor
    // removes it again.
    if (element.actions[index] == element.currentAction) element.currentActionSalvaged = true;
    element.actions.erase(element.actions.begin() + ptrdiff_t(index));
    // With the walk at 2 and the action at 1 removed, the index drops to 1 and the loop's
    // increment leads to the action that was at 3. Outside a walk the value does not matter,
    // because walk starts at 0.
    if (element.actionIndex >= int(index)) --element.actionIndex;  // the walk goes on with the next one
    // The element being walked keeps its target even when empty, so a callback that clears its
    // object and then adds an action finds the same element again.
    if (element.actions.empty() && &element != _currentTarget.get()) element.target = nullptr;
}

void CCActionManager::clear(_hashElement& element) {
    while (!element.actions.empty()) remove(element, element.actions.size() - 1);
}

void CCActionManager::removeAllActions() {
    for (size_t i = 0; i < _targets.size(); ++i) clear(*_targets[i]);
}

void CCActionManager::removeAllActionsFromTarget(Target target) {
    if (const Element element = find(target)) clear(*element);
}

void CCActionManager::removeAction(const CCActionPtr& action) {
    if (!action) return;
    // Searches by the original target, because stop has cleared the other one.
    const Element element = find(action->getOriginalTarget());
    if (!element) return engine::logInfo("removeAction: Target not found");
    const auto found = std::ranges::find(element->actions, action);
    if (found != element->actions.end()) remove(*element, size_t(found - element->actions.begin()));
}

namespace {

bool canAsk(const std::string& tag, CCActionManager::Target target) {
    // Actions without a tag of their own all carry INVALID_TAG, so a search for it would hit any
    // of them.
    if (tag == CCAction::INVALID_TAG) {
        engine::logError("tag is INVALID_TAG");
        return false;
    }
    if (!target) engine::logError("target is null");
    return bool(target);
}

}

CCActionPtr CCActionManager::getActionByTag(const std::string& tag, Target target) const {
    if (!canAsk(tag, target)) return nullptr;
    const Element element = find(target);
    if (!element) return nullptr;
    const auto found = std::ranges::find(element->actions, tag, [](auto& action) { return action->getTag(); });
    return found == element->actions.end() ? nullptr : *found;
}

void CCActionManager::removeActionByTag(const std::string& tag, Target target) {
    if (const CCActionPtr action = getActionByTag(tag, target)) removeAction(action);
}

void CCActionManager::removeAllActionsByTag(const std::string& tag, Target target) {
    if (!canAsk(tag, target)) return;
    const Element element = find(target);
    // Goes backwards, so that an erased action does not shift those still to be checked.
    for (size_t i = element ? element->actions.size() : 0; i-- > 0;)
        if (element->actions[i]->getTag() == tag) remove(*element, i);
}

int CCActionManager::getNumberOfRunningActionsInTarget(Target target) const {
    if (!target) engine::logError("target is null");
    const Element element = find(target);
    return element ? int(element->actions.size()) : 0;
}

void CCActionManager::setPaused(Target target, bool paused) {
    if (const Element element = find(target)) element->paused = paused;
}

std::vector<ObjectRef> CCActionManager::pauseAllRunningActions() {
    std::vector<ObjectRef> paused;
    for (const Element& element : _targets)
        if (element->target && !std::exchange(element->paused, true)) paused.push_back(element->target);
    return paused;
}

void CCActionManager::resumeTargets(const std::vector<ObjectRef>& targets) {
    for (Target target : targets) resumeTarget(target);
}

void CCActionManager::clearAllActions() {
    removeAllActions();
    // During an update the list must keep its length, because the loop there goes by index; the
    // emptied elements are then erased at its end.
    if (!_currentTarget) _targets.clear();
}

void CCActionManager::update(float dt) {
    for (size_t i = _targets.size(); i-- > 0;) {
        // Comes before the check for a pause, so a paused element whose object is gone is emptied
        // too and can leave the list.
        if (!_targets[i]->target) clear(*_targets[i]);  // an object that never woke ends without telling its node
        if (_targets[i]->paused) continue;
        _currentTarget = _targets[i];
        walk(*_currentTarget, dt);
        // Catches up on what remove left undone while this element was the current one.
        if (_currentTarget->actions.empty()) _currentTarget->target = nullptr;
    }
    _currentTarget = nullptr;
    std::erase_if(_targets, [](const Element& element) { return element->actions.empty(); });
}

void CCActionManager::walk(_hashElement& element, float dt) {
    // The size is read anew in each round, so actions added by a callback are reached in the same
    // walk.
    for (element.actionIndex = 0; element.actionIndex < int(element.actions.size()); ++element.actionIndex) {
        if (!element.target) return clear(element);
        // A copy of the pointer keeps the action alive when its own callback removes it from the
        // list.
        const CCActionPtr action = element.actions[size_t(element.actionIndex)];
        element.currentAction = action;
        element.currentActionSalvaged = false;
        const bool fine = engine::guarded("action", *this, [&] {
            action->step(dt);
            if (!element.currentActionSalvaged && action->isDone()) action->stop();
        });
        element.currentAction = nullptr;
        // A failed step does not continue here, so the action is removed even though it is not
        // done and cannot fail again in the next frame.
        if (element.currentActionSalvaged || (fine && !action->isDone())) continue;
        // The position is searched afresh, since the callback may have removed actions in front of
        // this one.
        const auto found = std::ranges::find(element.actions, action);
        if (found != element.actions.end()) remove(element, size_t(found - element.actions.begin()));
    }
}

}
