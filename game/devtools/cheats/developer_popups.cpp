#include "game/devtools/cheats/developer_popups.h"

#include "game/devtools/cheats/cheat_system.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/services/native/ts_native.h"
#include "game/shell/loading_scene.h"

namespace zr {

namespace {
constexpr int kHighestDisplayId = 240;
constexpr int kLargestProgress = 1'000'000;  // above every goal, and far from overflowing the sums
}

void refuseInput(const std::string& message) { TSNative::Instance()->ShowMessageBox("[Error]", message); }

void AutoJumpPop::onEnable() {
    GameUtil::ClearClick(jump);
    GameUtil::AddVestaButtonClickEvent(jump, [this](auto&) { onJump(); });
    GameUtil::AddVestaButtonClickEvent(close, [this](auto&) { Hide(0.125f); });
}

void AutoJumpPop::onJump() {
    if (sublevel->text().empty()) sublevel->setText(engine::toText(CheatSystem::kUpToTheKey));
    if (displayid->text().empty()) displayid->setText("1");
    const auto slot = engine::tryParseInt(displayid->text()), stars = engine::tryParseInt(sublevel->text());
    if (!slot || !stars) return refuseInput("Level and stars must be small whole numbers.");
    CheatSystem::Unlock2Level(std::clamp(*slot, 1, kHighestDisplayId), std::clamp(*stars, CheatSystem::kUpToTheKey, 3));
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
