#pragma once
#include "game/kitchen/board/level_stage.h"

namespace zr {

/// Beside the `Map` of the cooking page: offers help before a loss, shows the result, and leads to the island or into
/// the next try.
class CookingStage : public LevelStage {
public:
    void offer(BoostType kind, ELevelFailedType failType, Once<bool, bool> answer) override;
    void confirmExit(Once<bool> keepPlaying) override;
    void endPlay(const LevelResult& result) override;
    void showWin(const LevelResult& result) override;
    void showLoss(const LevelResult& result) override;
    void replay() override;
    void showLevelBegin(const std::shared_ptr<LevelConfig>& level, int levelIndex,
                        const std::shared_ptr<MapDataConfig>& currentMap, bool bRestart) override;
};

}
