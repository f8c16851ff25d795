#pragma once
#include "game/foundation/scroll_adaptor.h"

namespace TSLibraryVestaDynamicTexture {
class DynamicTextureHolder;
}

namespace zr {

enum class AwardItemsState {
    NotGet,
    Getting,  ///< may be claimed
    GotAll,
    Lock,
    PassStart,  ///< the pass cell of the first row, which advertises the pass
};

/// What one row of the reward list shows.
struct BattlePassItemData {
    std::string id;  ///< the key of its stage row
    std::string freeRewardKey, freeRewardImg, freeRewardClickTip;
    int freeRewardNum = 0;
    std::string passRewardKey, passRewardImg, passRewardClickTip;
    int passRewardNum = 0;
    int level = 0;
    AwardItemsState freeRewardState = AwardItemsState::NotGet, passRewardState = AwardItemsState::Lock;
};

/// The rows of the reward list, for as long as it is open.
class BattlePassData {
public:
    engine::OrderedMap<std::string, BattlePassItemData> itemDataList;

    static BattlePassData& instance();
    void AddItemData(const std::string& id, BattlePassItemData data);  ///< the id must be new
};

/// Fills the reward list with the stages of the running pass.
class BattlePassAdaptor : public ScrollAdaptorBase {
protected:
    void InitAllListItem() override;
};

/// One stage, with a cell for the free reward and one for that of the pass. Each cell has a child "tipPos".
class BattlePassItem : public ScrollListItem {
public:
    ObjectRef passItem, passItemLight, passItemMask, passItemLock, passItemGetBtn, passItemGot;
    ObjectRef freeItem, freeItemLight, freeItemMask, freeItemLock, freeItemGetBtn, freeItemGot;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> passItemImg, freeItemImg;
    Ref<engine::Text> passItemNum, freeItemNum, level;
    void fields(engine::Fields& f) override;

    void Refresh() override;
    void ItemShow(const BattlePassItemData& curData);
    void ShowState(bool bPass, AwardItemsState state);
    void onClick(bool bPass, const BattlePassItemData& item);
    static void showTxtTips(const std::string& text, engine::Vec3 pos);
};

/// A few words over a cell, for a second.
class BattlePassItemTip : public engine::Component {
public:
    Ref<engine::Text> label;
    FIELDS_OF(engine::Component, label)

    void Show(const std::string& text);
};

}
