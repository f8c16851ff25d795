/*
 * Draws a set of prizes, keeps it until a spin uses it up, then picks one prize by weight and
 * grants it. A spin takes the set from GenerateRewards, a slot from GetRandomByWeight, counts the
 * play for the day and passes the prize to GiveReward, which marks the set as used. Collecting the
 * payment is left to the caller: spin only records its kind.
 */
#include "game/retention/wheel/lucky_wheel.h"

#include <numeric>

#include "game/config/tables/general.h"
#include "game/config/tables/shop.h"
#include "game/foundation/util/game_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr::LuckyWheel {

namespace {
constexpr int kGemsFromWheel = 18, kCoinsFromWheel = 13;  // for analytics
const std::string kPrizesKey = "Turntable_DicSave", kUsedUpKey = "Turntable_Dic_Use_Save";

struct RewardStruct {
    int id = 0, count = 0;
    float zoom = 0;
    FIELDS(id, count, zoom)
};
using SavedPrizes = DictionaryEx<int, RewardStruct>;

std::string setting(const std::string& key) {
    const auto* row = GlobalConfigTemplateByte::Tem({key});
    return row ? row->Goobal_num : "";
}

// Rows of the table beyond the last slot are ignored.
int kindCount() { return std::min(int(TurnTableConfigTemplateByte::Lis().size()), kSlots); }
const TurnTableConfigTemplate& rowOf(int kind) { return *TurnTableConfigTemplateByte::Lis().at(kind); }

// Rolls the kinds in random order and erases each one picked, so none comes twice. A kind whose
// roll is empty is left out, which makes the set too short for a spin.
SavedPrizes drawPrizes() {
    std::vector<int> kinds(kindCount());
    std::iota(kinds.begin(), kinds.end(), 0);
    SavedPrizes prizes;
    while (!kinds.empty()) {
        const auto next = kinds.begin() + Util::randomNextInt(int(kinds.size()));
        const auto rolled = RewardsMan::getInstance()->GetNewReward(rowOf(*next).reward);
        if (!rolled.empty()) prizes.set(*next, {Util::toId(rolled[0].id), rolled[0].count, rowOf(*next).zoom});
        kinds.erase(next);
    }
    return prizes;
}

Prizes asRewards(const SavedPrizes& saved) {
    Prizes prizes;
    for (const auto& [kind, prize] : saved) {
        Reward reward(prize.id, prize.count);
        reward.iconScale = prize.zoom;
        // Drops what the present table or reward config no longer knows, so a saved set can come
        // back smaller than it was stored.
        if (kind >= 0 && kind < kindCount() && reward.getRewardCfg()) prizes.set(kind, reward);
    }
    return prizes;
}

// The first spin of the day has its own weights, whatever the player has paid. After that, levels
// 1 and 2 share a column and the default covers the levels above.
int TurnTableConfigTemplate::*weightColumn(bool isFirstToday) {
    if (isFirstToday) return &TurnTableConfigTemplate::first_weight;
    switch (StoreManager::getInstance()->storeSavedData.GetCurrentIapLevel()) {
        case 0: return &TurnTableConfigTemplate::free_weight;
        case 1:
        case 2: return &TurnTableConfigTemplate::smallpay_weight;
        default: return &TurnTableConfigTemplate::largepay_weight;
    }
}

void GiveReward(Reward prize) {
    // From here on GenerateRewards draws a new set instead of returning the one that held this
    // prize.
    PlayerPrefsEx::SetBool(kUsedUpKey, true);
    BMUtils::getInstance()->BMGetBoostSource(BMGetBoostSource::TurntableGet);
    const std::vector<RewardData> goods{{prize.getRewardCfg(), prize.count}};
    RewardsMan::getInstance()->AddRewardsData(goods, "", ResourcesFromType::none);

    const auto type = RewardType(prize.getRewardCfg()->type);
    if (type == RewardType::DIAMOND)
        BrightmoorHelper::Track(GameWorld::BMgetDiamond,
                                {kGemsFromWheel, prize.count, GameDataManager::GetCoinNumberActual(CoinType::Diamond)});
    if (type == RewardType::COIN)
        BrightmoorHelper::Track(GameWorld::BMgetCoin, {kCoinsFromWheel, prize.count,
                                                       GameDataManager::GetCoinNumberActual(CoinType::CoinType1),
                                                       IslandMan::getInstance()->getCurrentIslandID()});
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->newestLevel.get(), "get_wheel", goods);
}
}

bool hasCoinSpin(const TurnTableSaveData& today) {
    return today.coinToPlayInOneDay < Util::toId(setting("TurnTable_num"));
}

int coinPrice(const TurnTableSaveData& today) {
    const auto prices = engine::split(setting("TurnTable_consume"), ",");
    // The count of coin spins already made is the index of the next price: after one spin, the
    // second price applies.
    const int index = Util::getValidIndexForArray(prices, today.coinToPlayInOneDay);
    return index < 0 ? 0 : Util::toId(prices[index]);
}

Prizes GenerateRewards() {
    if (!PlayerPrefsEx::GetBool(kUsedUpKey, true)) {
        Prizes kept = asRewards(PlayerPrefsEx::GetJson<SavedPrizes>(kPrizesKey));
        if (kept.size() == kSlots) return kept;  // a damaged set would never be used up
    }
    // The new set is stored before the flag is cleared. The other way round, an interruption
    // between the two could bring back the old, used set.
    const SavedPrizes drawn = drawPrizes();
    PlayerPrefsEx::SetJson(kPrizesKey, drawn);
    PlayerPrefsEx::SetBool(kUsedUpKey, false);
    return asRewards(drawn);
}

Draw GetRandomByWeight(const Prizes& prizes, bool isFirstToday) {
    const auto column = weightColumn(isFirstToday);
    Draw draw;
    int total = 0;
    // Weights of 5, 0 and 15 give the sums 5, 5 and 20. A number from 1 to 5 finds slot 0 and one
    // from 6 to 20 finds slot 2; the slot without weight is never hit, as its sum equals the one
    // before.
    for (const auto& [kind, prize] : prizes) draw.sums.push_back(total += rowOf(kind).*column);
    if (total <= 0) return draw;
    draw.number = 1 + Util::randomNextInt(total);
    draw.slot = int(std::ranges::lower_bound(draw.sums, draw.number) - draw.sums.begin());
    return draw;
}

std::optional<Spin> spin(Payment payment) {
    const Prizes prizes = GenerateRewards();
    // Leaves before anything is counted or granted.
    if (prizes.size() != kSlots) return std::nullopt;
    TurnTableSaveData today = StorageMan::getInstance()->getTurnTableData();
    // Needs the total from before this spin is added, where 0 means the first of the day.
    const Draw draw = GetRandomByWeight(prizes, today.totalPlaycoutInOneDay == 0);

    today.lastPlayTime = GameUtil::GetLocalSystemTimeNow();
    // A video spin raises neither the coin count nor the free flag, just the total.
    if (payment == Payment::Coins) ++today.coinToPlayInOneDay;
    if (payment == Payment::Free) today.isFreeUse = true;
    ++today.totalPlaycoutInOneDay;
    StorageMan::getInstance()->setTurnTableData(today);

    // The slot is a position in the set, not a row of the table, so it is counted from the front
    // in the same order as the sums.
    const Reward& prize = std::next(prizes.begin(), draw.slot)->value;
    GiveReward(prize);
    return Spin{draw, prize};
}

}
