#include "tools/content/sound/effect.h"

#include <cmath>
#include <stdexcept>
#include <tuple>

#include "engine/core/text.h"
#include "tools/content/sound/recipe.h"

namespace content {

using engine::Any;
using engine::concat;

namespace {

/// Adds one layer of an effect. `bend` raises its pitches a little, so that no variant is like the other; notes stay in
/// tune with the music.
void addLayer(synth::Mix& mix, const Any& layer, double bend, synth::Chance& chance) {
    Recipe r(layer);
    const double at = r.number("at", 0), gain = std::pow(10, r.number("level", 0) / 20), pan = r.number("pan", 0);
    const double attack = r.number("attack", 0.003), hold = r.number("hold", 0), ring = r.number("ring", 0);
    auto band = [&](std::vector<double> hz) {
        if (hz.size() != 2) throw std::runtime_error("expected two pitches, the lowest and the highest");
        return std::pair(hz[0] * bend, hz[1] * bend);
    };
    if (layer.has("play")) {
        const std::string instrument = r.text("play");
        if (!synth::isInstrument(instrument)) throw std::runtime_error(concat("there is no instrument ", instrument));
        const double length = r.number("length", 0.25), loud = r.number("loud", 0.7), step = r.number("step", 0.08);
        const double slower = r.number("slower", 1), softer = std::pow(10, -r.number("softer", 0) / 20);
        if (synth::isTuned(instrument)) bend = 1;
        const std::vector<std::string> notes = engine::split(synth::isDrum(instrument) ? "a4" : r.text("notes"), " ");
        double when = at, wait = step, loudness = gain;
        for (int i = int(r.number("times", 1)) * int(notes.size()); i > 0; --i) {
            const std::string& name = notes[notes.size() - 1 - size_t(i - 1) % notes.size()];
            const double hz = synth::pitch(name);
            if (hz == 0 && name != ".") throw std::runtime_error(concat("there is no note \"", name, "\""));
            if (hz > 0)
                mix.add(synth::play(instrument, {hz * bend, length, loud, ring > 0 ? ring : 1}, chance), when,
                        loudness * chance.around(1, 0.08), pan);
            when += wait;
            wait *= slower;
            loudness *= softer;
        }
    } else if (layer.has("tone")) {
        synth::Tone t{.hz = r.number("tone", 440) * bend, .attack = attack, .hold = hold};
        t.to = r.number("to", 0) * bend;
        t.glide = r.number("glide", t.glide);
        t.ring = ring > 0 ? ring : t.ring;
        t.partials = r.numbers("partials", t.partials);
        t.vibrato = r.number("vibrato", 0);
        mix.add(synth::tone(t), at, gain, pan);
    } else if (layer.has("hiss")) {
        synth::Hiss h{.attack = attack, .hold = hold, .flutter = r.number("flutter", 0)};
        std::tie(h.low, h.high) = band(r.numbers("hiss"));
        if (layer.has("to")) std::tie(h.lowTo, h.highTo) = band(r.numbers("to"));
        h.ring = ring > 0 ? ring : h.ring;
        mix.add(synth::hiss(h, chance), at, gain, pan);
    } else if (layer.has("crackle")) {
        synth::Crackle c{.perSecond = r.number("perSecond", 50), .length = r.number("length", 1)};
        std::tie(c.low, c.high) = band(r.numbers("crackle"));
        c.ring = ring > 0 ? ring : c.ring;
        c.attack = layer.has("attack") ? attack : 0;
        c.fade = r.number("fade", 0);
        mix.add(synth::crackle(c, chance), at, gain, pan);
    } else {
        throw std::runtime_error("a layer needs \"play\", \"tone\", \"hiss\" or \"crackle\"");
    }
    r.finish();
}

}

synth::Mix playEffect(const Any& recipe, uint32_t seed) {
    Recipe r(recipe);
    const double loop = r.number("loop", 0), vary = r.number("vary", 0);
    synth::Chance chance(seed);
    const double bend = std::exp2(chance() * vary / 12);
    synth::Mix mix(loop, loop > 0);
    for (const Any& layer : r.tree("layers").list()) addLayer(mix, layer, bend, chance);
    mix.room(mix, 0.2, r.number("room", 0));
    mix.keepBetween(60, 9000);
    if (loop == 0) mix.trim();
    return mix;
}

}
