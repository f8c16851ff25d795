#include "game/level/popups/popup_level_task_lost.h"

#include "engine/app/app.h"
#include "game/foundation/input/touch_binding.h"
#include "game/kitchen/board/map.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/levelentry/begin/target_pictures.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/loading_scene.h"
#include "game/shell/p_base.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/item_config.h"
#include "game/state/game_world.h"
#include "game/state/progress/level_helper.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/hud/currency_ui.h"

namespace zr {

using GameUtil::GetLocalText;

namespace {

const std::string kIcons = "UI/uioutput/common2/ui/common/icon.dyn";

/// The lesson of the first offer of a kind.
struct Lesson {
    GuiderStep step;
    int firstTip, secondTip;  // rows of the tutorial table; 0 for none
    int analyticsId;
};

Lesson lessonOf(BoostType offer) {
    switch (offer) {
        case BoostType::ADD_TIME: return {GuiderStep::BOOST_ADD_TIME, 46, 47, 79};
        case BoostType::ADD_CUSTOMER: return {GuiderStep::BOOST_ADD_CUSTOMER, 44, 45, 78};
        default: return {GuiderStep::BOOST_SECOND_CHANCE, 43, 0, 80};
    }
}

/// The first offer of each kind is a lesson, and free.
bool isTaught(BoostType offer) { return GuiderMan::getInstance()->isFinished(lessonOf(offer).step); }

int shownGems() { return GameDataManager::GetCoinNumber(CoinType::Diamond); }

void moveToAnchor(const ObjectRef& object, const ObjectRef& anchor) {
    if (anchor) object->setLocalPosition(anchor->localPosition());
}

}

void PopupLevelTaskLost::fields(engine::Fields& f) {
    PopupWidnowWithBgParticle::fields(f);
    f("CloseBut", CloseBut)("DiamondButton", DiamondButton)("Icon", Icon)("frame", frame)("Tittle", Tittle)("NPC", NPC);
    f("TittleText", TittleText)("ExplainText", ExplainText)("ExplainText1", ExplainText1);
    f("Diamond", Diamond)("DiamondNumText", DiamondNumText)("Prop", Prop)("num", num)("Free", Free);
    f("NoDiamond", NoDiamond)("NoDiamondNum", NoDiamondNum);
    f("PlayAgain", PlayAgain)("PlayAgainParent", PlayAgainParent)("PlayAgainParentSize", PlayAgainParentSize);
    f("ClosePos", ClosePos)("IconPos", IconPos)("TittlePos", TittlePos)("DiamondButtonPos", DiamondButtonPos);
    f("frameSize", frameSize).message("onUIOpened", &PopupLevelTaskLost::onUIOpened);
}

// Life

void PopupLevelTaskLost::onAwake() { PBase::SetSceneTouchEnable(false); }

void PopupLevelTaskLost::InitData(BoostType PassType, ELevelFailedType levelFailType,
                                  const std::shared_ptr<LevelConfig>& levelConfig, const Ref<Map>& mapView) {
    _PassType = PassType;
    _levelFailType = levelFailType;
    _levelConfig = levelConfig;
    _mapView = mapView;
    boostConfig = BoostsMan::getInstance()->getBoostConfig(PassType);
    BoostDiamondNum = boostConfig->oneCostDiamond;
    const bool secondChance = PassType == BoostType::SECOND_CHANCE;
    _fromType = secondChance ? ResourcesFromType::use_gem_secondchance : ResourcesFromType::use_gem_fail;
    _fromTypeWithDiamond = secondChance ? ResourcesFromType::use_props_secondchance : ResourcesFromType::use_props_fail;
}

PopupWindow::CurrencyState PopupLevelTaskLost::SetWindowCurrencyStates() {
    return {.isLeft = true, .isDiamondActive = true};
}

void PopupLevelTaskLost::OnBeginShow() {
    PopupWidnowWithBgParticle::OnBeginShow();
    Init();
    InitIcon();
    GameUtil::AddClickButtonEvent(CloseBut, [this](auto&...) { giveUp(); });
    GameUtil::AddClickButtonEvent(DiamondButton, [this](auto&...) { accept(); });
}

void PopupLevelTaskLost::OnShowComplete() {
    PopupWidnowWithBgParticle::OnShowComplete();
    onUIOpened();
    PBase::SetSceneTouchEnable(true);
}

void PopupLevelTaskLost::OnReuse(const engine::TypeInfo& upperWindowType) {
    PopupWidnowWithBgParticle::OnReuse(upperWindowType);
    if (!decided_) showPrice();  // the store may have sold gems or boosts
}

void PopupLevelTaskLost::CleanOnDestroy() {
    PopupWidnowWithBgParticle::CleanOnDestroy();
    if (!engine::isQuitting() && !*LoadingScene::IsLoading) PBase::SetSceneTouchEnable(true);
}

// What it shows

void PopupLevelTaskLost::Init() {
    Icon->child(0)->setActive(true);
    if (ExplainText1) ExplainText1->object()->setActive(false);
    if (_PassType == BoostType::ADD_CUSTOMER)
        showExtension("Game_more_customer_title", "Game_more_customer_tips", ItemConfig::more_customer::num);
    else if (_PassType == BoostType::ADD_TIME)
        showExtension("Game_more_time_title", "Game_more_time_tips", ItemConfig::more_time::num);
    else if (_PassType == BoostType::SECOND_CHANCE)
        showSecondChance();
    showPrice();
}

void PopupLevelTaskLost::showExtension(const std::string& titleKey, const std::string& textKey, int amount) {
    TittleText->setText(GetLocalText(titleKey));
    ExplainText->setText(engine::replaceAll(GetLocalText(textKey), "%s", engine::toText(amount)));
}

void PopupLevelTaskLost::showSecondChance() {
    if (PlayAgain) PlayAgain->setActive(true);
    PlayAgainParent->rect()->setSizeDelta(PlayAgainParentSize);
    frame->rect()->setSizeDelta(frameSize);
    moveToAnchor(CloseBut, ClosePos);
    moveToAnchor(DiamondButton, DiamondButtonPos);
    moveToAnchor(Icon, IconPos);
    moveToAnchor(Tittle, TittlePos);
    ExplainText->object()->setActive(false);

    const std::string key = brokenRuleKey(_levelFailType);
    if (key.empty()) return;
    TittleText->setText(GetLocalText(key));
    ExplainText->setText(GetLocalText("UI_second_chance_buy"));
    if (ExplainText1) ExplainText1->setText(GetLocalText(key + "01"));
    GameUtil::SetDynImage(Icon->child(0), kIcons, "prop_again");
}

void PopupLevelTaskLost::InitIcon() {
    if (_PassType == BoostType::ADD_CUSTOMER) GameUtil::SetDynImage(Icon->child(0), kIcons, "prop_3clients");
    if (_PassType == BoostType::ADD_TIME) GameUtil::SetDynImage(Icon->child(0), kIcons, "prop_30s");
}

void PopupLevelTaskLost::showPrice() {
    const int owned = ownedBoosts();
    const bool isFree = !isTaught(_PassType);
    Free->setActive(isFree);
    Diamond->setActive(!isFree && owned <= 0);
    Prop->setActive(!isFree && owned > 0);
    num->object()->parent()->setActive(Prop->activeSelf());
    num->setText(engine::toText(owned));
    DiamondNumText->setText(engine::toText(BoostDiamondNum));
    NoDiamondNum->setText(DiamondNumText->text());
    NoDiamond->setActive(Diamond->activeSelf() && shownGems() < BoostDiamondNum);
    DiamondNumText->object()->setActive(!NoDiamond->activeSelf());
}

int PopupLevelTaskLost::ownedBoosts() const { return BoostsMan::getInstance()->getBoostCount(_PassType); }

// The one answer

bool PopupLevelTaskLost::isUndecided() const { return _state == WindowState::ShowComplete && !decided_; }

void PopupLevelTaskLost::answer(const Callback& action) {
    decided_ = true;
    Hide();  // first: the answer may open the next popup
    if (action) action();
}

void PopupLevelTaskLost::EscapeEvent() {
    if (!IsGuide) giveUp();
}

void PopupLevelTaskLost::giveUp() {
    if (!isUndecided()) return;
    if (IsGuide) endGuide();
    answer(CloseAction);
}

void PopupLevelTaskLost::accept() {
    if (!isUndecided()) return;
    if (IsGuide) return acceptForFree();
    if (ownedBoosts() > 0) return payWithBoost();
    if (shownGems() >= BoostDiamondNum) return payWithGems();
    StoreManager::getInstance()->OpenStore(EnterStoreWay::diamondNotEnough, StorePageType::diamond, BoostType::None);
}

void PopupLevelTaskLost::payWithBoost() {
    PBase::SetSceneTouchEnable(false);
    BMUtils::getInstance()->BMUseBoostSource(BMUseBoostSource::reviveBoostPop);
    BoostsMan::getInstance()->checkAndUseBoost(_PassType);
    answer(DiamondAction);
    DunlinTrackHelper::SendResourceUseEvent(_levelConfig.get(), _PassType, _fromTypeWithDiamond, 1);
}

void PopupLevelTaskLost::payWithGems() {
    decided_ = true;
    PBase::SetSceneTouchEnable(false);
    CurrencyUi::getInstance()->SubDiamond(BoostDiamondNum, DiamondButton->position(), true, [self = Ref(this)] {
        if (self) self->onGemsPaid();
    });
}

void PopupLevelTaskLost::onGemsPaid() {
    const int type = int(_PassType);
    BrightmoorHelper::Track(GameWorld::BMgetItem, {3, 1, ownedBoosts(), type, analyticsLevelId()});
    reportBoostUse();
    BrightmoorHelper::Track(GameWorld::BMuuseDiamond, {3, BoostDiamondNum, shownGems(), type});
    AchievementMan::getInstance()->addAchievementProgress(EAchievementType::USE_ITEM, type, {}, 1);
    answer(DiamondAction);
    const LevelConfig* level = _levelConfig.get();
    DunlinTrackHelper::SendReourceGetEvent(level, _PassType, ResourcesFromType::get_gem, 1);
    DunlinTrackHelper::SendResourceUseEvent(level, CoinType::Diamond, _fromType, BoostDiamondNum, -1);
    DunlinTrackHelper::SendResourceUseEvent(level, _PassType, _fromTypeWithDiamond, 1);
}

int PopupLevelTaskLost::analyticsLevelId() const {
    return LevelHelper::Translate2BMLevelId(Util::toId(_levelConfig->levelId));
}

void PopupLevelTaskLost::reportBoostUse() const {
    BrightmoorHelper::Track(GameWorld::BMuseItem, {analyticsLevelId(), 1, ownedBoosts(), int(_PassType), 3});
}

// The lesson

Ref<CookingTaskController> PopupLevelTaskLost::findHud() const {
    return _mapView ? _mapView->getGameStatusController() : nullptr;
}

void PopupLevelTaskLost::onUIOpened() {
    const bool taught = isTaught(_PassType);
    if (NPC) NPC->setActive(taught);
    if (!taught) beginGuide();
}

void PopupLevelTaskLost::beginGuide() {
    const Lesson lesson = lessonOf(_PassType);
    IsGuide = true;
    boostGuideStep = lesson.step;

    const auto guide = GuiderMan::getInstance();
    const auto hud = _PassType == BoostType::SECOND_CHANCE ? nullptr : findHud();  // whose counter has run out
    if (hud) {
        hud->SetTopbarUISortlayer("PopupUI3");
        hud->hideTimesUpOrCloseTime();
    }
    guide->SetSortingLayer("PopupUI5");
    BrightmoorHelper::Track(GameWorld::BMnewGuide, {0, lesson.analyticsId});
    resetGuideTouches();
    guide->switchGuideTipType(GuideTipType::CircleParticle);
    guide->initTouchEvent(false);
    guide->showDark();
    guide->SetFingerPos({57, -57, 0});  // below the button, whose text stands above it
    const ObjectRef target = hud ? hud->ccb_time : Icon;
    guide->showRectGuide(target, 0.5f);
    guide->showArrowWithoutHand(target);  // it is there to be read
    guide->refrechCircleInfo(DisplayRect(1.3f));
    guide->showTutorial(lesson.firstTip);
    onGuideTouch(lesson.secondTip ? &PopupLevelTaskLost::guideToIcon : &PopupLevelTaskLost::guideToButton, true);
}

void PopupLevelTaskLost::guideToIcon() {
    GuiderMan::getInstance()->showArrowWithoutHand(Icon);
    GuiderMan::getInstance()->showTutorial(lessonOf(_PassType).secondTip);
    onGuideTouch(&PopupLevelTaskLost::guideToButton, true);
}

void PopupLevelTaskLost::guideToButton() {
    const auto guide = GuiderMan::getInstance();
    resetGuideTouches();
    guide->setExecuting(true);
    guide->hideTutorial();
    guide->showArrow(DiamondButton);
    guide->refrechCircleInfo(DisplayRect(2.2f));
    onGuideTouch(&PopupLevelTaskLost::acceptForFree, false);
}

void PopupLevelTaskLost::onGuideTouch(void (PopupLevelTaskLost::*next)(), bool anywhere) {
    const auto goOn = [self = Ref(this), next] {
        if (self && self->isUndecided()) (*self.*next)();
    };
    GuiderMan::getInstance()->regTouchClippingEvent(goOn, anywhere);
}

void PopupLevelTaskLost::resetGuideTouches() {
    const auto guide = GuiderMan::getInstance();
    guide->clearParameter();
    guide->setClippingLayerFilter({});
    guide->registerFTETouchCallback({});
}

void PopupLevelTaskLost::acceptForFree() {
    BrightmoorHelper::Track(GameWorld::BMnewGuide, {1, lessonOf(_PassType).analyticsId});
    PBase::SetSceneTouchEnable(false);
    GuiderMan::getInstance()->saveStep(boostGuideStep);
    endGuide();
    answer(DiamondAction);
}

void PopupLevelTaskLost::endGuide() {
    const auto guide = GuiderMan::getInstance();
    guide->stop();
    guide->refrechCircleInfo(DisplayRect(1.3f));
    guide->hideAll();
    if (const auto hud = findHud()) hud->ResetTopbarUISortlayer();
    guide->ResetSortingLayer();
}

}
