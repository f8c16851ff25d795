#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// The coins of the current island, and how coins look.
class CoinMan : public ZRMonoSingleton<CoinMan, endsWithSave(41)> {
public:
    int coinIslandId = 0;  ///< the island whose coins the currency bar shows; 0: the current one
    int nCoinForLastLevel = 0, nIslandIdForLastLevel = 0;  ///< earned in the last level, until the main page shows them

    int getShownIsland() const;
    int getCoin() const;
    int getCoinByMap(const std::string&) const { return getCoin(); }
    void addCoin(int change);  ///< earned: it also counts for the daily tasks
    void setCoinAndIslandIdForLastLevel(int coins, int islandId);
    int getCoinForLastLevel() const { return nCoinForLastLevel; }
    int getIslandIdForLastLevel() const { return nIslandIdForLastLevel; }
    void clearCoinForLastLevel();

    using Picture = std::pair<std::string, std::string>;  ///< atlas and name
    Picture getCommonSpriteFrame(const std::string& islandId) const { return _getCoinSpriteFrame(islandId); }
    Picture getCommonSpriteFrameByMap(const std::string& mapId) const;
    std::string getRewardSpriteFrameName(const std::string& islandId, bool useBigImage = false) const {
        return _getCoinSpriteFrameName(islandId, useBigImage);
    }
    std::string _mapToIsland(const std::string& mapId) const;  ///< whose coins the map pays
    /// The island's own picture of a coin reward; none for a picture that has no variants.
    std::optional<std::string> getFitEffectSpriteName(const std::string& srcImageName, int island) const;
    bool isUsingDifferentCoins() const;
    bool canTryDifferentCoins() const;

protected:
    void Initialize() override {}

private:
    std::string _getCurIslandId() const;
    Picture _getCoinSpriteFrame(const std::string& islandId) const;
    std::string _getCoinSpriteFrameName(const std::string& islandId, bool useBigImage) const;
    static std::optional<std::string> getBaseName(const std::string& srcImageName);
    std::string _getCoinEffectName(const std::string& baseName, int island) const;
};

class DiamondMan : public ZRMonoSingleton<DiamondMan, endsWithSave(6)> {
public:
    int nDiamondForLastLevel = 0;  ///< gems earned in the last level, until the main page shows them

    int getDiammond() const;
    void addDiamond(int delta);
    bool CostDiamond(int delta);  ///< false: not enough, nothing was spent
    void setDiamondForLastLevel(int diamonds) { nDiamondForLastLevel = diamonds; }
    int getDiamondForLastLevel() const { return nDiamondForLastLevel; }
    void clearDiamondForLastLevel() { nDiamondForLastLevel = 0; }

protected:
    void Initialize() override {}
};

}
