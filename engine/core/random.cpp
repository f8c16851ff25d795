/*
 * Draws from one 64-bit state; ranges and weighted picks go through fraction(), so a script set
 * there steers them too.
 */
#include "engine/core/random.h"

#include <algorithm>

namespace engine {

uint64_t Random::bits() {  // splitmix64
    uint64_t z = (state_ += 0x9E3779B97F4A7C15ull);
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ull;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBull;
    return z ^ (z >> 31);
}

double Random::fraction() {
    if (script) return script();
    // 53 bits fit a double exactly, and dividing by 2^53 - 1 lets 1 itself come out.
    return double(bits() >> 11) / double((1ull << 53) - 1);
}

int Random::range(int from, int below) {
    if (below <= from) return from;
    const double span = double(below) - from;
    // A draw of 1 would reach `below`, so the offset is capped: range(3, 7) has span 4 and gives
    // at most 3 + 3.
    return int(from + std::min(span - 1, double(int64_t(fraction() * span))));
}

float Random::range(float from, float to) { return float(from + (double(to) - from) * fraction()); }

int pickWeighted(std::span<const float> weights) {
    double total = 0;
    for (const float w : weights) total += std::max(0.f, w);
    if (total <= 0) return -1;
    double at = random().fraction() * total;
    int last = -1;
    for (size_t i = 0; i < weights.size(); ++i) {
        if (weights[i] <= 0) continue;
        last = int(i);
        at -= weights[i];
        if (at < 0) break;
    }
    return last;  // rounding, or a draw of exactly 1, leaves the last one that has a weight
}

}
