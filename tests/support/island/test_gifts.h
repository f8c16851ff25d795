#pragma once
#include "game/config/item_types.h"
#include "game/retention/achievements/achievement_item.h"
#include "tests/support/test_game.h"

/// A player who collects what is free: the login bonus and the stars of achievements. All by taps, from the map.
///
///     TestGifts gifts(game);
///     gifts.claimAll();       // nothing happens while nothing waits
///     gifts.waitForEnergy();
class TestGifts {
public:
    explicit TestGifts(TestGame& game) : game_(game) {}

    // From the idle map, and back to it. Each answers how many rewards it took.
    int claimAll() { return claimDailyBonus() + claimAchievements(); }
    int claimDailyBonus();
    int claimAchievements();

    /// In an open popup, also one that came by itself: collects today's bonus if it waits, and closes the calendar.
    int finishCalendar();
    void waitForEnergy(int count = 1);  ///< the clock jumps until so much has come back; anywhere in the game

    // Each until its popup is open
    void openCalendar();
    void openAchievements();
    void openBag();
    void openEnergy();

    static std::vector<Ref<zr::AchievementItem>> rows();  ///< of the open list: those in sight, from the top

    // Starting points
    static void setStar(int id, int stars, int progress);  ///< of an achievement, also for `prepare`
    static void setLoginDay(int day);                      ///< so many days in a row, with today's bonus waiting
    static void setEnergy(int count);
    static void fillBag(const std::function<int(zr::BoostType)>& count);

private:
    void openFromHud(const ObjectRef& button, const std::string& popup);
    void closeWith(const std::string& button);
    TestGame& game_;
};
