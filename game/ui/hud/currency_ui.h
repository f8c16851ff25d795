#pragma once
#include "engine/ui/graphic.h"
#include "game/foundation/actions/cc_moves.h"
#include "game/foundation/input/event_trigger_listener.h"
#include "game/foundation/util/game_util.h"
#include "game/prelude.h"
#include "game/state/economy/currency_flights.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/hud/currency_state.h"
#include "game/ui/hud/effect_context.h"

namespace zr {

/// The currency bar: the coins of one island, the gems, and the energy with its countdown. It rests at the top of the
/// main page. While a popup asks for it, it stands at the left with the counters that the popup wants; on other pages
/// it exists only then.
///
/// Gains and prices fly between the counters and a place on the screen. What such a flight pays, starts or calls back
/// happens when it lands, in one step. A newer flight of the same counter lands a payment at once. A page that ends
/// drops a payment in coins, with nothing paid and nothing delivered. Gems are paid at the call, so their callback
/// always comes, at the latest when the page ends. On a bar that was removed everything lands at once.
class CurrencyUi : public engine::Component {
public:
    using Place = std::optional<engine::Vec3>;  ///< in the world; none: the middle of the screen

    static inline engine::Static<Ref<CurrencyUi>> Instance;
    static Ref<CurrencyUi> getInstance();  ///< makes one at the left when there is none
    static Ref<CurrencyUi> Create(bool isFromCommonUI);
    static bool isMapFree();    ///< no popup covers the main page, where the bar then keeps its usual place
    static void deliverPaid();  ///< before a page is left: calls back for the gems that are on their way
    /// What they bring is granted, but not all of it counts yet.
    bool hasFlights() const { return !flights_.empty(); }

    // Energy
    void CheckPowerState();
    void UpdatePowerTime() { CheckPowerState(); }
    void SetPowerTime(const std::string& text);
    void UpdatePowerNumUpperLimit(bool isPurchase);
    void SubPower(int subNum);

    // Places
    void SetActiveCurrency(bool isCoinActive, bool isDiamondActive, bool isPowerActive, bool isUIMove = false,
                           bool isEnableClick = true, bool isForcePos = true, int islandId = 0);
    void SetActiveCurrency(const PopupWindow::CurrencyState& state);  ///< at the left, also without `isLeft`
    void ResetPosX();  ///< to its rest, out of the screen while a popup is open; off the main page the bar ends
    void ResetPos(bool withAni = false);
    void LeaveScreen(float time, Callback callback = {});
    void EnterScreen(float time);
    void SmallUI(float scale, float posX);
    void SetCoinActive(bool active) { coinUiCanvas->object()->setActive(active); }
    void SetDiamondActive(bool active) { diamondUiCanvas->object()->setActive(active); }
    void SetPowerActive(bool active) { powerUiCanvas->object()->setActive(active); }
    void SetAllActive(bool isActive);
    void SetCoinSorting(const std::string& layer) { setLayer(CoinType::CoinType1, layer); }
    void SetDiamondSorting(const std::string& layer) { setLayer(CoinType::Diamond, layer); }
    void SetPowerSorting(const std::string& layer) { setLayer(CoinType::Power, layer); }
    void RestoreCoinSorting() { SetCoinSorting("GameUI"); }
    void RestoreDiamondSorting() { SetDiamondSorting("GameUI"); }
    void RestorePowerSorting() { SetPowerSorting("GameUI"); }

    // Gains and prices. All answer when they land, 0 without animation. `onlyAni`: the balance was changed by the
    // caller, and only what is displayed follows. `bmType`: the source for analytics, 0 for none.
    engine::Seconds AddCoin(int coinCount, CoinType coinType = CoinType::CoinType1, bool needAnim = true,
                            Place fromPos = {}, Callback callback = {}, bool onlyAni = true, int bmType = 0);
    engine::Seconds AddDiamond(int diamondCount, Place fromPos = {}, bool needAnim = true, Callback callback = {},
                               bool onlyAni = true, int bmType = 0);
    engine::Seconds AddPower(int powerCount, Place fromPos = {}, bool needAnim = true, Callback callback = {},
                             float oriScale = 0.45f, const std::string& particlePath = kGainTrail, bool onlyAni = true);
    engine::Seconds AddUnlimitedPower(int64_t timeInSeconds, Place fromPos = {}, Callback callback = {},
                                      float oriScale = 0.45f, const std::string& particlePath = kGainTrail,
                                      bool needAnim = true);
    engine::Seconds SubCoin(int coinCount, CoinType coinType = CoinType::CoinType1, Place toPos = {},
                            bool needAnim = true, Callback callback = {}, bool withSound = true);
    engine::Seconds SubDiamond(int diamondCount, Place toPos = {}, bool needAnim = true, Callback callback = {},
                               bool withSound = true, bool onlyani = false);

    /// Copies of an icon fly one after the other, with a trail and a burst at the end. `everyMoveCallback` hears the
    /// number of each arrival, from 1; of a great many only some fly, and the last has the number `count`. A new flight
    /// of the same name stops what has not started yet.
    engine::Seconds HeartMoveBezierAni(engine::Vec3 startPos, engine::Vec3 endPos, int count, const ObjectRef& iconObj,
                                       std::function<void(int)> everyMoveCallback, const std::string& name,
                                       int flyDir = 1, float fromScale = 0.45f, float toScale = 0.45f,
                                       const std::string& particlePath = kGainTrail,
                                       const std::string& startSound = "Common_Coin",
                                       const std::string& completeSound = "Common_CoinFly",
                                       const std::string& particleEndPath = kLanding);
    /// The same by way of a place beside the start, where each rests for a moment.
    engine::Seconds HeartMoveAnimation(engine::Vec3 startPos, engine::Vec3 endPos, int count, const ObjectRef& iconObj,
                                       std::function<void(int)> everyMoveCallback, const std::string& name,
                                       float moveScale = 0.45f);
    /// Fits the time of one icon and the pause between two into a budget.
    static EffectContext createMovingEffect(engine::Vec3 to, engine::Vec3 from, float maxTotalTime, float maxDuration,
                                            float maxInterval, float minDuration, float minInterval, float normal,
                                            float delta);
    /// A bow to the left of the direction of flight, for `flyDir` 1.
    static CCBezierConfig EffectPath(engine::Vec2 fromPoint, engine::Vec2 toPoint, float normalPointFactor,
                                     float deltaInNormalFactor, float deltaInDirectionFactor,
                                     float lastSegmentWithHeightRatio, int flyDir);
    static CCBezierConfig EffectPathSub(engine::Vec2 fromPoint, engine::Vec2 toPoint);  ///< up early, flat at the end

    // Template. Each counter has its own canvas and an "iconImg", the flying icon, which is flat between flights.
    ObjectRef panel, coinUiImg, coinIcon, diamondUiAdd, powerUiAdd;
    Ref<engine::Canvas> coinUiCanvas, diamondUiCanvas, powerUiCanvas;
    Ref<engine::Text> coinUiNum, diamondUiNum, powerUiNum, powerUiTime;
    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> powerUiImg;
    float powerUiOffsetX = 0;  ///< of a label beside which no "+" is shown
    int maxHeartAnimCount = 15;
    FIELDS_OF(engine::Component, panel, coinUiCanvas, coinUiImg, coinUiNum, coinIcon, diamondUiCanvas, diamondUiNum,
              diamondUiAdd, powerUiCanvas, powerUiNum, powerUiTime, powerUiImg, powerUiAdd, powerUiOffsetX,
              maxHeartAnimCount)

    Ref<EventTriggerListener> diamondUiListener, powerUiListener;
    bool isLeft = false;
    float currencyImgPosY = 4.9f;  ///< the height in the world at which icons arrive
    float flyDuration = 0.5f;      ///< of one icon of the last flight

protected:
    void onAwake() override;
    void onEnable() override;
    void onDisable() override;
    void onDestroy() override;
    void onQuit() override { landPaid(); }

private:
    static inline const std::string kGainTrail = "Particles/Partical_Prefab/Common/tail01.prefab",
                                    kLanding = "Particles/Partical_Prefab/Common/add_get.prefab";
    struct Flight;
    struct Rewards;
    using FlightPtr = std::shared_ptr<Flight>;

    void SetNum(CoinType type, int count);
    void SetCoinNum(int count) { SetNum(CoinType::CoinType1, count); }
    void SetDiamondNum(int count) { SetNum(CoinType::Diamond, count); }
    void SetChangingNum(CoinType type, float number);  // of a label that counts: whole steps only
    void SetChangingCoinNum(float number) { SetChangingNum(CoinType::CoinType1, number); }
    void SetChangingDiamondNum(float number) { SetChangingNum(CoinType::Diamond, number); }
    void RefreshPowerState(const std::string& text);
    void OnCoinOrPowerChang(CoinType changed);
    void showBalance(CoinType type);
    void showIsland(int island);
    void LeftPos(const std::vector<CoinType>& types, bool isEnableClick, bool isForcePos);
    void shiftLabel(const Ref<engine::Text>& label, bool shifted);
    bool removeOffMainPage();
    void standAt(std::string_view anchor, engine::Vec3 place);
    void onGemsTapped();
    void onEnergyTapped();

    const Ref<engine::Canvas>& canvasOf(CoinType type) const;
    ObjectRef iconOf(CoinType type) const;
    void setLayer(CoinType type, const std::string& layer);
    void setTappable(CoinType type, bool tappable);
    void count(CoinType type, int to, engine::Seconds wait, engine::Seconds time);

    void takeRewards();
    void lift(CoinType type);
    bool makeWayFor(CoinType type);
    void landNow(const FlightPtr& flight);
    void landAll();
    void landPaid();
    void schedule(engine::Seconds time, Flight flight);
    void land(const FlightPtr& flight);
    void finish(const FlightPtr& flight);
    bool isFlying(CoinType type, bool landedToo) const;
    engine::Seconds fly(CoinType type, int icons, Place from, float fromScale, float toScale, const std::string& trail);
    int grant(CoinType type, int island, int count, bool onlyAni);
    engine::Seconds gain(CoinType type, int toNum, int icons, bool needAnim, Place from, Callback callback);
    engine::Seconds spend(CoinType type, int island, int price, Place to, bool needAnim, Callback callback,
                          bool withSound, bool onlyani);

    struct Counter {
        int shown = 0;  // on the label, which may still count
        engine::Tween counting;
        std::string layer = "GameUI";  // given back when the last flight is over
        bool tapsPaused = false;       // by a flight, until it lands
        bool isBehind = false;         // the balance changed during a flight
    };
    std::map<CoinType, Counter> counters_;
    std::vector<FlightPtr> flights_;
    std::unique_ptr<CurrencyFlights> rewards_;
    bool isRemoved_ = false;
};

}
