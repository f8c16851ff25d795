/*
 * Runs the popup from which a level is started, restarted or left for the market. createAndPop
 * creates and shows it, and initWithLevelConfig has to follow before the first frame, because
 * frame, titles and buttons all read the level it stores. When the opening has finished, advice on
 * a boost may appear and touch is released. Start then either answers the restart callback and
 * hides, or spends the chosen boosts and loads the next page after a short delay; from that point
 * on the popup no longer lets itself be closed.
 */
#include "game/levelentry/begin/level_begin_controller.h"

#include "engine/draw/skeleton.h"
#include "game/activities/activity_man.h"
#include "game/activities/boostswin/boosts_win_tag_controller.h"
#include "game/config/config.h"
#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/object_pool.h"
#include "game/levelentry/begin/boost_controller.h"
#include "game/levelentry/begin/booster_help_window.h"
#include "game/levelentry/begin/level_begin_stars_controller.h"
#include "game/levelentry/market.h"
#include "game/retention/energy/popup_power.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/loading_scene.h"
#include "game/shell/p_base.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/page/main_scene.h"
#include "game/worldmap/popups/frag_round_tip_controller.h"

namespace zr {

using PopupWindow::PopupWindowFactory;

namespace {

constexpr int kUpgradeButton = 11, kStartButton = 12;  // for analytics

bool isTutorialRunning() { return GuiderMan::getInstance()->isLeading(); }

std::string guideTextOf(BoostType type) {
    switch (type) {
        case BoostType::SUPER_COOK: return GameUtil::GetLocalText("New_Tutorial_text_40");
        case BoostType::DOUBLE_PROFIT: return GameUtil::GetLocalText("New_Tutorial_text_41");
        case BoostType::INSTANT_COOK: return GameUtil::GetLocalText("New_Tutorial_text_42");
        case BoostType::AUTO_SERVE: return GameUtil::GetLocalText("New_Tutorial_text_43");
        case BoostType::COMBO_DELAY: return GameUtil::GetLocalText("New_Tutorial_text_48");
        default: return "";
    }
}

/// Opens the guide on a boost button. `onTap` hears a tap on the hole, which does not reach the button by itself.
Ref<UserGuidPopup> pointAt(const Ref<BoostController>& button, std::function<void(UserGuidPopup&)> onTap) {
    // Without a button no guide is created at all, so callers get null both for a missing button
    // and for a popup that could not be made.
    const auto guide = button ? PopupWindowFactory::Create<UserGuidPopup>() : nullptr;
    if (!guide) return nullptr;
    guide->Init(button->object(), MASKSHAPE::circle, guideTextOf(button->boostType), {0, 210});
    guide->SetCircleVisible(true);
    // The hole swallows the tap, and the action below clicks the button itself before it calls
    // onTap. Letting the tap through as well would click twice, and a second click undoes the
    // choice of a boost.
    guide->unmask->clickThrough = false;
    const auto action = [guide, onTap = std::move(onTap)](const ObjectRef& target, const engine::Any&) {
        engine::click(target);
        if (onTap) onTap(*guide);
    };
    guide->filterAction = {action, button->object(), int(button->boostType)};
    return guide;
}

}

void BeginFrame::Active(bool on) const {
    // Title and close button are switched on their own, so they need not be children of the frame
    // object.
    frame->setActive(on);
    title->object()->setActive(on);
    close->setActive(on);
}

void BeginFrame::SetTitle(const std::string& text) const { title->setText(text); }

void LevelBeginController::fields(engine::Fields& f) {
    BaseLevelBeginController::fields(f);
    f("normalFrame", normalFrame)("pinkkFrame", pinkkFrame)("blueFrame", blueFrame)("purpleFrame", purpleFrame);
    f("levelIdTxt", levelIdTxt)("_LevelBeginStarsController", _LevelBeginStarsController)("ndHardMark", ndHardMark);
    f("UpgradeBtn", UpgradeBtn)("StartBtn", StartBtn)("StartBtnTest", StartBtnTest)("jumpBtn", jumpBtn);
    f("time2upgrade", time2upgrade)("boostsWinTagController", boostsWinTagController)("boostHelpBtn", boostHelpBtn);
}

// Opening

std::vector<const engine::TypeInfo*> LevelBeginController::mutuallyExclusiveList() {
    // Its own type is in the list too, so a second level-begin popup cannot open while one is up.
    return {&engine::typeInfo<LevelBeginController>(), &engine::typeInfo<FragRoundTipController>()};
}

Ref<LevelBeginController> LevelBeginController::createAndPop(const ObjectRef&, bool isAuto) {
    Ref<LevelBeginController> popup;
    if (!PopupWindowFactory::TryCreate("mutuallyExclusiveList", popup) || !popup) return nullptr;
    // Must be set before initWithLevelConfig, which derives the reported reason for opening from
    // it.
    popup->isAutoOpen = isAuto;
    popup->Show("", true, isAuto ? "Common_PopupNormal" : "");
    return popup;
}

void LevelBeginController::onAwake() {
    BaseLevelBeginController::onAwake();
    // All four close buttons are bound here, because the frame in use is known only once the level
    // is. Until chooseFrame runs, close points at the normal frame.
    for (const BeginFrame* frame : frames()) bind(frame->close, [this] { ClickClose(); });
    close = normalFrame.close;
    bind(boostHelpBtn, [] {
        if (const auto help = PopupWindowFactory::Create<BoosterHelpWindow>()) help->Init(kBoostRow);
    });
    bind(UpgradeBtn, [this] { ClickUpgrade(); });
    bind(StartBtn, [this] { ClickStart(); });
    // Outside a tutorial Start stays deaf until AllBoostsAniFinish enables it, so the level cannot
    // begin while the boost buttons are still coming in.
    GameUtil::EventTriggerListenerEnable(StartBtn, isTutorialRunning());

    bind(StartBtnTest, [this] { startAutoplay(); });
    bind(jumpBtn, [this] { winAtOnce(); });
    for (const ObjectRef& button : {StartBtnTest, jumpBtn})
        if (button) button->setActive(*Config::s_isOpenCheatSystem);
}

void LevelBeginController::AllBoostsAniFinish() { GameUtil::EventTriggerListenerEnable(StartBtn, true); }

void LevelBeginController::initWithLevelConfig(const std::shared_ptr<LevelConfig>& level, int index,
                                               const std::shared_ptr<MapDataConfig>& map, bool restart,
                                               std::function<void(bool)> onRestartAnswer,
                                               const std::shared_ptr<GameFSM>& runningLevel) {
    // The base call goes first: the steps below read levelConfig, levelId and bRestart.
    BaseLevelBeginController::initWithLevelConfig(level, index, map, restart, std::move(onRestartAnswer), runningLevel);
    if (_LevelBeginStarsController) _LevelBeginStarsController->initWith(*level);
    chooseFrame();
    setUpUpgradeShortcut();
    // A restart outranks the automatic opening when both are true.
    enterReasonForBM = bRestart ? kOpenedForRestart : isAutoOpen ? kOpenedByItself : kOpenedByPlayer;
    BrightmoorHelper::Track(GameWorld::BMFuncPopup, {1, 0, enterReasonForBM});
}

// Later tests override earlier ones: reopened beats activity, activity beats hard, and hard beats
// normal. A hard level that belongs to an activity therefore gets the blue frame but still shows
// the hard mark, while a reopened one gets the pink frame without it.
void LevelBeginController::chooseFrame() {
    const bool hard = GlobalConfig::levelHardDisplay && levelConfig->isHard > 0;
    const bool reopened = LevelHelper::isLevelReopen(levelId);
    const BeginFrame* chosen = hard ? &purpleFrame : &normalFrame;
    if (ActivityMan::getInstance()->getActivityByLevelId(levelId)) chosen = &blueFrame;
    if (reopened) chosen = &pinkkFrame;
    for (const BeginFrame* frame : frames()) frame->Active(frame == chosen);
    // EscapeEvent clicks this button, so it has to follow the visible frame.
    close = chosen->close;
    if (ndHardMark) ndHardMark->setActive(hard && !reopened);
}

void LevelBeginController::onFirstFrame() {
    levelIdTxt->setText(levelId);
    const std::string title = IslandMan::getInstance()->getLevelFullDisplayName(levelConfig.get());
    // Every frame gets the title, not only the visible one, so this does not depend on the choice
    // made in chooseFrame.
    for (const BeginFrame* frame : frames()) frame->SetTitle(title);
}

void LevelBeginController::OnShowComplete() {
    BaseLevelBeginController::OnShowComplete();
    boostsWinTagController->Init(Util::toId(levelId), 1);
    // The check marks the advice as given, so it must be followed by adviseBoost and not be called
    // just to ask.
    if (CheckFail2GuidPop()) adviseBoost();
    if (!isTutorialRunning()) InputManager::SetTouchEnable(true);
}

// The way to the market

void LevelBeginController::setUpUpgradeShortcut() {
    // The market counts as known once its tutorial step is finished or the market level is passed,
    // whichever comes first.
    const bool known =
        GuiderMan::getInstance()->isFinished(GuiderStep::UPGRADE_FOOD) || LevelHelper::isLevelPass(kMarketLevel);
    UpgradeBtn->setActive(known);
    time2upgrade->setActive(false);
    if (!known)
        StartBtn->setLocalPosition({0, StartBtn->localPosition().y, 0});
    else if (hasRecommendedUpgrade())
        engine::delay(0.3, this, [this] { showUpgradeHint(); });
}

bool LevelBeginController::hasRecommendedUpgrade() const {
    MapMarketConfig* market = MapmarketController::getInstance()->IslandMarket.GetConfig(levelConfig->mapId);
    // A map without a market config simply has nothing to recommend.
    return market && market->GetRecommendItem();
}

void LevelBeginController::showUpgradeHint() {
    // The hint can be shown again after the market closes. Without clearing the old handler, one
    // tap would then click the upgrade button several times.
    GameUtil::ClearClick(time2upgrade);
    GameUtil::AddClickEvent(time2upgrade, [this](auto&...) { engine::click(UpgradeBtn); });
    time2upgrade->setActive(true);
    const auto sign = time2upgrade->getInChildren<engine::Skeleton>(true);
    // The entrance plays once, and the idle loop is queued behind it.
    sign->set(0, "aniShow", false);
    sign->add(0, "aniIdle", true);
}

void LevelBeginController::InitTime2UpgradeCloseUpgrade() {
    // A hint that is already visible is left alone, so its entrance does not play again.
    if (!hasRecommendedUpgrade())
        time2upgrade->setActive(false);
    else if (!time2upgrade->activeSelf())
        showUpgradeHint();
}

void LevelBeginController::ClickUpgrade() {
    BMUtils::getInstance()->BMUpgradeEnterType(bRestart ? BMUpgradeEnterType::failPopWindowEnter
                                                        : BMUpgradeEnterType::levelinfoBtnEnter);
    // On a restart the market is given a way out that loads page P000; otherwise onUpgrade takes
    // over.
    if (bRestart)
        openMarketAfterLoss(levelConfig->mapId,
                            [] { LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000)); });
    else
        onUpgrade();
    reportTap(kUpgradeButton);
}

// Start

void LevelBeginController::ClickStart() {
    // The answer matters only for a restart. A first start makes its own energy check further
    // down.
    const bool allowed = onStart();
    reportTap(kStartButton);
    storage().getMapUpgradeData(levelConfig->mapId, false);
    GameWorld::getInstance()->LastEnterLevel(levelConfig);
    if (bRestart) {
        if (!allowed) return;  // the energy popup lies above this one now
        // A level that restarts pays for its boosts itself; one that never began is entered anew.
        if (fsm.expired()) useChosenBoosts();
        if (callback) callback(true);
        return Hide();
    }
    // One unit of energy or an unlimited period is enough to go in. Otherwise the refill popup is
    // offered and this one stays open, so the player can press Start again.
    if (GameDataManager::GetCoinNumber(CoinType::Power) > 0 || EnergyMan::getInstance()->isUnlimitedEnergy())
        return enterLevel();
    BMUtils::getInstance()->BMPowerSource(BMPowerSource::LevelStart);
    if (const auto refill = PopupWindowFactory::Create<PopupPower>()) refill->Show();
}

void LevelBeginController::enterLevel() {
    // Set before the boosts are spent, so that nothing run later can treat the choice as still
    // open.
    leaving_ = true;
    AutoplayLevelsMan::getInstance()->updateLevelInfo(Util::toId(levelId), Util::toId(levelId));
    useChosenBoosts();
    BMUtils::getInstance()->SetBMLevelStartSource(isAutoOpen ? BMLevelStartSource::MainSceneAutoPopupLevelWindow
                                                             : BMLevelStartSource::MainSceneManualPopupLevelWindow);
    // Touch is off during the 0.4 s before the page changes, so a second tap on Start cannot spend
    // the boosts again.
    InputManager::SetTouchEnable(false);
    // The callback holds the level itself and not the popup, so it does not depend on the popup
    // still being there. Clearing the flag lets CheckFail2GuidPop give its advice again if this
    // attempt fails.
    GameUtil::DelayCall(0.4f, [level = levelConfig] {
        level->isCookingSceneFail2GuideBoostPop = false;
        LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P001));
    });
    RQObjectPool::ObjectPoolManager::getInstance()->Clear();
}

void LevelBeginController::useChosenBoosts() {
    const auto boosts = BoostsMan::getInstance();
    BMUtils::getInstance()->useBoostLevelId = LevelHelper::Translate2BMLevelId(Util::toId(levelId));
    BMUtils::getInstance()->BMUseBoostSource(BMUseBoostSource::levelInfo);
    // The use is reported before checkAndUseBoost spends anything, while the list and the
    // unlimited state still describe what the player chose.
    for (const BoostType type : boosts->getGameUsedBoosts()) {
        const auto source =
            boosts->isBoostUnlimited(type) ? ResourcesFromType::use_infinite_prop : ResourcesFromType::use_lv;
        DunlinTrackHelper::SendResourceUseEvent(GameWorld::getInstance()->newestLevel.get(), type, source, 1);
    }
    // Boosts are spent in the fixed order of kBoostUseOrder, not in the order in which they were
    // tapped.
    for (const BoostType type : kBoostUseOrder)
        if (boosts->isBoostInUse(type)) boosts->checkAndUseBoost(type);
}

// Closing

void LevelBeginController::EscapeEvent() { engine::click(close); }

void LevelBeginController::ClickClose() {
    // Closing answers a restart with false, where Start answers true; a first start gives no
    // answer.
    if (bRestart && callback) callback(false);
    Hide();
}

void LevelBeginController::Hide(float delay, bool isHideMask, bool isPlaySound) {
    if (!isUndecided()) return;  // the boosts of a level that is starting are paid for, and must stay chosen
    BaseLevelBeginController::Hide(delay, isHideMask, isPlaySound);
    // Reached only when the popup really closes, so a refused Hide is not reported.
    BrightmoorHelper::Track(GameWorld::BMFuncPopup, {1, 2});
}

// Guides

bool LevelBeginController::CheckFail2GuidPop() {
    const auto world = GameWorld::getInstance();
    // Advice on the main page needs a return from a failure, the same level as the last one
    // entered, and a flag that is not yet set.
    const bool backFromFailure = PBase::isMainPage() && world->enterMainSceneReason == EnterMainSceneReason::fail &&
                                 world->LastEnterLevel() == levelConfig &&
                                 !levelConfig->isCookingSceneFail2GuideBoostPop;
    // A retry in the kitchen does not look at the flag but sets it below, so the main page does
    // not repeat the advice for that failure.
    const bool retrying = PBase::isKitchenPage() && bRestart;
    if (!backFromFailure && !retrying) return false;
    levelConfig->isCookingSceneFail2GuideBoostPop = true;
    return true;
}

void LevelBeginController::adviseBoost() {
    const BoostType advice = BoostsMan::recommendBoost(ELevelPassType(levelConfig->levelPassType),
                                                       ELevelFailedType(levelConfig->levelFailType));
    // Nothing is pointed at when there is no advice, when the boost is unlimited or, by the next
    // test, when it is still locked.
    if (advice == BoostType::None || BoostsMan::getInstance()->isBoostUnlimited(advice)) return;
    if (!BoostController::isAvailable(advice)) return;
    GuidBoost2(advice);
    engine::delay(0.5, this, [this] {
        // The player may press Start within this half second. enterLevel has then blocked touch
        // until the page changes, and this must not lift the block.
        if (isUndecided()) InputManager::SetTouchEnable(true);
    });
}

void LevelBeginController::GuidBoost2(BoostType type) {
    // The empty action means that a tap in the hole only clicks the boost button; closing the
    // guide is left to the touch callback below.
    const auto guide = pointAt(findBoostButton(type), {});
    if (!guide) return;
    guide->setOpacity(100 / 255.f);
    const auto hide = [guide] { guide->Hide(); };
    guide->registerFTETouchCallback(hide);
    OnClose.connect(guide, hide);  // the back key reaches the popup below the guide
}

void LevelBeginController::GuidBoost(GuiderStep step, BoostType type, int guideId) {
    // The step is finished only inside this tap handler. If the button is not found, no guide
    // opens and the step stays open.
    pointAt(findBoostButton(type), [step, guideId](UserGuidPopup& guide) {
        guide.Hide();
        BrightmoorHelper::Track(GameWorld::BMnewGuide, {1, guideId});
        GuiderMan::getInstance()->SetFinish(step);
        // The cast gives null on any page other than the main scene, and the NPC update is then
        // skipped.
        if (const auto page = engine::as<MainScene>(GameWorld::getInstance()->currentScene)) page->SetNpc();
    });
}

// For developers

void LevelBeginController::startAutoplay() {
    EnergyMan::getInstance()->addEnergyActual(1);
    EnergyMan::getInstance()->addEnergy(1);
    AutoplayLevelsMan::getInstance()->playLevel(*levelConfig);
}

void LevelBeginController::winAtOnce() {
    constexpr int kGems = 5, kCoins = 250;
    GameWorld::getInstance()->LastEnterLevel(levelConfig);
    MapUpgradeData* progress = storage().getMapUpgradeData(levelConfig->mapId, true);
    // Progress values up to 2 go on, while a level at 3 stops here without another reward.
    if (!progress || progress->getLevelProgressValue(levelId) > 2) return;
    leaving_ = true;
    RQObjectPool::ObjectPoolManager::getInstance()->Clear();
    progress->AddLevelProgressValue(levelId);
    storage().save("mapUpgradeData");
    FragmentMan::getInstance()->updateFragmentCount();
    GameDataManager::addDiamond(kGems);
    GameDataManager::addCoin(kCoins);
    // The amounts credited above are recorded here as the gain of the last level, so both have to
    // come from the same constants.
    CoinMan::getInstance()->setCoinAndIslandIdForLastLevel(kCoins, IslandMan::getInstance()->getCurrentIslandID());
    DiamondMan::getInstance()->setDiamondForLastLevel(kGems);
    PiggyBankMan::getInstance()->onLevelSuccess(nullptr, *levelConfig);
    FragmentMan::getInstance()->setCollectingLevel(levelConfig->unlockFragment > 0 ? levelId : "");
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::cheat;
    engine::loadScene("Main");
}

}
