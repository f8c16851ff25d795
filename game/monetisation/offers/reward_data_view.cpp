/*
 * Fills a card with one good: its picture, its count or time, and a tap that describes a boost.
 * `InitData` copies the good into `data` first, because the four virtual steps after it take no
 * arguments and read the good from that copy. The subclasses run this base fill and then adjust
 * its result, so their own changes have to come last.
 */
#include "game/monetisation/offers/reward_data_view.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/retention/backpack/boost_store_tip_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

constexpr int kLargeGems = 102;

int idOf(const RewardData& good) { return Util::toId(good.config->id); }
// For these ids `count` is a length of time, so `SetNumberText` passes it through `CastTime`. 803
// and 813 belong to the set, 804 to 812 do not.
bool isUnlimitedBoost(int id) { return (id >= 801 && id <= 803) || id == 813 || id == 814; }

}

void explainBoostOnClick(const ObjectRef& item, const RewardCfg& good) {
    if (RewardType(good.type) != RewardType::BOOST) return;
    // Cleared before adding, so that a card filled twice with boosts does not keep the tap of the
    // earlier one.
    GameUtil::ClearClick(item);
    GameUtil::AddClickEvent(item, [boost = BoostType(Util::toId(good.id))](auto&...) {
        const auto config = BoostsMan::getInstance()->getBoostConfig(boost);
        const auto tip = config ? PopupWindow::PopupWindowFactory::Create<BoostStoreTipController>(true) : nullptr;
        if (!tip) return;
        tip->Show();
        tip->ItemShow(*config);
    });
}

void RewardDataView::InitData(const RewardData& shown) {
    data = shown;
    SetInfinite();
    SetNumberText();
    SetDynImg();
    SetBoostClic();
}

void RewardDataView::SetInfinite() { Extensions::setVisible(infinite, isUnlimitedBoost(idOf(data))); }

void RewardDataView::SetNumberText() {
    const int id = idOf(data);
    if (id == reward_id::kUnlimitedEnergy)
        numbertext->setText(GameUtil::CastTime(data.count, "UI_Unlimitedenergy_desc_4"));
    else
        numbertext->setText(isUnlimitedBoost(id) ? GameUtil::CastTime(data.count) : engine::toText(data.count));
    numbertext->object()->setActive(id != reward_id::kNoAds);
}

void RewardDataView::SetDynImg() {
    const auto [atlas, picture] =
        reward_id::isCoins(idOf(data))
            ? GameUtil::GetCoinReward(IslandMan::getInstance()->getCurrentIslandID(), idOf(data))
            : std::pair(data.config->imagePath, data.config->image);
    GameUtil::SetDynImage(holder->object(), atlas, picture);
}

void RewardDataView::SetBoostClic() { explainBoostOnClick(object(), *data.config); }

void RewardDataViewNoadsBig::InitData(const RewardData& shown) {
    RewardDataView::InitData(shown);
    if (idOf(data) == kLargeGems) holder->object()->setLocalScale(1.2f);
}

void RewardDataViewNormal::InitData(const RewardData& shown) {
    RewardDataView::InitData(shown);
    // Replaces the text that the base has just set, so a time of 3 shows as "X3". Whether the text
    // is visible stays as the base decided.
    numbertext->setText(engine::concat("X", data.count));
}

}
