#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/handler.h"
#include "engine/data/asset.h"
#include "engine/motion/routine.h"
#include "engine/scene/component.h"

/// Everything that makes, finds and ends scene objects.
namespace engine {

/// An authored object tree: a `.prefab` file. Its form is described in "engine/scene/template.h".
class Template;

// Making
Ref<Object> create(std::string name, Ref<Object> parent = nullptr);  ///< empty; in the active scene
/// A copy of a template or of a living object: with its children, its active state and all listed fields; references
/// inside it lead into the copy. Handlers, tweens and routines are not copied. Under a parent it keeps the local
/// placement.
Ref<Object> instantiate(const Ref<Template>& from, Ref<Object> parent = nullptr);
Ref<Object> instantiate(const Ref<Object>& from, Ref<Object> parent = nullptr);
Ref<Object> instantiateAt(const Ref<Template>& from, Vec3 world, const Quat& rotation = {},
                          Ref<Object> parent = nullptr);
Ref<Object> instantiateAt(const Ref<Object>& from, Vec3 world, const Quat& rotation = {}, Ref<Object> parent = nullptr);
Ref<Object> instantiateKeepingWorld(const Ref<Object>& from, Ref<Object> parent);
template <class T>
Ref<T> instantiate(const Ref<T>& component, Ref<Object> parent = nullptr) {  ///< copies its whole object
    return instantiate(Ref<Object>(component->object()), parent)->template get<T>();
}

// Ending
/// Takes effect at the end of the frame; until then all works as before. Twice is harmless, none too.
void destroy(const Ref<Object>& object);
void destroy(const Ref<Component>& component);
inline void destroy(Object* object) { destroy(Ref<Object>(object)); }
/// The same at once, allowed inside a callback of the very object: its memory stays until the frame ends.
void destroyNow(const Ref<Object>& object);
void destroyNow(const Ref<Component>& component);
inline void destroyNow(Object* object) { destroyNow(Ref<Object>(object)); }
/// For what is no scene object but may end inside one of its own calls: freed at the end of the frame.
void retire(std::shared_ptr<void> thing);
template <class T>
void retire(std::unique_ptr<T> thing) {
    retire(std::shared_ptr<void>(std::move(thing)));
}

// Finding, over all loaded scenes and kept objects
Ref<Object> find(std::string_view name);  ///< active ones only; a path "a/b" leads on from a root
template <class T>
std::vector<Ref<T>> findAll(bool inactiveToo = false);  ///< active ones in the order of their awake
template <class T>
Ref<T> findFirst(bool inactiveToo = false);

// Messages by method name
void sendToAll(std::string_view message, const Any& argument = {});
bool sendTo(std::string_view object, std::string_view message, const Any& argument = {});

// Scenes
enum class SceneMode { Single, Additive };
/// What a load or unload can be waited with, and asked.
class SceneLoad {
public:
    bool done() const { return state_ && *state_ != Running; }
    bool failed() const { return state_ && *state_ == Failed; }

private:
    friend class World;
    enum State { Running, Done, Failed };
    std::shared_ptr<State> state_;
};
/// Carried out at the next frame's start. Single: the objects of the old scenes end with their handlers, `unloaded` is
/// told, the new scene becomes the active one, its graph is built and awakes, `loaded` is told, the wait ends. Kept
/// objects stay. An unknown name is an error line, and the wait ends.
SceneLoad loadScene(std::string name, SceneMode mode = SceneMode::Single);
SceneLoad unloadScene(std::string_view name);  ///< at least one scene stays
const std::string& activeScene();
std::vector<std::string> loadedScenes();
void keep(const Ref<Object>& object);  ///< its root, with all children, outlives scene loads
Handlers<const std::string&, SceneMode>& sceneLoaded();
Handlers<const std::string&>& sceneUnloaded();

}

#include "engine/scene/world.h"
