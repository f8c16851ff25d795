#pragma once
#include "game/prelude.h"

namespace zr {

class MapSupplyArea;

/// On the art of an area of spare slots: shows how many of them are filled.
class SpareController : public engine::Component {
public:
    std::vector<ObjectRef> portions;  ///< the first shows from one portion on, the second from two, …

    void show(const MapSupplyArea& area);
    static int countFilled(const MapSupplyArea& area);
    FIELDS_OF(engine::Component, portions)
};

}
