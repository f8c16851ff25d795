#pragma once
#include "game/monetisation/billing/store_manager.h"

namespace zr {

/// The card of one package or offer, in the store and in the energy popup.
class PackageItemView : public engine::Component {
public:
    std::function<void(bool)> powerviewcall;  ///< hears whether a purchase succeeded
    Callback powerviewcall2;                  ///< on the cooking page, after the rewards have arrived

    // TODO: show the package and sell it.
    void ReFresh(const PackageProduct& /*itemData*/, const std::string& /*recommondPrice*/, StoreType, int /*index*/) {}
};

}
