#include "game/activities/activity_man.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/foundation/input/input_manager.h"
#include "game/state/game_world.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/arrival/pop_window_info.h"
#include "game/worldmap/island/island_item.h"

namespace zr {

namespace {

using Steps = std::vector<ArrivalStep>;

Steps join(std::initializer_list<Steps> runs) {
    Steps all;
    for (const Steps& run : runs) all.insert(all.end(), run.begin(), run.end());
    return all;
}

/// Asks every open activity, also after one has said yes.
bool anyActivity(bool (IActivity::*question)() const) {
    const auto open = ActivityMan::getInstance()->getOpenActivitys();
    return std::ranges::count_if(open, question) > 0;
}

bool hasVideoOffer() {
    PopWindowInfo info;
    IslandItem::RVCheck(info);
    return info.offersAny();
}

#define STEP(name) step(#name, &IslandItem::name)

/// The eight chains, and the runs of steps that they share.
class ArrivalLists {
public:
    explicit ArrivalLists(IslandItem& island) : island_(&island) {}

    Steps GetEnterFromLaunchList() const {
        return join({welcome(), STEP(CheckNotifacationPop), settlement(), tutorials(), STEP(CheackUnlockFirstMap),
                     adverts(), STEP(CheckActivityEndReward), offers(), STEP(checkPopupBeginnerNotice),
                     STEP(CheckLevelActivity), activities(), freeCurrency(), prompts(), STEP(checkAchievement),
                     STEP(CheackUnlockNewMap), STEP(CheckFaceBookPop), closing()});
    }
    Steps GetHasActivityRewardFromLaunchList() const {
        return join({welcome(), STEP(CheckNotifacationPop), settlement(), tutorials(), adverts(),
                     STEP(checkPopupBeginnerNotice), activities(), offers(), freeCurrency(), prompts(), closing()});
    }
    Steps GetMarathonForceQuitList() const {
        return join({welcome(), settlement(), tutorials(), adverts(), offers(), STEP(CheckLevelActivity),
                     STEP(checkPopupBeginnerNotice), STEP(CheckMarathonQuitPop), activities(), freeCurrency(),
                     prompts(), STEP(checkAchievement), STEP(CheckFaceBookPop), closing()});
    }
    Steps BackFromCookingSceneNormalList() const {
        const Steps early = freeCurrencyIfOffered();
        const Steps late = early.empty() ? freeCurrencyIfOffered() : Steps();
        return join({returning(), settlement(), STEP(CheckIOSNotification1), tutorials(), early, pause(), adverts(),
                     missedEndReward(), STEP(CheckNotifacationPop), STEP(checkPopupBeginnerNotice), late, offers(),
                     STEP(CheckLevelActivity), activities(), prompts(), STEP(checkAchievement), STEP(CheckFaceBookPop),
                     STEP(CheckIOSNotification2), closing()});
    }
    Steps GetHasActivityRewardBackFromCookingList() const {
        return join({returning(), settlement(), tutorials(), freeCurrencyIfOffered(), adverts(),
                     STEP(CheckNotifacationPop), STEP(checkPopupBeginnerNotice), activities(), offers(),
                     STEP(CheckLevelActivity), prompts(), STEP(checkAchievement), signIn(), closing()});
    }
    Steps GetMarathonFailedList() const {
        return join({returning(), settlement(), STEP(CheckIOSNotification1), tutorials(), adverts(),
                     STEP(checkPopupBeginnerNotice), activities(), freeCurrency(), offers(), STEP(CheckLevelActivity),
                     prompts(), STEP(checkAchievement), STEP(CheckIOSNotification2), closing()});
    }
    Steps GetIslandChangeList() const {
        return join({landing(), STEP(CheckPlayInterstitialVideo), STEP(checkPiggybankActivity), activities(),
                     freeCurrency(), STEP(checkDailyBonusPopup), STEP(CheckFinal)});
    }
    Steps GetIslandChangeForPopLevelList() const {
        return join({landing(), STEP(CheckLevelPopUpForIslandChange), STEP(CheckFinal)});
    }

private:
    Steps opening() const { return join({STEP(CheckBlockAccountPop), STEP(CheckCompensate)}); }
    Steps welcome() const { return join({opening(), STEP(WelcomeBackReward)}); }
    /// The welcome of a player who did not start the game anew, or whose date was not known in time for the launch.
    Steps returning() const {
        storage().checkConsecutiveLoginDay();
        return PlayerPrefsEx::GetInt("is7DayBack") == 1 ? welcome() : opening();
    }
    Steps landing() const { return join({opening(), STEP(CheackUnlockFirstMap), STEP(CheackUnlockNewMap)}); }
    Steps settlement() const {
        return join(
            {STEP(CheakSettlement), STEP(CheckPiggyBankAnim), STEP(CheckCollectionAnim), STEP(CheckDailyTaskPop)});
    }
    Steps tutorials() const {
        return join({STEP(CheckChooseLevelGuid), STEP(CheckOpenFragmentGuid), STEP(CheckUPGRADE_FOODGuid),
                     STEP(CheckOPEN_FRAGMENT_2Guid), STEP(CheckLEVEL_KEY_GETGuid), STEP(CheckBoostGuid),
                     STEP(CheckDailyTaskGuid), STEP(CheckNextIslandGuid)});
    }
    Steps adverts() const { return join({STEP(CheckPlayInterstitialVideo), STEP(CheckNoAdsPop)}); }
    Steps offers() const {
        return join({STEP(CheckBeginnerGiftWindow), STEP(CheckTimeLimitPackage), STEP(checkPiggybankActivity)});
    }
    Steps activities() const {
        return Steps(ActivityMan::getInstance()->getOpenActivitys().size(), STEP(CheckActivity).front());
    }
    /// What an event owed at its end, for a player who does not start the game anew.
    Steps missedEndReward() const {
        return PlayerPrefsEx::GetString("activityEndReward").empty() ? Steps() : STEP(CheckActivityEndReward);
    }
    /// The offer to sign in has a single chance, which an event's gift must not take.
    Steps signIn() const { return IslandItem::isTimeToSignIn() ? STEP(CheckFaceBookPop) : Steps(); }
    Steps freeCurrency() const {
        return join({STEP(CheckMysteryChestDiaAndCoin), STEP(CheckMysteryChest), STEP(CheckAddCoinPop),
                     STEP(CheckDiamondPopup)});
    }
    Steps freeCurrencyIfOffered() const { return hasVideoOffer() ? freeCurrency() : Steps(); }
    Steps prompts() const { return join({STEP(checkDailyBonusPopup), STEP(popupRateUs)}); }
    Steps closing() const {
        return join({STEP(CheckLevelPopUp), STEP(CheckLevelPopUp2), STEP(CheckFragmentGuid), STEP(CheckFinal)});
    }

    /// A breath between the level's rewards and the offers.
    Steps pause() const {
        const auto wait = [island = island_](const engine::Any&) {
            InputManager::SetTouchEnable(false);
            engine::delay(0.3, island, [next = NextStep(island.get())] {
                engine::logError("delay call");
                next();
            });
        };
        return {{"pause", wait}};
    }

    Steps step(const char* name, void (IslandItem::*run)()) const {
        return {{name, [island = island_, run](const engine::Any&) { (*island.*run)(); }}};
    }
    Steps step(const char* name, void (IslandItem::*run)(const engine::Any&)) const {
        return {{name, [island = island_, run](const engine::Any& argument) { (*island.*run)(argument); }}};
    }

    Ref<IslandItem> island_;
};

#undef STEP

}

std::vector<ArrivalStep> IslandItem::GetActionList() {
    const auto marathon = ActivityMan::getInstance()->getActivity<MarathonActivity>(ActivityId::MARATHON);
    if (marathon) marathon->CheckForceQuit();

    const ArrivalLists lists(*this);
    switch (GameWorld::getInstance()->enterMainSceneReason) {
        case EnterMainSceneReason::islandChange: return lists.GetIslandChangeList();
        case EnterMainSceneReason::islandChangeForPopLevel: return lists.GetIslandChangeForPopLevelList();
        case EnterMainSceneReason::none: {
            const bool wasQuitInLevel = anyActivity(&IActivity::ForceQuit);
            if (anyActivity(&IActivity::checkPopupNotice)) return lists.GetHasActivityRewardFromLaunchList();
            return wasQuitInLevel ? lists.GetMarathonForceQuitList() : lists.GetEnterFromLaunchList();
        }
        default:
            if (anyActivity(&IActivity::checkPopupNotice)) return lists.GetHasActivityRewardBackFromCookingList();
            if (marathon && marathon->isOpen() && marathon->back) return lists.GetMarathonFailedList();
            return lists.BackFromCookingSceneNormalList();
    }
}

}
