#pragma once
#include "game/prelude.h"

namespace zr {

class MapMarketItemData;
class MarketUIView;
struct UpgradeConfigTemplate;

/// One item on a shelf of the market: a locked crate, or its picture with the price of its next level.
class MarketUIViewItem : public engine::Component {
public:
    Ref<MarketUIView> UIView;  ///< set before `Data`

    MapMarketItemData* Data() const { return _data; }
    void Data(MapMarketItemData* item);
    void Init(MapMarketItemData* item);

    ObjectRef _item, _lock, _finishedObj, _notFinishedObj, _coinObj, _recommend;
    Ref<engine::Text> _priceNum;
    FIELDS_OF(Component, _item, _lock, _finishedObj, _notFinishedObj, _coinObj, _recommend, _priceNum)

private:
    void tryToUnlock();
    void showUnlocked();
    void onTapped();
    void OnLevelChange(int level);
    void showRecommendation(bool isRecommended) { _recommend->setActive(isRecommended); }

    MapMarketItemData* _data = nullptr;
    const UpgradeConfigTemplate* _config = nullptr;  // of the current level
};

}
