#include "engine/draw/particles.h"

#include "engine/core/random.h"
#include "engine/draw/draw_list.h"

namespace engine {

namespace {
constexpr float kStep = 1 / 30.f;  // longer steps are taken in pieces, so that slow frames look the same

float between(Vec2 range) { return decoration().range(range.x, range.y); }
Vec2 towards(float degrees) { return {std::cos(degrees / kDegrees), std::sin(degrees / kDegrees)}; }

void eachSystem(const Ref<Object>& effect, const std::function<void(ParticleSystem&)>& visit) {
    if (!effect) return;
    for (const Ref<ParticleSystem>& system : effect->getAllInChildren<ParticleSystem>(true)) visit(*system);
}
}

void ParticleSystem::fields(Fields& f) {
    Renderer::fields(f);
    f("playOnAwake", playOnAwake)("loop", loop)("prewarm", prewarm)("duration", duration)("delay", delay);
    f("rate", rate)("bursts", bursts)("maxParticles", maxParticles)("shape", shape)("shapeSize", shapeSize);
    f("direction", direction)("spread", spread)("life", life)("speed", speed)("size", size)("angle", angle);
    f("spin", spin)("gravity", gravity)("drag", drag)("sprites", sprites)("colors", colors);
    f("randomColor", randomColor)("sizeOverLife", sizeOverLife)("alphaOverLife", alphaOverLife);
    f("additive", additive)("worldSpace", worldSpace)("scaling", scaling);
}

void ParticleSystem::onEnable() {
    if (playOnAwake) restart(false);
}

void ParticleSystem::play(bool children) {
    if (children) return eachSystem(object(), [](ParticleSystem& system) { system.play(false); });
    if (playing_) return;
    playing_ = true;
    time_ = -delay;
    owed_ = 0;
    last_ = emitter();
    if (prewarm && loop)
        for (float warmed = 0; warmed < duration; warmed += kStep) advance(kStep);
}

void ParticleSystem::stop(bool children) {
    if (children) return eachSystem(object(), [](ParticleSystem& system) { system.stop(false); });
    playing_ = false;
}

void ParticleSystem::restart(bool children) {
    if (children) return eachSystem(object(), [](ParticleSystem& system) { system.restart(false); });
    clear();
    playing_ = false;
    play(false);
}

void ParticleSystem::clear() { particles_.clear(); }

bool ParticleSystem::hasStopped(bool children) const {
    if (!children) return !playing_ && particles_.empty();
    return haveParticlesStopped(object());
}

/// Only the system's own size counts, unless it says otherwise: one effect serves canvases and the open world.
Matrix ParticleSystem::emitter() const {
    const Object& o = *object();
    if (scaling == Scaling::Hierarchy) return o.toWorld();
    return Matrix::of(o.position(), o.rotation(), o.localScale());
}

void ParticleSystem::advance(float delta) {
    while (delta > kStep * 1.5f) {
        advance(kStep);
        delta -= kStep;
    }
    move(delta);
    if (!playing_) return;
    const Matrix from = last_, to = emitter();
    last_ = to;
    const float before = time_;
    time_ += delta;
    if (time_ < 0) return;
    const float end = std::max(duration, 0.001f);
    owed_ += rate * (time_ - std::max(before, 0.f));
    int due = int(owed_);
    owed_ -= float(due);
    const auto burstsBetween = [&](float from, float to) {
        for (const Burst& burst : bursts)
            if (burst.time >= from && burst.time < to) due += burst.count;
    };
    burstsBetween(before, time_);
    if (time_ >= end && loop) {
        time_ = std::fmod(time_, end);
        burstsBetween(0, time_);  // the next round has begun within this step
    } else if (time_ >= end) {
        playing_ = false;
    }
    emit(due, from, to);
}

void ParticleSystem::emit(int count, const Matrix& from, const Matrix& to) {
    count = std::min(count, maxParticles - int(particles_.size()));
    for (int i = 0; i < count; ++i) {
        Vec2 at, away = towards(direction + between({-spread / 2, spread / 2}));
        const bool outwards = spread >= 360;
        if (shape == Shape::Circle || shape == Shape::Ring) {
            const Vec2 way = towards(between({0, 360}));
            at = way * shapeSize.x * (shape == Shape::Ring ? 1 : std::sqrt(between({0, 1})));
            if (outwards) away = way;
        } else if (shape == Shape::Box) {
            at = Vec2(between({-0.5f, 0.5f}), between({-0.5f, 0.5f})) * shapeSize;
            if (outwards && at.length() > 0) away = at.normalized();
        }
        Particle p{at,
                   away * between(speed),
                   std::max(0.001f, between(life)),
                   0,
                   between(size),
                   between(angle),
                   between(spin),
                   decoration().range(0, int(sprites.size())),
                   decoration().range(0, int(colors.size()))};
        if (worldSpace) {  // spread along the way that the system went in this step
            const float share = float(i + 1) / float(count);
            p.position = lerp(from.point(at), to.point(at), share).xy();
            p.velocity = to.direction(p.velocity).xy();
            p.size *= to.right.length();
            p.angle += std::atan2(to.right.y, to.right.x) * kDegrees;
        }
        particles_.push_back(p);
    }
}

void ParticleSystem::move(float delta) {
    const float kept = std::pow(std::clamp(1 - drag, 0.f, 1.f), delta);
    for (Particle& p : particles_) {
        p.age += delta;
        p.velocity = (p.velocity + gravity * delta) * kept;
        p.position += p.velocity * delta;
        p.angle += p.spin * delta;
    }
    std::erase_if(particles_, [](const Particle& p) { return p.age >= p.life; });
}

Rect ParticleSystem::bounds() const {
    if (particles_.empty()) return {};
    const Matrix toWorld = worldSpace ? Matrix() : emitter();
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Particle& p : particles_) {
        const Vec2 at = toWorld.point(p.position).xy();
        const float reach = p.size * toWorld.right.length() / 2;
        low = {std::min(low.x, at.x - reach), std::min(low.y, at.y - reach)};
        high = {std::max(high.x, at.x + reach), std::max(high.y, at.y + reach)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void ParticleSystem::draw(DrawList& list) {
    const Matrix space = worldSpace ? list.view() : list.view() * emitter();
    for (const Particle& p : particles_) {
        const float age = p.age / p.life;
        Color shade = colors.empty() ? Color() : colors[size_t(p.color)];
        if (!randomColor && colors.size() > 1) {
            const float at = age * float(colors.size() - 1);
            const size_t from = std::min(size_t(at), colors.size() - 2);
            shade = lerp(colors[from], colors[from + 1], at - float(from));
        }
        if (alphaOverLife) shade.a *= alphaOverLife->evaluate(age);
        const float width = p.size * (sizeOverLife ? sizeOverLife->evaluate(age) : 1);
        if (width <= 0 || shade.a <= 0) continue;
        const Sprite* sprite = sprites.empty() ? nullptr : sprites[size_t(p.sprite)].get();
        const float height =
            sprite && sprite->rect.width > 0 ? width * sprite->rect.height / sprite->rect.width : width;
        const Vec2 turn = towards(p.angle);
        list.setSpace(space * Matrix{{turn.x, turn.y, 0}, {-turn.y, turn.x, 0}, {0, 0, 1}, p.position});
        list.quad(sprite ? sprite->texture.get() : nullptr, {-width / 2, -height / 2, width, height},
                  sprite ? sprite->uv() : Rect(0, 0, 1, 1), shade * color(), additive);
    }
}

void playParticles(const Ref<Object>& effect) {
    eachSystem(effect, [](ParticleSystem& system) { system.play(false); });
}
void stopParticles(const Ref<Object>& effect) {
    eachSystem(effect, [](ParticleSystem& system) { system.stop(false); });
}
bool haveParticlesStopped(const Ref<Object>& effect) {
    bool stopped = true;
    eachSystem(effect, [&](ParticleSystem& system) { stopped &= system.hasStopped(false); });
    return stopped;
}

}
