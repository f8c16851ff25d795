#include "game/activities/collection/common_collection_main_controller.h"

#include "engine/draw/skeleton.h"
#include "game/activities/collection/common_collection_activity.h"
#include "game/activities/shared/box_description_controller.h"
#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/retention/piggybank/piggy_bank_info_controller.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/native/ts_native.h"
#include "game/sound/sound_manager.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {

constexpr int kBoxes = 3;
constexpr int kGuideTip = 96;
constexpr float kBarLengths[kBoxes] = {0.667f, 0.833f, 1.167f};  // seconds of "anibar01" to "anibar03"

/// Scrolls to the level that is next, and opens its popup.
void leadToLevel() {
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    ConfigMan::getInstance()->loadIslandLevelConfigsByIslands({round->islandId});
    const auto map = ConfigMan::getInstance()->loadMapDataConfig(round->mapId);
    const auto page = MainScene::current();
    if (!map || !page) return;
    const auto islands = IslandMan::getInstance();
    auto next = islands->getRecommendedResult(*map, {.ignoreIslandAndRound = true});
    if (!next.level && next.tag.empty()) next = islands->getRecommendedResult(*map);
    dispatch<ISLAND_CHECK_KILL>();
    if (next.level) {
        MainScene::LeadToLevel(next.level);
    } else if (next.tag == "new-round") {
        if (const auto last = map->getLevelConfig(round->getLastLevel())) page->Move2Level(last, 0.2f);
    }
}

}

void CommonCollectionMainController::fields(engine::Fields& f) {
    PopupWindowBase::fields(f);
    ENGINE_EACH(ENGINE_FIELD, f, lbTitle, lblEndTime, lblDesc, ndHelp, lbStep, tip_node, tip_label, ndBtnPlay, lbPlay,
                ndBtnClose, ndTarget, ndRewards, lbRewards, ndRewardPoss, ndRewardLists, aniProgress,
                progressParticlePos, top)
}

void CommonCollectionMainController::createAndPopup(const std::shared_ptr<IActivity>&,
                                                    const std::shared_ptr<LevelConfig>&,
                                                    const std::shared_ptr<GameFSM>&, bool,
                                                    std::function<void(bool)> funClosed, Callback) {
    closeCallback = std::move(funClosed);
}

// Opening

void CommonCollectionMainController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    isAni = true;
    onDidLoadFromCCB();
    _onEnter();
    if (activity) BrightmoorHelper::Track("enter", {8, activity->idText()});
    PBase::SetSceneTouchEnable(false);
    engine::delay(1.33, this, [this] {
        if (barTrack_) barTrack_->timeScale = 0.3f;
        onUIOpenedCheck();
    });
    top->setSortingOrder(_sortingOrder + 3);
}

void CommonCollectionMainController::onDidLoadFromCCB() {
    lbTitle->setText(GameUtil::GetLocalText(lbTitle->text()));
    lbPlay->setText(GameUtil::GetLocalText("UI_marathon_start"));
}

void CommonCollectionMainController::_onEnter() {
    subscribe({on<COMMON_COLLECTION_REWARD_CLAIMED>(this, &CommonCollectionMainController::onRewardClaimed)});
    GameUtil::AddClickEvent(
        _contentTrans, [this](auto&...) { showRewardTip(-1, true); }, true, "");
    for (int i = 0; i < kBoxes; ++i)
        GameUtil::AddClickEvent(
            ndRewards[i]->object(), [this, i](auto&...) { showRewardTip(i, false); }, true, "");
    GameUtil::AddClickButtonEvent(ndHelp, [this](auto&...) { onClickHelp(); });
    tip_label->setText(GameUtil::GetLocalText("UI_pinklevel_desc"));

    activity = CommonCollectionActivity::find();
    repeat(
        "updateTimeLabel", [this] { updateTimeLabel(); }, 0, 1);
    if (!activity || !activity->isOpen()) return;
    lblDesc->setText(activity->getActivityTargetText());
    GameUtil::SetDynImage(ndTarget, activity->getIconPath(), activity->getCollectionBgIcon());
    for (int i = 0; const MilestoneCfg& milestone : activity->getData().milestones | std::views::take(kBoxes))
        BoxDescriptionController::addItems(ndRewardLists[i++], milestone.reward);
    updateRewardInfo();
    updateTimeLabel();
    ndHelp->setActive(activity->isComboCollection());
    tip_node->setActive(false);
}

void CommonCollectionMainController::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    PBase::SetSceneTouchEnable(false);
    if (activity) {
        const CollectionActivityData& progress = activity->getData();
        const int lastGoal = progress.milestones.size() < kBoxes ? 9999 : progress.milestones[kBoxes - 1].goals;
        if (progress.itemCount > 6 && progress.itemCount < lastGoal)
            GameUtil::playEffect("CommonCollection/Particles/P_FoodrushProgress", progressParticlePos, sortingName,
                                 _sortingOrder + 2);
    }
    GameUtil::playEffect("CommonCollection/Particles/P_Rainbow", object(), sortingName, _sortingOrder + 1);
    GameUtil::AddClickButtonEvent(ndBtnPlay, [this](auto&...) { onClickPlay(); });
    GameUtil::AddClickButtonEvent(ndBtnClose, [this](auto&...) { onClose(); });
}

// Progress

void CommonCollectionMainController::updateRewardInfo() {
    if (!activity) return;
    const CollectionActivityData& progress = activity->getData();
    const int items = progress.itemCount, before = items - activity->getAndSetLastLevelCollectedItemsShow();
    const int boxes = std::min(int(progress.milestones.size()), kBoxes);
    lbStep->setText(engine::toText(items));
    bool isNextFound = false;
    for (int i = 0, from = 0; i < boxes; ++i) {
        const int goal = progress.getMileStoneAtIndex(i).goals;
        const bool isClaimed = progress.isRewardAlreadyClaimed(i);
        ndRewards[i]->setState(isClaimed);
        ndRewardLists[i]->getOrAdd<engine::CanvasGroup>()->alpha = isClaimed ? 0.45f : 1;
        lbRewards[i]->setText(engine::toText(goal));
        lbRewards[i]->object()->parent()->setActive(!isClaimed);  // with its plate
        if (!isClaimed && !std::exchange(isNextFound, true)) ndRewards[i]->showIdleAnim();
        const auto share = [&](int count) { return float(count - from) / float(goal - from); };
        if (items >= from && (items < goal || i + 1 == boxes))
            setProgressPercentage(i + 1, share(before), share(items));
        from = goal;
    }
}

void CommonCollectionMainController::setProgressPercentage(int index, float prePercent, float percent) {
    barTrack_ = aniProgress->set(0, engine::concat("anibar0", index), false);
    if (!barTrack_) return;
    const float length = index >= 1 && index <= kBoxes ? kBarLengths[index - 1] : 1;
    prePercent = std::clamp(prePercent, 0.f, 1.f);
    percent = std::min(percent, 1.f);
    barTrack_->timeScale = 0;  // until the popup has opened
    barTrack_->animationStart = length * prePercent;
    barTrack_->animationEnd = length * percent;
    engine::logInfo("collect:", prePercent, " ", percent, " ", length * prePercent, " ", length * percent);
}

void CommonCollectionMainController::updateTimeLabel() {
    if (activity && activity->isOpen())
        lblEndTime->setText(activity->getLeftTimeInStr());
    else if (!isAni)
        onClose();
}

// Gifts

void CommonCollectionMainController::onUIOpenedCheck() {
    checkGuide([self = Ref(this)] {
        if (self) self->checkReward();
    });
}

void CommonCollectionMainController::checkGuide(Callback callback) {
    if (PlayerPrefsEx::GetInt(CommonCollectionActivity::kGuideKey) != 0 || !activity) return callback();
    engine::delay(1.4, this, [] { PBase::SetSceneTouchEnable(true); });
    const auto guide = GuiderMan::getInstance();
    guide->addStencil();
    guide->showDark();
    guide->regTouchClippingEvent(
        [callback] {
            GuiderMan::getInstance()->hideAll();
            GuiderMan::getInstance()->stop();
            PlayerPrefsEx::SetInt(CommonCollectionActivity::kGuideKey, 1);
            callback();
        },
        true);
    guide->showGuide(/*rect=*/nullptr, /*opacity=*/1, /*dontClearStencil=*/true);
    guide->showArrowWithoutHand(lblEndTime->object());
    guide->showTutorial(kGuideTip);
    guide->initTouchEvent(false);
}

void CommonCollectionMainController::rest() {
    isAni = false;
    PBase::SetSceneTouchEnable(true);
}

void CommonCollectionMainController::checkReward() {
    const auto due = activity && activity->isOpen() ? activity->getData().firstClaimable() : std::nullopt;
    if (!due) return rest();
    PBase::SetSceneTouchEnable(false);
    if (*due >= kBoxes) return showGoods(*due);
    const bool isForest = activity->getActivityLocalId() == CommonCollectionActivity::kForestVariant;
    ndRewards[*due]->showOpenAnim([this, index = *due] { showGoods(index); }, _sortingOrder + 3, isForest ? 1 : 2);
}

void CommonCollectionMainController::showGoods(int index) {
    PBase::SetSceneTouchEnable(true);
    std::vector<RewardData> goods;
    for (Reward good : activity->getData().getMileStoneAtIndex(index).reward.rewards) {
        const auto config = good.getRewardCfg();
        config->island = RoundsMan::getInstance()->getCurrentRoundConfig()->islandId;
        goods.push_back({config, good.count});
    }
    const auto window = goods.empty() ? nullptr : PopupWindowFactory::Create<StoreCongratulationGet>();
    if (!window) return claim(index);
    const auto has = [&](reward_id::Id id) {
        return std::ranges::any_of(goods, [&](const RewardData& good) { return good.config->id == id; });
    };
    const auto confirmed = [self = Ref(this), index, gems = has(reward_id::kGems),
                            energy = has(reward_id::kUnlimitedEnergy)] {
        if (!self) return;
        engine::delay(0.1, self, [=] {
            CurrencyUi::getInstance()->SetActiveCurrency({.isDiamondActive = gems, .isPowerActive = energy});
        });
        self->claim(index);
    };
    window->Init(goods, confirmed, /*delayHideTime=*/0, /*isquit=*/false, /*tattleStr=*/"", /*DesStr=*/"",
                 /*startWithParticle=*/true, "Common_PopupSpecial");
}

void CommonCollectionMainController::claim(int index) {
    // The event may have ended meanwhile, or have been given a later end. Its end pays what is left.
    const auto registered = CommonCollectionActivity::find();
    if (registered && registered->getStorageKey() == activity->getStorageKey()) activity = registered;
    if (!activity->getData().canClaimReward(index)) return rest();
    if (index != kBoxes - 1)
        return activity->claimReward(index, [self = Ref(this)] {
            if (self) self->rest();
        });
    activity->claimReward(index, {});
    engine::delay(1.8, this, [this] {
        rest();
        onClose();
    });
}

void CommonCollectionMainController::showRewardTip(int index, bool isDestroyAll) {
    if (!TSNative::CanClick("clickReward", 0.5f)) return;
    if (isDestroyAll || index == _LastBoxIndex) {
        if (_LastBox) SoundManager::ExecuteEvent("Common_Close");
        engine::destroy(std::exchange(_LastBox, nullptr));
        _LastBoxIndex = -1;
        return;
    }
    if (!canShowRewardTip || !activity || !activity->isOpen()) return;
    const CollectionActivityData& progress = activity->getData();
    if (size_t(index) >= progress.milestones.size() || progress.isRewardAlreadyClaimed(index)) return;
    engine::destroy(_LastBox);
    SoundManager::ExecuteEvent("Common_Button");
    _LastBox = GameUtil::InstantiateDump(BoxDescriptionController::kTemplate, ndRewardPoss[index]);
    _LastBoxIndex = index;
    if (_LastBox) _LastBox->get<BoxDescriptionController>()->Init(progress.getMileStoneAtIndex(index).reward);
}

void CommonCollectionMainController::onClickHelp() {
    if (const auto help = PopupWindowFactory::Create<PiggyBankInfoController>()) help->Show();
}

// Closing

void CommonCollectionMainController::onClickPlay() {
    if (_state != WindowState::ShowComplete) return;
    if (!std::exchange(isPlay, true)) leadToLevel();
    close();
}

void CommonCollectionMainController::EscapeEvent() {
    if (!isAni) onClose();
}

void CommonCollectionMainController::onClose() {
    isPlay = false;
    close();
}

void CommonCollectionMainController::close() {
    if (_state != WindowState::ShowComplete) return;
    Hide();
    if (const auto closed = std::exchange(closeCallback, nullptr)) closed(isPlay);
}

void CommonCollectionMainController::OnBeginHide() {
    unsubscribe({on<COMMON_COLLECTION_REWARD_CLAIMED>(this, &CommonCollectionMainController::onRewardClaimed)});
    PopupWindowBase::OnBeginHide();
}

}
