#include "game/activities/activity_man.h"
#include "game/config/tables/general.h"
#include "game/foundation/input/input_manager.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/piggybank/piggy_bank_entrance_controller.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/retention/tasks/task_progress_controller.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/shell/p_base.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/ui/dialogs/reward_popups.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/island/round_item.h"

namespace zr {

namespace {

using Rewards = std::vector<RewardData>;

void add(Rewards& rewards, int id, int count) {
    if (auto config = RewardsMan::getInstance()->getRewardCfg(engine::toText(id))) rewards.push_back({config, count});
}

/// Goods that came from several boxes are shown and flown once.
Rewards merged(const Rewards& rewards) {
    Rewards all;
    for (const RewardData& reward : rewards) {
        const auto same = std::ranges::find(all, reward.config->id, [](auto& one) { return one.config->id; });
        if (same == all.end())
            all.push_back(reward);
        else
            same->count += reward.count;
    }
    return all;
}

void addWaitingBoostTime(Rewards& rewards) {
    constexpr std::pair<BoostType, int> kRewardIds[] = {{BoostType::AUTO_SERVE, 813},
                                                        {BoostType::INSTANT_COOK, 803},
                                                        {BoostType::SUPER_COOK, 801},
                                                        {BoostType::COMBO_DELAY, 814},
                                                        {BoostType::DOUBLE_PROFIT, 802}};
    for (const auto& [boost, id] : kRewardIds)
        if (const auto* time = storage().getUnlimitBoostData(boost); time && time->waiting2time != 0)
            add(rewards, id, int(time->waiting2time));
}

/// What a counter lacks, but for the last level's earnings, which fly from its slot. One that shows too much is put right.
void addUnseenBalance(Rewards& rewards, CoinType type, int id, int earnings) {
    const int due = GameDataManager::GetCoinNumberActual(type) - earnings;
    const int unseen = due - GameDataManager::GetCoinNumber(type);
    if (unseen > 0) add(rewards, id, unseen);
    if (unseen < 0) GameDataManager::SetCoinNumber(due, type);
}

void addUnseenBoosts(Rewards& rewards) {
    for (int id = 1; id < int(BoostType::MAX_NUM); ++id) {
        const auto config = BoostsMan::getInstance()->getBoostConfig(BoostType(id));
        if (!config) continue;
        const int owned = storage().GetBoostDataCount(BoostType(id));
        const int unseen = owned - config->GetUICount();
        if (unseen > 0) add(rewards, id, unseen);
        if (unseen < 0) config->SetUICount(owned);
    }
}

void showRewards(const Rewards& rewards, const NextStep& next, const std::string& iapKey, const std::string& title,
                 const std::string& description) {
    InputManager::SetTouchEnable(true);
    const auto landed = [next] {
        if (const auto bar = *CurrencyUi::Instance) bar->ResetPosX();
        next();
    };
    StoreManager::getInstance()->ShowRewardPopup(rewards, StorePageType::package, iapKey, /*ismove2MainUI=*/true,
                                                 landed, /*isquit=*/true, title, description, "Common_PopupSpecial");
}

std::string globalValue(const std::string& key) {
    const auto* row = GlobalConfigTemplateByte::Tem({key});
    return row ? row->Goobal_num : "";
}

std::string takeText(const std::string& key) {
    std::string text = PlayerPrefsEx::GetString(key);
    PlayerPrefsEx::SetString(key, "");
    return text;
}

std::string changeReasonOf(int activityId) {
    if (activityId == ActivityId::COMMON_COLLECTION) return "collection_reward";
    return activityId == ActivityId::MARATHON ? "marathon_Reward" : "";
}

bool cameFor(std::initializer_list<EnterMainSceneReason> reasons) {
    return std::ranges::count(reasons, GameWorld::getInstance()->enterMainSceneReason) > 0;
}

bool flyEarnings(engine::Vec3 from) {
    const auto hud = *CommonUI::Instance;
    const int coins = CoinMan::getInstance()->getCoinForLastLevel();
    const int gems = DiamondMan::getInstance()->getDiamondForLastLevel();
    if (hud && coins > 0) hud->AddCoin(coins, CoinType::CoinType1, true, from);
    if (hud && gems > 0) hud->AddDiamond(gems, from);
    CoinMan::getInstance()->clearCoinForLastLevel();
    DiamondMan::getInstance()->clearDiamondForLastLevel();
    return coins > 0 || gems > 0;
}

void countFailure(const std::string& levelId) {
    if (auto* map = storage().getMapUpgradeData(engine::toText(Util::convertToMapId(levelId)), true))
        map->AddLevelFialCount(levelId);
}

}

void IslandItem::CheckCompensate() {
    const NextStep next(this);
    Rewards rewards;
    addWaitingBoostTime(rewards);
    addUnseenBalance(rewards, CoinType::Diamond, reward_id::kGems, DiamondMan::getInstance()->getDiamondForLastLevel());
    addUnseenBalance(rewards, CoinType::CoinType1, reward_id::kCoins, CoinMan::getInstance()->getCoinForLastLevel());
    addUnseenBalance(rewards, CoinType::Power, reward_id::kEnergy, 0);
    addUnseenBoosts(rewards);
    if (const int seconds = GameDataManager::GetAddPowerUnlimitedTime(); seconds != 0)
        add(rewards, reward_id::kUnlimitedEnergy, seconds);
    std::ranges::move(std::exchange(GameWorld::getInstance()->waitingForAddRewards, {}), std::back_inserter(rewards));

    if (rewards.empty()) return next();
    showRewards(rewards, next, "sss", "", "");
}

void IslandItem::WelcomeBackReward() {
    storage().checkConsecutiveLoginDay();  // the visit counts from here on
    const NextStep next(this);
    const bool isDue =
        PlayerPrefsEx::GetInt("is7DayBack") == 1 && LevelHelper::isLevelPass(globalValue("WelcomeBack_level"));
    PlayerPrefsEx::SetInt("is7DayBack", 0);
    if (!isDue) return next();

    std::vector<Reward> rewards;
    for (const NewReward& roll : RewardsMan::getInstance()->GetNewReward(globalValue("WelcomeBack_reward")))
        rewards.emplace_back(Util::toId(roll.id), roll.count);
    RewardsMan::getInstance()->AddRewardsData(rewards, "welcome_back", ResourcesFromType::none);

    InputManager::SetTouchEnable(true);
    const auto popup = PopupWindow::PopupWindowFactory::Create<PopupWelcomeBack>();
    if (!popup) return;
    const auto confirmed = [rewards, next, island = Ref(this)] {
        PBase::SetSceneTouchEnable(false);
        engine::delay(0.1, island, [rewards] {
            RewardsMan::getInstance()->addRewardsWithAnimation(rewards, "", ResourcesFromType::none, {.onlyAni = true});
        });
        engine::delay(0.9, island, [next] {
            PBase::SetSceneTouchEnable(true);
            next();
        });
    };
    popup->Init(rewards, confirmed, 0);
}

void IslandItem::CheckActivityEndReward() {
    const NextStep next(this);
    const Rewards rewards =
        merged(RewardsMan::getInstance()->getRewardDataListByStr(PlayerPrefsEx::GetString("activityEndReward")));
    if (rewards.empty()) return next();

    const std::string activity = PlayerPrefsEx::GetString("activityEndId");  // kind and variant: "17_2"
    const std::string title = takeText("activityEndRewardTitle"), description = takeText("activityEndRewardDesc");
    PlayerPrefsEx::SetString("activityEndReward", "");
    PlayerPrefsEx::SetInt("activityEndId", 0);
    BMUtils::getInstance()->activityId = activity;
    const std::string reason = changeReasonOf(Util::toId(activity.substr(0, activity.find('_'))));
    RewardsMan::getInstance()->AddRewardsData(rewards, reason, ResourcesFromType::none);
    showRewards(rewards, next, "", title, description);
}

// The next four steps start what the level brought, all at the same time, and the last one waits until it has landed.

void IslandItem::CheakSettlement() {
    using enum EnterMainSceneReason;
    constexpr float kNextSlotDelay = 1.5f, kSettlementTime = 2;
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    if (*PBase::s_lastGameNumber != PageNumber::P001 || !cameFor({success, fail, upgrade, cheat})) {
        if (flyEarnings({})) showTime_ = kSettlementTime;  // a quit level earns nothing, but the tries before may have
        return next();
    }
    showTime_ = kSettlementTime;

    const auto level = GameWorld::getInstance()->LastEnterLevel();
    const auto slot = level ? GetLevelByName(engine::toText(level->displayId)) : nullptr;
    flyEarnings(slot ? slot->object()->position() : engine::Vec3());
    if (level && cameFor({fail, upgrade})) countFailure(level->levelId);

    const auto round = GetRound(RoundsMan::getInstance()->getCurrentRoundId());
    if (!slot || !round) return next();
    if (level->levelId != FragmentMan::getInstance()->getCollectingLevel()) {
        if (const auto following = round->GetNext(slot)) following->TryUnlock(kNextSlotDelay);
    } else if (LevelHelper::isFragmentCollectingLevel(*level)) {
        showTime_ = std::max(showTime_, round->PlayUnlockNewLevel(slot) + 0.5);
    }
    next();
}

void IslandItem::CheckPiggyBankAnim() {
    const NextStep next(this);
    const auto bank = PiggyBankMan::getInstance();
    const auto hud = *CommonUI::Instance;
    const bool hasGrown = cameFor({EnterMainSceneReason::success, EnterMainSceneReason::fail}) &&
                          bank->isProgressing() && bank->gemsGotThisLevel > 0;
    if (!hasGrown || !hud || !hud->piggyControl) return next();
    hud->piggyControl->updateGemsAnimated();
    bank->resetGemsGotInLevel();
    showTime_ = std::max(showTime_, 1.0);
    next();
}

void IslandItem::CheckCollectionAnim() {
    const NextStep next(this);
    for (const auto& activity : ActivityMan::getInstance()->getOpenActivitys())
        if (activity->playAnimation()) showTime_ = std::max(showTime_, 1.5);
    next();
}

void IslandItem::CheckDailyTaskPop() {
    const NextStep next(this);
    const auto hud = *CommonUI::Instance;
    const ObjectRef bubble =
        hud ? GameUtil::InstantiateDump(TaskProgressController::kTemplate, hud->dailyTaskBtn->find("rootNode"))
            : nullptr;  // it stays: the market shows its upgrades in it
    if (bubble && bubble->get<TaskProgressController>()->showAllTask())
        showTime_ = std::max(showTime_, TaskProgressController::showDuration);
    if (showTime_ == 0) return next();
    next.after(std::exchange(showTime_, 0));
}

}
