#include "game/retention/piggybank/piggy_bank_config.h"

#include "game/config/tables/shop.h"

namespace zr {

void piggyBankConfig::unmarshal(const PiggyBankConfigTemplate& row) {
    row.fill(*this);
    bonusDiamond = parseList(row.bonusDiamond);
    shopItemId = parseList(row.shopItemId);
    iapLevel = parseList(row.iapLevel);
    Base = parseList(row.Base);
    limit = parseList(row.limit);
    open = true;
}

piggyBankConfig::List piggyBankConfig::parseList(const std::string& text) {
    if (!text.starts_with('[') || !text.ends_with(']')) return {};
    List entries;
    for (const std::string& entry : engine::split(text.substr(1, text.size() - 2), ",")) {
        const auto number = engine::tryParseInt(entry);
        if (!number) return {};
        entries.push_back(engine::toText(*number));
    }
    return entries;
}

int piggyBankConfig::gemsForWin(int winGems, int stored, int base, int ceiling) const {
    if (stored >= base) return std::min(winGems * limitFactor, ceiling - stored);
    const int gems = winGems * baseFactor;
    if (stored + gems < base) return gems;
    return (base - stored + baseFactor - 1) / baseFactor * baseFactor;
}

}
