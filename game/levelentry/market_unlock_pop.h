#pragma once
#include "game/monetisation/billing/shop_product.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class MapMarketConfig;
class MapMarketItemView;

struct rewadStruct {  ///< the place of one reward, below a parent of its own
    ObjectRef img;
    Ref<engine::Text> count;
    FIELDS(img, count)
};

/// A restaurant and what its opening pays. Before the opening it counts the keys and leads to the next one or to the
/// box; afterwards it lets the rewards, which are granted already, fly to their counters.
class MarketUnlockPop : public PopupWindow::PopupWindowBase {
public:
    void Init(MapMarketConfig* market, const Ref<MapMarketItemView>& icon, bool giveReward);  ///< also shows it
    static void GiveOutReward(const RewardData& reward);                                      ///< only the flight
    void EscapeEvent() override;

    Ref<engine::Text> currentKey, totalKey, titleText;
    ObjectRef findBtn, greatBtn, closeBtn, title, key;
    ObjectRef awardpar, awardWorldpar;  ///< hold up to three rewards; exactly four
    std::vector<rewadStruct> rewardLis, rewardLisUnlockIsland;
    FIELDS_OF(PopupWindowBase, currentKey, totalKey, titleText, findBtn, greatBtn, closeBtn, title, key, awardpar,
              awardWorldpar, rewardLis, rewardLisUnlockIsland)

private:
    void showKeys(const MapMarketConfig& market);
    void showRewards();
    void bind(const ObjectRef& button, Callback afterHide);
    void openBox();
    void giveOutRewards();

    std::vector<RewardData> _rewardDatas;
    Ref<MapMarketItemView> marketItemView;
};

}
