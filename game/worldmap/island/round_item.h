#pragma once
#include "game/prelude.h"

namespace zr {

class IslandItem;
class LevelItem;
class RoundConfig;

/// One round on the island: gives its slots their levels, collects their keys in its box, and opens the box, which pays
/// gems and leads to the next round.
class RoundItem : public engine::Component {
public:
    int roundIndex = 0;
    FIELDS_OF(engine::Component, roundIndex)

    std::shared_ptr<RoundConfig> tableData;
    std::vector<Ref<LevelItem>> levels;  ///< without the box's slot
    Ref<LevelItem> fragmentItem;         ///< the box's slot; null unless this is the current round and its box is shut
    std::vector<std::string> levelIds;   ///< of `levels`, then the first one of the round after the current one
    Ref<IslandItem> island;

    static bool isBoxOpened(int roundId);  ///< over restarts

    void GenerateLevels(const Ref<IslandItem>& owner, bool withAni);
    float PlayUnlockNewLevel(const Ref<LevelItem>& item);  ///< its key flies to the box; returns the seconds
    Ref<LevelItem> GetNext(const Ref<LevelItem>& item) const;
    void PlayunlockFragmrent();  ///< opens the box
    bool IsAllPassOne() const;

private:
    Ref<LevelItem> fillSlot(const std::string& levelId);
    void showReward();
    void unlockRound(int gems);
    bool isOpening_ = false;
};

}
