#pragma once
#include "engine/ui/scroll_view.h"
#include "game/config/rewards.h"
#include "game/prelude.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/hud/daily_task_entrance_controller.h"
#include "game/ui/hud/entrance_icon.h"

namespace zr {

class NewOfferEntranceController;
class PiggyBankEntranceController;

/// One icon that a feature wants in the HUD.
struct iconInfo {
    bool inLeft = false, inRight = false;
    std::string nickName, name, activityId, cfgType;
    int index = 0;
    std::vector<std::string> islandPlace;  ///< "main", "festival" or the names of activity islands
    int cfgValue = 0;
};

/// The main page's HUD: buttons around the edges, a folding list of secondary buttons beside the box button, and
/// columns of icons at the left and the right for what runs just now. It leaves the screen while a popup covers the
/// page, and the currency bar leaves with it.
class CommonUI : public engine::Component {
public:
    using Place = CurrencyUi::Place;

    static inline engine::Static<Ref<CommonUI>> Instance;
    static Ref<CommonUI> Create();

    // What a tap on a button does; tutorials exchange it for a while
    void SetStoreClickCallback(Callback callback) { bind(storeBtn, std::move(callback)); }
    void SetSettingClickCallback(Callback callback) { bind(settingBtn, std::move(callback)); }
    void SetAchievementClickCallback(Callback callback) { bind(achievementBtn, std::move(callback)); }
    void SetDailyBonusClickCallback(Callback callback) { bind(dailyBonusBtn, std::move(callback)); }
    void SetBackpackClickCallback(Callback callback) { bind(backpackBtn, std::move(callback)); }
    void SetCandyGetClickCallback(Callback callback) { bind(candyGetBtn, std::move(callback)); }
    void SetBoxClickCallback(Callback callback) { bind(boxBtn, std::move(callback)); }
    void SetRewardVideoIconCallback(Callback callback) { bind(rewardVideoBtn, std::move(callback)); }
    void SetFacebookClickCallback(Callback callback) { bind(facebookBtn, std::move(callback)); }
    void SetDailyTaskClickCallback(Callback callback) { bind(dailyTaskBtn, std::move(callback)); }
    void SetTurnTableClickCallback(Callback callback) { bind(turnTableBtn, std::move(callback)); }
    void SetNoAdsClickCallback(const Callback&) {}  ///< that button does nothing
    void BindButton(const ObjectRef& go, bool breathAnim = false);

    void ListAni(bool isOpen, bool isAni = true, float moveTime = 0.2f);  ///< the folding list
    static void LeaveScreen(float time, bool isCurrencyMove = true);      ///< only while a popup is open
    static void EnterScreen(float time, bool isCurrencyMove = true);      ///< only when none is
    void ClickAd();

    // Entrance icons
    void creatEntranceIcons();
    ObjectRef addEntranceIcon(const std::string& iconNodePath, iconInfo& info);
    void TestCreatePiggyBank(bool isForce = false);

    // Gains and prices, as the currency bar shows them
    engine::Seconds AddCoin(int coinCount, CoinType coinType = CoinType::CoinType1, bool needAnim = true,
                            Place fromPos = {}, Callback callback = {}, bool onlyAni = true);
    engine::Seconds AddDiamond(int diamondCount, Place fromPos = {}, bool needAnim = true, Callback callback = {},
                               bool onlyAni = true, int bmType = 0);
    engine::Seconds AddPower(int powerCount, Place fromPos = {}, bool needAnim = true, Callback callback = {});
    engine::Seconds SubCoin(int coinCount, CoinType coinType = CoinType::CoinType1, Place toPos = {},
                            bool needAnim = true, Callback callback = {}, bool withSound = true);
    engine::Seconds SubDiamond(int diamondCount, Place toPos = {}, bool needAnim = true, Callback callback = {},
                               bool withSound = true, bool onlyAni = false);
    void SubPower(int subNum);
    void ResetCurrencyPos();
    static bool CanSubCoin(int num, CoinType coinType);  ///< on the current island
    static bool CanSubCoin(int num, int island, CoinType coinType);
    void AddSugar(int candyCount, bool needAnim = true, Place fromPos = {}, Callback callback = {});
    void SubSugar(int candyCount, Place toPos = {}, bool needAnim = true, Callback callback = {});

    // Boosts fly into the backpack; `callback` hears the number of each arrival
    using Arrived = std::function<void(int)>;
    engine::Seconds AddBoostCount(BoostType type, int count, engine::Vec3 startPos, Arrived callback,
                                  bool onlyAni = false, bool sendBM = true);  ///< opens the list for it
    /// Copies of `iconObj`; without one a backpack is shown for the flight alone.
    engine::Seconds AddBoostCount(BoostType type, int count, engine::Vec3 startPos, Arrived callback,
                                  const ObjectRef& iconObj, bool onlyAni = false, float fromScale = 2.8f,
                                  float toscale = 2);
    engine::Seconds AddUnlimitedBoostCount(const std::shared_ptr<RewardCfg>& cfg, int count, engine::Vec3 startPos,
                                           Callback callback = {}, const ObjectRef& iconObj = {}, bool onlyAni = false,
                                           float fromScale = 2.8f, float toscale = 2);

    // Template
    ObjectRef boxBtn, boxFrame, boxBg, storeBtn, settingBtn, achievementBtn, dailyBonusBtn, backpackBtn;
    ObjectRef spNewDailyBonus, spNewAchievement, spNewBox;  ///< red dots
    ObjectRef onlyShowBackpackBtn, dailyTaskBtn, turnTableBtn, rewardVideoBtn, facebookBtn;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> rewardVideoImg;
    ObjectRef nodeLeft, nodeRight;  ///< hold the entrance icons
    Ref<engine::ScrollView> scrollLeft;
    Ref<engine::CanvasGroup> scrollbar;
    ObjectRef Screen_BottomRight, Screen_BottomLeft, Screen_TopLeft, Screen_Left, Screen_TopRight;
    Ref<DailyTaskEntranceController> dailyTaskEntrance;
    ObjectRef candyGetBtn;
    Ref<engine::Canvas> candyUiCanvas;
    Ref<engine::Image> candyUiImg;
    Ref<engine::Text> candyUiNum;
    ObjectRef IslandSwitch, noAdsBtn;  ///< optional; the HUD itself leaves them as the template has them
    FIELDS_OF(engine::Component, boxBtn, boxFrame, boxBg, storeBtn, settingBtn, achievementBtn, dailyBonusBtn,
              backpackBtn, spNewDailyBonus, spNewAchievement, spNewBox, IslandSwitch, onlyShowBackpackBtn, dailyTaskBtn,
              turnTableBtn, rewardVideoBtn, facebookBtn, rewardVideoImg, nodeLeft, scrollLeft, scrollbar, nodeRight,
              Screen_BottomRight, Screen_BottomLeft, Screen_TopLeft, Screen_Left, Screen_TopRight, dailyTaskEntrance,
              candyGetBtn, candyUiCanvas, candyUiImg, candyUiNum, noAdsBtn)

    bool isBoxOpen = true;  ///< until the first frame closes it
    Ref<CurrencyUi> currencyUi;
    Ref<PiggyBankEntranceController> piggyControl;
    Ref<EntranceIcon> activityControl, activityNoticeControl, boostsWinEntranceController, marathonEntranceController;
    std::array<Ref<NewOfferEntranceController>, 2> newOfferControls;
    void refreshActivities();  ///< the first time also restores them; nothing happens before there is a calendar

protected:
    void onAwake() override;
    void onFirstFrame() override;

private:
    void bind(const ObjectRef& go, Callback callback) { _callbackBinds[go->id()] = std::move(callback); }
    void InitBasicClickEvent();
    void SavePos();
    void ButtonBreath(const ObjectRef& go);
    static void StopBreathAction(const ObjectRef& go);
    static void QEffect(const ObjectRef& go, bool playSound);
    static void BMStartAd(bool forGems);
    void addToBox(const ObjectRef& button, bool isShown);
    void addCheatButton();
    void setBoxFrame(size_t icons, float time);

    void Refresh();
    void refreshAds();
    void announceDailyBonus();
    void refreshBoxDot();
    void onAchievementUpdate();
    void onDailyBonusClaimed();
    void onDailyBonusRefresh();
    void refreshFacebookState(bool isSignedIn);

    void createExtraIcons();
    void createOfferIcons(int island);
    void createActivityIcons();
    Ref<EntranceIcon> showIcon(const std::string& path, iconInfo& info);
    Ref<EntranceIcon>* iconOfActivity(int activityId);
    void scrollWhenLong();
    bool isBlocked(const std::string& name) const { return std::ranges::count(_blockMap, name) > 0; }
    static bool checkIslandPlace(const std::vector<std::string>& places, int islandId, bool isHoliday,
                                 const std::string& activityIslandName);
    void InitPig();
    void UpdatePig();

    void SetCandyNum(int candyNum);
    void flyCandy(bool isGain, int current, int toNum, int count, bool needAnim, Place away, Callback callback);
    engine::Seconds flyToBackpack(const ObjectRef& icon, bool isOwnIcon, int count, engine::Vec3 startPos,
                                  Arrived callback, const std::string& name, float fromScale, float toscale);

    std::unordered_map<int, Callback> _callbackBinds;  // by the button's id
    std::vector<ObjectRef> _breathGoList, boxIcons;
    std::vector<std::string> _blockMap;  // entrances that are not to be made again
    bool rewardVideoBtnBMIsShow = false, isActivityManReady = false, isCreating = false, isDateKnown = false;
    float bottomRightSavePosy = 0, topLeftSavePosy = 0, leftSavePosx = 0, topRightSavePosx = 0;
    engine::Tween candyLanding_;
    std::string candyLayer_;  // while the counter is lifted for a flight
};

}
