#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <filesystem>

#include "engine/data/preferences.h"
#include "game/config/config_man.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "tests/support/test_engine.h"

namespace {
using namespace zr;

constexpr int kReward = 10, kPrice = 4, kPack = 3;

/// What is for sale, without the packaged tables.
void openShop() {
    const auto config = ConfigMan::getInstance();
    config->_Initialize();
    const auto gems = std::make_shared<RewardCfg>();
    gems->id = "101";
    gems->type = int(RewardType::DIAMOND);
    config->getCommonConfig()->rewardConfigMap.set(gems->id, gems);
    const auto boost = std::make_shared<BoostConfig>();
    boost->id = BoostType::PUDDING;
    boost->costDiamond = kPrice;
    boost->buyCount = kPack;
    BoostsMan::getInstance()->boostConfigMap.set(boost->id, boost);
}

/// One more box: its gems, a pack of boosts for some of them, a won level.
void playRound() {
    StorageData& save = storage();
    save.setToClaimRoundId(engine::toText(save.maxUnlockRoundId + 1));
    RewardsMan::getInstance()->AddRewardsData(RewardsMan::getInstance()->parsePairs("101,10"), "",
                                              ResourcesFromType::none);
    BoostsMan::getInstance()->BuyBoost(BoostType::PUDDING, "shop", false);
    save.setLevelResultForMapUpgradeData("5", 5011 + save.maxUnlockRoundId % 90 * 10, true);
    save.setMaxUnlockRoundId(save.maxUnlockRoundId + 1);
}

class Restart : public testing::Test {
protected:
    Restart() { std::filesystem::remove_all(folder); }
    ~Restart() override { std::filesystem::remove_all(folder); }

    /// In memory where there is such a folder: the disk would take longer than the game.
    const std::string folder = (std::filesystem::exists("/dev/shm") ? "/dev/shm/" : testing::TempDir() + "/") +
                               "copper_ladle_restart_" + engine::toText(int(getpid()));
};

/// As a start finds it, without the rest of a start.
void readFromDisk(const std::string& folder) {
    engine::preferences() = engine::Preferences(folder + "/preferences");
    storage().initFromJson();
}

/// Plays in a process of its own, on from what was read last.
pid_t startPlaying() {
    const pid_t player = fork();
    if (player != 0) return player;
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // also when the test fails meanwhile
    for (;;) {
        playRound();
        PlayerPrefsEx::Save();
    }
}

TEST_F(Restart, AKilledGameHasCountedEverythingOnce) {
    TestEngine game{{.profile = folder}};
    openShop();
    readFromDisk(folder);
    engine::Random moment(7);
    int rounds = 0, before = 0;
    int longest = 2000;  // microseconds from look to look
    pid_t player = 0;
    for (int look = 0; look < 400; ++look) {
        // A stopped process leaves the same files as a killed one, but can go on: new processes take most of the time.
        const bool isKilled = look % 10 == 9;
        if (look % 10 == 0) player = startPlaying();
        usleep(useconds_t(moment.range(0, longest)));
        ::kill(player, isKilled ? SIGKILL : SIGSTOP);
        ASSERT_EQ(waitpid(player, nullptr, WUNTRACED), player);

        readFromDisk(folder);
        const int played = storage().maxUnlockRoundId;
        ASSERT_GE(played, rounds) << "progress was lost";
        rounds = played;
        ASSERT_EQ(storage().toClaimRoundId, engine::toText(played));
        ASSERT_EQ(GameDataManager::GetCoinNumberActual(CoinType::Diamond), played * (kReward - kPrice));
        ASSERT_EQ(storage().GetBoostDataCount(BoostType::PUDDING), played * kPack);
        ASSERT_EQ(storage().boostsBuyData.get(BoostType::PUDDING), played * kPack);
        for (const std::string& key : engine::preferences().keys()) ASSERT_EQ(key.find("_damaged"), std::string::npos);
        if (!isKilled) {
            ::kill(player, SIGCONT);
        } else if (std::exchange(before, rounds) == rounds) {
            longest *= 2;  // a slow machine finished no round in this player's life
        }
    }
    EXPECT_GT(rounds, 0) << "no round was ever finished: the moments are too early";
}

TEST_F(Restart, ReadsWhatAnotherProcessWroteButForOneDamagedPart) {
    const pid_t child = fork();
    if (child == 0) {
        {
            TestEngine game{{.profile = folder}};
            storage().initFromJson();
            openShop();
            for (int i = 0; i < 5; ++i) playRound();
            engine::preferences().setText("BoostBuyCount", "{\"data\":\"{");
        }
        _exit(0);
    }
    waitpid(child, nullptr, 0);
    TestEngine game{{.profile = folder}};
    storage().initFromJson();
    EXPECT_TRUE(storage().boostsBuyData.empty());
    EXPECT_EQ(storage().GetBoostDataCount(BoostType::PUDDING), 5 * kPack);
    EXPECT_EQ(storage().maxUnlockRoundId, 5);
    EXPECT_EQ(storage().getMapUpgradeData("5", true)->getPassedCount(), 5);
}

}
