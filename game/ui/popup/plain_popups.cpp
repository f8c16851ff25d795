/*
 * Registers popups that need nothing beyond a close button. The name is a template argument, so
 * each one becomes a type of its own; add enters that type in the registry and its prefab path in
 * the popup factory under the same name.
 */
#include "game/config/table.h"
#include "game/game.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

// TODO: every popup of the list gets its own class; then this file goes.
template <detail::TableName name>
class PlainPopup final : public PopupWindow::PopupWindowBase {
protected:
    // The prefab has to call its button "close"; a tap on it leads to Hide.
    void onAwake() override { BindCloseButton("close"); }
};

template <detail::TableName name>
void add(engine::Registry& r, std::string_view path) {
    // A class that is already registered under the name wins, and its path is not added here
    // either. For that, classes with behaviour of their own have to be registered before
    // registerPlainPopups runs.
    if (r.find(name)) return;
    r.add<PlainPopup<name>, PopupWindow::PopupWindowBase>(std::string(std::string_view(name)));
    PopupWindow::PopupWindowFactory::addRow({name, path});
}

}

void registerPlainPopups(engine::Registry& r) {
    add<"MarketNotEnoughCoin">(r, "Prefabs/PopupWindows/MapMarket/NotEnoughCoin.prefab");
    add<"MarketItemUpgradeViewPopup">(r, "Prefabs/PopupWindows/MapMarket/MarketItemUpgradeView.prefab");
    add<"PopupPause">(r, "Prefabs/PopupWindows/PopupPause.prefab");
    add<"PopupLostPower">(r, "Prefabs/PopupWindows/PopupLostPower.prefab");
    add<"PopupLostPowerActivity">(r, "Prefabs/PopupWindows/PopupLostPowerActivity.prefab");
    add<"PopupLevelLost">(r, "Prefabs/PopupWindows/PopupLevelLost.prefab");
    add<"PopupLevelTaskLost">(r, "Prefabs/PopupWindows/PopupLevelTaskLost.prefab");
    add<"PopupLevelTaskLostAds">(r, "Prefabs/PopupWindows/PopupLevelTaskLost_ads.prefab");
    add<"LevelBeginController">(r, "Prefabs/LevelBegin.prefab");
    add<"PopupBillWin">(r, "Prefabs/PopupWindows/PopupBillWin.prefab");
    add<"PopupBillWinActivity">(r, "Prefabs/PopupWindows/PopupBillWinActivity.prefab");
    add<"FragRoundTipController">(r, "Prefabs/FragRoundTip.prefab");
    add<"ExtraJobTip">(r, "Prefabs/MainScene/ExtraJobTip.prefab");
    add<"BoosterHelpWindow">(r, "Prefabs/PopupWindows/BoosterHelp/BoosterHelp.prefab");
    add<"MarketUnlockPop">(r, "Prefabs/PopupWindows/MapMarket/MarketlUnlock.prefab");
    add<"UnlockNewMapPop">(r, "Prefabs/PopupWindows/PopupUnlockNewMap.prefab");
}

}
