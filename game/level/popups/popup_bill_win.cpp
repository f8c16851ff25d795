#include "game/level/popups/popup_bill_win.h"

#include "engine/draw/skeleton.h"
#include "engine/motion/animator.h"
#include "game/activities/boostswin/boosts_win_tag_controller.h"
#include "game/activities/shared/activity_tags.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"
#include "game/ui/hud/currency_ui.h"

namespace zr {

using engine::Seconds;
using engine::Sequence;
using engine::toText;

namespace {

const std::string kEffects = "Particles/Partical_Prefab/P001_Chef/";
constexpr int kMostFlyingCoins = 22;

/// Pays the coins of a level once more. The popup may be gone by the time the video ends.
void grantDoubledCoins(const LevelConfig& level, int coins) {
    GameWorld::getInstance()->IsADDoubleCoin = true;
    PlayerPrefsEx::SetInt("PopupBillWinDoubleCoinTimes", PlayerPrefsEx::GetInt("PopupBillWinDoubleCoinTimes") + 1);
    AdControlMan::getInstance()->onRewardedVideoFinishedJsb(RewardAdPlace::LEVEL_WIN_REWARD);
    GameDataManager::addCoinActual(coins);
    CoinMan::getInstance()->nCoinForLastLevel += coins;
    BrightmoorHelper::TrackJust(GameWorld::BMgetCoin,
                                {7, coins, GameDataManager::GetCoinNumberActual(CoinType::CoinType1),
                                 IslandMan::getInstance()->getCurrentIslandID()});
    DunlinTrackHelper::SendReourceGetEvent(&level, CoinType::CoinType1, ResourcesFromType::get_vad, coins, "", "video",
                                           "vaddouble");
}

}

void PopupBillWin::fields(engine::Fields& f) {
    PopupWidnowWithBgParticle::fields(f);
    f("LevelText", LevelText)("GoldText", GoldText)("ComboText", ComboText)("DiamondText", DiamondText);
    f("KeyText", KeyText)("BGText", BGText)("CloseText", CloseText)("doubleCoinText", doubleCoinText);
    f("AdCoin", AdCoin)("flyCoinText", flyCoinText);
    f("CloseBut", CloseBut)("doubleCoin", doubleCoin)("Diamond", Diamond)("Key", Key)("flyCoin", flyCoin);
    f("CoinIcon", CoinIcon)("ComboCoinIcon", ComboCoinIcon)("doubleCoinIcon", doubleCoinIcon);
    f("flyCoinIcon", flyCoinIcon)("goldPos", goldPos)("ClosePos", ClosePos);
    f("activityTarFinishPos", activityTarFinishPos)("Light", Light)("NPC", NPC)("anim", anim);
    f("boostsWinTagController", boostsWinTagController);
}

void PopupBillWin::InitWith(const std::shared_ptr<LevelConfig>& levelConfig, const LevelResult& result) {
    _levelConfig = levelConfig;
    _result = result;
    activityTarFinish =
        GameUtil::InstantiateDump("CommonActivity/Prefabs/ActivityTagFinish.prefab", activityTarFinishPos)
            ->get<ActivityTagFinishController>();
    activityTarFinish->init(levelConfig->levelId, true, false);
}

void PopupBillWin::onFirstFrame() {
    GameUtil::AddClickButtonEvent(CloseBut, [this](auto&...) { EscapeEvent(); });
    GameUtil::AddClickButtonEvent(doubleCoin, [this](auto&...) { ShowVideo(); });
    engine::delay(2, this, [] { dispatch<AUTOPLAY_LEVEL_PROCCEED_ENTERED>(true); });
}

void PopupBillWin::OnShowComplete() {
    _canvas->interactable = true;
    if (!_levelConfig) return;  // the content tool shows the bare template
    doubleProfit_ = BoostsMan::getInstance()->isBoostInUse(BoostType::DOUBLE_PROFIT);
    if (doubleProfit_) GameWorld::getInstance()->IsUseDoubleCoin = true;
    Init();
    boostsWinTagController->Init(Util::toId(_levelConfig->levelId), 2);
    celebrate();
    setUpOffer();

    const Seconds secondAct = GameUtil::getAnimatorDurationByName(anim, "frame");
    engine::delay(secondAct, this, [this] { boostsWinTagController->showEffect(); });
    ComboText->object()->parent()->setActive(false);
    if (_result.comboScore != 0)
        newAct().interval(secondAct).call([this] { showDoubleAnim(); });
    else if (doubleProfit_)
        newAct().interval(secondAct).call([this] { showHalfCoins(); });
}

void PopupBillWin::Init() {
    const int share = doubleProfit_ ? 2 : 1;  // the boost's half comes with an act of its own
    LevelText->setText(IslandMan::getInstance()->getLevelFullDisplayName(_levelConfig.get()));
    GoldText->setText(toText((_result.rewardCoins - _result.comboScore) / share));
    ComboText->setText(engine::concat("+", _result.comboScore / share));
    DiamondText->setText(toText(_result.rewardDiamond));
    KeyText->setText(toText(_result.rewardFragment));
    BGText->setText(GameUtil::GetLocalText("UI_game_congradulation"));
    CloseText->setText(GameUtil::GetLocalText("UI_button_continue"));
    doubleCoinText->setText(GameUtil::GetLocalText("UI_levelfinish_double"));

    const int island = IslandMan::getInstance()->getCurrentIslandID();
    const auto [atlas, coin] = GameUtil::GetCoinReward(island, reward_id::kCoins);
    for (const ObjectRef& icon : {doubleCoinIcon, ComboCoinIcon, CoinIcon}) GameUtil::SetDynImage(icon, atlas, coin);
    const std::string flyingCoin = engine::concat("jinbi_m", island);
    GameUtil::SetDynImage(flyCoinIcon, "UI/uioutput/common2/ui/common/Coins/BillWin/" + flyingCoin, flyingCoin);

    showRewardRows();
    DunlinTrackHelper::TrackUserAdd(
        engine::format("total_result_star_{0}", LevelHelper::levelIdToSubIndex(_levelConfig->levelId)));
}

void PopupBillWin::showRewardRows() {
    const bool mustPlay = _levelConfig->isMustPlay();
    Key->setActive(mustPlay && _result.rewardFragment > 0);
    Diamond->setActive(!mustPlay && _result.rewardDiamond > 0);
    if (!Key->activeSelf() && !Diamond->activeSelf()) GoldText->object()->parent()->setPosition(goldPos->position());
}

void PopupBillWin::celebrate() {
    SoundManager::ExecuteEvent("Common_Celebrate");
    SoundManager::ExecuteEvent("BGM_LevelFinish");
    NPC->set(0, "aniShow", false);
    NPC->add(0, "aniWin", true);
    SetBgParticle(kEffects + "bill_win");
    const ObjectRef headline = BGText->object()->parent();
    Extensions::SetUISorting(headline, _sortingOrder + 30, sortingName);
    playEffect(kEffects + "bill_ap", headline, headline->toLocal(GoldText->object()->position()), 11);
    engine::delay(0.5, this, [this] { SetBgParticle(kEffects + "billwin_bg", {0, 0, -1000}); });
}

void PopupBillWin::playEffect(const std::string& path, const ObjectRef& parent, engine::Vec3 place, int above) {
    GameUtil::PlayParticleFromResource(path, parent, place, /*scale=*/1, std::string(_popWindowCanvas->sortingLayer()),
                                       _sortingOrder + above, /*autoDestroy=*/true);
}

void PopupBillWin::setUpOffer() {
    const bool allowed = AdControlMan::getInstance()->shouldShowRewardIcon(RewardAdPlace::LEVEL_WIN_REWARD);
    if (allowed) {
        AdCoin->setText(engine::concat("+", _result.rewardCoins));
        DunlinTrackHelper::SendVideoADEvent(AdFromType::vaddouble, AdBmState::show_button, "");
        AdJustHelper::VideoAdImp(EVideoAdImp::Double);
    }
    const bool offered = allowed && (_result.comboScore == 0 || AdUtil::getInstance()->IsGetFreeRewardVideoReady());
    doubleCoin->setActive(offered);
    if (offered)
        playEffect("Particles/Partical_Prefab/newMain/RV_light_width", doubleCoin, {}, 20);
    else
        CloseBut->parent()->setPosition(ClosePos->position());
}

// Leaving

void PopupBillWin::EscapeEvent() {
    if (_state == WindowState::ShowComplete && !std::exchange(leaving_, true)) leave();
}

void PopupBillWin::leave() {
    if (CloseAction) CloseAction();
    PBase::SetSceneTouchEnable(false);
    GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::success;
}

// Coins that join the count

Sequence PopupBillWin::newAct() {
    Sequence act;
    act.id(effectId(object(), "act")).owner(this);
    return act;
}

void PopupBillWin::showDoubleAnim() {
    const ObjectRef row = ComboText->object()->parent();
    row->setActive(true);
    row->setLocalScale(0);
    playEffect(kEffects + "add_continue", row, {}, 30);
    Sequence act = newAct();
    for (const float size : {1.2f, 0.9f, 1.f}) act.append(engine::scaleTo(row, size, 0.25));
    act.interval(0.5).append(engine::moveTo(ComboText->object(), GoldText->object()->position(), 0.25));
    act.call([this, row] {
        row->setActive(false);
        countUp(std::min(_result.comboScore, 20), 0.015, _result.rewardCoins / (doubleProfit_ ? 2 : 1)).call([this] {
            anim->setEnabled(false);
            if (doubleProfit_) showHalfCoins();
        });
    });
}

void PopupBillWin::showHalfCoins() {
    const int half = _result.rewardCoins / 2;
    popFlyCoin(half).call([this, count = std::min(half, kMostFlyingCoins)] {
        flyCoins(count, [self = Ref(this), count](int arrived) {
            if (self && arrived == count && !self->leaving_) self->flyCoin->setActive(false);
        });
        countUp(count, 0.05, _result.rewardCoins).call([this] { flyCoin->setActive(false); });
    });
}

Sequence PopupBillWin::popFlyCoin(int coins) {
    flyCoinText->setText(toText(coins));
    flyCoin->setActive(true);
    flyCoin->setLocalScale(0);
    return newAct().append(engine::scaleTo(flyCoin, 1.5f, 0.5)).append(engine::scaleTo(flyCoin, 1, 0.5));
}

Seconds PopupBillWin::flyCoins(int count, std::function<void(int)> onArrival) {
    const auto bar = CurrencyUi::getInstance();
    bar->SetAllActive(false);  // it only lends its flight; no counter is meant
    return bar->HeartMoveBezierAni(flyCoin->position(), CoinIcon->position(), count, CoinIcon, std::move(onArrival),
                                   "s");
}

Sequence PopupBillWin::countUp(int steps, Seconds interval, int total) {
    const int from = engine::tryParseInt(GoldText->text()).value_or(0);
    Sequence act = newAct();
    for (int step = 1; step <= steps; ++step)
        act.interval(interval).call([this, shown = std::min(from + step, total)] { GoldText->setText(toText(shown)); });
    return act.call([this, total] { GoldText->setText(toText(total)); });
}

// Doubling by video

void PopupBillWin::ShowVideo() {
    if (_state != WindowState::ShowComplete || leaving_) return;
    AdUtil::getInstance()->ShowRewardedVideo(
        ERewardVideoType::BillWinDoubleCoin, OnAdShowAd,
        [self = Ref(this), level = _levelConfig, coins = _result.rewardCoins](bool rewarded, const std::string& param) {
            if (rewarded) grantDoubledCoins(*level, coins);
            if (self) self->WatchAD(rewarded, param);
        },
        OnAdClick);
}

void PopupBillWin::OnAdShowAd(const std::string&) { AdJustHelper::VideoAdClick(EVideoAdClick::Double); }

void PopupBillWin::WatchAD(bool rewarded, const std::string&) {
    if (!rewarded || std::exchange(leaving_, true)) return;
    PBase::SetSceneTouchEnable(false);
    CloseBut->setActive(false);
    doubleCoin->setActive(false);
    engine::turnBy(Light, {0, 0, -360}, 5).ease(engine::Ease::Linear).loops(-1);

    // An earlier act would end by writing its smaller total over the doubled one.
    engine::killTweens(effectId(object(), "act"));
    ComboText->object()->parent()->setActive(false);
    GoldText->setText(toText(_result.rewardCoins));
    popFlyCoin(_result.rewardCoins).call([this] { flyDoubledCoins(); });
}

void PopupBillWin::flyDoubledCoins() {
    constexpr int kMostSteps = 30;
    const int coins = _result.rewardCoins;
    const Seconds flight = flyCoins(std::min(coins, kMostFlyingCoins), {});
    engine::delay(flight - 0.2, this, [this] { flyCoin->setActive(false); });
    engine::delay(flight, this, [this] { leave(); });
    if (coins > kMostSteps) engine::logError(engine::format("rewardCoins{0}", kMostSteps));
    countUp(std::min(coins, kMostSteps), 0.05, 2 * coins);
}

}
