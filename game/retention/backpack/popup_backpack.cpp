#include "game/retention/backpack/popup_backpack.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/retention/backpack/boost_store_tip_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void PropsItem::onAwake() {
    GameUtil::AddClickEvent(object(), [this](auto&...) { explain(); });
}

void PropsItem::ItemShow(const std::shared_ptr<const BoostConfig>& boost, int num, const Ref<engine::ScrollView>& bag) {
    config = boost;
    scrollRect = bag;
    if (const std::string text = GameUtil::GetLocalText(config->name); !text.empty()) itemName->setText(text);
    itemNum->setText(engine::concat("x", num));
    itemImg->spriteName(config->image);
}

void PropsItem::explain() const {
    const auto tip = PopupWindow::PopupWindowFactory::Create<BoostStoreTipController>(true);
    if (!tip) return;
    tip->Show();
    tip->ItemShow(*config);
}

void PopupBackpack::OnBeginShow() {
    title->setText(GameUtil::GetLocalText("UI_booster_bag_title"));
    for (int type = int(BoostType::SUPER_COOK); type <= int(BoostType::COMBO_DELAY); ++type) {
        const auto config = BoostsMan::getInstance()->getBoostConfig(BoostType(type));
        if (!config || config->GetUICount() <= 0) continue;
        const ObjectRef card = GameUtil::InstantiateDump("Prefabs/PopupWindows/PropsItem.prefab", panel);
        card->get<PropsItem>()->ItemShow(config, config->GetUICount(), scrollRect);
    }
    NoItemText->setText(GameUtil::GetLocalText("UI_booster_bag_no_item"));
    NoItemObj->setActive(panel->childCount() == 0);
    PopupWindowBase::OnBeginShow();  // last, so that the cards too hear no taps while the bag opens or closes
}

}
