/*
 * Keeps the tree of objects and their placement. Local position, rotation and scale are what is
 * stored; world values are worked out by going up the parents. The world matrix is cached against
 * `version_`, which `moved` raises for a whole subtree, so a change of placement or parent has to
 * call it. Activation, sibling lists and the attaching of components go through the world, which
 * is told by `refresh` after a switch or a new parent.
 */
#include "engine/scene/object.h"

#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/scene/world.h"

namespace engine {

Object::Object(World* world) : world_(world) {}
Object::~Object() {
    for (Component* late : components_) delete late;  // added by a callback that went on after its object's end
}

void Object::setName(std::string name) { name_ = std::move(name); }

std::string Object::path() const { return parent_ ? concat(parent_->path(), "/", name_) : name_; }

void Object::setActive(bool active) {
    if (activeSelf_ == active) return;
    activeSelf_ = active;
    world_->refresh(*this);
}

Component* Object::add(std::unique_ptr<Component> component) {
    Component* added = component.release();
    world_->attach(*this, *added);
    return added;
}

void Object::setParent(Ref<Object> parent, bool keepWorld) {
    if (gone_) return;  // what is ending cannot be saved any more
    Object* to = parent.get();
    // `isInside` counts the object itself, so it is refused as its own parent too. Nothing has
    // changed yet when this throws.
    if (to && to->isInside(*this)) throw std::logic_error(concat(path(), " cannot become a child of itself"));
    if (to == parent_) return;
    // Read before `parent_` changes, because these three are worked out through the old parent.
    const Vec3 position = this->position();
    const Quat rotation = this->rotation();
    const Vec3 size = worldScale();
    auto& from = world_->siblings(*this);
    from.erase(std::ranges::find(from, this));
    parent_ = to;
    if (to)
        to->children_.push_back(this);
    else { world_->adopt(*this); }
    moved();
    if (keepWorld) {
        setRotation(rotation);
        const Vec3 outer = parent_ ? parent_->worldScale() : Vec3(1, 1, 1);
        // Undoes the parent's scale per axis: world size 2 under a parent of 4 gives 0.5. A parent
        // scale of 0 cannot be undone, so the size is taken as it is.
        auto share = [](float whole, float part) { return part == 0 ? whole : whole / part; };
        setLocalScale({share(size.x, outer.x), share(size.y, outer.y), share(size.z, outer.z)});
        setPosition(position);
    }
    world_->refresh(*this);
}

Ref<Object> Object::child(int index) const {
    return index >= 0 && index < childCount() ? Ref<Object>(children_[index]) : nullptr;
}
std::vector<Ref<Object>> Object::children() const { return {children_.begin(), children_.end()}; }

int Object::siblingIndex() const {
    const auto& all = world_->siblings(*this);
    return int(std::ranges::find(all, this) - all.begin());
}
void Object::setSiblingIndex(int index) {
    auto& all = world_->siblings(*this);
    const auto from = std::ranges::find(all, this);
    const auto to = all.begin() + std::clamp(index, 0, int(all.size()) - 1);
    // The others keep their order: moving b in [a, b, c, d] to index 3 gives [a, c, d, b].
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

Ref<Object> Object::root() const {
    const Object* top = this;
    while (top->parent_) top = top->parent_;
    return const_cast<Object*>(top);
}
bool Object::isInside(const Object& other) const {
    for (const Object* o = this; o; o = o->parent_)
        if (o == &other) return true;
    return false;
}

Ref<Object> Object::find(std::string_view path) const {
    const Object* at = this;
    while (at) {
        const size_t slash = path.find('/');
        const std::string_view name = path.substr(0, slash);
        // The first child of that name is final. With two children "a", the path "a/b" finds
        // nothing if just the second one has a "b".
        const auto next = std::ranges::find_if(at->children_, [&](Object* o) { return o->name_ == name; });
        if (next == at->children_.end()) return nullptr;
        if (slash == std::string_view::npos) return *next;
        at = *next;
        path.remove_prefix(slash + 1);
    }
    return nullptr;
}
Ref<Object> Object::findDeep(std::string_view name) const {
    if (auto direct = find(name)) return direct;
    for (Object* child : children_)
        if (auto found = child->findDeep(name)) return found;
    return nullptr;
}

void Object::moved() {
    ++version_;
    for (Object* child : children_) child->moved();
}

Vec3 Object::localPosition() const {
    return rect_ ? Vec3(rect_->anchorPoint() + rect_->position_, position_.z) : position_;
}
void Object::setLocalPosition(Vec3 position) {
    position_ = position;
    // A rectangle stores its distance from the anchor point: with the anchor at (100, 50), a
    // position of (130, 50) is kept as (30, 0).
    if (rect_) rect_->position_ = position.xy() - rect_->anchorPoint();
    moved();
}
Vec3 Object::position() const { return toWorld().origin; }
void Object::setPosition(Vec3 position) { setLocalPosition(parent_ ? parent_->toLocal(position) : position); }
void Object::setLocalRotation(const Quat& rotation) {
    rotation_ = rotation;
    moved();
}
Quat Object::rotation() const { return parent_ ? parent_->rotation() * rotation_ : rotation_; }
void Object::setRotation(const Quat& rotation) {
    setLocalRotation(parent_ ? parent_->rotation().inverse() * rotation : rotation);
}
void Object::setLocalScale(Vec3 scale) {
    scale_ = scale;
    moved();
}
Vec3 Object::worldScale() const { return parent_ ? parent_->worldScale() * scale_ : scale_; }

const Matrix& Object::toWorld() const {
    // `matrixVersion_` starts at -1 and `version_` at 0, so the first call computes the matrix.
    if (matrixVersion_ != version_) {
        const Matrix local = Matrix::of(localPosition(), rotation_, scale_);
        matrix_ = parent_ ? parent_->toWorld() * local : local;
        matrixVersion_ = version_;
    }
    return matrix_;
}

UiRect& Object::makeRect() {
    if (!rect_) {
        rect_.reset(new UiRect(*this));
        rect_->position_ = position_.xy();
        moved();
    }
    return *rect_;
}

bool Object::send(std::string_view message, const Any& argument) {
    bool answered = false;
    // Goes over a copy, since a called method may add or remove components. A reference that is
    // null by its turn is skipped.
    for (const Ref<Component>& c : std::vector<Ref<Component>>(components_.begin(), components_.end())) {
        const TypeInfo* type = c ? classOf(*c) : nullptr;
        const TypeInfo::Message* found = type ? type->message(message) : nullptr;
        if (!found) continue;
        answered = true;
        guarded(message, *c, [&] { found->call(*c, argument); });
    }
    return answered;
}

namespace {
constexpr std::string_view kObjectLayers[] = {"Default", "UI"};
}
int objectLayer(std::string_view name) {
    const auto it = std::ranges::find(kObjectLayers, name);
    return it == std::end(kObjectLayers) ? -1 : int(it - std::begin(kObjectLayers));
}

}
