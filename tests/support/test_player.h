#pragma once
#include <map>
#include <set>

#include "tests/support/test_game.h"

/// Somebody who has nothing but a finger and time: follows every hand, takes what the map offers, buys what the market
/// recommends, and comes back later when tired or out of energy. Never pays.
///
///     TestGame game({.lessons = true});
///     TestPlayer player(game);
///     player.playUntil([] { return TestPlayer::round() == 1; });
class TestPlayer {
public:
    /// On the map, from a launch or a level.
    struct Arrival {
        int visit = 1;                    ///< of the game
        std::string level;                ///< that the player comes from; "" for a launch
        int adverts = 0;                  ///< interstitials until the next arrival
        std::vector<std::string> popups;  ///< that opened by themselves, but for rewards and the next level
        int offers() const;               ///< those of them that want money
    };
    struct Diary {
        int days = 1, wins = 0, losses = 0, upgrades = 0, handsFollowed = 0;
        std::vector<Arrival> arrivals = std::vector<Arrival>(1);
        std::map<std::string, int> claims;    ///< by feature
        std::map<std::string, int> lossesOf;  ///< by level
    };

    static constexpr int kLevelsADay = 12;

    /// Plays `levelsAVisit` at a time, and as many visits a day as make `kLevelsADay`.
    explicit TestPlayer(TestGame& game, engine::Seconds pace = 1, int levelsAVisit = kLevelsADay)
        : game_(game), pace_(pace), levelsAVisit_(levelsAVisit) {}

    void act();                                ///< does the next thing, or waits a moment
    void takeOver() { quiet_ = waited_ = 0; }  ///< after somebody else has touched the game
    /// Fails the test when nothing has led on for a long time.
    void playUntil(const std::function<bool()>& condition);

    static int round();
    static int nextSlot();     ///< its display number; that of the box once the round's keys are there
    static bool isAtTheEnd();  ///< the last box of the world is open

    Diary diary;
    /// Hears of a hand before it is followed. False: it has done something that made the hand go.
    std::function<bool()> beforeHand;
    std::function<void()> onMap;  ///< hears whenever the map has come to rest

private:
    bool followHand();
    void answer(const std::string& popup);
    void noteAdverts();
    void notePopup(const std::string& popup);
    void noteCollection(const std::string& popup);
    void noteStreaks(const std::string& popup);
    bool answerForStreaks(const std::string& popup);
    void cook();
    void leaveLevel(bool won);
    void roamMap();
    bool hasErrand() const;
    void claimRewards();
    void sleep();

    TestGame& game_;
    const engine::Seconds pace_;
    const int levelsAVisit_;
    int levelsThisVisit_ = 0;
    bool isArriving_ = true;  // on the map, which has not come to rest yet
    int advertsToday_ = 0;    // as the game counts them
    bool watchesForEnergy_ = false;
    bool askedForEnergy_ = false;       // in this visit
    std::set<int> answered_;            // popups: a video is tried only once
    std::map<int, int64_t> eventEnds_;  // by kind: of those that the player was part of
    int claimedAfter_ = -1;             // levels played when the rewards were last looked after
    engine::Seconds quiet_ = 0;         // since the map last showed anything
    engine::Seconds waited_ = 0;        // since anything could be done
};
