#pragma once
#include <cstdint>
#include <string_view>

namespace zr {

class SpecialOfferConfig;

/// The values of an offer's column `openType`.
enum class OfferCondition { LevelPassed = 1, Payer, OlderThan, YoungerThan, LevelClosed, BattlePass };

/// Whether the player is one whom the offer is meant for. Unknown conditions hold, and so does `BattlePass`.
/// `complaint` is the log line for a `Payer` condition whose parameter is neither 1 (has paid) nor 2 (has not).
bool meetsOpenConditions(const SpecialOfferConfig& offer, int64_t now, std::string_view complaint);

/// False for an offer that needs the server's gift-bag switch while that is closed.
bool isAllowedByServer(const SpecialOfferConfig& offer);

}
