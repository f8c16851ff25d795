#include "tests/support/island/test_gifts.h"

#include "game/retention/achievements/achievement_man.h"
#include "game/retention/dailybonus/daily_bonus_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/ui/hud/common_ui.h"

using namespace zr;

namespace {
CommonUI& hud() { return **CommonUI::Instance; }
}

void TestGifts::openFromHud(const ObjectRef& button, const std::string& popup) {
    if (!hud().isBoxOpen) game_.engine().tap(hud().boxBtn);
    game_.advance(0.6);
    game_.engine().tap(button);
    game_.until([&] { return TestGame::isOpen(popup); }, 2);
}

void TestGifts::openCalendar() { openFromHud(hud().dailyBonusBtn, "DailyBonusController"); }
void TestGifts::openAchievements() { openFromHud(hud().achievementBtn, "PopAchievement"); }
void TestGifts::openBag() { openFromHud(hud().backpackBtn, "PopupBackpack"); }
void TestGifts::openEnergy() {
    game_.advance(0.6);
    game_.engine().tap(hud().currencyUi->powerUiCanvas->object());
    game_.until([] { return TestGame::isOpen("PopupPower"); }, 2);
}

void TestGifts::closeWith(const std::string& button) {
    const auto popup = PopupWindow::PopupWindowBase::getTopWindow();
    game_.tap(button);
    game_.until([&] { return !popup; }, 2);
    game_.advance(0.3);
}

int TestGifts::claimDailyBonus() {
    if (!GameMan::getInstance()->canClaimDailyBonusToday() || !hud().dailyBonusBtn->activeSelf()) return 0;
    openCalendar();
    return finishCalendar();
}

int TestGifts::finishCalendar() {
    const auto calendar = engine::findFirst<DailyBonusController>();
    const bool waits = calendar->canClaim;
    if (waits) {
        game_.tap("frame/claim");
        game_.advance(2);
    }
    if (PopupWindow::PopupWindowBase::getTopWindow() == calendar) closeWith("frame/done");
    return waits ? 1 : 0;
}

std::vector<Ref<AchievementItem>> TestGifts::rows() {
    auto rows = engine::findAll<AchievementItem>();
    std::ranges::sort(rows, {}, [](const auto& row) { return row->index; });
    return rows;
}

/// The list sorts itself when it opens, so its first row is the one to claim.
int TestGifts::claimAchievements() {
    int claims = 0;
    while (hud().achievementBtn->activeSelf() && AchievementMan::getInstance()->hasCompletedAchievement()) {
        openAchievements();
        game_.advance(1);  // the first time, a guide comes and takes the tap
        const auto row = rows().front();
        const Achievement& first = *AchievementMan::getInstance()->cfg.achievements.find(row->row<ListItemData>()->id);
        const int stars = first.currentStar;
        game_.engine().tap(row->getBtn);
        game_.advance(2);
        closeWith("frame/Close");
        if (first.currentStar == stars) throw std::runtime_error("the star of the first achievement was not given");
        ++claims;
    }
    return claims;
}

void TestGifts::waitForEnergy(int count) {
    const auto energy = EnergyMan::getInstance();
    while (!energy->isUnlimitedEnergy() && !energy->isEnergyFull() && energy->getEnergy() < count) {
        engine::clock().advance(EnergyMan::powerAddOnceSeconds);
        game_.advance(0.4);
    }
}

void TestGifts::setStar(int id, int stars, int progress) {
    AchievementData::star(id, stars);
    Achievement& achievement = *AchievementMan::getInstance()->cfg.achievements.find(engine::toText(id));
    achievement.currentStar = stars;
    achievement.setProgress(progress);
    achievement.showedToast = true;
}

void TestGifts::setLoginDay(int day) {
    const int today = Util::getDayByTs2(GameUtil::GetTimeStampL());
    storage().consecutiveLoginDays = day;
    storage().lastLoginDay = today;
    storage().setLastClaimDailyBonusDay(today - 1);
    PlayerPrefsEx::SetInt("daily_bonus_boot_secs", 0);
}

void TestGifts::setEnergy(int count) {
    const auto energy = EnergyMan::getInstance();
    energy->changeEnergy(energy->getMaxEnergy());
    energy->decEnergy(energy->getMaxEnergy() - count);
}

void TestGifts::fillBag(const std::function<int(BoostType)>& count) {
    for (const auto& boost : BoostsMan::getInstance()->boostConfigList) {
        storage().setBoostData(boost->id, count(boost->id), false);
        boost->SetUICount(count(boost->id));
    }
}
