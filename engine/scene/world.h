#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/scenes.h"

namespace engine {

/// All scene objects of a running game and the steps of their frame. Game code uses "engine/scene/scenes.h".
class World {
public:
    World();
    ~World();

    Ref<Object> create(std::string name, Object* parent);
    void attach(Object& object, Component& component);
    /// Builds a template's graph inactive, hands it to `prepare`, then wakes it.
    Ref<Object> build(const Template& from, Object* parent, const std::function<void(Object&)>& prepare);
    Ref<Object> copy(const Object& from, Object* parent, const std::function<void(Object&)>& prepare);
    void wake(Object& graph);  ///< ends the building of a graph: awake and enable run for what is active
    void rehearse(const std::function<void()>& build);  ///< nothing that it makes awakes

    void destroy(Object& object);
    void destroy(Component& component);
    void destroyNow(Object& object);
    void destroyNow(Component& component);
    void retire(std::shared_ptr<void> thing) { retired_.push_back(std::move(thing)); }

    SceneLoad load(std::string name, SceneMode mode);
    SceneLoad unload(std::string_view name);
    void keep(Object& object);
    const std::string& activeScene() const;
    std::vector<std::string> scenes() const;
    bool isLoading() const { return !requests_.empty(); }
    Handlers<const std::string&, SceneMode> loaded;
    Handlers<const std::string&> unloaded;

    std::vector<Object*> roots() const;  ///< of all scenes, kept objects last
    Object* find(std::string_view name) const;
    /// Until `visit` answers false. Active ones by their awake, or all as the trees list them.
    void eachComponent(bool inactiveToo, const std::function<bool(Component&)>& visit) const;

    // The steps of a frame, in the order of "engine/app/app.h"
    void changeScenes();
    void fixedSteps();
    void firstFrames();
    void frames();
    void lateFrames();
    void endFrame();
    void focus(bool gained);
    void pause(bool paused);
    void quit();

private:
    friend class Object;
    friend class Component;
    struct Scene {
        int id;
        std::string name;
    };
    struct Request {
        std::string name;
        SceneMode mode;
        bool unload;
        SceneLoad answer;
    };
    struct Pass {
        std::vector<Component*> members;  // by awake; holes are closed between passes
        int64_t number = 0;
    };
    void refresh(Object& object);                // effective active state of a branch, with its callbacks
    void switchComponent(Component& component);  // enable or disable, as its state demands
    void runPass(Pass& pass, Component::Uses use, void (Component::*call)(), const char* place);
    void forget(Component& component);
    void end(Object& object);  // the whole branch, now
    void endScene(int id);
    void adopt(Object& root);  // into the active scene
    void buildScene(const Template& file, int id);
    void eachAwake(const std::function<void(Component&)>& visit);
    std::vector<Object*>& siblings(const Object& object);

    std::vector<Object*> roots_;
    std::vector<Scene> scenes_;
    std::deque<Request> requests_;
    std::vector<Ref<Object>> doomedObjects_;
    std::vector<Ref<Component>> doomedComponents_;
    std::vector<std::unique_ptr<Tracked>> graveyard_;
    std::vector<std::shared_ptr<void>> retired_;
    std::vector<Component*> awake_;  // all living ones by awake, with holes
    std::vector<Component*> starting_;
    Pass frame_, late_, fixed_;
    int64_t pass_ = 1, awakened_ = 0;
    int nextId_ = 1, nextScene_ = 1, building_ = 0;  // above 0 while a graph is being made
    double fixedTime_ = 0;
    bool quitting_ = false;
};

World& world();

template <class T>
std::vector<Ref<T>> findAll(bool inactiveToo) {
    std::vector<Ref<T>> all;
    world().eachComponent(inactiveToo, [&](Component& c) {
        if (T* found = componentCast<T>(&c)) all.push_back(found);
        return true;
    });
    return all;
}
template <class T>
Ref<T> findFirst(bool inactiveToo) {
    Ref<T> first;
    world().eachComponent(inactiveToo, [&](Component& c) {
        first = componentCast<T>(&c);
        return !first;
    });
    return first;
}

}
