#pragma once
#include "game/prelude.h"
#include "game/worldmap/page/arrival_step.h"

namespace zr {

class BgItem;
class IslandConfig;
class LevelConfig;
class LevelItem;
class MapDataConfig;
class MapMarketItemView;
class RewardNpc;
class RoundItem;
struct PopWindowInfo;
enum class BoostType;
enum class GuiderStep;

/// An island on the main page. Its template holds all slots, rounds, markets and arrows; this binds them to the player's
/// progress, shows what a new round or map brings, and has the steps of the arrival chain.
class IslandItem : public engine::Component {
public:
    std::vector<Ref<BgItem>> bgs;
    std::vector<Ref<MapMarketItemView>> maps;  ///< each on an object "market_" + map id
    std::vector<Ref<RoundItem>> rounds;
    std::vector<Ref<LevelItem>> levels;  ///< each on an object named by its display id
    std::shared_ptr<IslandConfig> config;
    Ref<engine::Template> levelPrefab;
    Ref<RewardNpc> _npc;
    ObjectRef nextIsland, previouIsland;  ///< the arrows; either may be missing
    int nextIslandIndex = 0, previouIslandIndex = 0, currentIndex = 0;
    bool isbeginnerShowed = false;  ///< the beginner gift was offered during this visit
    void fields(engine::Fields& f) override;

    void Init(const std::shared_ptr<IslandConfig>& islandConfig);

    // The first match, or null
    Ref<MapMarketItemView> GetMap(const std::string& mapid) const;
    Ref<RoundItem> GetRound(int index) const;
    Ref<LevelItem> GetLevel(const std::shared_ptr<LevelConfig>& level) const;  ///< among the slots that have a level
    Ref<LevelItem> GetLevel(int displayId) const;
    Ref<LevelItem> GetLevelByName(const std::string& name) const;

    void OnRoundChanged(int mapId);  ///< the id of the map that opened with the round, or 0
    /// Leads to the level to play next and opens it. False when there is none, also when the view moves to a box.
    bool tryShowRecommendResult(const MapDataConfig& mapDataConfig, bool ignoreMapCompare);
    void Move2NextIsland();
    void Move2PreviouIsland();

    std::vector<ArrivalStep> GetActionList();  ///< the arrival chain of this visit
    void GuidNextIsland();                     ///< the tutorial that points at the next island's arrow
    bool isClosed() const;                     ///< a new island, whose first restaurant is still to be opened

    /// Begins a boost's lesson at its stand. The ids are those that analytics know its two halves by.
    void BoostGuid(BoostType type, GuiderStep step, int giveId, int guideId);

    // The steps of the arrival chain (game/worldmap/arrival). Each moves the chain on exactly once, or ends it.
    // What the player has earned
    void CheckCompensate();  ///< shows all that was granted but never seen
    void WelcomeBackReward();
    void CheckActivityEndReward();
    void CheakSettlement();  ///< the last level's coins, gems and key
    void CheckPiggyBankAnim();
    void CheckCollectionAnim();
    void CheckDailyTaskPop();
    // Videos for goods; these steps hand a `PopWindowInfo` on
    static void RVCheck(PopWindowInfo& info);
    static void GetRand(PopWindowInfo& info);
    void CheckMysteryChestDiaAndCoin();
    void CheckMysteryChest(const engine::Any& args);
    void CheckAddCoinPop(const engine::Any& args);
    void CheckDiamondPopup(const engine::Any& args);
    // Adverts, offers and prompts
    void CheckPlayInterstitialVideo();
    void CheckNoAdsPop();
    void CheckBeginnerGiftWindow();
    void CheckTimeLimitPackage();
    void checkPiggybankActivity();
    void checkDailyBonusPopup();
    void popupRateUs();
    void checkAchievement();
    void CheckFaceBookPop();
    static bool isTimeToSignIn();  ///< slot 10 was just won for the first time, by somebody without an account
    // Activities and notices
    void CheckActivity(const engine::Any& args);  ///< the index among the open activities
    void checkPopupBeginnerNotice();
    void CheckLevelActivity();
    void CheckMarathonQuitPop();
    void CheckBlockAccountPop();
    void CheckNotifacationPop();
    void CheckIOSNotification1();
    void CheckIOSNotification2();
    // The way on
    void CheackUnlockNewMap();
    void CheckLevelPopUp();
    void CheckLevelPopUp2();  ///< leads to a key that the round still lacks
    void CheckLevelPopUpForIslandChange();
    void CheckFinal();
    // Tutorials (game/tutorials/map)
    void CheckChooseLevelGuid();
    void CheckOpenFragmentGuid();
    void CheckUPGRADE_FOODGuid();
    void CheckOPEN_FRAGMENT_2Guid();
    void CheckLEVEL_KEY_GETGuid();
    void CheckBoostGuid();
    void CheckDailyTaskGuid();
    void CheckNextIslandGuid();
    void CheackUnlockFirstMap();
    void CheckFragmentGuid();

protected:
    void onEnable() override;
    void onDisable() override;

private:
    void bindArrow(const ObjectRef& arrow, void (IslandItem::*move)());
    engine::Routine celebrateMap(Ref<MapMarketItemView> market);
    void generateLevels(Callback then);
    void focusNewestLevel();

    engine::Seconds showTime_ = 0;  // until all that a level brought has landed
};

}
