#pragma once
#include <vector>

#include "engine/draw/renderer.h"
#include "engine/motion/animated.h"

namespace engine {

/// A fountain of small pictures. Its numbers are authored; children are further systems of the same effect. Runs on
/// scaled time while its object is active. Lengths are world units.
class ParticleSystem : public Renderer, public Animated {
public:
    enum class Shape { Point, Circle, Ring, Box, Cone };
    enum class Scaling { Local, Hierarchy };  ///< whether the parents' size counts
    struct Burst {
        float time = 0;
        int count = 10;
        FIELDS(time, count)
    };

    // Emission
    bool playOnAwake = true, loop = true, prewarm = false;
    float duration = 1, delay = 0;
    float rate = 10;  ///< particles a second
    std::vector<Burst> bursts;
    int maxParticles = 200;
    Shape shape = Shape::Point;
    Vec2 shapeSize{1, 1};  ///< radius in x; a box's width and height
    /// Particles fly off within `spread` degrees around `direction`. From circles, rings and boxes that spread all
    /// around, they fly outwards.
    float direction = 90, spread = 360;
    // Each particle: a random value between x and y
    Vec2 life{1, 1}, speed{1, 1}, size{0.3f, 0.3f}, angle{0, 0}, spin{0, 0};
    Vec2 gravity;
    float drag = 0;                      ///< share of the speed lost in a second
    std::vector<Ref<Sprite>> sprites;    ///< one by chance
    std::vector<Color> colors{Color()};  ///< over the life; one by chance when `randomColor`
    bool randomColor = false;
    Ref<Curve> sizeOverLife, alphaOverLife;
    bool additive = false;
    bool worldSpace = false;  ///< particles stay behind when the system moves: trails
    Scaling scaling = Scaling::Local;

    void play(bool children = true);
    void stop(bool children = true);  ///< living particles finish
    void restart(bool children = true);
    void clear();
    bool isPlaying() const { return playing_; }
    bool hasStopped(bool children = true) const;  ///< neither emits nor shows anything
    int count() const { return int(particles_.size()); }
    void advance(float delta) override;

    Rect bounds() const override;
    void draw(DrawList& list) override;
    void fields(Fields& f) override;

protected:
    void onEnable() override;

private:
    struct Particle {
        Vec2 position, velocity;
        float life, age, size, angle, spin;
        int sprite, color;
    };
    Matrix emitter() const;  // from the space of the particles' birth to the world
    void emit(int count, const Matrix& from, const Matrix& to);
    void move(float delta);

    std::vector<Particle> particles_;
    Matrix last_;  // the emitter's place a step ago
    float time_ = 0, owed_ = 0;
    bool playing_ = false;
};
ENGINE_ENUM(ParticleSystem::Shape, Point, Circle, Ring, Box, Cone)
ENGINE_ENUM(ParticleSystem::Scaling, Local, Hierarchy)

/// The same for a whole effect whose root may have no system itself.
void playParticles(const Ref<Object>& effect);
void stopParticles(const Ref<Object>& effect);
bool haveParticlesStopped(const Ref<Object>& effect);

}
