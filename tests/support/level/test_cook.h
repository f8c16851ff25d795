#pragma once
#include <map>
#include <optional>
#include <vector>

#include "game/kitchen/board/map.h"

/// A good player's head: says where to tap next, in any kitchen. It knows no restaurant. From the formulas it reckons
/// how much work the orders still need, asks the board what each tap would do, and takes the one that saves most. It
/// sees what a player sees, and not who comes next.
class TestCook {
public:
    struct Tap {
        int areaId = 0;
        int times = 1;       ///< 2 in quick succession throw a food away
        ObjectRef shortcut;  ///< a decoration that would pass the tap on to this area, if there is one
    };

    TestCook(zr::GameFSM& level, engine::Seconds pace);  ///< `pace`: between two of its taps
    std::optional<Tap> nextTap() const;                  ///< none: waiting is best

private:
    /// One way to make a food.
    struct Way {
        enum Kind { Cook, Join, Change } kind;
        int base = 0, added = 0;  // `base` 0: cooked out of nothing
        float work = 0;           // in taps
    };
    /// One portion in the kitchen. What still cooks counts as the food that it will be.
    struct Portion {
        int food = 0;
        const zr::BasicAreaComponent* place = nullptr;
        bool isEndless = false;
    };
    using Stock = std::vector<Portion>;
    /// The work that a food still needs, and the portions that are left for other foods.
    struct Plan {
        float work;
        Stock rest;
    };
    struct Wish {
        int dish;
        float weight, urgency;
    };
    struct Choice {
        zr::TriggerResult tap;
        float saved, worth;  // work; and the same with the urgent orders counting more
    };

    void learnCookers();
    void learnTrays();
    void chooseStaple();
    bool leadsTo(int stage, int food, int depth = 0) const;
    bool fitsOnTray(int food) const { return trayCount(food) > 0; }
    int trayCount(int food) const;

    Plan planAnywhere(int food, const Stock& stock, int depth) const;
    Plan planOnTray(int food, const Stock& stock, int depth) const;
    Plan planLoose(int food, const Stock& stock, int depth) const;  // in a stack or a cooker
    Plan planInput(int food, const Stock& stock, int depth) const;

    Stock takeStock() const;
    const zr::TrayAreaComponent& trayFor(const zr::TriggerResult& tap) const;
    Stock stockAfter(const zr::TriggerResult& tap, Stock stock) const;
    std::vector<Wish> orders() const;
    void addGuesses(std::vector<Wish>& wishes, const Stock& stock) const;
    std::vector<Choice> choices(const std::vector<Wish>& wishes, const Stock& stock) const;
    bool savesUpForCombo(const std::vector<Wish>& ordered, Stock stock) const;
    bool isFoodOnItsWay() const;
    bool wouldSpill(const zr::TriggerResult& tap) const;
    bool wouldSpoil(const zr::TriggerResult& tap, const std::vector<Wish>& wishes) const;
    bool isDrawnBy(int base, int dish) const;
    std::vector<Wish> clearingTheWay(const std::vector<Wish>& wishes, const Stock& stock) const;
    bool wouldBlock(const zr::TriggerResult& tap, const std::vector<Wish>& wishes, const Stock& stock) const;
    bool worksAhead(const zr::TriggerResult& tap) const;
    const zr::BasicAreaComponent* findAboutToBurn() const;
    bool makesRoomFor(int food, const zr::TriggerResult& tap, const Stock& stock) const;

    zr::GameFSM& level_;
    zr::Map& board_;
    const zr::FoodMan& menu_;
    const float burnWarning_;       // seconds: enough to empty a tray, lay a base on it and fetch the food
    std::multimap<int, Way> ways_;  // by the food that they make
    std::map<int, int> trays_;      // how many can hold a food
    int staple_ = 0;                // what to make before anybody asks; 0: nothing
};
