#pragma once
#include <string>

namespace zr {

enum class EVideoAdImp { Life, Double, Coin, Gem, Gift, DailyTask, DailyBonus, FailAddCustomer, FailAddTime, Wheel };
enum class EVideoAdClick {
    Life,
    Double,
    Coin,
    Gem2,
    Gem1,
    Gift,
    DailyTask,
    DailyBonus,
    FailAddCustomer,
    FailAddTime,
    Coin2,
    Coin3,
    Wheel
};
enum class EUseAct { Boost, Gem, Gem50, Gem100, Gem200, Gem500, UsegemsLives, UsegemsResource, UsegemsUpgrade };

/// Milestones for the attribution service. The table `Adjust` gives each key its token, and says which of them are
/// sent only once.
class AdJustHelper {
public:
    static constexpr const char* SaveKey = "adjustSave";  ///< the once-only tokens that were sent: "#a#b"

    static void SendAdjust(const std::string& para, bool onlyonce);
    static void SendAdjustByKey(const std::string& key);

    static void VideoAdImp(EVideoAdImp kind);
    static void VideoAdClick(EVideoAdClick kind);
    static void SendAdltv();
    static void Stay30sStoreActImp();
    static void PayPayActPay(int count);
    static void PaySuccessCount();
    static void RewardVideoAdClick(int count);
    static void UseAct(EUseAct kind);
    static void JudgeSendUseGems(int gemCount);
    static void JudgeSendLoginDays(int totalDays);
    static void ShopPassLv(int kitchen_id);
    static void StarPassLv(int levelId, int star);
};

}
