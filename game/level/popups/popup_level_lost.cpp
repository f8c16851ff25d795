#include "game/level/popups/popup_level_lost.h"

#include "engine/app/app.h"
#include "game/activities/boostswin/boosts_win_tag_controller.h"
#include "game/activities/shared/activity_tags.h"
#include "game/foundation/input/touch_binding.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/levelentry/begin/target_pictures.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/loading_scene.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"

namespace zr {

using GameUtil::GetLocalText;

void PopupLevelLost::fields(engine::Fields& f) {
    BaseLevelBeginController::fields(f);
    f("CloseBut", CloseBut)("UpgradeButton", UpgradeButton)("UpgradeText", UpgradeText);
    f("Retry", Retry)("RetryText", RetryText)("retryPos", retryPos);
    f("TittleText", TittleText)("TittleIcon", TittleIcon)("LevelText", LevelText)("TargetText", TargetText);
    f("awardText", awardText)("rewardCoinsText", rewardCoinsText)("needScoreText", needScoreText);
    f("FileImage", FileImage)("TaskImage", TaskImage)("Target1", Target1)("Target2", Target2)("target1Pos", target1Pos);
    f("bubble", bubble)("reasonText", reasonText);
    f("activityTarFinishPos", activityTarFinishPos)("boostsWinTagController", boostsWinTagController);
}

TargetPicture PopupLevelLost::getPassSpriteFrame(ELevelPassType type) {
    if (type != ELevelPassType::Coin) return passPicture(type);
    return GameUtil::GetCoinReward(IslandMan::getInstance()->getCurrentIslandID(), reward_id::kCoins);
}

TargetPicture PopupLevelLost::getFailSpriteName(ELevelFailedType type) { return failPicture(type); }

void PopupLevelLost::onAwake() { PBase::SetSceneTouchEnable(false); }

void PopupLevelLost::initWith(const LevelResult& result, const std::shared_ptr<LevelConfig>& level,
                              const std::shared_ptr<GameFSM>& lostLevel) {
    _result = result;
    _levelConfig = level;
    _fsm = lostLevel;
}

void PopupLevelLost::OnBeginShow() {
    if (!_levelConfig) return;  // the content tool shows the bare template
    Init();
    activityTarFinish =
        GameUtil::InstantiateDump("CommonActivity/Prefabs/ActivityTagFinishLost.prefab", activityTarFinishPos)
            ->get<ActivityTagFinishController>();
    activityTarFinish->init(_levelConfig->levelId, false, false);
    bind(CloseBut, [this] { leave(); });
    bind(Retry, [this] { retry(); });
    bind(UpgradeButton, [this] { openMarket(); });
    engine::delay(2, this, [] { dispatch<AUTOPLAY_LEVEL_PROCCEED_ENTERED>(false); });
    BoostsMan::getInstance()->clearBoostInUse();
}

void PopupLevelLost::OnShowComplete() {
    _canvas->interactable = true;
    if (_levelConfig) boostsWinTagController->Init(Util::toId(_levelConfig->levelId), 3);
    SoundManager::ExecuteEvent("BGM_LevelFail");
    SetBgParticle("Particles/Partical_Prefab/P001_Chef/bill_lose", {0, 0, -100});
    PBase::SetSceneTouchEnable(true);
}

void PopupLevelLost::CleanOnDestroy() {
    BaseLevelBeginController::CleanOnDestroy();
    if (engine::isQuitting() || !_levelConfig) return;
    GameMan::getInstance()->lastLevelId = _levelConfig->levelId;
    GameMan::getInstance()->lastLevelIsSuccess = false;
}

void PopupLevelLost::Init() {
    bubble->setOverrideSorting(true);
    bubble->setSortingLayer("PopupUI2");
    showPicture(TittleIcon, getPassSpriteFrame(ELevelPassType::Coin));
    showTargets();
    rewardCoinsText->setText(engine::toText(_result.rewardCoins));
    UpgradeText->setText(GetLocalText("UI_map_button_upgrade_lowercase"));
    RetryText->setText(GetLocalText("UI_button_retry_text"));
    LevelText->setText(IslandMan::getInstance()->getLevelFullDisplayName(_levelConfig.get()));
    TittleText->setText(GetLocalText("UI_mainUI_finishUI_failed_text"));
    TargetText->setText(GetLocalText("UI_mainUI_finishUI_failed_target_text"));
    awardText->setText(GetLocalText("UI_new_map_reward_text1"));

    if (!GuiderMan::getInstance()->isFinished(GuiderStep::UPGRADE_FOOD) || !LevelHelper::isLevelPass(kMarketLevel)) {
        UpgradeButton->setActive(false);
        Retry->setLocalPosition(retryPos->localPosition());
    }
    DunlinTrackHelper::GetLevelResult(_levelConfig.get(), "failed", &_result);
    DunlinTrackHelper::LevelReSultUserSet(_levelConfig.get(), "failed");
}

void PopupLevelLost::showTargets() {
    const int target = _fsm->levelDataMan->getPassTargetCount();
    showPicture(TaskImage, getPassSpriteFrame(ELevelPassType(_levelConfig->levelPassType)));
    needScoreText->setText(engine::format(
        _result.totalScore < target ? "<color=#D52820>{0}</color>/{1}" : "<color=#A15000>{0}</color>/{1}",
        _result.totalScore, target));
    reasonText->setText(reason(target - _result.totalScore));

    const auto rule = ELevelFailedType(_levelConfig->levelFailType);
    showPicture(Target2, getFailSpriteName(rule));
    GameUtil::SetDynImage(FileImage, "UI/uioutput/common2/ui/common/level.dyn",
                          _result.isTriggerFailedType ? "red_choose" : "green_choose", false, true);
    if (rule == ELevelFailedType::None) {
        Target2->setActive(false);
        Target1->setLocalPosition(target1Pos->localPosition());
    }
}

std::string PopupLevelLost::reason(int missing) const {
    if (_result.isTriggerFailedType)
        if (const std::string key = brokenRuleKey(ELevelFailedType(_levelConfig->levelFailType)); !key.empty())
            return GetLocalText(key) + "\n" + GetLocalText(key + "01");
    if (missing <= 0) return GetLocalText("UI_level_lost_try_again");
    return engine::format(
        GetLocalText(_levelConfig->isLimitedTime() ? "UI_level_lost_time" : "UI_level_lost_customers"), missing);
}

// The ways on

void PopupLevelLost::EscapeEvent() {
    if (isUndecided()) leave();
}

void PopupLevelLost::leave() {
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::fail;
    LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000));
    Hide();
}

void PopupLevelLost::retry() {
    // Who calls it off, or has no energy for it, comes back from a loss: the map still has its coins to show.
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::fail;
    if (actionRetry) actionRetry();
    Hide();
}

void PopupLevelLost::openMarket() {
    BMUtils::getInstance()->BMUpgradeEnterType(BMUpgradeEnterType::failPopWindowEnter);
    const bool opened = openMarketAfterLoss(_levelConfig->mapId, [] {
        PBase::SetSceneTouchEnable(false);
        GameMan::getInstance()->switchToIslandScene();
    });
    if (!opened) return;  // without a market this popup is the only way on
    Hide();
    bubble->object()->setActive(false);
    object()->setActive(false);
}

}
