#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"
#include "engine/core/ref.h"
#include "engine/data/fields.h"
#include "engine/scene/ui_rect.h"

namespace engine {

class Component;
class Object;
class World;

/// A thing in a scene: a name, a place and components. It is its own transform. Made by templates, scenes and
/// `create`; ended by `destroy`.
class Object final : public Tracked {
public:
    const std::string& name() const { return name_; }
    void setName(std::string name);
    int id() const { return id_; }  ///< unique among all living objects and components
    const std::string& tag() const { return tag_; }
    void setTag(std::string tag) { tag_ = std::move(tag); }
    int layer() const { return layer_; }  ///< index of an object layer: 0 "Default", 1 "UI"
    void setLayer(int layer) { layer_ = layer; }
    std::string path() const;  ///< "root/child/this", for messages

    bool activeSelf() const { return activeSelf_; }
    bool isActive() const { return active_; }  ///< with all parents
    void setActive(bool active);
    /// Marked, itself or above: gone at the end of this frame.
    bool isDestroying() const { return destroying_ || (parent_ && parent_->isDestroying()); }

    // Components
    template <class T>
    Ref<T> add() {
        typeInfo<T>();  // from now on it can be copied and found by references
        return Ref<T>(static_cast<T*>(add(std::unique_ptr<Component>(new T()))));
    }
    Component* add(std::unique_ptr<Component> component);
    template <class T>
    Ref<T> get() const;  ///< the first of this class
    template <class T>
    Ref<T> getOrAdd() {
        if (auto found = get<T>()) return found;
        return add<T>();
    }
    template <class T>
    std::vector<Ref<T>> getAll() const;
    template <class T>
    Ref<T> getInChildren(bool inactiveToo = false) const;  ///< this object first, then depth first
    template <class T>
    std::vector<Ref<T>> getAllInChildren(bool inactiveToo = false) const;
    template <class T>
    Ref<T> getInParents(bool inactiveToo = false) const;  ///< this object first, then upwards
    const std::vector<Component*>& components() const { return components_; }

    // Tree
    Ref<Object> parent() const { return parent_; }
    void setParent(Ref<Object> parent, bool keepWorld = true);  ///< none: a root of the active scene
    int childCount() const { return int(children_.size()); }
    Ref<Object> child(int index) const;
    std::vector<Ref<Object>> children() const;
    int siblingIndex() const;
    void setSiblingIndex(int index);  ///< cut to what is possible
    void setFirst() { setSiblingIndex(0); }
    Ref<Object> root() const;
    bool isInside(const Object& other) const;           ///< `other` itself counts
    Ref<Object> find(std::string_view path) const;      ///< a direct child, or "a/b"; inactive ones too
    Ref<Object> findDeep(std::string_view name) const;  ///< direct children first, then depth first; inactive ones too

    // Place
    Vec3 localPosition() const;
    void setLocalPosition(Vec3 position);
    Vec3 position() const;  ///< in the world
    void setPosition(Vec3 position);
    Quat localRotation() const { return rotation_; }
    void setLocalRotation(const Quat& rotation);
    Quat rotation() const;
    void setRotation(const Quat& rotation);
    Vec3 localAngles() const { return rotation_.toEuler(); }
    void setLocalAngles(Vec3 degrees) { setLocalRotation(Quat::euler(degrees)); }
    Vec3 angles() const { return rotation().toEuler(); }
    void setAngles(Vec3 degrees) { setRotation(Quat::euler(degrees)); }
    Vec3 localScale() const { return scale_; }
    void setLocalScale(Vec3 scale);
    void setLocalScale(float all) { setLocalScale(Vec3(all, all, all)); }
    Vec3 worldScale() const;
    const Matrix& toWorld() const;
    Vec3 toWorld(Vec3 local) const { return toWorld().point(local); }
    Vec3 toLocal(Vec3 world) const { return toWorld().inverse().point(world); }
    Vec3 toSpaceOf(const Object& other, Vec3 local) const { return other.toLocal(toWorld(local)); }

    Found<UiRect> rect() const { return rect_.get(); }  ///< none: a plain transform
    UiRect& makeRect();

    /// Calls a method by its registered name on each component that has it. Nobody answering is no error.
    bool send(std::string_view message, const Any& argument = {});

    int version() const { return version_; }  ///< grows with each change of place or size here or above
    World* world() const { return world_; }

private:
    friend class World;
    friend class UiRect;
    friend class Component;
    explicit Object(World* world);
    ~Object() override;
    void moved();

    std::string name_, tag_;
    std::vector<Component*> components_;
    std::vector<Object*> children_;
    Object* parent_ = nullptr;
    World* world_ = nullptr;
    std::unique_ptr<UiRect> rect_;
    Vec3 position_, scale_{1, 1, 1};
    Quat rotation_;
    mutable Matrix matrix_;
    mutable int matrixVersion_ = -1;
    bool activeSelf_ = true, active_ = false, destroying_ = false, gone_ = false;
    bool dormant_ = false;  // root of a graph that is still being built
    int id_ = 0, layer_ = 0, scene_ = 0, version_ = 0;
};

int objectLayer(std::string_view name);  ///< -1 for an unknown name

}

#include "engine/scene/component.h"
