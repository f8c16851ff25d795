#include "engine/draw/skeleton.h"

#include "engine/core/faults.h"
#include "engine/core/log.h"
#include "engine/draw/draw_list.h"

namespace engine {

namespace {

template <class T>
int indexOf(const std::vector<T>& all, std::string_view name) {
    const auto found = std::ranges::find(all, name, &T::name);
    return found == all.end() ? -1 : int(found - all.begin());
}

using Key = SkeletonData::Key;

/// The value at a moment: smooth through its keys and never beyond them. A movement that ends as it begins is smooth
/// there too when it repeats.
Vec2 valueAt(const std::vector<Key>& keys, float time) {
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    const size_t next = size_t(std::ranges::upper_bound(keys, time, {}, &Key::time) - keys.begin());
    const Key &a = keys[next - 1], &b = keys[next];
    if (a.step) return a.value;
    const bool repeats = keys.size() > 2 && keys.front().value == keys.back().value;
    const float span = b.time - a.time, t = (time - a.time) / span;
    auto mix = [&](float Vec2::*part) {
        auto slope = [&](const Key& from, const Key& to) {
            return to.time > from.time ? (to.value.*part - from.value.*part) / (to.time - from.time) : 0.f;
        };
        const float here = slope(a, b);
        auto tangent = [&](float other) { return here * other > 0 ? 2 * here * other / (here + other) : 0.f; };
        float in = here, out = here;  // a lone stretch is straight
        if (next > 1)
            in = tangent(slope(keys[next - 2], a));
        else if (repeats)
            in = tangent(slope(keys[keys.size() - 2], keys.back()));
        if (next + 1 < keys.size())
            out = tangent(slope(b, keys[next + 1]));
        else if (repeats)
            out = tangent(slope(keys[0], keys[1]));
        const float t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * (a.value.*part) + (t3 - 2 * t2 + t) * span * in +
               (3 * t2 - 2 * t3) * (b.value.*part) + (t3 - t2) * span * out;
    };
    return {mix(&Vec2::x), mix(&Vec2::y)};
}

const Key& keyAt(const std::vector<Key>& keys, float time) {
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    return next == keys.begin() ? keys.front() : next[-1];
}

Matrix flat(Vec2 position, float angle, Vec2 scale) {
    const float c = std::cos(angle / kDegrees), s = std::sin(angle / kDegrees);
    return {{c * scale.x, s * scale.x, 0}, {-s * scale.y, c * scale.y, 0}, {0, 0, 1}, position};
}

Rect areaOf(const Sprite& sprite) {
    const Vec2 size = sprite.size() / sprite.pixelsPerUnit;
    return {-sprite.pivot.x * size.x, -sprite.pivot.y * size.y, size.x, size.y};
}

}

// --- Data

const SkeletonData::Animation* SkeletonData::animation(std::string_view name) const {
    const int index = indexOf(animations, name);
    return index < 0 ? nullptr : &animations[size_t(index)];
}
int SkeletonData::skin(std::string_view name) const { return indexOf(skins, name); }

void SkeletonData::onLoaded() {
    parents_.clear();
    bonesOfSlots_.clear();
    for (size_t i = 0; i < bones.size(); ++i) {
        int parent = bones[i].parent.empty() ? -1 : indexOf(bones, bones[i].parent);
        if (!bones[i].parent.empty() && (parent < 0 || parent >= int(i))) {
            logFault(path(), ": the bone ", bones[i].name, " needs a parent that stands before it");
            parent = -1;
        }
        parents_.push_back(parent);
    }
    for (const Slot& slot : slots) {
        const int bone = indexOf(bones, slot.bone);
        if (bone < 0) logFault(path(), ": the slot ", slot.name, " hangs on no bone");
        bonesOfSlots_.push_back(bone);
    }
    for (Animation& animation : animations)
        for (Track& track : animation.tracks) {
            const bool ofSlot = track.property == Property::Alpha || track.property == Property::Picture;
            track.index = ofSlot ? indexOf(slots, track.of) : indexOf(bones, track.of);
            if (track.index < 0) logFault(path(), ": ", animation.name, " moves the unknown part ", track.of);
        }
}

float TrackEntry::position() const {
    if (length() <= 0) return animationStart;
    return animationStart + (loop ? std::fmod(time, length()) : std::min(time, length()));
}

// --- Set up

void Skeleton::fields(Fields& f) {
    Renderer::fields(f);
    f("data", data_)("skin", skin_)("animation", animation_)("loop", loop_)("timeScale", timeScale);
}

void Skeleton::onAwake() {
    initialize(false);
    if (data_ && !animation_.empty() && tracks_.empty()) set(0, animation_, loop_);
}

void Skeleton::setData(const Ref<SkeletonData>& data) {
    data_ = data;
    initialize();
}

void Skeleton::initialize(bool replace) {
    if (pose_ && !replace) return;
    tracks_.clear();
    pose_.reset();
    if (data_) resetPose();
}

void Skeleton::resetPose() {
    if (!data_) return;
    pose_.emplace();
    for (const SkeletonData::Bone& bone : data_->bones) pose_->bones.push_back({bone.position, bone.scale, bone.angle});
    for (const SkeletonData::Slot& slot : data_->slots) pose_->slots.push_back({slot.picture, slot.color});
    placed_ = false;
}

bool Skeleton::setSkin(std::string_view name) {
    if (!data_ || data_->skin(name) < 0) {
        logFault(object()->path(), ": there is no skin \"", name, "\"");
        return false;
    }
    skin_ = name;
    return true;
}

// --- Tracks

std::vector<std::string> Skeleton::animations() const {
    std::vector<std::string> names;
    if (data_)
        for (const auto& animation : data_->animations) names.push_back(animation.name);
    return names;
}

float Skeleton::duration(std::string_view name) const {
    const SkeletonData::Animation* animation = data_ ? data_->animation(name) : nullptr;
    return animation ? animation->length : 0;
}

std::shared_ptr<TrackEntry> Skeleton::make(std::string_view name, bool loop) const {
    const SkeletonData::Animation* animation = data_ ? data_->animation(name) : nullptr;
    if (!animation) {
        logFault(object() ? object()->path() : "", ": there is no animation \"", name, "\"");
        return nullptr;
    }
    auto entry = std::make_shared<TrackEntry>();
    entry->name = name;
    entry->loop = loop;
    entry->animationEnd = animation->length;
    return entry;
}

Ref<TrackEntry> Skeleton::set(int track, std::string_view animation, bool loop) {
    initialize(false);
    const std::shared_ptr<TrackEntry> entry = make(animation, loop);
    if (entry) tracks_[track] = {entry, {}};
    return entry.get();
}

Ref<TrackEntry> Skeleton::add(int track, std::string_view animation, bool loop, float delay) {
    initialize(false);
    const std::shared_ptr<TrackEntry> entry = make(animation, loop);
    if (!entry) return nullptr;
    Track& on = tracks_[track];
    if (on.now)
        on.next.push_back({entry, delay});
    else
        on.now = entry;
    return entry.get();
}

Ref<TrackEntry> Skeleton::setEmpty(int track, float mixOut) {
    initialize(false);
    auto entry = std::make_shared<TrackEntry>();
    entry->mixOut = entry->animationEnd = mixOut;
    if (pose_) mixFrom_ = *pose_;
    tracks_[track] = {entry, {}};
    return entry.get();
}

void Skeleton::clear(int track) { tracks_.erase(track); }
void Skeleton::clear() { tracks_.clear(); }

Ref<TrackEntry> Skeleton::current(int track) const {
    const Track* on = tracks_.find(track);
    return on ? Ref<TrackEntry>(on->now.get()) : nullptr;
}

void Skeleton::advance(float delta) {
    if (!pose_) return;
    for (const int key : tracks_.keys())  // listeners may set and clear tracks meanwhile
        if (Track* track = tracks_.find(key)) play(*track, delta * timeScale);
    if (pose_ && !tracks_.empty()) pose();
}

void Skeleton::play(Track& track, float delta) {
    const std::shared_ptr<TrackEntry> entry = track.now;
    entry->age_ += delta;
    entry->time = std::max(0.f, entry->time + delta * entry->timeScale);
    const float length = entry->length();
    int ends = length > 0 ? int((entry->time + 1e-5f) / length) : int(delta > 0);
    if (!entry->loop || length <= 0) ends = std::min(ends, 1);
    const bool endsNow = ends > entry->ends_;
    entry->ends_ = std::max(ends, entry->ends_);

    if (!track.next.empty()) {
        const float delay = track.next.front().delay;
        const bool due = delay > 0 ? entry->age_ + 1e-5f >= delay : endsNow || (!entry->loop && ends > 0);
        if (due) {
            track.now = track.next.front().entry;
            track.next.erase(track.next.begin());
            // What is left of this step belongs to the next animation.
            const float over = delay > 0 ? entry->age_ - delay : entry->time - length * float(ends);
            track.now->age_ = track.now->time = std::clamp(over, 0.f, std::max(delta, 0.f));
        }
    }
    if (!endsNow || entry->name.empty()) return;
    guarded("the end of an animation", *this, [&] {  // may set the next one: `track` is not touched any more
        entry->complete(entry->name);
        complete(entry.get());
    });
}

// --- Pose

void Skeleton::pose() {
    resetPose();
    for (const auto& [key, track] : tracks_) apply(*track.now);
}

void Skeleton::apply(const TrackEntry& entry) {
    if (entry.name.empty()) {  // from the pose before it to the set-up pose
        const float rest = entry.mixOut > 0 ? 1 - std::min(1.f, entry.time / entry.mixOut) : 0;
        if (rest <= 0 || mixFrom_.bones.size() != pose_->bones.size()) return;
        for (size_t i = 0; i < pose_->bones.size(); ++i) {
            BonePose& bone = pose_->bones[i];
            bone.position = lerp(bone.position, mixFrom_.bones[i].position, rest);
            bone.scale = lerp(bone.scale, mixFrom_.bones[i].scale, rest);
            bone.angle = lerp(bone.angle, mixFrom_.bones[i].angle, rest);
        }
        return;
    }
    const SkeletonData::Animation* animation = data_->animation(entry.name);
    if (!animation) return;
    const float time = entry.position();
    using Property = SkeletonData::Property;
    for (const SkeletonData::Track& track : animation->tracks) {
        if (track.index < 0 || track.keys.empty()) continue;
        const size_t i = size_t(track.index);
        switch (track.property) {
            case Property::Angle: pose_->bones[i].angle += valueAt(track.keys, time).x; break;
            case Property::Position: pose_->bones[i].position += valueAt(track.keys, time); break;
            case Property::Scale: pose_->bones[i].scale = pose_->bones[i].scale * valueAt(track.keys, time); break;
            case Property::Alpha: pose_->slots[i].color.a = valueAt(track.keys, time).x; break;
            case Property::Picture: pose_->slots[i].picture = keyAt(track.keys, time).picture; break;
        }
    }
}

void Skeleton::place() const {
    if (placed_ || !pose_) return;
    placed_ = true;
    bones_.clear();
    for (size_t i = 0; i < pose_->bones.size(); ++i) {
        const BonePose& bone = pose_->bones[i];
        const Matrix own = flat(bone.position, bone.angle, bone.scale);
        const int parent = data_->parentOf(i);
        bones_.push_back(parent < 0 ? own : bones_[size_t(parent)] * own);
    }
}

/// Each picture that is seen, with its place in the object's space, back to front.
void Skeleton::eachPicture(const std::function<void(const Sprite&, const Matrix&, Color)>& visit) const {
    if (!data_ || !pose_ || data_->skins.empty()) return;
    place();
    const SkeletonData::Skin &basic = data_->skins[0], &worn = data_->skins[size_t(std::max(0, data_->skin(skin_)))];
    for (size_t i = 0; i < pose_->slots.size(); ++i) {
        const SlotPose& slot = pose_->slots[i];
        const SkeletonData::Picture* picture = worn.pictures.find(slot.picture);
        if (!picture) picture = basic.pictures.find(slot.picture);
        if (!picture || !picture->sprite || !picture->sprite->texture || data_->boneOf(i) < 0) continue;
        const Matrix own = flat(picture->position, picture->angle, picture->scale);
        visit(*picture->sprite, bones_[size_t(data_->boneOf(i))] * own, slot.color);
    }
}

Rect Skeleton::bounds() const {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    eachPicture([&](const Sprite& sprite, const Matrix& place, Color) {
        const Rect r = areaOf(sprite);
        for (const Vec2 corner : {Vec2(r.x, r.y), Vec2(r.right(), r.y), Vec2(r.x, r.top()), Vec2(r.right(), r.top())}) {
            const Vec2 p = place.point(corner).xy();
            low = {std::min(low.x, p.x), std::min(low.y, p.y)};
            high = {std::max(high.x, p.x), std::max(high.y, p.y)};
        }
    });
    return low.x > high.x ? Rect() : worldBounds(*object(), {low.x, low.y, high.x - low.x, high.y - low.y});
}

void Skeleton::draw(DrawList& list) {
    const Matrix space = list.space();
    eachPicture([&](const Sprite& sprite, const Matrix& place, Color shade) {
        list.setSpace(space * place);
        list.quad(sprite.texture.get(), areaOf(sprite), sprite.uv(), shade * color());
    });
}

}
