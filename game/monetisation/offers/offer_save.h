/*
 * Keeps the player's history with special offers as a part of the save. Times and counts per offer
 * lie together in one dictionary and are reached through the accessors, while the recommendation
 * data is a record of its own with plain fields.
 */
#pragma once
#include "game/state/save/save_part.h"

namespace zr {

class SpecialOfferConfig;

// Everything here is text, `recommondTime` included, unlike the doubles of `specialOfferData`.
struct ConditionOfferData {
    std::string lastBuyId, lastRecommond, recommondId, recommondTime, showId;
    FIELDS(lastBuyId, lastRecommond, recommondId, recommondTime, showId)
};

/// The special offers that were shown and bought.
class OfferSave : public SavePart {
public:
    DictionaryEx<std::string, double> specialOfferData;  ///< see `_getSpecialOfferKey`
    ConditionOfferData conditionOfferData;

    double getSpecialOfferStartTime(int id) const;
    void setSpecialOfferStartTime(int id, double time);
    bool getSpecialOfferEndTime(int id) const;  ///< whether one is stored
    void setSpecialOfferEndTime(int id, double time);
    // Takes the id as text, but "12" leads to the same key prefix as the number 12 in the other
    // accessors.
    int getSpecialOfferOpenCount(const std::string& id) const;
    void setSpecialOfferOpenCount(const std::string& id, int count);
    void setSpecialOfferTrueId(int id);
    std::optional<double> getDailyOfferShowTime(int id) const;
    void setDailyOfferShowTime(int id, double time);
    int getSingleOfferBuyCount(int id) const;
    int getSpecialOfferBuyCount(int id) const;  ///< of the whole group, for an offer that shares its limit
    void countSpecialOfferPurchase(int id);
    int getMaxBuyCountInRange(int from, int to) const;
    void resetRepeatableOfferBuyCount(int id);
    // The pointers lead into the config table, which keeps ownership.
    static std::vector<const SpecialOfferConfig*> getShareConfigWithGroupId(const SpecialOfferConfig& offer);

    static SaveRows<OfferSave> rows();

private:
    static std::string _getSpecialOfferKey(const std::string& id, std::string_view name);
    void setOfferValue(const std::string& id, std::string_view name, double value);
};

}
