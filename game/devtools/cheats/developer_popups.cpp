#include "game/devtools/cheats/developer_popups.h"

#include "game/config/config_man.h"
#include "game/config/level_config.h"
#include "game/devtools/cheats/cheat_system.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/services/native/ts_native.h"
#include "game/shell/loading_scene.h"
#include "game/state/progress/island_man.h"

namespace zr {

namespace {
constexpr int kLargestProgress = 1'000'000;  // above every goal, and far from overflowing the sums
constexpr std::string_view kDeveloperPopups[] = {"CheatSystem",         "CheatAchievementSystem", "AutoJumpPop",
                                                 "PopupAutoLevelInput", "PopupGotoLevelInput",    "PopupUUID"};

bool isKnownSlot(int displayId) {
    for (const std::string& islandId : ConfigMan::getInstance()->isLandList)
        for (const auto& slot : IslandMan::getInstance()->getTotalLevelList(islandId))
            if (slot->displayId == displayId) return true;
    return false;
}
}

bool isDeveloperPopup(std::string_view name) { return std::ranges::count(kDeveloperPopups, name) > 0; }

void refuseInput(const std::string& message) { TSNative::Instance()->ShowMessageBox("[Error]", message); }

void AutoJumpPop::onEnable() {
    GameUtil::ClearClick(jump);
    GameUtil::AddVestaButtonClickEvent(jump, [this](auto&) { onJump(); });
    GameUtil::AddVestaButtonClickEvent(close, [this](auto&) { Hide(0.125f); });
}

void AutoJumpPop::onJump() {
    const auto slot = engine::tryParseInt(displayid->text());
    if (!slot || !isKnownSlot(*slot)) return refuseInput("Enter the number of a level on the map.");
    const int stars = engine::tryParseInt(sublevel->text()).value_or(0);
    if (stars != CheatSystem::kUpToTheKey && (stars < 1 || stars > 3))
        return refuseInput("Enter 1, 2 or 3 stars, or -1 for as many as the key needs.");
    CheatSystem::Unlock2Level(*slot, stars);
    LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000));
}

void CheatAchievementSystem::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    GameUtil::AddClickEvent(button, [this](auto&, auto&) { apply(); });
}

void CheatAchievementSystem::apply() {
    const auto achievement = engine::tryParseInt(id->text()), delta = engine::tryParseInt(progress->text());
    if (!achievement || !delta || *delta < -kLargestProgress || *delta > kLargestProgress)
        return refuseInput("Id and progress must be whole numbers, up to a million.");
    AchievementMan::getInstance()->cfg.addProgress(*achievement, *delta);
}

void PopupUUID::onAwake() {
    GameUtil::AddClickEvent(closeBtn, [this](auto&, auto&) { Hide(0.125f); });
    InputUUID->setText(TSNative::Instance()->GetDeviceUID());
}

}
