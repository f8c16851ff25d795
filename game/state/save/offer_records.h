#pragma once
#include "game/foundation/util/data_manager.h"

namespace zr {

/// One step of an offer chain. Times are UTC seconds.
struct BeginnerSaveConfig {
    int id = 0;       ///< key of its row
    int64_t buy = 0;  ///< 0: not bought
    int offer = 0;    ///< the special offer that it sells
    int64_t startTime = 0, popup = 0;
    FIELDS(id, buy, offer, startTime, popup)
};

/// The offer chains of the store's saved data, by the tags "beginner" and "unpaid".
struct Offers {
    int unpaidHistory = 0;
    engine::Any beginnerTag;
    bool beginnerFinish = false;
    DictionaryEx<std::string, std::vector<BeginnerSaveConfig>> saves;
    FIELDS(unpaidHistory, beginnerTag, beginnerFinish, saves)

    /// The entry of an offer; for the unpaid chain first the one that is open now. None when there is none.
    BeginnerSaveConfig* GetSave(const std::string& tag, int offerId);
    void AddSave(const std::string& tag, const BeginnerSaveConfig& record) { saves[tag].push_back(record); }
    /// A new entry for the last row that sells the offer; none when no row does.
    static std::optional<BeginnerSaveConfig> GenerateBeginnerSave(int offerId);
    static std::optional<BeginnerSaveConfig> GenerateUnpaidSave(int offerId);
};

}
