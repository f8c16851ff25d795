#pragma once
#include "game/config/rewards.h"
#include "game/foundation/util/data_manager.h"
#include "game/prelude.h"

namespace zr {

struct TurnTableSaveData;

/// The rules of the lucky wheel: its prizes, its prices and a spin. All state is in the save.
namespace LuckyWheel {

constexpr int kSlots = 6;
enum class Payment { Free, Coins, Video };

bool hasCoinSpin(const TurnTableSaveData& today);
int coinPrice(const TurnTableSaveData& today);  ///< of the next one; the last price of the list repeats

/// By their row of the table, in the order of the disc.
using Prizes = engine::OrderedMap<int, Reward>;
/// The same ones until a spin uses them up, then a new set. Fewer than `kSlots` when the table lacks some.
Prizes GenerateRewards();

struct Draw {
    int slot = 0;
    int number = 0;         ///< from 1 to the last of `sums`
    std::vector<int> sums;  ///< of the weights up to each slot
};
Draw GetRandomByWeight(const Prizes& prizes, bool isFirstToday);

struct Spin {
    Draw draw;
    Reward prize;
};
/// Draws, counts and grants in one step, so that nothing is lost when the game ends while the disc still turns.
std::optional<Spin> spin(Payment payment);

}

}
