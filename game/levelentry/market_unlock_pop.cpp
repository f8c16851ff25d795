#include "game/levelentry/market_unlock_pop.h"

#include "game/config/tables/world_rows.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market_icon.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/util.h"
#include "game/ui/hud/common_ui.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/round_item.h"

namespace zr {

namespace {

void flyBoosts(CommonUI& hud, BoostType boost, int count) {
    const auto config = BoostsMan::getInstance()->getBoostConfig(boost);
    if (!config || count <= 0) return;
    const ObjectRef icon = engine::create("BoostIcon");
    icon->setPosition({500, 500, 500});  // out of sight: its copies fly
    icon->setLocalScale(0.5f);
    icon->add<engine::SpriteRenderer>()->setSortingLayer("GameUI");
    GameUtil::SetDynImage(icon, "UI/uioutput/common2/ui/common/icon", config->image);
    const auto arrived = [icon, count](int number) {
        if (number == count) engine::destroy(icon);
    };
    hud.AddBoostCount(boost, count, /*startPos=*/{}, arrived, icon, /*onlyAni=*/true, /*fromScale=*/1,
                      /*toscale=*/0.6f);
}

}

void MarketUnlockPop::Init(MapMarketConfig* market, const Ref<MapMarketItemView>& icon, bool giveReward) {
    marketItemView = icon;
    // The coins depend on the balance, which the grant has raised by now.
    _rewardDatas = giveReward ? market->GivenReward() : market->GetRewardData();
    if (const MapRewardConfigTemplate* row = market->GetRewardConfig()) {
        if (!row->titleText.empty()) titleText->setText(row->titleText);
        GameUtil::SetDynImage(title, row->imagePath, row->image);
    }
    showKeys(*market);
    showRewards();
    bind(findBtn, [] { dispatch<FIND_LATEST_FRAGMENT>(); });
    bind(closeBtn, [] {});
    bind(greatBtn, [this, giveReward] { giveReward ? giveOutRewards() : openBox(); });
    Show();
}

void MarketUnlockPop::showKeys(const MapMarketConfig& market) {
    const int owned = FragmentMan::getInstance()->getGrandTotalFragmentCount();
    const int needed = FragmentMan::getInstance()->getTotalFragmentCount(Util::toId(market.mapID));
    currentKey->setText(engine::toText(owned));
    totalKey->setText(engine::concat("/", needed));
    findBtn->setActive(owned < needed);
    if (owned < needed) return;
    key->setActive(false);
    if (closeBtn) closeBtn->setActive(false);
    greatBtn->setActive(true);
}

void MarketUnlockPop::showRewards() {
    const bool areFour = _rewardDatas.size() == 4;
    awardWorldpar->setActive(areFour);
    awardpar->setActive(!areFour);
    const auto& places = areFour ? rewardLisUnlockIsland : rewardLis;
    for (size_t i = 0; i < places.size(); ++i) {
        places[i].img->parent()->setActive(i < _rewardDatas.size());
        if (i >= _rewardDatas.size()) continue;
        const auto& [config, count] = _rewardDatas[i];
        const auto [atlas, picture] =
            RewardType(config->type) == RewardType::COIN
                ? GameUtil::GetCoinReward(IslandMan::getInstance()->getCurrentIslandID(), Util::toId(config->id))
                : std::pair(config->imagePath, config->image);
        GameUtil::SetDynImage(places[i].img, atlas, picture);
        places[i].count->setText(config->id == reward_id::kUnlimitedEnergy ? GameUtil::CastTime(count)
                                                                           : engine::toText(count));
    }
}

void MarketUnlockPop::bind(const ObjectRef& button, Callback afterHide) {
    const Callback press = whenOpen([this, afterHide = std::move(afterHide)] {
        Hide();
        afterHide();
    });
    GameUtil::AddClickButtonEvent(button, [press](auto&, auto&) { press(); });
}

void MarketUnlockPop::openBox() {
    if (const auto round = marketItemView->island->GetRound(RoundsMan::getInstance()->getCurrentRoundId()))
        round->PlayunlockFragmrent();
}

void MarketUnlockPop::giveOutRewards() {
    if (_rewardDatas.empty()) return;
    for (const RewardData& reward : _rewardDatas) GiveOutReward(reward);
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), "get_restaurant", _rewardDatas);
}

void MarketUnlockPop::GiveOutReward(const RewardData& reward) {
    const Ref<CommonUI> hud = *CommonUI::Instance;
    if (!hud) return;
    const int count = reward.count;
    switch (RewardType(reward.config->type)) {
        case RewardType::DIAMOND:
            engine::delay(0.3, hud, [hud, count] { hud->AddDiamond(count, engine::Vec3()); });
            break;
        case RewardType::COIN: hud->AddCoin(count); break;
        case RewardType::UNLIMITED_ENERGY: CurrencyUi::getInstance()->AddUnlimitedPower(count); break;
        case RewardType::BOOST: flyBoosts(*hud, BoostType(Util::toId(reward.config->id)), count); break;
        default: break;
    }
}

void MarketUnlockPop::EscapeEvent() {
    if (greatBtn->activeSelf())
        engine::click(greatBtn);
    else
        PopupWindowBase::EscapeEvent();
}

}
