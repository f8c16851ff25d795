/*
 * Fills the announcement popup from one table row and pays out its gift. Init parses the goods
 * once and uses the same list for the shown items and for the payment. A tap on the button hides
 * the popup, saves the row's flag and hands the goods to GiveReward. That adds them, reports them
 * and opens the reward popup, whose callback sends ISLAND_CHECK_NEXT.
 */
#include "game/activities/notices/notification_pop.h"

#include "game/activities/notices/notification_control.h"
#include "game/config/tables/general.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/ui/hud/currency_ui.h"

namespace zr {

namespace {

// Reports the two currencies and passes over other goods. The balance goes out beside the gain, so
// this has to run after the goods were added.
void reportGain(const RewardData& good) {
    constexpr int kGems = 1, kCoins = 2;
    if (good.config->type == kGems)
        BrightmoorHelper::Track(GameWorld::BMgetDiamond,
                                {19, good.count, GameDataManager::GetCoinNumberActual(CoinType::Diamond)});
    if (good.config->type == kCoins)
        BrightmoorHelper::Track(GameWorld::BMgetCoin,
                                {16, good.count, GameDataManager::GetCoinNumberActual(CoinType::CoinType1),
                                 IslandMan::getInstance()->getCurrentIslandID()});
}

}

void NotificationRewardDataView::SetNumberText() {
    RewardDataView::SetNumberText();
    // A text of "10" becomes "X10", while one that already begins with X is left alone.
    if (!numbertext->text().starts_with("X")) numbertext->setText("X" + numbertext->text());
}

void NotificationPop::Init(const NotificationConfigTemplate& row) {
    const std::vector<RewardData> goods = StoreManager::Cast2RewardData(row.reward);
    descriptionText->setText(GetLocalizationStr(row));
    GameUtil::SetDynImage(icon, row.iconDyn, row.iconName, true);
    GenerateRewards(rewardsParent, goods);
    // The key and the goods are captured by value, because the tap comes after Init has returned
    // and its local list is gone.
    const Callback collect = whenOpen([this, key = row.key, goods] {
        Hide();
        // The flag is set before the event below goes out, so a new check that the event starts
        // does not find this announcement unshown.
        NotificationControl::SetNoftificationPop(key, true);
        GiveReward(goods, [] { dispatch<ISLAND_CHECK_NEXT>(); });
    });
    // Removes earlier handlers first, so a second Init does not leave two payments on one tap.
    GameUtil::ClearClick(getBtn);
    GameUtil::AddClickButtonEvent(getBtn, [collect](auto&...) { collect(); });
    BrightmoorHelper::Track(GameWorld::BMEnter, {9});
    Show();
}

std::string NotificationPop::GetLocalizationStr(const NotificationConfigTemplate& row) {
    using enum engine::SystemLanguage;
    // Returns a reference into the row, so no text is copied until it is processed. A language
    // without its own case gets the default Content.
    const auto text = [&]() -> const std::string& {
        switch (zr::SettingReader::ScriptableObject()->Language) {
            case French: return row.Content_French;
            case German: return row.Content_German;
            case Japanese: return row.Content_Japanese;
            case Korean: return row.Content_Korean;
            case Portuguese: return row.Content_Portuguese;
            case Spanish: return row.Content_Spanish;
            case ChineseTraditional: return row.Content_ChineseTraditional;
            default: return row.Content;
        }
    };
    return Extensions::DealString(text());
}

void NotificationPop::GenerateRewards(const ObjectRef& parent, const std::vector<RewardData>& datas) {
    // The template is only a pattern for the clones and must not show up as an item itself.
    rewardTemplete->object()->setActive(false);
    for (const RewardData& good : datas)
        GameUtil::Clone(rewardTemplete->object(), parent, true)->get<NotificationRewardDataView>()->InitData(good);
}

/// It stands at once, but a tap that was meant for the map does not collect.
float NotificationPop::ShowWithAnim() {
    constexpr float kSafeTime = 0.4f;
    // Running tweens have to stop first, or they would go on changing the scale and alpha that are
    // set next.
    engine::killTweensOf(_contentTrans);
    engine::killTweensOf(_canvas);
    _contentTrans->setLocalScale(1);
    _canvas->alpha = 1;
    engine::delay(kSafeTime, this, [this] { completeShow(); });
    return kSafeTime;
}

void NotificationPop::GiveReward(const std::vector<RewardData>& datas, Callback callback) {
    // Being static, this gets no row and reads the key from the table again for the report.
    if (const auto* row = NotificationControl::GetLastConfig())
        BrightmoorHelper::Track(GameWorld::BMAnnouncement, {3, row->key, ""});
    BMUtils::getInstance()->BMGetBoostSource(BMGetBoostSource::Notification);
    RewardsMan::getInstance()->AddRewardsData(datas, "", ResourcesFromType::none);
    for (const RewardData& good : datas) reportGain(good);

    // Without goods there is no reward popup to wait for, so the callback runs at once and the
    // chain does not stall.
    if (datas.empty()) return callback();
    const auto landed = [callback = std::move(callback)] {
        CurrencyUi::getInstance()->SetActiveCurrency({.isUIMove = true, .isCanClick = false});
        callback();
    };
    StoreManager::getInstance()->ShowRewardPopup(datas, StorePageType::package, /*iapKey=*/"", /*ismove2MainUI=*/true,
                                                 landed, /*isquit=*/false, /*tattleStr=*/"", /*DesStr=*/"",
                                                 "Common_GetRewards");
}

}
