/*
 * Holds the small popups that take typed input or show a device value for the cheat panel. Input
 * is parsed first; if it is no whole number, refuseInput() shows a message box and nothing is
 * changed. AutoJumpPop limits its numbers and passes them to CheatSystem::Unlock2Level(), and the
 * achievement popup adds to a goal's progress.
 */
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
// Matched by exact name in isDeveloperPopup(), so a new or renamed popup has to be entered here to
// be recognised.
constexpr std::string_view kDeveloperPopups[] = {"CheatSystem",         "CheatAchievementSystem", "AutoJumpPop",
                                                 "PopupAutoLevelInput", "PopupGotoLevelInput",    "PopupUUID"};
constexpr int kFirstIslandEnd = 120, kLastSlot = 240, kSecondIslandRound = 14;

/// An empty field is filled with `otherwise`.
std::optional<int> read(const Ref<engine::InputField>& field, int otherwise) {
    // The default is written into the field, so the tester sees which value was used. Text that is
    // no number gives no value.
    if (field->text().empty()) field->setText(engine::toText(otherwise));
    return engine::tryParseInt(field->text());
}
}

bool isDeveloperPopup(std::string_view name) { return std::ranges::count(kDeveloperPopups, name) > 0; }

void refuseInput(const std::string& message) { TSNative::Instance()->ShowMessageBox("[Error]", message); }

void AutoJumpPop::onEnable() {
    // onEnable() can run again for the same popup; without the clearing, one tap would then start
    // several jumps.
    GameUtil::ClearClick(jump);
    GameUtil::AddVestaButtonClickEvent(jump, [this](auto&) { onJump(); });
    GameUtil::AddVestaButtonClickEvent(close, [this](auto&) { Hide(); });
}

void AutoJumpPop::onJump() {
    const auto stars = read(sublevel, CheatSystem::kUpToTheKey), slot = read(displayid, 1);
    if (!stars || !slot) return refuseInput("Level and stars must be whole numbers.");
    // Numbers out of range are pulled to the nearest limit: 7 stars become 3, slot 500 becomes
    // 240, slot 0 becomes 1. Stars of -1 remain, as they mean up to the key.
    const int progress = std::clamp(*stars, CheatSystem::kUpToTheKey, 3), target = std::clamp(*slot, 1, kLastSlot);
    // Slot 150 takes two passes. The first wins slots 1 to 120 and stores round 14; the second
    // goes up to 150 and, as it takes the larger round, cannot fall below 14.
    if (target > kFirstIslandEnd) {
        CheatSystem::Unlock2Level(kFirstIslandEnd, progress, kSecondIslandRound);
        IslandMan::getInstance()->setCurrentIslandID(2);
    }
    CheatSystem::Unlock2Level(target, progress);
    LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000));
}

void CheatAchievementSystem::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    GameUtil::AddClickEvent(button, [this](auto&, auto&) { apply(); });
}

void CheatAchievementSystem::apply() {
    // A negative progress is accepted and lowers the sum; the limit holds in both directions, from
    // -1,000,000 to 1,000,000.
    const auto achievement = engine::tryParseInt(id->text()), delta = engine::tryParseInt(progress->text());
    if (!achievement || !delta || *delta < -kLargestProgress || *delta > kLargestProgress)
        return refuseInput("Id and progress must be whole numbers, up to a million.");
    AchievementMan::getInstance()->cfg.addProgress(*achievement, *delta);
}

void PopupUUID::onAwake() {
    GameUtil::AddClickEvent(closeBtn, [this](auto&, auto&) { Hide(); });
    InputUUID->setText(TSNative::Instance()->GetDeviceUID());
}

}
