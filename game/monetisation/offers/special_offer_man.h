#pragma once
#include "game/foundation/singletons.h"

namespace zr {

class SpecialOfferConfig;

/// The offers of the table.
// TODO: decide which of them are open.
class SpecialOfferMan : public ZRMonoSingleton<SpecialOfferMan> {
public:
    bool enableMaxBuySubGroup = false;  ///< offers share their limit only within a sub-group

    const SpecialOfferConfig* getSpecialOfferConfigWithSpecialOfferId(int id) const;
    const SpecialOfferConfig* getSpecialOfferConfigWithIapid(const std::string& iapID) const;

protected:
    void Initialize() override {}
};

}
