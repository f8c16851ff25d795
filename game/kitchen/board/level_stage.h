#pragma once
#include "game/foundation/once.h"

namespace zr {

class LevelConfig;
class MapDataConfig;
struct LevelResult;
enum class BoostType;
enum class ELevelFailedType;

/// What surrounds a level: the popups before its end and after it, the adverts, the reports and the way to the island.
/// The board looks for one on its own object. This class itself shows nothing and refuses every offer, so a level can
/// be played without a page.
class LevelStage : public engine::Component {
public:
    // Before a loss. An answer that never comes counts as a refusal: see `Once`.
    /// Silence refuses a frame later, as a popup would: the rules are still entering the state that asks.
    virtual void offer(BoostType, ELevelFailedType, Once<bool, bool> /*isTaken, isByAd*/) {}
    /// There is nothing to ask here, so the player leaves at once.
    virtual void confirmExit(Once<bool> keepPlaying) { keepPlaying(false); }

    // The end, in this order. The result is stored as soon as the last one returns.
    virtual void endPlay(const LevelResult&) {}  ///< nothing of the result is noted yet
    virtual void showWin(const LevelResult&) {}
    virtual void showLoss(const LevelResult&) {}

    // Another try
    virtual void replay() {}
    virtual void showLevelBegin(const std::shared_ptr<LevelConfig>&, int /*levelIndex*/,
                                const std::shared_ptr<MapDataConfig>&, bool /*bRestart*/) {}
};

}
