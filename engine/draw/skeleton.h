#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/handler.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animated.h"

namespace engine {

/// A figure of bones with pictures on them, its skins and its animations: a `*.skel` file. Animations start from the
/// set-up pose: angles and positions are added to it, sizes multiplied. Between their keys they run smoothly.
class SkeletonData : public Asset {
public:
    struct Bone {
        std::string name, parent;
        Vec2 position, scale{1, 1};
        float angle = 0;
        FIELDS(name, parent, position, scale, angle)
    };
    struct Slot {  ///< drawn in this order
        std::string name, bone, picture;
        Color color;
        FIELDS(name, bone, picture, color)
    };
    struct Picture {
        Ref<Sprite> sprite;
        Vec2 position, scale{1, 1};
        float angle = 0;
        FIELDS(sprite, position, scale, angle)
    };
    struct Skin {
        std::string name;
        /// By the slots' picture names; missing ones come from the first skin.
        OrderedMap<std::string, Picture> pictures;
        FIELDS(name, pictures)
    };
    struct Key {
        float time = 0;
        Vec2 value;           ///< angle and slot alpha use x
        std::string picture;  ///< of picture tracks; "" hides
        bool step = false;
        FIELDS(time, value, picture, step)
    };
    enum class Property { Angle, Position, Scale, Alpha, Picture };
    struct Track {
        std::string of;  ///< a bone; for Alpha and Picture a slot
        Property property = Property::Angle;
        std::vector<Key> keys;
        FIELDS(of, property, keys)
        int index = -1;  ///< of the bone or slot; found when the file is loaded
    };
    struct Animation {
        std::string name;
        float length = 1;
        std::vector<Track> tracks;
        FIELDS(name, length, tracks)
    };
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<Skin> skins;
    std::vector<Animation> animations;
    const Animation* animation(std::string_view name) const;
    int skin(std::string_view name) const;  ///< -1 when there is none
    int parentOf(size_t bone) const { return parents_[bone]; }
    int boneOf(size_t slot) const { return bonesOfSlots_[slot]; }
    void onLoaded() override;
    FIELDS_OF(Asset, bones, slots, skins, animations)

private:
    std::vector<int> parents_, bonesOfSlots_;
};
ENGINE_ENUM(SkeletonData::Property, Angle, Position, Scale, Alpha, Picture)

/// One animation on a track. Kept by its skeleton until another replaces it.
class TrackEntry : public Tracked {
public:
    std::string name;  ///< "" of an empty animation
    bool loop = false;
    float timeScale = 1;
    float time = 0;                              ///< since it started, with its own speed
    float animationStart = 0, animationEnd = 0;  ///< only this piece plays; its last pose stays
    float mixOut = 0;                            ///< of an empty animation: seconds until the set-up pose is reached
    Handlers<const std::string&> complete;       ///< at every end of a loop; may set the next animation

    float length() const { return std::max(0.f, animationEnd - animationStart); }
    float position() const;  ///< in the animation

private:
    friend class Skeleton;
    float age_ = 0;  // since it started, with the skeleton's speed only
    int ends_ = 0;   // how often it came to its end
};

/// Shows and moves a skeleton. Unknown animations, skins or data are logged, and the pose stays as it is.
class Skeleton : public Renderer, public Animated {
public:
    float timeScale = 1;
    Handlers<const Ref<TrackEntry>&> complete;  ///< of all its animations

    Ref<SkeletonData> data() const { return data_; }
    void setData(const Ref<SkeletonData>& data);
    void initialize(bool replace = true);  ///< false keeps a skeleton that is there
    void resetPose();
    bool setSkin(std::string_view name);
    const std::string& skin() const { return skin_; }

    Ref<TrackEntry> set(int track, std::string_view animation, bool loop);  ///< none for an unknown one
    /// Plays when the one before ends (delay 0), or that many seconds after the one before *started*.
    Ref<TrackEntry> add(int track, std::string_view animation, bool loop, float delay = 0);
    Ref<TrackEntry> setEmpty(int track, float mixOut);
    void clear(int track);
    void clear();
    Ref<TrackEntry> current(int track) const;
    std::vector<std::string> animations() const;
    float duration(std::string_view animation) const;  ///< 0 when there is none
    void advance(float delta) override;                ///< 0 applies at once

    Rect bounds() const override;
    void draw(DrawList& list) override;
    /// data, skin, animation and loop to begin with, timeScale
    void fields(Fields& f) override;

protected:
    void onAwake() override;

private:
    struct Queued {
        std::shared_ptr<TrackEntry> entry;
        float delay;
    };
    struct Track {
        std::shared_ptr<TrackEntry> now;
        std::vector<Queued> next;
    };
    struct BonePose {
        Vec2 position, scale{1, 1};
        float angle = 0;
    };
    struct SlotPose {
        std::string picture;
        Color color;
    };
    struct Pose {
        std::vector<BonePose> bones;
        std::vector<SlotPose> slots;
    };
    std::shared_ptr<TrackEntry> make(std::string_view animation, bool loop) const;
    void play(Track& track, float delta);
    void pose();
    void apply(const TrackEntry& entry);
    void eachPicture(const std::function<void(const Sprite&, const Matrix&, Color)>& visit) const;
    void place() const;  // bones in the object's space

    Ref<SkeletonData> data_;
    std::string skin_, animation_;  // authored start
    bool loop_ = true;
    OrderedMap<int, Track> tracks_;
    std::optional<Pose> pose_;  // none: not initialised
    Pose mixFrom_;              // the pose that an empty animation leaves
    mutable std::vector<Matrix> bones_;
    mutable bool placed_ = false;
};

}
