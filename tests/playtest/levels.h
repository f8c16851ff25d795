#pragma once
#include <vector>

namespace playtest {

/// The ids of all levels, map after map as the world opens.
std::vector<int> allLevels();

enum class Upgrades { None, KitchenItems, All };

/// Buys what was recommended before this level: what the coins of the way here pay for.
void buyRecommended(int levelId, Upgrades upgrades);

}
