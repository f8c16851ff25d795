#pragma once
#include <functional>

namespace engine {
struct TypeInfo;
}

namespace PopupWindow {

/// What the currency bar shows while a popup is open. The last one of the stack is in force.
struct CurrencyState {
    bool isLeft = false;  ///< with the counters below, at the left; off: the bar's default place, all else is unused
    bool isCoinActive = false, isDiamondActive = false, isPowerActive = false;
    bool isUIMove = false;  ///< the counters slide into place
    bool isCanClick = true;
    int islandId = 0;      ///< whose coins; 0: the current island's
    int sortingOrder = 0;  ///< of its popup
    /// Called when it is in force again, with the class of the popup that closed.
    std::function<void(const engine::TypeInfo&)> Refresh;
};

}
