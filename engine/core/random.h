#pragma once
#include <cstdint>
#include <functional>
#include <span>

namespace engine {

/// A uniform source of chance. The same seed gives the same play on every machine.
class Random {
public:
    explicit Random(uint64_t seed = 1) : state_(seed) {}
    void seed(uint64_t seed) { state_ = seed; }
    uint64_t bits();
    /// From 0 to 1, both possible. Tests put their own source here.
    double fraction();
    int range(int from, int below);     ///< a whole number, `below` excluded; `from` when there is none
    float range(float from, float to);  ///< both ends possible
    std::function<double()> script;     ///< answers instead of `fraction` while it is set

private:
    uint64_t state_;
};

Random& random();      ///< all that decides about play
Random& decoration();  ///< particles and shakes: they never change play

/// One draw by weight: the index, or -1 when no weight is above 0.
int pickWeighted(std::span<const float> weights);

}
