#pragma once
#include "game/foundation/singletons.h"
#include "game/monetisation/billing/shop_product.h"

namespace zr {

/// The offers that an icon of a template may stand for.
enum class SpecialOfferId {
    SpecialOffer = 0,
    HalloweenSpecialOffer = 2,
    ThanksGivingOffer = 3,
    SHOP_Package_OFFER_1 = 4,
    ChristMasOffer_1 = 9,
    ChristMasOffer_2,
    ChristMasOffer_3,
    ChristMasOffer_4,
    ChristMasOffer_5,
    ChristMasOffer_6,
    Valentine_1,
    Valentine_2,
    Valentine_3
};
ENGINE_ENUM(SpecialOfferId, SpecialOffer, HalloweenSpecialOffer, ThanksGivingOffer, SHOP_Package_OFFER_1,
            ChristMasOffer_1, ChristMasOffer_2, ChristMasOffer_3, ChristMasOffer_4, ChristMasOffer_5, ChristMasOffer_6,
            Valentine_1, Valentine_2, Valentine_3)

struct SpecialOfferData {
    std::shared_ptr<SpecialOfferConfig> config;
    int leastTime = -1;  ///< seconds that are left; -1 for no limit
};

/// The offers of the table, and which packages and activity offers among them are open. The chains have their own
/// rules: see `NewSpecialOfferMan`.
class SpecialOfferMan : public ZRMonoSingleton<SpecialOfferMan, endsWithSave(14)> {
public:
    static constexpr int CONDITION_PAY_INTERVAL = 14, CONDITION_RECOMMOND_INTERVAL = 7;  ///< days
    bool enableMaxBuySubGroup = false;  ///< offers share their limit only within a sub-group
    bool enableUnlimitedBoost = false, firstOfferFirstPopup = false;

    bool isOpen(SpecialOfferConfig& config) const;  ///< writes the times of the server's calendar into `config`
    /// Among those that were open when the manager was made, with the time that they had then.
    const SpecialOfferData* getOpenSpecialOfferById(int id) const;

    // The first row that fits, or null
    const SpecialOfferConfig* getSpecialOfferConfigWithSpecialOfferId(int id) const;
    const SpecialOfferConfig* getSpecialOfferConfigWithShopItemId(int shopItemId) const;
    const SpecialOfferConfig* getSpecialOfferConfigWithIapid(const std::string& iapID) const;

    static std::vector<RewardData> getRewardListFromConfigData(const SpecialOfferConfig& config);
    static std::string discountText(const SpecialOfferConfig& config);  ///< "60%"
    static double GetRemainingTime(const SpecialOfferConfig& config);   ///< seconds until its `endTime`
    static bool isNewOpenTypeOfActivity(const SpecialOfferConfig* config);
    static const SpecialOfferConfig& _replaceWithServerCfg(const SpecialOfferConfig& config) { return config; }

    void setUIPopType(std::string popType) { uiPopType = std::move(popType); }
    const std::string& getPopType() const { return uiPopType; }

protected:
    void Initialize() override;

private:
    std::vector<SpecialOfferData> _totalDataList, _openDataList;
    std::string uiPopType = "auto";
};

}
