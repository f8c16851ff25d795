#pragma once
#include <functional>
#include <string>

#include "engine/core/clock.h"
#include "engine/core/math.h"
#include "game/config/item_types.h"
#include "game/prelude.h"

namespace zr {

/// How gains and prices show: icons that fly between a point of the screen and a counter. The balances are the rules'
/// business, so what a view does with them stands at each operation; without a view everything lands at once. All
/// answer how long the flight takes.
class CurrencyFlights {
public:
    using Landed = Callback;
    /// A gain on its way to its counter.
    struct Flight {
        engine::Vec3 from;  ///< in the world
        Landed landed;
        bool onlyAni = false;  ///< the caller has granted it before; views never grant
        std::string startSound = "Common_Coin", completeSound = "Common_CoinFly";
    };

    // Granted already: only the displayed balance grows.
    virtual engine::Seconds AddDiamond(int count, const Flight& flight);
    virtual engine::Seconds AddCoin(int count, const Flight& flight);
    virtual engine::Seconds AddPower(int count, const Flight& flight);
    virtual engine::Seconds AddBoostCount(BoostType boost, int count, const Flight& flight);
    /// The time starts with the landing, which also takes these seconds off those that wait.
    virtual engine::Seconds AddUnlimitedPower(int64_t seconds, const Flight& flight);

    /// The actual balance is paid by the landing, in the same step that calls `landed`: a page that ends before has
    /// paid nothing and got nothing.
    virtual engine::Seconds SubCoin(int count, engine::Vec3 to, Landed landed);
    /// Paid at the call, and `landed` always comes, at the latest when the page ends. `onlyAni`: the caller changes the
    /// balance, after this call.
    virtual engine::Seconds SubDiamond(int count, engine::Vec3 to, Landed landed, bool onlyAni);

    static CurrencyFlights& current();
    void use();      ///< from now on this view shows them
    void release();  ///< if it did, nobody does any more: a view that ends calls this, at the latest by its destructor
    virtual ~CurrencyFlights() { release(); }
};

}
