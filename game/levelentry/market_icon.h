#pragma once
#include "game/monetisation/billing/shop_product.h"
#include "game/prelude.h"

namespace engine {
class Skeleton;
}

namespace zr {

class IslandItem;
class LevelItem;
class MapMarketConfig;
class RoundItem;

/// A map's restaurant on the island, the way into its market: a building site that counts keys while the map is locked,
/// then the building, and its finest form once everything is bought.
class MapMarketItemView : public engine::Component {
public:
    MapMarketConfig* Data() const { return _data; }  ///< owned by the markets' controller
    void Data(MapMarketConfig* market);
    void Init(MapMarketConfig* market);
    void RefreshItems();
    float PlayUnlock();  ///< returns the seconds until the building stands
    void OnClick();

    ObjectRef wasteland, build, maxLevel;
    Ref<engine::Skeleton> resunlock;
    ObjectRef resunlockFollower, unlockPlayPos;
    void fields(engine::Fields& f) override;

    Ref<IslandItem> island;
    std::vector<RewardData> rewardData;  ///< for opening the map
    std::vector<Ref<RoundItem>> RoundItems;
    std::vector<Ref<LevelItem>> levels;

protected:
    void onEnable() override;
    void onDisable() override;

private:
    void showBuilding();
    void showKeyCount();
    void onItemLevelChanged(int) { showBuilding(); }
    void onFragmentRefreshed() { showKeyCount(); }
    void stopWatchingItems();
    void bind(const ObjectRef& form, void (MapMarketItemView::*open)());
    void openMarket();
    void openUnlockPopup();

    MapMarketConfig* _data = nullptr;
    Ref<engine::Component> markets_;  // the owner of `_data`; a full reload ends it before the page
};

}
