#include "tests/support/test_player.h"

#include "game/activities/activity_man.h"
#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/activities/collection/common_collection_activity.h"
#include "game/activities/notices/notice_controller.h"
#include "game/config/config.h"
#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/levelentry/market_icon.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/retention/energy/popup_power.h"
#include "game/state/economy/energy_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/worldmap/island/round_item.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_gifts.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"

using namespace zr;
using PopupWindow::PopupWindowBase;

namespace {

constexpr engine::Seconds kGlance = 0.25;
constexpr engine::Seconds kCalm = 3;  // after which nothing more is going to pop up
constexpr engine::Seconds kLongestWait = 12;
constexpr int kMostActsForALevel = 2000;
constexpr int64_t kNight = 24 * 3'600'000;
/// What follows a tap or another popup, or leads on.
constexpr std::string_view kNotByThemselves[] = {
    "StoreCongratulationGet", "CongratulationGet",          "PopupGetPower",           "MarathonChoiceController",
    "MarketUIView",           "MarketItemUpgradeViewPopup", "PiggyBankInfoController", "LevelBeginController"};
constexpr std::string_view kOffers[] = {"NewOfferController", "NoAdsMainUIController", "PiggyBankMainUIController"};

bool isOneOf(const auto& names, std::string_view popup) { return std::ranges::count(names, popup) > 0; }

RoundsMan& rounds() { return *RoundsMan::getInstance(); }
std::string currentMap() { return rounds().getCurrentRoundConfig()->mapId; }
int homeIsland() { return Util::toId(ConfigMan::getInstance()->mapIslandMap.get(currentMap())); }
bool isBoxOpen() { return RoundItem::isBoxOpened(TestPlayer::round()); }

/// In a level, also in one that rests, a hand without the dark layer is only advice.
bool isGuided() {
    const bool isInLevel = TestLevel::isPlaying() || TestGame::isOpen("PopupPause");
    return TestGuide::isDark() || (TestGuide::find() && !isInLevel);
}

std::string lastLogLines(TestGame& game) {
    const auto& log = game.engine().log();
    std::string lines;
    for (size_t i = log.size() - std::min<size_t>(log.size(), 12); i < log.size(); ++i) lines += "\n" + log[i].text;
    return lines;
}

/// The item that the market recommends, when the coins are there.
const MapMarketItemData* affordableUpgrade() {
    MapMarketConfig* market = MapmarketController::getInstance()->IslandMarket.GetConfig(currentMap());
    const MapMarketItemData* item = market && market->IsUnlock() ? market->GetRecommendItem() : nullptr;
    const auto price = item ? nextLevelPrice(*item) : std::nullopt;
    return price && price->affordable && price->diamonds == 0 ? item : nullptr;
}

}

int TestPlayer::Arrival::offers() const {
    return int(std::ranges::count_if(popups, [](const auto& popup) { return isOneOf(kOffers, popup); }));
}

int TestPlayer::round() { return rounds().getCurrentRoundId(); }

int TestPlayer::nextSlot() {
    const auto islands = IslandMan::getInstance();
    const auto next = islands->getRecommendedResult(*islands->getMapInfo(currentMap()), {.ignoreOptionalLevel = true});
    const bool isBoxNext = !next.level || rounds().hasEnoughFragments();
    return isBoxNext ? rounds().getCurrentRoundConfig()->totalLevelCount + 1 : next.level->displayId;
}

bool TestPlayer::isAtTheEnd() {
    return isBoxOpen() && Util::toId(rounds().getNextRoundConfig()->mapId) >= Config::maxMapIndex;
}

void TestPlayer::playUntil(const std::function<bool()>& condition) {
    for (int acts = 0, played = -1; !condition() && !testing::Test::HasFailure(); ++acts) {
        if (std::exchange(played, diary.wins + diary.losses) != played) acts = 0;
        const auto top = PopupWindowBase::getTopWindow();
        if (waited_ > kLongestWait || acts > kMostActsForALevel)
            FAIL() << (acts > kMostActsForALevel ? "going in circles" : "stuck") << " on " << TestGame::page() << " "
                   << (top ? top->Name() : "") << (TestGame::isIdle() ? "" : ", touch is off") << ", before slot "
                   << nextSlot() << lastLogLines(game_);
        act();
    }
}

void TestPlayer::act() {
    TestAdverts::supply();  // also after a restart
    const auto top = PopupWindowBase::getTopWindow();
    const engine::Seconds waited = std::exchange(waited_, 0), quiet = std::exchange(quiet_, 0);
    if (TestGame::isIdle()) {
        noteAdverts();
        if (isGuided()) {
            if (followHand()) return;
        } else if (top) {
            if (TestGame::isOpen(top->Name()) && quiet >= 2 * kGlance) return answer(top->Name());
            if (TestGame::isOpen(top->Name())) quiet_ = quiet + kGlance;
        } else if (TestGame::page() != "Main") {
            if (TestLevel::isPlaying()) return cook();
        } else {
            if (quiet >= kCalm) return roamMap();
            quiet_ = quiet + kGlance;
        }
    }
    if (quiet_ == 0) waited_ = waited + kGlance;
    game_.advance(kGlance);
}

bool TestPlayer::followHand() {
    game_.advance(0.6);  // reads the tip
    if (!isGuided() || !TestGame::isIdle()) return false;
    if (beforeHand && !beforeHand()) return true;
    TestGuide::follow(game_);
    ++diary.handsFollowed;
    return true;
}

void TestPlayer::answer(const std::string& popup) {
    const bool isFirstLook = answered_.insert(PopupWindowBase::getTopWindow()->id()).second;
    if (isFirstLook && popup == "PiggyBankMainUIController") ++diary.claims["looks into the piggy bank"];
    if (isFirstLook) notePopup(popup);
    if (isFirstLook) noteCollection(popup);
    if (isFirstLook) noteStreaks(popup);
    if (answerForStreaks(popup)) return game_.advance(0.5);
    if (popup == "LevelBeginController") {
        game_.advance(1);  // Start takes no tap at first
        if (isGuided() || !TestGame::isIdle() || !TestGame::isOpen(popup)) return;
        if (PopupWindowBase::getTopWindow()->Name() != popup) return;  // another one has come meanwhile
        if (hasErrand())
            game_.back();
        else
            game_.tap("frame/start");
    } else if (popup == "PopupBillWin" || popup == "PopupBillWinActivity" || popup == "PopupLevelLost") {
        leaveLevel(popup != "PopupLevelLost");
    } else if (popup == "DailyBonusController") {
        diary.claims["login bonus"] += TestGifts(game_).finishCalendar();
    } else if (popup == "PopupGetPower") {
        ++diary.claims[std::exchange(watchesForEnergy_, false) ? "energy" : "videos"];
        game_.tap("frame/continue");
    } else if (isFirstLook && (popup == "PopupDiamond" || popup == "RewardVideoController")) {
        game_.tap("frame/watch");
    } else if (isFirstLook && popup == "PopupPower" && engine::findFirst<PopupPower>()->AdButton->isActive()) {
        game_.engine().tap(engine::findFirst<PopupPower>()->AdButton);
        watchesForEnergy_ = true;
    } else if (popup == "StoreCongratulationGet") {
        game_.tap("confirm");
    } else if (popup == "CongratulationGet") {
        game_.tap("frame/confirm");
    } else {
        game_.back();
    }
    game_.advance(0.5);
}

void TestPlayer::noteAdverts() {
    const int today = storage().adSettingWatchCount;
    diary.arrivals.back().adverts += std::max(0, today - std::exchange(advertsToday_, today));
}

void TestPlayer::notePopup(const std::string& popup) {
    if (isArriving_ && TestGame::page() == "Main" && !isOneOf(kNotByThemselves, popup))
        diary.arrivals.back().popups.push_back(popup);
}

void TestPlayer::noteCollection(const std::string& popup) {
    if (popup == "NotificationPop") ++diary.claims["announcements"];
    if (popup == "BeginnerActivityNoticeController") ++diary.claims["event previews"];
    if (popup == "PopupFacebookConnect") ++diary.claims["offers to sign in"];
    const auto received = engine::as<StoreCongratulationGet>(PopupWindowBase::getTopWindow());
    if (!received || !TestGame::isOpen("CommonCollectionMainController")) return;
    const auto collection = CommonCollectionActivity::find();
    ++diary.claims[engine::concat(collection->isBeginnerActivity() ? "beginner" : "collection", " gift ",
                                  collection->getData().curClaimedReward() + 1)];
}

void TestPlayer::noteStreaks(const std::string& popup) {
    if (popup == "BoostsWinLimitedTimeProps")
        ++diary.claims[engine::concat("levels with the boosts of streak stage ", BoostsWinActivity::find()->stage)];
    if (popup == "MarathonChoiceController") ++diary.claims["marathon choices"];
    if (popup == "MarathonExitConfirmController" && TestGame::page() == "Main") ++diary.claims["marathon runs lost"];
    const auto received = engine::as<StoreCongratulationGet>(PopupWindowBase::getTopWindow());
    if (received && received->_title->text() == GameUtil::GetLocalText("UI_marathon_main01"))
        ++diary.claims["marathon boxes"];
}

/// The questions that the back key does not answer. Runs for the marathon's last box until that has failed twice.
bool TestPlayer::answerForStreaks(const std::string& popup) {
    if (popup == "MarathonChoiceController")
        game_.tap(diary.claims["marathon runs lost"] < 2 ? "frame/play" : "frame/end");
    else if (popup == "NoticeController")
        game_.engine().tap(engine::findFirst<NoticeController>()->ndNo);  // "End": takes the box
    else if (popup == "MarathonExitConfirmController" || popup == "BoostsWinExitConfirmController")
        game_.tap(TestGame::page() == "Main" ? "frame/close" : "frame/exit");
    else
        return false;
    return true;
}

void TestPlayer::cook() {
    TestLevel(game_).cookUntil([] { return TestGuide::isDark() || PopupWindowBase::getTopWindow(); }, pace_);
    game_.step();
}

void TestPlayer::leaveLevel(bool won) {
    const std::string level = TestLevel::fsm().getLevelConfig()->levelId;
    game_.advance(3);  // the bill is counted up
    if (isGuided()) return;
    ++(won ? diary.wins : diary.losses);
    if (!won) ++diary.lossesOf[level];
    ++levelsThisVisit_;
    game_.tap(won ? "frame/buttons/leave/continue" : "frame/close");
    game_.until([] { return TestGame::page() == "Main"; }, 15);
    isArriving_ = true;
    diary.arrivals.push_back({.visit = diary.arrivals.back().visit, .level = level});
}

bool TestPlayer::hasErrand() const {
    return TestGame::page() == "Main" &&
           (affordableUpgrade() || claimedAfter_ != diary.wins + diary.losses || levelsThisVisit_ >= levelsAVisit_ ||
            EnergyMan::getInstance()->isOutOfEnergy() || rounds().hasEnoughFragments());
}

void TestPlayer::roamMap() {
    isArriving_ = false;
    if (onMap) onMap();
    quiet_ = kCalm - 1;
    if (const IslandItem& island = TestIsland::island(); island.currentIndex != homeIsland()) {
        const ObjectRef arrow = island.currentIndex < homeIsland() ? island.nextIsland : island.previouIsland;
        TestIsland::page().Move2Target(arrow->position(), 0);
        game_.advance(0.1);
        game_.engine().tap(arrow);
        return game_.advance(1);
    }
    if (std::exchange(claimedAfter_, diary.wins + diary.losses) != claimedAfter_) return claimRewards();
    if (const MapMarketItemData* item = affordableUpgrade()) {
        TestMarket market(game_, currentMap());
        market.enter();
        game_.advance(3);  // new crates open
        market.buy(item->name);
        ++diary.upgrades;
    } else if (!EnergyMan::getInstance()->isEnergyFull() && !EnergyMan::getInstance()->isUnlimitedEnergy() &&
               !std::exchange(askedForEnergy_, true)) {
        TestGifts(game_).openEnergy();
    } else if (levelsThisVisit_ >= levelsAVisit_ || EnergyMan::getInstance()->isOutOfEnergy()) {
        sleep();
    } else {
        const ObjectRef slot = TestIsland::slot(nextSlot()).object();
        TestIsland::page().Move2Target(slot->position(), 0);
        game_.advance(0.1);
        game_.engine().tap(slot);
        game_.advance(0.5);
    }
}

void TestPlayer::claimRewards() {
    std::erase_if(eventEnds_, [&](const auto& event) {
        const bool isReported = PlayerPrefsEx::GetInt(engine::concat("actEnd", event.first)) >= event.second;
        if (isReported) ++diary.claims[engine::concat("ends of event kind ", event.first)];
        return isReported;
    });
    TestGifts gifts(game_);
    diary.claims["login bonus"] += gifts.claimDailyBonus();
    diary.claims["achievements"] += gifts.claimAchievements();
    TestDailies dailies(game_);
    diary.claims["wheel"] += dailies.spinFreeWheel();
    const auto [tasks, chest] = dailies.claimTasks();
    diary.claims["tasks"] += tasks;
    diary.claims["task chests"] += chest;
}

void TestPlayer::sleep() {
    for (const auto& [kind, event] : ActivityMan::getInstance()->activitiesMap)
        if (event->getLeftTime() > 0 && storage().getActivityData(event->getStorageKey()))
            eventEnds_[kind] = GameUtil::GetTimeStampL() + event->getLeftTime();
    const int visits = diary.arrivals.back().visit;
    engine::clock().utcMilliseconds += kNight * levelsAVisit_ / kLevelsADay;  // the start asks the time server at once
    game_.restart();
    diary.days = 1 + visits * levelsAVisit_ / kLevelsADay;
    diary.arrivals.push_back({.visit = visits + 1});
    levelsThisVisit_ = 0;
    isArriving_ = true;
    askedForEnergy_ = false;
    answered_.clear();
    claimedAfter_ = -1;
    quiet_ = 0;
}
