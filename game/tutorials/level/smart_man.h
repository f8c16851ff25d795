#pragma once
#include <vector>

namespace zr {

class BasicAreaComponent;
class GameFSM;
enum class AreaComponentType;

/// The hint for a player who does nothing: it finds the area to tap next. The level's state machine owns it.
class SmartMan {
public:
    explicit SmartMan(GameFSM& level) : fsm(level) {}

    void reset();
    void update(float /*dt*/) {}
    int _getNextActionArea() const;  ///< 0: there is nothing to do, or waiting is best
    void invalidate();               ///< withdraws the hint
    void checkInvalidate();          ///< ends a hint that points at the wrong area by now
    void onClickArea();              ///< a tap of the player ends it

    GameFSM& fsm;
    bool _work = false;  ///< a hand shows the hint
    int currentActionArea = 0;

private:
    using Components = std::vector<BasicAreaComponent*>;
    /// A tray on which the dish can still come together.
    struct CValid {
        BasicAreaComponent* tray;
        std::vector<int> need;
    };

    // The searches return an area id, 0 to give up the hint, or -1 to go on with the next food.
    int getAreaForFood(int food) const;
    int getAreaForTrayFood(int food, const Components& trays) const;
    int getAreaForDishFood(int food, const Components& dishes) const;
    int getAreaForCookFood(int food, const Components& cooks) const;

    std::vector<int> getOrderFoods() const;  // the most urgent first
    Components findMakers(AreaComponentType type, int food) const;
    std::vector<int> _getIngredients(int food) const;
    std::vector<int> _getIngredientsNeeded(int held, int food) const;
};

}
