#pragma once
#include "game/prelude.h"
#include "game/worldmap/page/arrival_step.h"

namespace zr {

class BgItem;
class IslandConfig;
class LevelConfig;
class LevelItem;
class MapDataConfig;
class MapMarketItemView;
class RewardNpc;
class RoundItem;

/// An island on the main page. Its template holds all slots, rounds, markets and arrows; this binds them to the player's
/// progress, shows what a new round or map brings, and has the steps of the arrival chain.
class IslandItem : public engine::Component {
public:
    std::vector<Ref<BgItem>> bgs;
    std::vector<Ref<MapMarketItemView>> maps;  ///< each on an object "market_" + map id
    std::vector<Ref<RoundItem>> rounds;
    std::vector<Ref<LevelItem>> levels;  ///< each on an object named by its display id
    std::shared_ptr<IslandConfig> config;
    Ref<engine::Template> levelPrefab;
    Ref<RewardNpc> _npc;
    ObjectRef nextIsland, previouIsland;  ///< the arrows; either may be missing
    int nextIslandIndex = 0, previouIslandIndex = 0, currentIndex = 0;
    bool isbeginnerShowed = false;  ///< the beginner gift was offered during this visit
    void fields(engine::Fields& f) override;

    void Init(const std::shared_ptr<IslandConfig>& islandConfig);

    // The first match, or null
    Ref<MapMarketItemView> GetMap(const std::string& mapid) const;
    Ref<RoundItem> GetRound(int index) const;
    Ref<LevelItem> GetLevel(const std::shared_ptr<LevelConfig>& level) const;  ///< among the slots that have a level
    Ref<LevelItem> GetLevel(int displayId) const;
    Ref<LevelItem> GetLevelByName(const std::string& name) const;

    void OnRoundChanged(const engine::Any& param);  ///< the id of the map that opened with the round, or 0
    /// Leads to the level to play next and opens it. False when there is none, also when the view moves to a box.
    bool tryShowRecommendResult(const MapDataConfig& mapDataConfig, bool ignoreMapCompare);
    void Move2NextIsland();
    void Move2PreviouIsland();

    std::vector<ArrivalStep> GetActionList();  ///< the arrival chain of this visit
    void GuidNextIsland();                     ///< the tutorial that points at the next island's arrow

protected:
    void onEnable() override;
    void onDisable() override;

private:
    void bindArrow(const ObjectRef& arrow, void (IslandItem::*move)());
    engine::Routine celebrateMap(Ref<MapMarketItemView> market);
    void generateLevels(Callback then);
    void focusNewestLevel();
};

}
