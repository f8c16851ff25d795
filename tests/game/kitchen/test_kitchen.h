#pragma once
#include <gtest/gtest.h>

#include "game/config/map_data_config.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/states/game_fsm.h"
#include "game/state/events/timer.h"
#include "tests/support/test_engine.h"

/// A small kitchen in a real level, without a page. Foods and areas go by names; a food exists once it is named.
///
///     TestKitchen k;
///     k.bin("batter");
///     k.cooker("pan", "batter > pancake");
///     k.open();
///     k.play("batter 2");  // a tap, then two seconds
///     EXPECT_EQ(k.state(), "pan:pancake");
class TestKitchen : public zr::UpdateHandler {
public:
    static constexpr int kLevel = 5021;
    static constexpr double kCookSeconds = 2, kBurnSeconds = 5;

    TestKitchen();
    ~TestKitchen() override;

    // The rows, before `open`. Lists are names with blanks between them.
    zr::FoodConfig& food(const std::string& name);
    int id(const std::string& foodName) { return std::stoi(food(foodName).id); }
    std::vector<std::string> ids(const std::string& foodNames);
    void dishes(const std::string& names);  ///< these can be served
    /// "a + b = c" applies by itself, a first; "a > b" is cooked, "> b" out of nothing; "a ~ b" is a change by hand.
    zr::FormulaConfig& formula(const std::string& text);
    zr::FormulaConfig& lastFormula() { return *config_->menu->formulas.back(); }
    zr::DishComponentConfig& bin(const std::string& foodName) { return stack(foodName, foodName, -1); }
    zr::DishComponentConfig& stack(const std::string& area, const std::string& foodName, int limit);
    zr::TrayComponentConfig& tray(const std::string& area, const std::string& foodNames);
    zr::CookComponentConfig& cooker(const std::string& area, const std::string& formulaText);
    zr::CookComponentConfig& burner(const std::string& area, const std::string& formulaText);  ///< burns to "char"
    void cleaner(const std::string& area, int uses);
    void spare(const std::string& area, const std::string& foodNames);
    void worker(const std::string& area, const std::string& areaNames);
    std::vector<std::string> areaIds(const std::string& areaNames);
    zr::RegionUnlockConfig& unlockRule(const std::string& area);
    void upgrade(const std::string& area, int level);
    void place(const std::string& area, float x, float radius);  ///< otherwise areas lie far apart
    zr::LevelConfig& level() { return *config_->levelConfig; }
    zr::GameFSMConfig& rows() { return *config_; }
    void open();
    void open(const ObjectRef& board);  ///< with the `MapDisplay` that this object carries

    /// Word by word: "pan" is a tap and "pan*2" two quick ones, with half a second after them; "1.5" waits that many
    /// seconds; "?pancake" brings a guest who wants one.
    void play(const std::string& script);
    void tap(const std::string& area);
    zr::Customer& order(const std::string& foodName);
    void useBoost(zr::BoostType boost);
    void restart();

    /// All that is not empty, in board order: "pan:busy plate:pancake shelf:2 guests:coffee".
    std::string state();
    /// What views and tutorials were told since the last call, of one kind: `told("smoke")` is "pan plate".
    std::string told(const std::string& kind);
    void tell(const std::string& kind, int areaId);
    zr::Map& map() { return *board_; }
    zr::MapSupplyArea& area(const std::string& name) { return *map().findAreaById(areaId(name)); }
    zr::CookAreaComponent& cookerOf(const std::string& name) { return *area(name).cookers().at(0); }
    zr::GameFSM& fsm() { return *fsm_; }

    struct Place {
        std::string name;
        float x, radius;
    };
    const Place& placeOf(int areaId) const { return places_.at(size_t(areaId - 1)); }

    TestEngine game;

private:
    void update(double, double dtMs) override { fsm_->update(dtMs / 1000); }
    int areaId(const std::string& name);
    std::string nameOf(int foodId) const;
    template <class Row>
    Row& add(const std::string& area, zr::AreaComponentType type);

    std::shared_ptr<zr::GameFSMConfig> config_;
    zr::LevelMap upgrades_;
    std::vector<Place> places_;
    std::map<std::string, std::vector<std::string>> told_;
    Ref<zr::Map> board_;
    std::unique_ptr<zr::GameFSM> fsm_;
};
