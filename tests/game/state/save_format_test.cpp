#include "engine/data/preferences.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/save_row.h"
#include "game/state/save/storage_man.h"
#include "tests/support/test_engine.h"

namespace {
using namespace zr;
using Stored = std::pair<std::string, engine::Preferences::Value>;

// Saves travel between versions and machines. This one was written before the save record was split into parts; its keys
// stand in reading order. New ones join; what stands here never changes.
const std::vector<Stored> kRead{
    {"mapUpgradeData",
     R"({"mapUpgradeData":[{"mapid":"5","levelProgress":[1],"upgradeLevels":{"data":"{}"},"foodGuide":{"data":"{}"},"levelEnterTime":{"data":"{}"},"failCount":{"data":"{}"}}],"mapUnlockOrder":[5]})"},
    {"toClaimRoundId", "3"},
    {"MaxUnlockRoundId", 2},
    {"SaveBoostCount", R"({"data":"{\"AUTO_SERVE\":4}"})"},
    {"BoostBuyCount", R"({"data":"{\"PUDDING\":2}"})"},
    {"UnlimitBoostData", R"({"data":"{\"SUPER_COOK\":{\"start\":0,\"end\":0,\"waiting2time\":60}}"})"},
    {"ActivityData",
     R"({"data":"{\"7_spring\":{\"mapid\":null,\"levelProgress\":[],\"upgradeLevels\":{\"data\":\"{}\"},\"foodGuide\":{\"data\":\"{}\"},\"levelEnterTime\":{\"data\":\"{}\"},\"failCount\":{\"data\":\"{}\"},\"activityId\":0,\"activityName\":null,\"activityType\":null,\"unlock\":1700000000000,\"isHoliday\":0,\"openLevel\":0,\"actPassed\":0,\"playing\":0,\"currentLevelTryTime\":0,\"stage\":0,\"score\":0,\"totalScore\":0,\"lastOpenStage\":0,\"pinkLevelInvalid\":0,\"lastOpenScore\":0,\"passRewardClaimState\":[],\"freeRewardClaimState\":[],\"compatible\":[],\"passCount\":0,\"lastTimePopBuy\":0,\"mainOpened\":0,\"localId\":0,\"beginTimeDouble\":0,\"endTimeDouble\":0,\"popedDoublePoints\":false,\"isIconShow\":false,\"claimed\":0,\"choice\":0,\"passed\":0,\"UIOpened\":false,\"type\":null,\"collectionType\":null,\"itemCount\":0,\"rank\":0,\"claimedRewards\":[true,false],\"claimedRankReward\":false,\"pink\":false,\"isFinalRank\":false,\"finish\":0,\"_ignorePinkLevel\":false,\"PinkNum\":0,\"claimed2\":{\"data\":\"{\\\"1\\\":2}\"},\"playingLevel\":0,\"realMapId\":0}}"})"},
    {"PiggyBankData",
     R"({"data":"{\"12_beginner\":{\"storedGems\":30,\"buyTimes\":0,\"hasPopped\":false,\"reachedMax\":true,\"bankLevel\":0,\"unlockTimstamp\":0}}"})"},
    {"PiggyBankDataPatch", 8},
    {"LastClaimDailyBonusDay", 20454},
    {"TotalLoginDays", 9},
    {"ConsecutiveLoginDays", 4},
    {"LastLoginDay", 20455},
    {"Energy", 7},
    {"BonusLevelData", "5,2"},
    {"SaveLastLevel", "5021"},
    {"SaveLastDisplayId", "2"},
    {"UseCoinOfIslands", 1},
    {"UnlockAreaAnimData", R"({"data":"{\"x\":{\"mapId\":5,\"levelId\":\"5021\",\"areaList\":[1,2]}}"})"},
    {"ConditionOfferData",
     R"({"lastBuyId":"a","lastRecommond":"b","recommondId":"c","recommondTime":"d","showId":"e"})"},
    {"SaveGuiderStep", "7#66"},
    {"SaveFteData", R"({"data":"{\"first \\\"step\\\"\":true}"})"},
    {"SaveMapTryTimes", R"({"data":"{\"5\":-3}"})"},
    {"SaveLevelRepeatMap", R"({"data":"{\"5011\":2}"})"},
    {"SaveAdSettingWatchCount", 3},
    {"SaveAdVideoWatchCount", R"({"data":"{\"7\":1}"})"},
    {"SaveRollbackLevel23FailCount", 2},
    {"SaveAdResetTime", "5000000000"},
    {"SaveCreateTime", "1767225600000.5"},
    {"specialOfferData", R"({"data":"{\"9_start_time\":1767225600.25}"})"},
    {"DailyBonusDouble", R"({"data":"{\"20454\":1}"})"},
    {"SaveTodayPlayData", R"({"number":2,"date":"2026-01-01"})"},
    {"ReunlockExpireTime", "12.5"},
    {"ReunlockLevelIds", R"(["1013","1023"])"},
    {"SaveExtensionInfo", R"({"levelDifficulty":0.5})"},
    {"lastCreateDailyTaskTime", 1},
    {"lastTaskSlotContentDirty", R"({"data":"{\"1\":17}"})"},
    {"lastTaskSlotProgress", R"({"data":"{\"1\":2}"})"},
    {"lastTaskSlotRewardFetched", R"({"data":"{\"1\":true}"})"},
    {"lastDailyTaskProgress", R"({"data":"{\"1\":3}"})"},
    {"lastCreateDailyTaskGroup", 2},
    {"lastClaimDailyTaskTime", 4},
    {"NewDailyTaskTask",
     R"({"taskListItems":{"data":"{\"2\":{\"id\":17,\"claim\":0,\"progress\":1,\"IsSendBM\":false}}"},"progress":0,"refresh":0,"reward":0,"rewardCount":0,"bonusId":0,"view":true,"claim":0})"},
    {"piggyBegginerTimeBegin", "5000000000"},
    {"piggyBegginerTimeEnd", "5000000001"},
    {"beginnerActivitiesAll", 1},
    {"beginnerActivities", R"({"data":"{\"notice4\":1}"})"},
    {"turnTableSaveData",
     R"({"lastPlayTime":0,"coinToPlayInOneDay":3,"isFreeUse":false,"totalPlaycoutInOneDay":0,"refreshtime":1767229200})"},
    {"adWatchCount", 2},
    {"removeAdNoticeDay", 20455}};
const std::vector<Stored> kWrittenOnly{
    {"UnpaidDay", 6},
    {"SaveLevelFailData",
     R"({"data":"{\"5021\":{\"count\":2,\"failedType\":-1,\"boostsData\":{\"double_coins\":0,\"no_burn\":0,\"instance_cook\":0,\"second_chance\":0,\"keep_progress\":0,\"auto_serve\":0,\"combo_delay\":0,\"unlimited_super_cooker\":0,\"unlimited_double_profit\":0,\"unlimited_instance_cook\":0,\"unlimited_auto_serve\":0,\"unlimited_combo_delay\":0},\"isTriggerFailedType\":false,\"hasShowed\":false}}"})"}};

void put(const Stored& stored) {
    if (const int* number = std::get_if<int>(&stored.second))
        engine::preferences().setInt(stored.first, *number);
    else
        engine::preferences().setText(stored.first, std::get<std::string>(stored.second));
}

TEST(SaveFormat, EachKeyIsWrittenBackAsItWasRead) {
    TestEngine game;
    for (const Stored& stored : kRead) put(stored);
    StorageData save;
    save.initFromJson();
    save.unpaidDay = 6;
    save.levelFailData.set("5021", {.count = 2, .failedType = -1});
    PlayerPrefsEx::DeleteAll();
    for (const auto* rows : {&kRead, &kWrittenOnly})
        for (auto& [key, value] : *rows) {
            save.save(key);
            const auto* written = engine::preferences().find(key);
            EXPECT_TRUE(written && *written == value) << key << ": " << engine::preferences().getText(key);
        }
    EXPECT_EQ(engine::preferences().keys().size(), kRead.size() + kWrittenOnly.size());
    size_t rows = 0;
    StorageData::forEachPart([&](const auto& part) { rows += part.size(); });
    EXPECT_EQ(rows, kRead.size() + kWrittenOnly.size()) << "a new key belongs above";
    EXPECT_THROW(save.save("noSuchKey"), std::logic_error);
}

TEST(SaveFormat, KeysAreReadInTheirOrder) {
    TestEngine game;
    storage().initFromJson();
    PlayerPrefsEx::DeleteAll();
    for (auto& [key, value] : kRead)
        PlayerPrefsEx::SetString(key, "[");  // what is damaged is put aside when it is read
    StorageData().initFromJson();
    PlayerPrefsEx::Save();
    std::vector<std::string> putAside, expected;
    for (auto& [key, value] : engine::preferences().saved())
        if (key.ends_with("_damaged")) putAside.push_back(key);
    for (auto& [key, value] : kRead)
        if (engine::preferences().has(key + "_damaged")) expected.push_back(key + "_damaged");
    EXPECT_GT(expected.size(), 25u);
    EXPECT_EQ(putAside, expected);
}

}
