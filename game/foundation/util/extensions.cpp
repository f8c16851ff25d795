/*
 * Thin wrappers that hand calls on scene objects, images, texts and skeletons over to the engine.
 * They keep no state of their own: what they change lives in the objects passed in. Show, Hide and
 * the setters for UI sorting return the object they were given, so calls can be chained. Sorting
 * goes two ways: UI objects get a canvas on demand that carries layer and order, while other
 * objects are sorted through their renderers.
 */
#include "game/foundation/util/extensions.h"

#include "engine/draw/skeleton.h"
#include "engine/ui/graphic.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/util/game_util.h"

namespace Ex {

using engine::Vec3;

bool Extensions::IsVisible(const ObjectRef& go) { return go->isActive(); }
ObjectRef Extensions::Show(const ObjectRef& go) {
    go->setActive(true);
    return go;
}
ObjectRef Extensions::Hide(const ObjectRef& go) {
    go->setActive(false);
    return go;
}
// Hands a null object straight back, so a chain can go on without a test in between.
ObjectRef Extensions::ShowGracefully(const ObjectRef& obj) { return obj ? Show(obj) : obj; }
ObjectRef Extensions::HideGracefully(const ObjectRef& obj) { return obj ? Hide(obj) : obj; }
void Extensions::setVisible(const ObjectRef& oriObject, bool isVisible) {
    if (oriObject) oriObject->setActive(isVisible);
}
void Extensions::setPosition(const ObjectRef& o, Vec3 world) { o->setPosition(world); }
Vec3 Extensions::getPosition(const ObjectRef& o) { return o->position(); }
void Extensions::setLocalPosition(const ObjectRef& o, float posX, float posY) { o->setLocalPosition({posX, posY, 0}); }
Vec3 Extensions::getLocalPosition(const ObjectRef& o) { return o->localPosition(); }
void Extensions::setScale(const ObjectRef& o, float scale) { o->setLocalScale(scale); }
void Extensions::setContentSize(const ObjectRef& o, float x, float y) { o->makeRect().setSizeDelta({x, y}); }

void Extensions::setLocalZOrder(const ObjectRef& o, int ZOrder) {
    if (!o) return;
    for (const auto& renderer : o->getAllInChildren<engine::Renderer>(true)) renderer->setSortingOrder(ZOrder);
}

ObjectRef Extensions::Clone(const ObjectRef& oriObject, const ObjectRef& partent, bool active) {
    if (!oriObject || !partent) return nullptr;
    const auto copy = engine::instantiateKeepingWorld(oriObject, partent);
    // Keeping the world transform may leave the copy with another local scale under the new
    // parent, so scale and position are written again from the original. An original with local
    // scale 2 gives a copy with local scale 2, however large `partent` is.
    copy->setLocalScale(oriObject->localScale());
    copy->setPosition(oriObject->position());
    copy->setActive(active);
    return copy;
}

ObjectRef Extensions::FindGameObject(const ObjectRef& parent, const std::string& name) {
    return zr::GameUtil::FindGameObject(parent, name);
}

void Extensions::removeAllChildren(const ObjectRef& parent) {
    if (!parent) return;
    for (const ObjectRef& child : parent->children()) engine::destroy(child);
}

Ref<zr::CCNode> Extensions::cc(const ObjectRef& oriObject) { return zr::CCNode::create(oriObject); }

void Extensions::fillAmount(const Ref<engine::Image>& image, float value) { image->setFillAmount(value); }
void Extensions::setPercentage(const Ref<engine::Image>& image, float value) { image->setFillAmount(value); }
void Extensions::fillAmount(const Ref<engine::SpriteRenderer>& sprite, float value) {
    // The value goes into the material's "_FillAmount", so it shows only with a shader that reads
    // this property.
    sprite->material()->setFloat("_FillAmount", value);
}
void Extensions::setString(const Ref<engine::Text>& text, const std::string& value) {
    if (text) text->setText(value);
}
engine::Tween Extensions::DOValue(const Ref<engine::Image>& image, float endValue, float duration) {
    return engine::fillTo(image, endValue, duration);
}
Ref<engine::TrackEntry> Extensions::Play(const Ref<engine::Skeleton>& skeleton, const std::string& name, bool loop,
                                         int trackIndex) {
    // Runs ahead of `set` on each call, so callers need not prepare the skeleton themselves.
    skeleton->initialize(false);
    return skeleton->set(trackIndex, name, loop);
}

Ref<engine::Canvas> Extensions::GetUICanvas(const ObjectRef& obj) {
    return obj ? obj->getOrAdd<engine::Canvas>() : nullptr;
}
Ref<engine::Raycaster> Extensions::GetGraphRaycast(const ObjectRef& obj) {
    return obj ? obj->getOrAdd<engine::Raycaster>() : nullptr;
}
ObjectRef Extensions::SetUIOrder(const ObjectRef& obj, int order) {
    if (const auto canvas = GetUICanvas(obj)) {
        // Both setters switch the override on themselves, so either one works without the other.
        canvas->setOverrideSorting(true);
        canvas->setSortingOrder(order);
    }
    return obj;
}
ObjectRef Extensions::SetUISortingName(const ObjectRef& obj, const std::string& sortingName) {
    if (const auto canvas = GetUICanvas(obj)) {
        canvas->setOverrideSorting(true);
        canvas->setSortingLayer(sortingName);
    }
    return obj;
}
ObjectRef Extensions::SetUISorting(const ObjectRef& obj, int order, const std::string& sortingName) {
    // Called for its effect alone: it adds the raycaster if there is none, and the result is
    // dropped. The two setters below then share one canvas, since the first adds it and the second
    // finds it.
    GetGraphRaycast(obj);
    SetUIOrder(obj, order);
    return SetUISortingName(obj, sortingName);
}

void Extensions::SetSortingLayer(const ObjectRef& go, const std::string& layerName, int order, bool includeChild) {
    // Here `order` is relative: a renderer at 5 with an `order` of 10 ends at 15, so a second call
    // raises it again.
    if (const auto own = go->get<engine::Renderer>()) {
        own->setSortingLayer(layerName);
        own->setSortingOrder(own->sortingOrder() + order);
    }
    if (!includeChild) return;
    // Here `order` is absolute and each renderer takes the next number: with 10 they get 10, 11,
    // 12 in the sequence in which the tree yields them.
    for (const auto& renderer : go->getAllInChildren<engine::Renderer>(true)) {
        renderer->setSortingLayer(layerName);
        renderer->setSortingOrder(order++);
    }
}

}
