/*
 * Declares the static calls through which the game reports to the behaviour tracker. The
 * dictionary functions build what events have in common; the adverts, store and activity events
 * add their own values to such a map and pass the result to TrackEvents. Overloads let a caller
 * name a coin, a boost, a page or a kind of video by its enum instead of by text. An empty shared
 * map is the sign that there is no level, and such events are dropped, apart from a purchase,
 * which builds its map without that check.
 */
#pragma once
#include "game/foundation/singletons.h"
#include "game/services/account/zr_auth_system.h"

namespace zr {

// Declaring the enums without their values is enough to pass them by value here, but a caller that
// names a value needs the full definition. The classes and structs below appear only behind
// pointers, references and vectors, so a caller that builds one must include its header.
enum class BoostType;
enum class CoinType;
enum class ERewardVideoType;
class LevelConfig;
class RewardCfg;
struct LevelResult;
struct PelgarVerifyResult;
struct RewardData;

/// Where a resource came from or went to.
enum class ResourcesFromType {
    // The get_ values are meant for gains and the use_ values for spending, but the gain and the
    // use functions take the same type, so the compiler will not notice a value from the wrong
    // group.
    none,
    get_purchase,
    get_vad,
    get_lv,
    get_lvbox,
    get_restaurant,
    get_dailytask,
    get_dailytaskgift,
    get_achievement,
    get_gem,
    get_daily,
    get_food_rush,
    get_marathon,
    get_code,
    get_fblogin,
    get_back,
    get_wheel,
    use_upgrade,
    use_lifes,
    use_props,
    use_coin,
    use_lv,
    use_props_secondchance,
    use_gem_secondchance,
    use_props_fail,
    use_gem_fail,
    use_gem_retask,
    use_infinite_prop,
    use_wheel
};
// Repeats the enumerators above in the same order. A new source has to be added in both places.
ENGINE_ENUM(ResourcesFromType, none, get_purchase, get_vad, get_lv, get_lvbox, get_restaurant, get_dailytask,
            get_dailytaskgift, get_achievement, get_gem, get_daily, get_food_rush, get_marathon, get_code, get_fblogin,
            get_back, get_wheel, use_upgrade, use_lifes, use_props, use_coin, use_lv, use_props_secondchance,
            use_gem_secondchance, use_props_fail, use_gem_fail, use_gem_retask, use_infinite_prop, use_wheel)
/// The page of a button that offers a rewarded video.
enum class AdFromType {
    // Stands for "no page". The overload that takes an ERewardVideoType sends nothing when the
    // kind maps to this value, while the overload that takes a page does not check for it.
    none,
    vaddouble,
    vadcoin,
    vadgem1,
    vadgem2,
    vadgift,
    vadlife,
    vaddailytask,
    vadlogin,
    vadcustomer,
    vadtime,
    vadcoin2,
    vadcoin3,
    vadwheel
};
// The page goes out by its name as event_page, so renaming an enumerator changes the reported data
// as well as the code.
ENGINE_ENUM(AdFromType, none, vaddouble, vadcoin, vadgem1, vadgem2, vadgift, vadlife, vaddailytask, vadlogin,
            vadcustomer, vadtime, vadcoin2, vadcoin3, vadwheel)
enum class AdBmState { show_button, show_ad, click_ad, complete_ad };
// Sent by name as ads_status, so these spellings are part of the reported data too.
ENGINE_ENUM(AdBmState, show_button, show_ad, click_ad, complete_ad)
enum class EAiHelpEntrance { contactBtn, rateUs, blockAccount };

/// What the player does, told to the behaviour tracker. Events that take no level report the newest one; without a
/// level only a purchase is sent.
class DunlinTrackHelper : public ZRMonoSingleton<DunlinTrackHelper, endsWithSave(24)> {
public:
    using Dic = engine::OrderedMap<std::string, engine::Any>;

    // What all events share
    static Dic GetLevelDic(const LevelConfig* levelConfig);  ///< where the player is; empty without a level
    static Dic GetResourcesInfoDic(int island);              ///< what the player owns; -1: on the island of the coins
    static Dic GetBaseInfo(const LevelConfig* levelConfig);  ///< both
    static int GetTovKitchenId(const std::string& mapId);
    static std::string Cast2TovString(const RewardCfg& rewardCfg);  ///< "" for goods that are not reported

    // Levels
    /// Also sends the event.
    static Dic GetLevelResult(const LevelConfig* levelConfig, const std::string& exit, const LevelResult* result);
    static void LevelReSultUserSet(const LevelConfig* levelConfig, const std::string& exit);

    // Resources gained and spent
    static void SendReourceGetEvent(const LevelConfig* levelConfig, const std::string& resType,
                                    const std::string& res_source, int changeCount, const std::string& purchase_id = "",
                                    const std::string& ads_type = "", const std::string& event_page = "");
    // Scoped enums never convert to text or to each other, so coin, boost and plain text calls
    // cannot be taken for one another.
    static void SendReourceGetEvent(const LevelConfig* levelConfig, CoinType coinType, ResourcesFromType source,
                                    int changeCount, const std::string& purchase_id = "",
                                    const std::string& ads_type = "", const std::string& event_page = "");
    static void SendReourceGetEvent(const LevelConfig* levelConfig, BoostType boost, ResourcesFromType source,
                                    int changeCount, const std::string& purchase_id = "",
                                    const std::string& ads_type = "", const std::string& event_page = "");
    static void SendReourceGetEvent(const LevelConfig* levelConfig, const std::string& res_source,
                                    const std::vector<RewardData>& rewards, const std::string& purchase_id = "",
                                    const std::string& ads_type = "", const std::string& event_page = "");
    static void SendResourceUseEvent(const LevelConfig* levelConfig, const std::string& resType,
                                     const std::string& res_source, int changeCount, int island);
    // The island has no default here, so the caller must say which one the coins were spent on;
    // the boost overload below takes none.
    static void SendResourceUseEvent(const LevelConfig* levelConfig, CoinType coinType, ResourcesFromType source,
                                     int changeCount, int island);
    static void SendResourceUseEvent(const LevelConfig* levelConfig, BoostType boost, ResourcesFromType source,
                                     int changeCount);
    // The source follows the rewards here, whereas the gain overload for rewards takes its source
    // first and as text.
    static void SendResourceUseEvent(const LevelConfig* levelConfig, const std::vector<RewardData>& rewards,
                                     ResourcesFromType source);

    // Adverts, shop, activities, support
    static void SendVideoADEvent(AdFromType page, AdBmState state, const std::string& platform);
    // Translates the kind into a page and forwards to the overload above; a kind without a page is
    // not reported.
    static void SendVideoADEvent(ERewardVideoType kind, AdBmState state, const std::string& platform);
    static void SendVideoInterstitialEvent(const std::string& platform);
    static void SendShopClickEvent(const std::string& shopSource);
    static void SendBuyButtonClickEvent(const std::string& purchase_id);
    // Sends the event for every outcome, but only a paid one goes on to change the player's
    // totals.
    static void SendPurchaseEvent(const PelgarVerifyResult& result);
    // leftTime is in seconds and is reported in whole hours.
    static void SendFoodRushEvent(int localId, int stage, int64_t leftTime);
    // Works with the level it is given, not the newest one; a null level only logs an error.
    static void SendMarathon(const LevelConfig* levelConfig, const std::string& progressSelect);
    static void SendAIHelpShow(EAiHelpEntrance entrance);

    // The player
    static void login();
    static void SendFirstLoginData();
    static void SendLastLoginData();
    static void SendFristInstallChannel(const std::string& channel);
    static void _SendDeviceUID();
    static void SendLoginChannel(ZRAuthLoginPlatform platform);
    static void SendUserLogin(const std::string& bid, ZRAuthLoginPlatform platform);

    // Own maps
    static void TrackEvents(const std::string& eventName, const Dic& map);
    static void TrackUserSetOnce(const Dic& map);
    static void TrackUserSet(const Dic& map);
    // Each value is an amount to add to the player's running total, as with the dollars of a
    // purchase.
    static void TrackUserAdd(const Dic& map);
    static void TrackUserAdd(const std::string& name);  ///< by 1
    static void UserSetDic(const std::string& key, const engine::Any& value);
    // Sends nothing, unlike the overload with a key: it only hands the caller an empty map to
    // start from.
    static Dic UserSetDic() { return {}; }

protected:
    // Nothing to set up, as the functions declared here are all static.
    void Initialize() override {}
};

}
