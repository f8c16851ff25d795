/*
 * Carries a reloaded asset's fields over into the live object, and reads, smooths and evaluates
 * curves. Authored lists go through curveKeys, which calls smooth when no key brings tangents.
 * evaluate needs the keys in ascending order of time.
 */
#include "engine/data/asset.h"

#include <algorithm>

namespace engine {

void Asset::takeOver(Asset& fresh) {
    const TypeInfo* type = classOf(*this);
    if (!type) return;
    // Offsets count from the class's own address, so both objects go through cast first; opaque
    // members keep their old value.
    for (const Field& field : type->fields)
        if (field.type->copy && field.type->kind != Kind::Opaque)
            field.type->copy(field.in(type->cast(this)), field.in(type->cast(&fresh)));
}

Curve::Curve() : keys{{0, 0, 1, 1}, {1, 1, 1, 1}} {}

float Curve::evaluate(float time) const {
    if (keys.empty()) return 0;
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    // The first key later than time: among sorted keys b.time > a.time, so span is never zero.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    const Key &a = next[-1], &b = next[0];
    const float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * span * b.in;
}

void Curve::smooth() {
    for (size_t i = 0; i < keys.size(); ++i) {
        const Key& a = keys[i ? i - 1 : 0];
        const Key& b = keys[std::min(i + 1, keys.size() - 1)];
        // Keys (0, 0), (1, 2), (3, 3) get the slopes 2, 1 and 0.5, as an end key is its own
        // neighbour; a lone key gets 0.
        const float slope = b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0;
        keys[i].in = keys[i].out = slope;
    }
}

std::vector<Curve::Key> curveKeys(const Any& authored) {
    Curve curve;
    curve.keys.clear();
    bool plain = true;
    if (!authored.isList()) return {};
    for (const Any& item : authored.list()) {
        if (!item.isList() || (item.list().size() != 2 && item.list().size() != 4)) return {};
        const Any::List& n = item.list();
        if (!std::ranges::all_of(n, &Any::isNumber)) return {};
        curve.keys.push_back({n[0].get<float>(), n[1].get<float>(), 0, 0});
        if (n.size() == 4) {
            plain = false;
            curve.keys.back().in = n[2].get<float>();
            curve.keys.back().out = n[3].get<float>();
        }
    }
    // One key with tangents is enough to skip smoothing: two-number keys beside it stay flat, with
    // 0.
    if (plain) curve.smooth();
    return curve.keys;
}

}
