/*
 * Fills the save record with known values, reads it back from the preference store and compares
 * the two. State lives in two places: the live record behind storage(), and the stored values
 * behind stored(), which outlast it. playABit goes through the setters, while reread loads a
 * second record from the store alone, so a change shows there only once it has been written. Later
 * tests set the clock by hand to cross day borders, and the last ones check progress, day and
 * random arithmetic without the fixture.
 */
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "game/state/economy/coin_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guider_step.h"
#include "tests/support/test_engine.h"

namespace {
using namespace zr;

constexpr int64_t kDay = 86400;
engine::Preferences& stored() { return engine::preferences(); }

/// What the next page start finds.
StorageData reread() {
    // A separate record and not storage(), so changes that live only in memory do not show up.
    // Loading can also write: it rewrites guider steps that it finds in the old form.
    StorageData fresh;
    fresh.initFromJson();
    return fresh;
}

class StorageManTest : public testing::Test {
protected:
    // Runs after the member game has been built, so the engine and its preferences exist before
    // the record is loaded.
    StorageManTest() { storage().initFromJson(); }
    static void setNow(int64_t utcSeconds) { engine::clock().utcMilliseconds = utcSeconds * 1000; }
    TestEngine game;
};

void playABit() {
    StorageData& save = storage();
    // An id is the map, two digits for the slot and one for the star: 5011 is the first star of
    // slot 1 on map 5. Passing it and failing 5021 leaves the progress [1,0], a slot with one star
    // and an open one with none.
    save.setLevelResultForMapUpgradeData("5", 5011, true);
    save.setLevelResultForMapUpgradeData("5", 5021, false);
    save.updateMapUnlockOrderForUpgradeData("1");
    save.setMaxUnlockRoundId(2);
    save.setToClaimRoundId("3");
    save.setReunlockLevel({"1013", "1023"}, 12.5);
    save.setBoostData(BoostType::AUTO_SERVE, 4, false);
    save.setFteDataValue("first \"step\"", true);
    StorageMan::getInstance()->addGuiderStep(GuiderStep::UPGRADE_FOOD);
    StorageMan::getInstance()->addGuiderStep(GuiderStep::PUDDING_BOOST);
    save.saveGuiderStep();
    save.setTask(2, 17);
    save.updatePiggyBankData("12_beginner", {.storedGems = 30, .reachedMax = true});
    ActivityDataJson activity;
    activity.unlock = 1'700'000'000'000;
    activity.claimedRewards = {true, false, true};
    save.setActivityData("7_spring", activity);
    // The fraction is exact in a double but would be lost in a float or an integer, so plain
    // equality can test it.
    save.setSpecialOfferStartTime(9, 1767225600.25);
    save.setBeginnerPiggyBeginTime(5'000'000'000);
}

TEST_F(StorageManTest, EveryPartIsWrittenAtOnceAndReadsBack) {
    playABit();
    StorageData read = reread();
    EXPECT_EQ(read.upgradeData.marshal(), storage().upgradeData.marshal());
    EXPECT_TRUE(read.upgradeData.mapUpgradeData.find("5")->isLevelPass("5011"));
    EXPECT_EQ(read.upgradeData.mapUnlockOrder, (std::vector{5, 1}));
    EXPECT_EQ(read.maxUnlockRoundId, 2);
    EXPECT_EQ(read.toClaimRoundId, "3");
    EXPECT_EQ(read.reunlockLevelIds, (std::vector<std::string>{"1013", "1023"}));
    EXPECT_EQ(read.reunlockExpireTime, 12.5);
    EXPECT_EQ(read.GetBoostDataCount(BoostType::AUTO_SERVE), 4);
    EXPECT_TRUE(read.fteData.get("first \"step\""));
    EXPECT_EQ(read.guiderStepArray, (std::vector{GuiderStep::UPGRADE_FOOD, GuiderStep::PUDDING_BOOST}));
    EXPECT_EQ(read.task.taskListItems.get(2).id, 17);
    EXPECT_EQ(read.getPiggyBankData("12_beginner")->storedGems, 30);
    EXPECT_EQ(read.getActivityData("7_spring")->data->unlock, 1'700'000'000'000);
    EXPECT_EQ(read.getActivityData("7_spring")->data->claimedRewards, (std::vector<Flag>{true, false, true}));
    EXPECT_EQ(read.getSpecialOfferStartTime(9), 1767225600.25);
    EXPECT_EQ(read.piggyBegginerTimeBegin, 5'000'000'000);
}

TEST_F(StorageManTest, OnePartIsReadWithoutTouchingTheRecord) {
    playABit();
    // Changed in memory alone, past the setter. The static getter goes to the store and still
    // answers 2, and it must not load that over the 9.
    storage().maxUnlockRoundId = 9;
    EXPECT_EQ(StorageMan::getMaxUnlockRoundId(), 2);
    EXPECT_EQ(storage().maxUnlockRoundId, 9);
    StorageMan::getInstance()->saveMaxUnlockRoundId();
    EXPECT_EQ(StorageMan::getMaxUnlockRoundId(), 9);
    EXPECT_EQ(StorageMan::getGuiderStep(), storage().guiderStepArray);
    EXPECT_EQ(StorageMan::GetPiggyBegginerTimeBegin(), "5000000000");
    EXPECT_EQ(StorageMan::GetAdWatchCount(), 6) << "never stored";
}

TEST_F(StorageManTest, AChangeBeforeTheFirstPageKeepsTheRest) {
    playABit();
    // Takes away the live manager while the store stays. The next storage() begins with a new one
    // that the test does not load, so its first setter has to read what is stored before writing,
    // or the four AUTO_SERVE boosts would be lost.
    engine::destroyNow(engine::Ref<engine::Object>(StorageMan::getInstance()->object()));
    Initializer::ClearSingletonStatus();
    storage().setBoostData(BoostType::PUDDING, storage().GetBoostDataCount(BoostType::PUDDING) + 1, false);
    EXPECT_EQ(reread().GetBoostDataCount(BoostType::PUDDING), 1);
    EXPECT_EQ(reread().GetBoostDataCount(BoostType::AUTO_SERVE), 4);
}

// Saves travel between versions and machines: the form of a value may never change.
TEST_F(StorageManTest, StoredFormsAreFixed) {
    playABit();
    // Boost counts are JSON text inside a JSON string, hence the escaped quotes. Guider steps are
    // joined by # in the order they were added.
    const std::pair<const char*, std::string> texts[] = {{"SaveBoostCount", R"({"data":"{\"AUTO_SERVE\":4}"})"},
                                                         {"SaveGuiderStep", "7#66"},
                                                         {"ReunlockLevelIds", R"(["1013","1023"])"},
                                                         {"piggyBegginerTimeBegin", "5000000000"},
                                                         {"toClaimRoundId", "3"}};
    for (auto& [key, text] : texts) EXPECT_EQ(stored().getText(key), text) << key;
    EXPECT_EQ(stored().getInt("MaxUnlockRoundId"), 2);
    const std::pair<const char*, const char*> parts[] = {
        {"mapUpgradeData", R"("mapid":"5","levelProgress":[1,0],"upgradeLevels":{"data":)"},
        {"ActivityData", R"(\"claimedRewards\":[true,false,true],)"},
        {"turnTableSaveData", R"({"lastPlayTime":0,"coinToPlayInOneDay":0,"isFreeUse":false,)"}};
    for (auto& [key, part] : parts) EXPECT_NE(stored().getText(key).find(part), std::string::npos) << key;
}

TEST_F(StorageManTest, ADamagedPartStartsAnewAndTheOthersStay) {
    playABit();
    const StorageData before = reread();
    for (const std::string& key : stored().keys()) {
        const std::string good = stored().getText(key);
        if (good.size() < 2) continue;
        stored().setText(key, good.substr(0, good.size() / 2) + "\x01");
        const StorageData read = reread();
        EXPECT_EQ(read.maxUnlockRoundId, 2) << key;
        // The part under the damaged key falls back to its starting value, such as no boosts or
        // just the first map in the unlock order. A reader that gave up on the whole record would
        // fail here for the other keys.
        EXPECT_EQ(read.GetBoostDataCount(BoostType::AUTO_SERVE), key == "SaveBoostCount" ? 0 : 4) << key;
        EXPECT_EQ(read.fteData.size(), key == "SaveFteData" ? 0u : 1u) << key;
        EXPECT_EQ(read.upgradeData.mapUnlockOrder.size(), key == "mapUpgradeData" ? 1u : 2u) << key;
        EXPECT_TRUE(read.upgradeData.mapUpgradeData.find("5")->isLevelOpen("5011")) << key;
        stored().setText(key, good);
    }
    const std::string bad = R"({"data":"{\"AUTO_SE)";
    stored().setText("SaveBoostCount", bad);
    // The loop may have left a copy under this name. With it gone, the last check can only be met
    // by a copy of bad.
    stored().remove("SaveBoostCount_damaged");
    storage().initFromJson();
    storage().setBoostData(BoostType::PUDDING, 1, false);
    EXPECT_EQ(stored().getText("SaveBoostCount_damaged"), bad) << "what was there is kept for a repair";
}

TEST_F(StorageManTest, ReadersSurviveAnyText) {
    playABit();
    const std::vector<std::string> keys = stored().keys();
    // Mixes unclosed and deeply nested brackets, valid JSON of the wrong shape, a number too large
    // for an int and raw bytes. The last text needs its length, since the zero byte would
    // otherwise end it.
    const std::vector<std::string> hostile{"",
                                           "[",
                                           "{}",
                                           "null",
                                           "[1,2",
                                           R"({"data":7})",
                                           R"({"data":"{\"x\":1}"})",
                                           "-1e99",
                                           "abc",
                                           std::string(1000, '['),
                                           std::string("\0\xFF", 2)};
    for (const std::string& key : keys)
        for (const std::string& text : hostile) {
            // Copies the typed value and not its text, because setText may replace an int or a
            // float. The visit below picks the setter for the old type, so the next text meets an
            // intact store.
            const auto good = *stored().find(key);
            stored().setText(key, text);
            reread();
            std::visit(
                [&](auto& value) {
                    using T = std::decay_t<decltype(value)>;
                    if constexpr (std::is_same_v<T, int>) stored().setInt(key, value);
                    if constexpr (std::is_same_v<T, float>) stored().setFloat(key, value);
                    if constexpr (std::is_same_v<T, std::string>) stored().setText(key, value);
                },
                good);
        }
}

TEST_F(StorageManTest, StepsOfAnEarlierVersionAreRewritten) {
    stored().setText("SaveGuiderStep", "3|7|12");
    EXPECT_EQ(reread().guiderStepArray.size(), 3u);
    EXPECT_EQ(stored().getText("SaveGuiderStep"), "3#7#12");
    storage().guiderStepArray.clear();
    storage().saveGuiderStep();
    EXPECT_EQ(stored().getText("SaveGuiderStep"), "3#7#12") << "an empty list is never written";
}

TEST_F(StorageManTest, LoginDaysInARow) {
    struct Case {
        const char* what;
        // Days are running numbers. With the last login on 100, a bonus claimed on 99 holds the
        // row at 3, while one claimed on 98 starts it again at 1.
        int lastLogin, lastClaim, inARow, today, expected;
    } cases[] = {{"next day, bonus taken", 100, 100, 3, 101, 4},
                 {"next day, bonus left for one day", 100, 99, 3, 101, 3},
                 {"next day, bonus left for two days", 100, 98, 3, 101, 1},
                 {"same day", 100, 100, 3, 100, 3},
                 {"after a gap", 100, 100, 3, 103, 1},
                 {"clock moved back", 100, 100, 3, 99, 3}};
    for (const Case& c : cases) {
        StorageData& save = storage();
        save.lastLoginDay = c.lastLogin;
        save.lastClaimDailyBonusDay = c.lastClaim;
        save.consecutiveLoginDays = c.inARow;
        save.totalLoginDays = 10;
        // Hits the first second of the day: for day 101 that is 8697600, and eight hours more give
        // 101 times 86400.
        setNow(c.today * kDay - 8 * 3600);  // the day begins at midnight UTC+8
        EXPECT_EQ(save.checkConsecutiveLoginDay(), c.expected) << c.what;
        EXPECT_EQ(save.totalLoginDays, c.today > c.lastLogin ? 11 : 10) << c.what;
        EXPECT_EQ(save.lastLoginDay, c.today) << c.what;
    }
}

TEST_F(StorageManTest, TheWheelHasANewDayWithEachLocalDate) {
    auto& today = StorageMan::getInstance()->getTurnTableData();
    today.isFreeUse = true;
    StorageMan::getInstance()->saveTurnTableData();
    EXPECT_TRUE(reread().turnTableSaveData->isFreeUse);
    // Comparing the day of the month alone would take this for the same day.
    setNow(engine::clock().utcSeconds() + 31 * kDay);  // the same day of the next month
    EXPECT_FALSE(StorageMan::getInstance()->getTurnTableData().isFreeUse);
}

TEST_F(StorageManTest, GemsOfAnUnsoldPiggyBankOutliveIt) {
    storage().updatePiggyBankData("old", {.storedGems = 30});
    // The name given is the bank that stays. The 30 gems of the other one end up in
    // piggyBankDataPatch, which reads -1 after a reset.
    storage().clearOtherPiggyBankData("new");
    storage().updatePiggyBankData("new", {});
    EXPECT_EQ(reread().piggyBankDataPatch, 30);
    storage().resetPiggyBankDataPatch();
    EXPECT_EQ(reread().piggyBankDataPatch, -1);
}

TEST_F(StorageManTest, MergesAndClearsAreasVideoCountsActivitiesAndCachedData) {
    StorageData& save = storage();
    save.updateUnlockAreaAnim("x", "5021", {1, 2});
    save.updateUnlockAreaAnim("x", "5031", {2, 3});
    EXPECT_EQ(save.getUnlockAreaAnim("x", "5031").areaList, (std::vector{1, 2, 3}));

    save.addAdVideoWatchCount(7);
    save.addAdVideoWatchCount(8);
    save.addAdVideoWatchCount(-1);
    // The list names what is kept, here and in clearActivityData below.
    save.resetAdVideoWatchCount({7});
    EXPECT_EQ(save.adVideoWatchCount.keys(), std::vector<std::string>{"7"});

    save.setActivityData("old", {});
    save.setActivityData("kept", {});
    save.clearActivityData({"kept"});
    EXPECT_EQ(reread().activityData.keys(), std::vector<std::string>{"kept"});

    Util::cacheLocalData("boostsInGame", {{302, 1}});
    // Counts are added to the cached ones, so 302 becomes 1 + 1 = 2. The stored order is that of
    // arrival, not of the ids.
    Util::cacheLocalData("boostsInGame", {{302, 1}, {1, 4}});
    EXPECT_EQ(stored().getText("SaveCacheLocalData_boostsInGame"), R"({"data":"{\"302\":2,\"1\":4}"})");
}

TEST_F(StorageManTest, AdvertCountersEndWithTheLocalDay) {
    StorageMan::getInstance()->SaveAdCountData({.interstitialVideoTryPlayCount = 3});
    StorageMan::getInstance()->SaveAdCountData(StorageMan::getInstance()->GetAdCountData());
    AdCountSave today = StorageMan::getInstance()->GetAdCountData();
    today.interstitialVideoRealPlayCount = 5;
    StorageMan::getInstance()->SaveAdCountData(today);
    EXPECT_EQ(StorageMan::getInstance()->GetAdCountData().interstitialVideoRealPlayCount, 5);
    // Less than a full day passes, yet local midnight lies in between, so the counters start again
    // from 0.
    setNow(engine::clock().utcSeconds() + 23 * 3600);  // the local day is one hour ahead
    EXPECT_EQ(StorageMan::getInstance()->GetAdCountData().interstitialVideoRealPlayCount, 0);
}

TEST(MapUpgradeData, TakesTheResultsOfLevels) {
    TestEngine game;
    storage().initFromJson();
    using Progress = std::vector<int>;
    // The progress holds the stars of each slot, with 0 for an open one. A pass raises the number
    // to the star of the level, a failure lowers it to one star less, and skipped slots are filled
    // with 0: passing 5051 after {1, 1} adds 0 for slots 3 and 4 and 1 for slot 5.
    struct Case {
        Progress before;
        const char* level;
        bool passed;
        Progress after;
    } cases[] = {
        {{0}, "5021", false, {0, 0}},  // a failure opens the level
        {{1}, "5013", true, {3}},      // the third star brings the second one
        {{2}, "5011", true, {2}},      // won again
        {{3}, "5012", false, {1}},     // a recorded failure takes a pass back
        {{0}, "5011", false, {0}},    {{1, 1}, "5051", true, {1, 1, 0, 0, 1}}, {{1, 1}, "5051", false, {1, 1, 0, 0, 0}},
        {{1}, "5001", true, {1}},  // no level can have this id
    };
    for (const Case& c : cases) {
        MapUpgradeData map("5");
        map.levelProgress = c.before;
        map.setLevelProgressInData(c.level, c.passed);
        EXPECT_EQ(map.levelProgress, c.after) << c.level << " " << c.passed;
    }
    const MapUpgradeData* first = storage().getMapUpgradeData("5", true);
    EXPECT_TRUE(first->isLevelOpen("5011"));
    EXPECT_FALSE(first->isLevelPass("5011"));
    EXPECT_FALSE(first->isLevelOpen("5021"));
    EXPECT_EQ(storage().getMapUpgradeData("77", true), nullptr);
}

TEST(UtilDays, ChangeAtTheirOwnMidnights) {
    TestEngine game;  // one hour east of UTC
    // 57600 is 16:00 UTC and midnight at UTC+8, where the day number changes. getTomorrowTimestamp
    // goes by the local zone, whose midnight is 23:00 UTC, or 82800; asked at exactly that second
    // it answers the following one, 169200.
    EXPECT_EQ(Util::getDayByTs2(57599), 0);
    EXPECT_EQ(Util::getDayByTs2(57600), 1);
    EXPECT_EQ(Util::getTomorrowTimestamp(kDay - 3601), kDay - 3600);
    EXPECT_EQ(Util::getTomorrowTimestamp(kDay - 3600), 2 * kDay - 3600);
}

TEST(UtilRandom, NeverReachesItsBound) {
    TestEngine game;
    // The result is the chance times 6, cut to a whole number: 5.999994 gives 5. A chance of
    // exactly 1.0 would give 6 and must be held at 5.
    game.chance({1.0, 0.999999, 0.0});
    EXPECT_EQ(Util::randomNextInt(6), 5);
    EXPECT_EQ(Util::randomNextInt(6), 5);
    EXPECT_EQ(Util::randomNextInt(6), 0);
}

}
