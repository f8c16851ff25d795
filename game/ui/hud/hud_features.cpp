/*
 * Supplies the default answers the HUD gets about its features, and the means to replace them.
 * current() returns the object that last called use(), or else a shared default built when first
 * needed. Level progress decides the unlock answers, and openPopup goes through the class
 * registry, so an unregistered popup class yields a log line and null.
 */
#include "game/ui/hud/hud_features.h"

#include "game/services/native/ts_native.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {
engine::Static<HudFeatures*> answers;
engine::Static<HudFeatures::PiggyBank> emptyBank;
}

HudFeatures& HudFeatures::current() {
    static HudFeatures& usual = *new HudFeatures();  // outlives every game
    return *answers ? **answers : usual;
}
void HudFeatures::use() { *answers = this; }
HudFeatures::~HudFeatures() {
    // Empties the slot only if this object still holds it: with A in use and then B, destroying A
    // leaves B in place.
    if (*answers == this) *answers = nullptr;
}

Ref<PopupWindow::PopupWindowBase> HudFeatures::openPopup(std::string_view popupClass) {
    const auto* known = engine::registry().find(popupClass);
    if (!known) {
        engine::logInfo("there is no popup ", popupClass, " yet");
        return nullptr;
    }
    const auto popup = engine::as<PopupWindow::PopupWindowBase>(PopupWindow::PopupWindowFactory::Create(*known->info));
    if (popup) popup->Show();
    return popup;
}
void HudFeatures::openStore(StorePageType) { openPopup("StoreMainPopupView"); }

bool HudFeatures::isAchievementUnlocked() {
    const auto islands = IslandMan::getInstance();
    const std::string highest = islands->getHighestLevelId(true);
    // No highest level means locked, which is settled before the comparison; reaching the unlock
    // level itself is enough, since 0 passes.
    return !highest.empty() &&
           islands->compareLevel(highest, engine::toText(GlobalConfig::achievementUnlockLevel)) >= 0;
}
bool HudFeatures::areDailyTasksUnlocked() {
    return LevelHelper::isLevelPass(engine::toText(GlobalConfig::taskUnlockLevel));
}
bool HudFeatures::isWheelOpen() { return LevelHelper::isLevelPass("1081"); }
bool HudFeatures::canShowAds() { return !TSNative::Instance()->IsAdsRemoved(); }
HudFeatures::PiggyBank& HudFeatures::piggyBank() { return *emptyBank; }

}
