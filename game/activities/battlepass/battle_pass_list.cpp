/*
 * Builds the reward list of the pass and answers taps on its cells. `InitAllListItem` turns the
 * stage rows into `BattlePassItemData`, kept in the shared `BattlePassData` under the row key,
 * while the scroll list holds only those keys. As a row scrolls into use, `Refresh` looks its data
 * up and `ItemShow` draws both cells and binds their clicks. The shared rows outlive the adaptor,
 * so they have to be cleared before the list is filled again.
 */
#include "game/activities/battlepass/battle_pass_list.h"

#include "game/activities/activity_man.h"
#include "game/activities/battlepass/battle_pass_activity.h"
#include "game/activities/battlepass/battle_pass_benefit_controller.h"
#include "game/config/tables/activities.h"
#include "game/config/tables/reward_rows.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/state/economy/rewards_man.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

using GameUtil::GetLocalText;
using enum AwardItemsState;

namespace {

constexpr int kLocalId = 4;  // the variant whose stages the list shows

// Carries just the key; `BattlePassItem::Refresh` fetches the rest from `BattlePassData`.
struct StageEntry : ScrollItemDataBase {
    std::string id;
};

std::shared_ptr<BattlePassActivity> findPass() {
    return ActivityMan::getInstance()->getActivity<BattlePassActivity>(ActivityId::BATTLE_PASS);
}

// An id without a row in the table gives an empty image name, not an error.
std::string imageOf(const std::string& rewardId) {
    const auto* row = RewardMapConfigTemplateByte::Tem({rewardId});
    return row ? row->image : "";
}

// Claimable is asked first, so the claimed flag matters only for a reward that cannot be claimed
// now. What is neither becomes `NotGet`, whether the stage or the pass is lacking.
AwardItemsState stateOf(const BattlePassActivity& pass, int level, bool isPass) {
    if (pass.canClaimReward(level, isPass, pass.stage)) return Getting;
    return pass.getRewardClaimed(level, isPass) ? GotAll : NotGet;
}

BattlePassItemData describe(const BattlePassActivity& pass, const BattlePassActivity::StageRow& row) {
    BattlePassItemData item;
    item.id = row.key;
    item.level = row.level;
    item.freeRewardClickTip = row.freeRewardTips;
    item.passRewardClickTip = row.passRewardTips;
    const auto free = RewardsMan::getInstance()->getRewardByStr(row.freeReward);
    const auto paid = RewardsMan::getInstance()->getRewardByStr(row.passReward);
    // A stage needs both rewards. If one is missing, the counts stay 0, which makes `ItemShow`
    // hide both pictures, and the states keep their defaults: `NotGet` for the free cell, `Lock`
    // for the pass cell. The tips then remain raw text keys.
    if (!free || !paid) return item;

    item.freeRewardKey = engine::toText(free->id);
    item.freeRewardImg = imageOf(item.freeRewardKey);
    item.freeRewardNum = free->count;
    item.freeRewardClickTip = GetLocalText(row.freeRewardTips);
    item.freeRewardState = stateOf(pass, row.level, false);
    item.passRewardKey = engine::toText(paid->id);
    item.passRewardImg = imageOf(item.passRewardKey);
    item.passRewardNum = paid->count;
    item.passRewardClickTip = GetLocalText(row.passRewardTips);
    // The row with key "1" advertises the pass in its pass cell, so that cell gets `PassStart`
    // whatever was reached or claimed. Its free cell follows the usual states.
    item.passRewardState = row.key == "1" ? PassStart : stateOf(pass, row.level, true);
    return item;
}

/// The text key that says what an unclaimed reward still needs; null when it needs nothing.
const char* findHint(const BattlePassActivity& pass, bool bPass, int level) {
    // At stage 3 without the pass, the pass cell of level 2 gives tips1 and that of level 5 gives
    // tips2. A free cell of level 5 gives the upgrade hint, and one of level 2 gives null.
    const bool reached = pass.stage >= level;
    if (bPass && !pass.haveBattlePass())
        return reached ? "UI_battle_pass_clickreward_unattainedpass_tips1"
                       : "UI_battle_pass_clickreward_unattainedpass_tips2";
    return reached ? nullptr : "UI_battle_pass_clickreward_upgrade_tips";
}

}

BattlePassData& BattlePassData::instance() {
    static engine::Static<BattlePassData> shared;
    return *shared;
}

void BattlePassData::AddItemData(const std::string& id, BattlePassItemData data) {
    // Thrown for a key left over from an earlier filling too, which is why the popups clear the
    // rows when they are destroyed.
    if (itemDataList.contains(id)) throw std::logic_error("the reward list has a row " + id + " already");
    itemDataList.set(id, std::move(data));
}

// Without a running pass the list ends up empty. The old entries are dropped first, but the shared
// rows are not, so a second filling needs them cleared beforehand.
void BattlePassAdaptor::InitAllListItem() {
    mDataArray.clear();
    const auto pass = findPass();
    if (!pass) return;
    for (const auto& [key, row] : GameUtil::Dic(BattlepassRewardConfigTemplateByte::Dic())) {
        // Rows of other variants and rows at level 0 or below are left out.
        if (row->localId != kLocalId || row->level <= 0) continue;
        const auto entry = std::make_shared<StageEntry>();
        entry->id = row->key;
        mDataArray.push_back(entry);
        BattlePassData::instance().AddItemData(row->key, describe(*pass, *row));
    }
}

// A row

void BattlePassItem::fields(engine::Fields& f) {
    ScrollListItem::fields(f);
    ENGINE_EACH(ENGINE_FIELD, f, passItem, passItemLight, passItemImg, passItemNum, passItemMask, passItemLock,
                passItemGetBtn, passItemGot, freeItem, freeItemLight, freeItemImg, freeItemNum, freeItemMask,
                freeItemLock, freeItemGetBtn, freeItemGot, level)
}

void BattlePassItem::Refresh() {
    // A key whose data has been cleared leaves the row as it was drawn last.
    if (const auto* item = BattlePassData::instance().itemDataList.find(row<StageEntry>()->id)) ItemShow(*item);
}

void BattlePassItem::ItemShow(const BattlePassItemData& curData) {
    ShowState(true, curData.passRewardState);
    ShowState(false, curData.freeRewardState);
    // Both counts must be positive, so a row shows two rewards or none. With 5 on the pass side
    // and 0 on the free side, both pictures and both labels are hidden.
    const bool hasRewards = curData.passRewardNum > 0 && curData.freeRewardNum > 0;
    const auto showReward = [&](const auto& image, const auto& label, const std::string& sprite, int count) {
        image->object()->setActive(hasRewards);
        label->object()->setActive(hasRewards);
        if (!hasRewards) return;
        image->spriteName(sprite);
        label->setText(engine::concat("x", count));
    };
    showReward(passItemImg, passItemNum, curData.passRewardImg, curData.passRewardNum);
    showReward(freeItemImg, freeItemNum, curData.freeRewardImg, curData.freeRewardNum);
    level->setText(engine::toText(curData.level));
    for (const bool bPass : {true, false}) {
        const ObjectRef& cell = bPass ? passItem : freeItem;
        GameUtil::ClearClick(cell);  // the row showed another stage before
        // The click keeps its own copy of the data, so it stays valid after the shared rows are
        // cleared. Its states are those of the last draw; a changed state takes effect with the
        // next `ItemShow`.
        GameUtil::AddClickEvent(cell, [this, bPass, curData](auto&...) { onClick(bPass, curData); });
    }
}

// Sets all five marks on every call, on or off, so nothing depends on what the recycled row showed
// before. `NotGet` turns every one of them off.
void BattlePassItem::ShowState(bool bPass, AwardItemsState state) {
    if (state == PassStart) state = NotGet;  // a recycled row must not keep the marks of another stage
    (bPass ? passItemLight : freeItemLight)->setActive(state == Getting);
    (bPass ? passItemGetBtn : freeItemGetBtn)->setActive(state == Getting);
    (bPass ? passItemLock : freeItemLock)->setActive(state == Lock);
    (bPass ? passItemGot : freeItemGot)->setActive(state == GotAll);
    (bPass ? passItemMask : freeItemMask)->setActive(state == GotAll);
}

void BattlePassItem::onClick(bool bPass, const BattlePassItemData& item) {
    const auto pass = findPass();
    if (!pass) return;
    const auto tell = [&](const char* key) {
        const std::string& reward = bPass ? item.passRewardClickTip : item.freeRewardClickTip;
        showTxtTips(engine::replaceAll(GetLocalText(key), "{1}", reward),
                    (bPass ? passItem : freeItem)->find("tipPos")->position());
    };
    switch (bPass ? item.passRewardState : item.freeRewardState) {
        case NotGet:
            // The state comes from the copy made at drawing time, the hint from the pass as it is
            // now. If nothing is lacking any more, the hint is null and no tip appears.
            if (const char* hint = findHint(*pass, bPass, item.level)) tell(hint);
            return;
        case Getting: return;
        case GotAll: return tell("UI_battle_pass_clickreward_got_tips");
        case PassStart:
            if (pass->haveBattlePass()) return tell("UI_battle_pass_clickbenifit_tips");
            // Without the pass, the advertising cell acts like a locked one and opens the benefit
            // popup.
            [[fallthrough]];
        case Lock: return BattlePassBenefitController::open(pass);
    }
}

// The tip hangs under "PopupUI", not under the row, so scrolling does not carry it along. Each
// call makes a new one, which removes itself.
void BattlePassItem::showTxtTips(const std::string& text, engine::Vec3 pos) {
    const ObjectRef tip =
        GameUtil::InstantiateDump("Prefabs/PopupWindows/BattlePass/BattlePassItemTip.prefab", engine::find("PopupUI"));
    if (!tip) return;
    tip->setPosition(pos);
    tip->get<BattlePassItemTip>()->Show(text);
}

void BattlePassItemTip::Show(const std::string& text) {
    using PopupWindow::PopupWindowBase;
    label->setText(text);
    // One above the highest popup order in use, for example 41 over a popup at 40, so the popup
    // does not cover the tip.
    Extensions::SetUISorting(object(), *PopupWindowBase::curMaxSortingOrder + 1, PopupWindowBase::sortingName);
    engine::delay(1, this, [this] { engine::destroy(object()); });
}

}
