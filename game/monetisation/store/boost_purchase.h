#pragma once

namespace zr {

class BoostConfig;

bool canAffordBundle(const BoostConfig& boost);
/// Pays gems for a bundle of the boost, counts and reports it. When that fails it tells the player and returns false.
bool buyBoostBundle(const BoostConfig& boost);

}
