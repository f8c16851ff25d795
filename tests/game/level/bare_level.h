#pragma once
#include <gtest/gtest.h>

#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer_man.h"
#include "game/level/difficulty/player_man.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/state/economy/energy_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/tutorials/level/fte_man.h"
#include "tests/game/state/world_game.h"

/// A level of the diner with all its rules and nothing to see: no page, no views, no popups. Offers count as refused,
/// and a waiter brings the foods without cooking them.
class BareLevel : public WorldGame {
protected:
    static constexpr int kBurger = 5201, kDeluxe = 5202, kCola = 5106;
    using Timeline = std::vector<zr::TimeLineConfig>;

    BareLevel() {
        zr::PlayerMan::getInstance()->init();
        zr::FTEMan::getInstance()->_fteConfigList.clear();  // no hand could be followed here
    }

    // What a test changes before it starts the level
    static zr::LevelConfig& rulesOf(int id) { return *zr::IslandMan::getInstance()->getLevelConfig(id); }
    static zr::CustomerCommonConfig& common() { return *zr::ConfigMan::getInstance()->commonConfig->commonCustomer; }
    static zr::CustomerLevelConfig& timelineOf(int id) {
        return *zr::ConfigMan::getInstance()->getCustomerMapConfig("5")->getCustomerLevelConfig(engine::toText(id));
    }
    static void author(int id, const Timeline& timeline) {
        timelineOf(id).customerList.clear();
        for (const zr::TimeLineConfig& entry : timeline)
            timelineOf(id).customerList.push_back(std::make_shared<zr::CustomerConfig>(zr::CustomerConfig{entry, {}}));
    }

    /// On a new board, as a new page would.
    void start(int id) {
        zr::GameMan::getInstance()->exitLevel();
        if (board) engine::destroyNow(board->object());
        board = engine::create("Board")->add<zr::Map>();
        for (const float x : {-8.f, 8.f}) board->_customerOutRefList.push_back(placeAt(x));
        for (const float x : {-3.f, -1.f, 1.f, 3.f}) board->_customerRefList.push_back(placeAt(x));
        if (zr::EnergyMan::getInstance()->isOutOfEnergy()) zr::EnergyMan::getInstance()->changeEnergy(5);
        ASSERT_TRUE(zr::GameMan::getInstance()->startLevel(engine::toText(id), board));
        fsm().onEnter();
    }
    void start(int id, const Timeline& timeline) {
        author(id, timeline);
        start(id);
    }

    static zr::GameFSM& fsm() { return *zr::GameMan::getInstance()->fsm; }
    static zr::LevelDataMan& score() { return *fsm().levelDataMan; }
    static zr::CustomerMan& customers() { return *fsm().customerMan; }
    static const zr::LevelStatisticsData_data& statistics() { return score().getLevelStatisticData().data; }
    static int priceOf(int food) { return fsm().foodMan->getFoodPrice(food); }

    zr::CustomerMan::Customers waitForOrders(int count = 1) {
        game.until([&] { return int(customers().getWaitingCustomers().size()) >= count; }, 60);
        return customers().getWaitingCustomers();
    }
    /// Hands the food over and waits until it has landed.
    void serve(int food) {
        EXPECT_TRUE(customers().provideFood(food, nullptr)) << food;
        game.advance(0.25);
    }
    static void serveAll() {
        for (const auto& customer : customers().getWaitingCustomers())
            for (const int food : std::vector(customer->_foodList)) customers().provideFood(food, nullptr);
    }
    /// Calls `player` in every frame of play; true when the level is won.
    bool playToTheEnd(const Callback& player = [] {}) {
        game.until(
            [&] {
                if (fsm().isInState("InGameState")) player();
                return fsm().isLevelEnded();
            },
            600);
        return fsm().isInState("WinState");
    }

    /// The arguments of this event from now on.
    static std::shared_ptr<std::vector<engine::Any>> record(zr::CommonEvent event) {
        auto heard = std::make_shared<std::vector<engine::Any>>();
        zr::EventDispatcher::getInstance()->addEventListener(
            event, [heard](const engine::Any& argument) { heard->push_back(argument); });
        return heard;
    }

    Ref<zr::Map> board;

private:
    static ObjectRef placeAt(float x) {
        const ObjectRef place = engine::create("Place");
        place->setPosition({x, 0, 0});
        return place;
    }
};
