/*
 * Keeps the tree of objects and takes components through their life: awake, enabled, first frame,
 * passes, disabled, destroyed. attach() and refresh() lead to switchComponent(), which compares
 * the wanted state with the current one and runs the callbacks. Callbacks may re-enter the world,
 * so loops here work on copies, on counts taken beforehand or on Refs that are tested again.
 * Ending takes a thing out of the tree and ends its references, but its memory stays in graveyard_
 * until endFrame() has removed the raw pointers to it. Scene requests wait in a queue for
 * changeScenes().
 */
#include "engine/scene/world.h"

#include "engine/core/faults.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/data/resources.h"
#include "engine/draw/screen.h"
#include "engine/scene/template.h"

namespace engine {

// The unnamed first scene makes scenes_.front() valid from the start. adopt() and activeScene()
// read it without a check, which is also why changeScenes() refuses to unload the last scene.
World::World() { scenes_.push_back({nextScene_++, ""}); }

World::~World() {
    quitting_ = true;
    while (!roots_.empty()) end(*roots_.back());  // a destroy handler may still make new ones
    endFrame();
}

std::vector<Object*>& World::siblings(const Object& object) {
    return object.parent_ ? object.parent_->children_ : roots_;
}

void World::adopt(Object& root) {
    roots_.push_back(&root);
    root.scene_ = scenes_.front().id;
}

Ref<Object> World::create(std::string name, Object* parent) {
    auto* object = new Object(this);
    object->name_ = std::move(name);
    object->id_ = nextId_++;
    object->parent_ = parent;
    if (parent) {
        parent->children_.push_back(object);
        object->layer_ = parent->layer_;
    } else {
        adopt(*object);
    }
    const bool outside = !parent || parent->active_;
    // While something is being built, only the top of the new graph becomes dormant. Objects below
    // it have an inactive parent, so they are inactive without the flag, and wake() has just one
    // flag to clear. Under an inactive parent even the top needs none.
    object->dormant_ = building_ > 0 && outside;
    object->active_ = building_ == 0 && outside;
    return object;
}

void World::attach(Object& object, Component& component) {
    component.object_ = &object;
    component.id_ = nextId_++;
    object.components_.push_back(&component);
    // On an active object onAwake and onEnable run before attach() returns. copy() attaches to
    // objects that are still inactive, so there the fields are filled in first.
    if (object.active_) switchComponent(component);
}

// --- Switching on and off

/// Brings one component into the state that its object and its own switch ask for. Callbacks may change either again.
void World::switchComponent(Component& component) {
    if (component.gone_) return;
    const Ref<Component> c(&component);
    if (component.object_->active_ && !component.awakeOrder_) {
        // The number is given before onAwake runs, so a nested call caused by the callback does
        // not wake the component twice. Zero means not yet awake.
        component.awakeOrder_ = ++awakened_;
        awake_.push_back(&component);
        // It joins all three passes whatever it uses; runPass() drops it from those that its uses_
        // does not name.
        for (Pass* pass : {&frame_, &late_, &fixed_}) pass->members.push_back(&component);
        const bool awoke = guarded("onAwake", component, [&] { component.onAwake(); });
        if (!c || component.gone_) return;
        component.failed_ = !awoke;
    }
    // Worked out only now, because onAwake may have switched the component or its object. on_ is
    // then set before the callback, so that a nested call compares with the new state.
    const bool on = component.enabled_ && component.object_->active_ && component.awakeOrder_;
    if (on == component.on_) return;
    component.on_ = on;
    if (!on) {
        guarded("onDisable", component, [&] { component.onDisable(); });
        return;
    }
    // Keeps a component out of the pass that is under way: enabled during pass 7 it stores 7,
    // runPass() asks for less than 7 and skips it, and pass 8 may call it.
    component.readyPass_ = pass_;
    // The flag prevents a second entry in starting_ when a component goes off and on again before
    // its first frame.
    if (!component.started_ && !component.waitingToStart_) {
        component.waitingToStart_ = true;
        starting_.push_back(&component);
    }
    guarded("onEnable", component, [&] { component.onEnable(); });
}

// Works in two steps: first the active flags of the whole branch are settled, then the components
// are switched. A callback thus sees a consistent branch, not one that is half switched.
void World::refresh(Object& top) {
    std::vector<Ref<Object>> changed;
    auto mark = [&](auto& self, Object& object) -> void {
        const bool active =
            object.activeSelf_ && !object.dormant_ && !object.gone_ && (!object.parent_ || object.parent_->active_);
        // A child's state depends on its parent's, so where an object's state stays the same
        // nothing below it can change, and the walk stops.
        if (active == object.active_) return;
        object.active_ = active;
        changed.emplace_back(&object);
        for (Object* child : object.children_) self(self, *child);
    };
    mark(mark, top);
    for (const Ref<Object>& object : changed) {
        if (!object) continue;
        for (const Ref<Component>& c :
             std::vector<Ref<Component>>(object->components_.begin(), object->components_.end())) {
            if (!c) continue;
            switchComponent(*c);
            // Routines stop when the object goes inactive, not when only the component is
            // disabled. The state is read again since a callback may have switched the object back
            // on or ended it.
            if (c && object && !object->active_) c->stopRoutines();
        }
    }
}

// --- Copies

Ref<Object> World::copy(const Object& from, Object* parent, const std::function<void(Object&)>& prepare) {
    // Maps each source object and component to its copy. References can be redirected only after
    // the whole tree is cloned, since a field may point to something that is cloned later.
    std::unordered_map<const Tracked*, Tracked*> twins;
    std::vector<std::pair<Component*, const TypeInfo*>> made;
    ++building_;
    auto clone = [&](auto& self, const Object& source, Object* under) -> Object* {
        Object* object = create(source.name_, under).get();
        object->activeSelf_ = source.activeSelf_;
        object->tag_ = source.tag_;
        object->layer_ = source.layer_;
        object->position_ = source.position_;
        object->rotation_ = source.rotation_;
        object->scale_ = source.scale_;
        if (source.rect_) {
            UiRect& rect = object->makeRect();
            rect.min_ = source.rect_->min_;
            rect.max_ = source.rect_->max_;
            rect.pivot_ = source.rect_->pivot_;
            rect.position_ = source.rect_->position_;
            rect.delta_ = source.rect_->delta_;
        }
        twins[&source] = object;
        for (Component* c : source.components_) {
            const TypeInfo* type = classOf(*c);
            if (c->gone_ || !type || !type->create) {
                if (!c->gone_)
                    logFault("a component on ", source.path(), " cannot be copied: its class was never registered");
                continue;
            }
            auto* twin = static_cast<Component*>(type->create());
            attach(*object, *twin);
            twin->enabled_ = c->enabled_;
            // Fields are found from the start of their own class, which multiple bases may move.
            for (const Field& field : type->fields)
                if (field.type->copy && field.type->kind != Kind::Opaque)
                    field.type->copy(field.in(type->cast(twin)), field.in(type->cast(c)));
            twins[c] = twin;
            made.emplace_back(twin, type);
        }
        for (Object* child : source.children_)
            if (!child->gone_) self(self, *child, object);
        return object;
    };
    Object* root = clone(clone, from, parent);
    // A reference to something inside the source now leads to its copy. One that leads outside is
    // not among the twins and keeps its target: a copied button still refers to the same outside
    // manager, but to its own label.
    for (auto& [component, type] : made)
        for (const Field& field : type->fields)
            eachRef(field.in(type->cast(component)), *field.type, [&](void* ref, const FieldType& refType) {
                const auto twin = twins.find(getRef(ref));
                if (twin != twins.end()) setRef(ref, refType, twin->second);
            });
    // The transforms and rects above were written straight to the fields, past the setters that
    // would have reported the change.
    root->moved();
    if (prepare) prepare(*root);
    --building_;
    // The Ref is taken before waking because onAwake may end the new object; the caller then
    // receives an empty reference instead of a pointer to something gone.
    const Ref<Object> result(root);
    wake(*root);
    return result;
}

void World::wake(Object& graph) {
    graph.dormant_ = false;
    refresh(graph);
}
void World::rehearse(const std::function<void()>& build) {
    // Whatever create() makes while the counter is above zero starts out inactive, so attaching
    // components to it runs no callbacks.
    ++building_;
    build();
    --building_;
}

// --- Ending

void World::destroy(Object& object) {
    if (object.destroying_ || object.gone_) return;
    // The flag keeps a second call in the same frame from queueing the object again. Until
    // endFrame() it stays in the tree and goes on receiving its calls.
    object.destroying_ = true;
    doomedObjects_.emplace_back(&object);
}
void World::destroy(Component& component) {
    if (component.destroying_ || component.gone_) return;
    component.destroying_ = true;
    doomedComponents_.emplace_back(&component);
}

void World::destroyNow(Object& object) {
    if (!object.gone_) end(object);
}
void World::destroyNow(Component& component) {
    if (component.gone_) return;
    component.destroying_ = true;
    Object& object = *component.object_;
    const bool wasOn = std::exchange(component.on_, false);
    // Set before the callbacks, so that switchComponent() ignores whatever they do to this
    // component. onDestroy is called only for one that was awake before.
    component.gone_ = true;
    if (wasOn) guarded("onDisable", component, [&] { component.onDisable(); });
    if (component.awakeOrder_) guarded("onDestroy", component, [&] { component.onDestroy(); });
    // In that case end() has already passed the component to forget(), and doing so again would
    // put it in the graveyard twice.
    if (!std::erase(object.components_, &component)) return;  // a callback has ended the whole object meanwhile
    forget(component);
}

void World::forget(Component& component) {
    routines().stopAll(component);
    routines().stopRepeating(component, "");
    component.endReferences();
    graveyard_.emplace_back(&component);
}

void World::end(Object& top) {
    // All callbacks run while the whole branch still exists; then it goes at once. What a callback adds goes with it.
    std::vector<Object*> branch;
    auto take = [&](auto& self, Object& object) -> void {
        if (!object.gone_) {
            object.gone_ = object.destroying_ = true;
            branch.push_back(&object);
        }
        for (Object* child : std::vector(object.children_)) self(self, *child);
    };
    size_t done = 0;
    // Each round handles the objects that the last take() found, and the take() after it collects
    // what the callbacks have added to the branch. Within a round every onDisable comes before the
    // first onDestroy. The loop is over when a round adds no object.
    for (take(take, top); done < branch.size(); take(take, top)) {
        const size_t until = branch.size();
        for (size_t i = done; i < until; ++i)
            for (Component* c : std::vector(branch[i]->components_))
                if (!c->gone_ && std::exchange(c->on_, false)) guarded("onDisable", *c, [&] { c->onDisable(); });
        for (size_t i = done; i < until; ++i)
            for (Component* c : std::vector(branch[i]->components_))
                if (!std::exchange(c->gone_, true) && c->awakeOrder_) guarded("onDestroy", *c, [&] { c->onDestroy(); });
        done = until;
    }
    std::erase(siblings(top), &top);  // it is in none when a callback has ended its parent
    for (Object* object : branch) {
        for (Component* c : object->components_) forget(*c);
        object->components_.clear();
        object->children_.clear();
        object->active_ = false;
        object->endReferences();
        graveyard_.emplace_back(object);
    }
    for (Object* object : branch) object->parent_ = nullptr;
}

// --- Scenes

SceneLoad World::load(std::string name, SceneMode mode) {
    SceneLoad answer;
    // The state is shared between the caller's copy and the one in the queue, so the caller can
    // watch the request until changeScenes() writes the outcome.
    answer.state_ = std::make_shared<SceneLoad::State>(SceneLoad::Running);
    requests_.push_back({std::move(name), mode, false, answer});
    return answer;
}
SceneLoad World::unload(std::string_view name) {
    SceneLoad answer;
    answer.state_ = std::make_shared<SceneLoad::State>(SceneLoad::Running);
    requests_.push_back({std::string(name), SceneMode::Additive, true, answer});
    return answer;
}

void World::endScene(int id) {
    // The search starts afresh after each root, since the callbacks in end() may add roots or
    // remove them and make an iterator invalid.
    for (;;) {
        const auto next = std::ranges::find_if(roots_, [&](Object* o) { return o->scene_ == id; });
        if (next == roots_.end()) break;
        end(**next);
    }
    const auto scene = std::ranges::find(scenes_, id, &Scene::id);
    // Copied because the erase destroys the scene's own string. The id must belong to a listed
    // scene; the first, unnamed one is reported to no handler.
    const std::string name = scene->name;
    scenes_.erase(scene);
    if (!name.empty()) guarded("scene unloaded", name, [&] { unloaded(name); });
}

void World::changeScenes() {
    // The count is taken once, so a request made by a handler during this call waits for the next
    // one.
    for (size_t count = requests_.size(); count > 0 && !requests_.empty(); --count) {
        const Request request = std::move(requests_.front());
        requests_.pop_front();
        auto finish = [&](SceneLoad::State state) { *request.answer.state_ = state; };
        if (request.unload) {
            // Searching from the back unloads the latest of several scenes with the same name.
            const auto scene = std::ranges::find(scenes_.rbegin(), scenes_.rend(), request.name, &Scene::name);
            if (scene == scenes_.rend() || scenes_.size() < 2) {
                logFault("the scene ", request.name,
                         scenes_.size() < 2 ? " is the only one and stays" : " is not loaded");
                finish(SceneLoad::Failed);
            } else {
                endScene(scene->id);
                finish(SceneLoad::Done);
            }
            continue;
        }
        // Loaded before anything ends, so a missing file leaves the current scenes as they are.
        const Ref<Template> file = resources().load<Template>(concat(request.name, ".scene"));
        if (!file) {
            logFault("there is no scene ", request.name);
            finish(SceneLoad::Failed);
            continue;
        }
        const std::vector<Scene> old = request.mode == SceneMode::Single ? scenes_ : std::vector<Scene>();
        const Scene scene{nextScene_++, request.name};
        if (request.mode == SceneMode::Single) {
            // What the old objects make while they end belongs to no old scene, yet for them the old one is still the
            // active one: what they store by its name must go with it.
            scenes_.insert(scenes_.begin(), {scene.id, activeScene()});
            for (const Scene& s : old) endScene(s.id);
            // The new scene has been at the front with the old name until here. Its id already
            // applied to roots made during the ending, so endScene() of the old scenes passed them
            // by.
            scenes_.front().name = request.name;
            screen().latch();
        } else {
            scenes_.push_back(scene);
        }
        buildScene(*file, scene.id);
        guarded("scene loaded", request.name, [&] { loaded(request.name, request.mode); });
        finish(SceneLoad::Done);
    }
}

// Only roots carry the scene that endScene() looks at, so keeping a child keeps its whole tree.
void World::keep(Object& object) { object.root()->scene_ = 0; }
const std::string& World::activeScene() const { return scenes_.front().name; }
std::vector<std::string> World::scenes() const {
    std::vector<std::string> names;
    for (const Scene& scene : scenes_) names.push_back(scene.name);
    return names;
}

// --- Finding

std::vector<Object*> World::roots() const {
    std::vector<Object*> all = roots_;
    // Roots in scene 0, the kept ones, move behind the others; both groups hold their order.
    std::ranges::stable_partition(all, [](Object* o) { return o->scene_ != 0; });
    return all;
}

// Looks depth first for the part before the first slash, at any level, and leaves out inactive
// objects with everything below them. For "hud/bar" the first active "hud" decides: if it has no
// "bar", no other "hud" is tried.
Object* World::find(std::string_view name) const {
    const size_t slash = name.find('/');
    auto search = [&](auto& self, const std::vector<Object*>& among) -> Object* {
        for (Object* object : among) {
            if (!object->active_) continue;
            if (object->name_ == name.substr(0, slash)) return object;
            if (Object* found = self(self, object->children_)) return found;
        }
        return nullptr;
    };
    Object* found = search(search, roots());
    if (found && slash != std::string_view::npos) found = found->find(name.substr(slash + 1)).get();
    // Checked again because the rest of the path may lead to an inactive object.
    return found && found->active_ ? found : nullptr;
}

// Stops as soon as visit returns false. Without inactiveToo it goes in order of awakening and also
// reaches components that wake during the visit; disabled ones on active objects count too. With
// inactiveToo it walks the live lists, so visit must not add or remove objects or components.
void World::eachComponent(bool inactiveToo, const std::function<bool(Component&)>& visit) const {
    if (!inactiveToo) {
        for (size_t i = 0; i < awake_.size(); ++i) {
            Component* c = awake_[i];
            if (!c->gone_ && c->object_->active_ && !visit(*c)) return;
        }
        return;
    }
    auto walk = [&](auto& self, const std::vector<Object*>& among) -> bool {
        for (Object* object : among) {
            for (Component* c : object->components_)
                if (!c->gone_ && !visit(*c)) return false;
            if (!self(self, object->children_)) return false;
        }
        return true;
    };
    walk(walk, roots());
}

// --- The frame

void World::runPass(Pass& pass, Component::Uses use, void (Component::*call)(), const char* place) {
    const int64_t number = ++pass_;
    const size_t count = pass.members.size();  // what joins now waits for the next frame
    bool holes = false;
    for (size_t i = 0; i < count; ++i) {
        Component* c = pass.members[i];
        if (!(c->uses_ & use)) {
            holes = true;
            continue;
        }
        if (c->on_ && c->started_ && c->readyPass_ < number) guarded(place, *c, [&] { (c->*call)(); });
    }
    // Done after the loop, because erasing inside it would shift the indexes.
    if (holes) std::erase_if(pass.members, [use](Component* c) { return !(c->uses_ & use); });
}

void World::fixedSteps() {
    constexpr double kStep = 0.02;
    // The remainder is carried over: a delta of 0.05 on an empty remainder runs two steps and
    // leaves 0.01 for the next frame. Every step is a pass with its own number.
    for (fixedTime_ += clock().delta; fixedTime_ >= kStep; fixedTime_ -= kStep)
        runPass(fixed_, Component::Fixed, &Component::onFixedStep, "onFixedStep");
}

void World::firstFrames() {
    // Taking the list away lets components enabled by onFirstFrame gather in a new one, which
    // waits for the next call.
    std::vector<Component*> ready = std::exchange(starting_, {});
    std::ranges::stable_sort(ready, {}, &Component::awakeOrder_);
    for (Component* c : ready) {
        // Cleared even when the component is off now, so that switchComponent() can queue it again
        // once it is enabled.
        c->waitingToStart_ = false;
        if (c->gone_ || !c->on_ || c->started_) continue;
        c->started_ = true;
        if (!guarded("onFirstFrame", *c, [&] { c->onFirstFrame(); })) c->failed_ = true;
    }
}

void World::frames() { runPass(frame_, Component::Frame, &Component::onFrame, "onFrame"); }
void World::lateFrames() { runPass(late_, Component::Late, &Component::onLateFrame, "onLateFrame"); }

void World::endFrame() {
    // Callbacks may doom more while these end, so this repeats until both queues are empty. The
    // Refs skip whatever has already gone along with something else.
    while (!doomedObjects_.empty() || !doomedComponents_.empty()) {
        for (const Ref<Component>& c : std::exchange(doomedComponents_, {}))
            if (c) destroyNow(*c);
        for (const Ref<Object>& object : std::exchange(doomedObjects_, {}))
            if (object) destroyNow(*object);
    }
    // What goes for good may end or retire more, which then waits for the next frame's end.
    std::exchange(retired_, {}).clear();
    if (graveyard_.empty()) return;
    auto isGone = [](Component* c) { return c->gone_; };
    // These lists hold raw pointers and isGone reads the components themselves, so they must be
    // purged before the graveyard is cleared.
    std::erase_if(awake_, isGone);
    std::erase_if(starting_, isGone);
    for (Pass* pass : {&frame_, &late_, &fixed_}) std::erase_if(pass->members, isGone);
    std::exchange(graveyard_, {}).clear();
}

void World::focus(bool gained) {
    eachAwake([gained](Component& c) { guarded("onFocus", c, [&] { c.onFocus(gained); }); });
}
void World::pause(bool paused) {
    eachAwake([paused](Component& c) { guarded("onPause", c, [&] { c.onPause(paused); }); });
}
void World::quit() {
    quitting_ = true;
    // onQuit reaches the components while the whole world still exists; only afterwards do the
    // roots end.
    eachAwake([](Component& c) { guarded("onQuit", c, [&] { c.onQuit(); }); });
    while (!roots_.empty()) end(*roots_.back());
    endFrame();
}
void World::eachAwake(const std::function<void(Component&)>& visit) {
    // Components that wake during the visit are left out, unlike in eachComponent().
    const size_t count = awake_.size();
    for (size_t i = 0; i < count; ++i)
        if (Component* c = awake_[i]; !c->gone_ && c->object_->active_) visit(*c);
}

// --- Functions for game code

Ref<Object> create(std::string name, Ref<Object> parent) { return world().create(std::move(name), parent.get()); }

namespace {
// Captures by value. build() and copy() take the result as their prepare step; copy() runs it
// before the new object wakes, so onAwake already finds it in place.
std::function<void(Object&)> placed(Vec3 at, const Quat& rotation) {
    return [=](Object& object) {
        object.setRotation(rotation);
        object.setPosition(at);
    };
}
template <class T>
T& needed(const Ref<T>& from) {
    return *from;
}  // throws with the class's name when there is none
}

Ref<Object> instantiate(const Ref<Template>& from, Ref<Object> parent) {
    return world().build(needed(from), parent.get(), {});
}
Ref<Object> instantiate(const Ref<Object>& from, Ref<Object> parent) {
    return world().copy(needed(from), parent.get(), {});
}
Ref<Object> instantiateAt(const Ref<Template>& from, Vec3 at, const Quat& rotation, Ref<Object> parent) {
    return world().build(needed(from), parent.get(), placed(at, rotation));
}
Ref<Object> instantiateAt(const Ref<Object>& from, Vec3 at, const Quat& rotation, Ref<Object> parent) {
    return world().copy(needed(from), parent.get(), placed(at, rotation));
}
Ref<Object> instantiateKeepingWorld(const Ref<Object>& from, Ref<Object> parent) {
    const Vec3 position = from->position();
    const Quat rotation = from->rotation();
    const Vec3 size = from->worldScale();
    // The copy begins without a parent, where local and world scale are the same, so the world
    // values can be set directly. setParent() follows still inside the prepare step, before any
    // callback runs.
    return world().copy(*from, nullptr, [&](Object& object) {
        object.setLocalScale(size);
        placed(position, rotation)(object);
        object.setParent(parent);
    });
}

void destroy(const Ref<Object>& object) {
    if (object) world().destroy(*object);
}
void destroy(const Ref<Component>& component) {
    if (component) world().destroy(*component);
}
void destroyNow(const Ref<Object>& object) {
    if (object) world().destroyNow(*object);
}
void destroyNow(const Ref<Component>& component) {
    if (component) world().destroyNow(*component);
}
void retire(std::shared_ptr<void> thing) { world().retire(std::move(thing)); }

Ref<Object> find(std::string_view name) { return world().find(name); }

// Collects the receivers before sending, so objects made by a handler do not get this message.
// Those that were ended or switched off meanwhile are skipped.
void sendToAll(std::string_view message, const Any& argument) {
    std::vector<Ref<Object>> all;
    auto collect = [&](auto& self, Object& object) -> void {
        if (!object.isActive()) return;
        all.emplace_back(&object);
        for (const Ref<Object>& child : object.children()) self(self, *child);
    };
    for (Object* root : world().roots()) collect(collect, *root);
    for (const Ref<Object>& object : all)
        if (object && object->isActive()) object->send(message, argument);
}
bool sendTo(std::string_view object, std::string_view message, const Any& argument) {
    const Ref<Object> target = find(object);
    // False when no active object has that name; otherwise the answer of send().
    return target && target->send(message, argument);
}

SceneLoad loadScene(std::string name, SceneMode mode) { return world().load(std::move(name), mode); }
SceneLoad unloadScene(std::string_view name) { return world().unload(name); }
const std::string& activeScene() { return world().activeScene(); }
std::vector<std::string> loadedScenes() { return world().scenes(); }
void keep(const Ref<Object>& object) { world().keep(*object); }
Handlers<const std::string&, SceneMode>& sceneLoaded() { return world().loaded; }
Handlers<const std::string&>& sceneUnloaded() { return world().unloaded; }

}
