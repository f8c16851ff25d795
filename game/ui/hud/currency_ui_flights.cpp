#include "game/foundation/actions/cc_ease.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/util/data_manager.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/progress/island_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/hud/effect_context.h"

namespace zr {

using engine::Seconds;
using engine::Vec2;
using engine::Vec3;
using Balance = GameDataManager;

namespace {
int within(int64_t balance) { return int(std::clamp<int64_t>(balance, 0, Balance::MAX_COIN)); }

void playSound(const std::string& name) {
    if (!name.empty()) SoundManager::ExecuteEvent(name);
}
std::string_view nameOfFlight(CoinType type) {
    return type == CoinType::Diamond ? "HeartMoveAnimationDiamond"
           : type == CoinType::Power ? "HeartMoveAnimationPower"
                                     : "HeartMoveAnimationCoin";
}
}

/// One gain or price on its way, until its landing and the bounce after it are over.
struct CurrencyUi::Flight {
    CoinType type;
    Callback change;            // what the landing pays or starts
    bool mustLand = false;      // a newer flight lands it at once, instead of forgetting its callback
    bool isPaid = false;        // so its callback outlasts the page
    std::optional<int> leaves;  // on the label, in place of a balance that the caller has yet to change
    float (*bounce)(const ObjectRef& icon, Callback) = nullptr;
    Callback callback;

    bool hasLanded = false;
    engine::Tween next;  // the landing, then the end of the bounce
};

/// Rewards and prices of the rules fly through the bar as long as there is one.
struct CurrencyUi::Rewards final : CurrencyFlights {
    explicit Rewards(CurrencyUi& bar) : bar(bar) { use(); }
    Seconds AddDiamond(int count, const Flight& flight) override {
        return bar.AddDiamond(count, flight.from, /*needAnim=*/true, flight.landed);
    }
    Seconds AddCoin(int count, const Flight& flight) override {
        return bar.AddCoin(count, CoinType::CoinType1, /*needAnim=*/true, flight.from, flight.landed);
    }
    Seconds AddPower(int count, const Flight& flight) override {
        return bar.AddPower(count, flight.from, /*needAnim=*/true, flight.landed);
    }
    Seconds AddBoostCount(BoostType boost, int count, const Flight& flight) override {
        const Ref<CommonUI>& hud = *CommonUI::Instance;
        if (!hud || count <= 0) return CurrencyFlights::AddBoostCount(boost, count, flight);
        const auto arrived = [count, landed = flight.landed](int number) {
            if (number == count && landed) landed();
        };
        return hud->AddBoostCount(boost, count, flight.from, arrived, /*iconObj=*/nullptr, /*onlyAni=*/true,
                                  /*fromScale=*/0.5f, /*toscale=*/0.5f);
    }
    Seconds AddUnlimitedPower(int64_t seconds, const Flight& flight) override {
        return bar.AddUnlimitedPower(seconds, flight.from, flight.landed);
    }
    Seconds SubCoin(int count, Vec3 to, Landed landed) override {
        return bar.SubCoin(count, CoinType::CoinType1, to, true, std::move(landed));
    }
    Seconds SubDiamond(int count, Vec3 to, Landed landed, bool onlyAni) override {
        return bar.SubDiamond(count, to, /*needAnim=*/true, std::move(landed), /*withSound=*/true, onlyAni);
    }
    CurrencyUi& bar;
};

void CurrencyUi::takeRewards() { rewards_ = std::make_unique<Rewards>(*this); }

// The life of a flight

bool CurrencyUi::isFlying(CoinType type, bool landedToo) const {
    return std::ranges::any_of(
        flights_, [&](const FlightPtr& flight) { return flight->type == type && (landedToo || !flight->hasLanded); });
}

ObjectRef CurrencyUi::iconOf(CoinType type) const {
    const ObjectRef counter = type == CoinType::Power && powerUiImg ? powerUiImg->object() : canvasOf(type)->object();
    return counter->findDeep("iconImg");
}

/// The counter lies above all popups and takes no taps until its last flight has landed.
void CurrencyUi::lift(CoinType type) {
    canvasOf(type)->object()->setActive(true);
    canvasOf(type)->setSortingLayer("Loading");
    if (type == CoinType::CoinType1) return;
    const auto& listener = type == CoinType::Diamond ? diamondUiListener : powerUiListener;
    if (!listener->enabled()) return;
    listener->setEnabled(false);
    counters_[type].tapsPaused = true;
}

/// Ends the counter's flights for a new one. False when none may start: the bar is removed, maybe by their callbacks.
bool CurrencyUi::makeWayFor(CoinType type) {
    const auto flights = flights_;
    for (const FlightPtr& flight : flights) {
        if (flight->type != type || flight->hasLanded || std::erase(flights_, flight) == 0) continue;
        flight->next.kill();
        if (!flight->mustLand) continue;
        if (flight->change) flight->change();
        if (flight->callback) flight->callback();
    }
    return !isRemoved_;
}

void CurrencyUi::landNow(const FlightPtr& flight) {
    if (std::ranges::count(flights_, flight) == 0) return;  // the callback of another one has landed it
    flight->next.kill();
    flight->bounce = nullptr;
    flight->hasLanded ? finish(flight) : land(flight);
}

void CurrencyUi::landAll() {
    for (const FlightPtr& flight : std::vector(flights_)) landNow(flight);
}

void CurrencyUi::landPaid() {
    for (const FlightPtr& flight : std::vector(flights_))
        if (flight->isPaid) landNow(flight);
}

void CurrencyUi::schedule(Seconds time, Flight flight) {
    const auto shared = std::make_shared<Flight>(std::move(flight));
    shared->next = engine::delay(time, this, [this, shared] { land(shared); });
    flights_.push_back(shared);
}

void CurrencyUi::land(const FlightPtr& flight) {
    flight->hasLanded = true;
    Counter& counter = counters_[flight->type];
    if (counter.tapsPaused && !isFlying(flight->type, false)) setTappable(flight->type, true);
    if (flight->change) flight->change();
    if (!flight->bounce) return finish(flight);
    const ObjectRef icon = iconOf(flight->type);
    const float size = icon->localScale().x;
    icon->setLocalScale({size, size, 1});
    flight->next = engine::delay(flight->bounce(icon, {}), this, [this, flight] { finish(flight); });
}

void CurrencyUi::finish(const FlightPtr& flight) {
    if (std::erase(flights_, flight) == 0) return;  // who heard of the payment has finished it
    if (!isFlying(flight->type, true)) {
        const ObjectRef icon = iconOf(flight->type);
        CCNode::create(icon)->stopAllActions();
        icon->setLocalScale({DataManagerShortcuts::GetSavedLocalScale(icon).x, 0, 1});
        Counter& counter = counters_[flight->type];
        canvasOf(flight->type)->setSortingLayer(counter.layer);
        counter.counting.kill();
        if (std::exchange(counter.isBehind, false) || !flight->leaves)
            showBalance(flight->type);
        else
            SetNum(flight->type, *flight->leaves);
    }
    if (flight->callback) flight->callback();
}

/// From what the label shows, so that it never jumps; in whole steps.
void CurrencyUi::count(CoinType type, int to, Seconds wait, Seconds time) {
    Counter& counter = counters_[type];
    counter.counting.kill();
    counter.counting = engine::value(float(counter.shown), float(to), time, [this, type](float number) {
        type == CoinType::Diamond ? SetChangingDiamondNum(number) : SetChangingCoinNum(number);
    });
    counter.counting.ease(engine::Ease::Linear).delay(wait).owner(this);
}

// Gains

Seconds CurrencyUi::fly(CoinType type, int icons, Place from, float fromScale, float toScale,
                        const std::string& trail) {
    const ObjectRef icon = iconOf(type);
    const Vec3 to{icon->position().x, currencyImgPosY, 0};
    return HeartMoveBezierAni(from.value_or(Vec3()), to, std::clamp(icons, 0, maxHeartAnimCount), icon, {},
                              std::string(nameOfFlight(type)), 1, fromScale, toScale, trail);
}

/// The balances grow by the count, whatever the other one has that is not shown yet. Answers what is displayed then.
int CurrencyUi::grant(CoinType type, int island, int count, bool onlyAni) {
    const int toNum = within(int64_t(Balance::GetCoinNumber(type, island)) + count);
    Balance::SetCoinNumber(toNum, type, island);
    if (!onlyAni) {
        const int64_t actual = Balance::GetCoinNumberActual(type, island);
        Balance::SetCoinNumberActual(within(actual + count), type, island, false);
    }
    return toNum;
}

Seconds CurrencyUi::gain(CoinType type, int toNum, int icons, bool needAnim, Place from, Callback callback) {
    if (!needAnim) {
        SetNum(type, toNum);
        if (callback) callback();
        return 0;
    }
    lift(type);
    const float size = iconOf(type)->localScale().x;
    const Seconds time = fly(type, icons, from, size, size, kGainTrail);
    count(type, toNum, flyDuration, time - flyDuration);
    schedule(time, {.type = type, .bounce = GameUtil::playCCQAction2, .callback = std::move(callback)});
    return time;
}

Seconds CurrencyUi::AddCoin(int coinCount, CoinType coinType, bool needAnim, Place fromPos, Callback callback,
                            bool onlyAni, int bmType) {
    needAnim = needAnim && makeWayFor(coinType);
    const int toNum = grant(coinType, CoinMan::getInstance()->getShownIsland(), coinCount, onlyAni);
    if (bmType != 0)
        BrightmoorHelper::Track("getCoin", {bmType, coinCount, toNum, IslandMan::getInstance()->getCurrentIslandID()});
    return gain(coinType, toNum, coinCount, needAnim, fromPos, std::move(callback));
}

Seconds CurrencyUi::AddDiamond(int diamondCount, Place fromPos, bool needAnim, Callback callback, bool onlyAni,
                               int bmType) {
    const int toNum = grant(CoinType::Diamond, 0, diamondCount, onlyAni);
    if (bmType != 0) BrightmoorHelper::Track("getDiamond", {bmType, diamondCount, toNum});
    return gain(CoinType::Diamond, toNum, diamondCount, needAnim && !isRemoved_, fromPos, std::move(callback));
}

Seconds CurrencyUi::AddPower(int powerCount, Place fromPos, bool needAnim, Callback callback, float oriScale,
                             const std::string& particlePath, bool onlyAni) {
    SetPowerActive(true);
    needAnim = needAnim && makeWayFor(CoinType::Power);
    if (!onlyAni) EnergyMan::getInstance()->addEnergyActual(powerCount);
    EnergyMan::getInstance()->addEnergy(powerCount);
    if (!needAnim) {
        CheckPowerState();
        if (callback) callback();
        return 0;
    }
    lift(CoinType::Power);
    const Seconds time = fly(CoinType::Power, powerCount, fromPos, oriScale, 0.45f, particlePath) + 0.1;
    schedule(time, {.type = CoinType::Power,
                    .change = [this] { CheckPowerState(); },
                    .bounce = GameUtil::playCCQAction2,
                    .callback = std::move(callback)});
    return time;
}

Seconds CurrencyUi::AddUnlimitedPower(int64_t timeInSeconds, Place fromPos, Callback callback, float oriScale,
                                      const std::string& particlePath, bool needAnim) {
    SetPowerActive(true);
    const auto start = [this, timeInSeconds] {
        EnergyMan::getInstance()->startUnlimitedEnergy(timeInSeconds);
        CheckPowerState();
    };
    if (!needAnim || !makeWayFor(CoinType::Power)) {
        start();
        if (callback) callback();
        return 0;
    }
    lift(CoinType::Power);
    if (const auto picture = iconOf(CoinType::Power)->get<TSLibraryVestaDynamicTexture::DynamicTextureHolder>())
        picture->spriteName("power01");
    const Seconds time = fly(CoinType::Power, 1, fromPos, oriScale, 0.45f, particlePath) + 0.1;
    schedule(time, {.type = CoinType::Power,
                    .change = start,
                    .mustLand = true,
                    .bounce = GameUtil::playCCQAction,
                    .callback = std::move(callback)});
    return time;
}

// Prices

/// What is displayed goes down at once, so that nothing is paid for twice. Of what is owned, gems go down at once too,
/// coins with the landing.
Seconds CurrencyUi::spend(CoinType type, int island, int price, Place to, bool needAnim, Callback callback,
                          bool withSound, bool onlyani) {
    needAnim = needAnim && makeWayFor(type);
    const int toNum = within(int64_t(Balance::GetCoinNumber(type, island)) - price);
    Callback pay;
    if (!onlyani) {
        Balance::SetCoinNumber(toNum, type, island);
        pay = [=] {
            const int64_t actual = Balance::GetCoinNumberActual(type, island);
            Balance::SetCoinNumberActual(within(actual - price), type, island);
        };
    }
    if (!needAnim) {
        if (pay) pay();
        SetNum(type, toNum);
        if (callback) callback();
        return 0;
    }
    lift(type);
    const ObjectRef icon = iconOf(type);
    const float size = icon->localScale().x;
    const Seconds time = HeartMoveBezierAni(
        {icon->position().x, currencyImgPosY, 0}, to.value_or(Vec3()), std::clamp(price, 0, maxHeartAnimCount + 2),
        icon, {}, std::string(nameOfFlight(type)), -1, size, size, "Particles/Partical_Prefab/Common/tail03.prefab",
        "Common_Coin", withSound ? "Common_CoinFly" : "");
    count(type, toNum, 0, time - flyDuration);
    const bool paysNow = type == CoinType::Diamond;
    schedule(time, {.type = type,
                    .change = paysNow ? nullptr : pay,
                    .mustLand = true,
                    .isPaid = paysNow,
                    .leaves = onlyani ? std::optional(toNum) : std::nullopt,
                    .callback = std::move(callback)});
    if (paysNow && pay) pay();
    return time;
}

Seconds CurrencyUi::SubCoin(int coinCount, CoinType coinType, Place toPos, bool needAnim, Callback callback,
                            bool withSound) {
    return spend(coinType, CoinMan::getInstance()->getShownIsland(), coinCount, toPos, needAnim, std::move(callback),
                 withSound, false);
}
Seconds CurrencyUi::SubDiamond(int diamondCount, Place toPos, bool needAnim, Callback callback, bool withSound,
                               bool onlyani) {
    return spend(CoinType::Diamond, 0, diamondCount, toPos, needAnim, std::move(callback), withSound, onlyani);
}

// Icons in the air

namespace {
constexpr int kMostIcons = 30;

/// What all icons of one flight share.
struct Stream {
    Ref<CurrencyUi> bar;
    ObjectRef icon;
    Vec3 from, to;
    int count;
    std::function<void(int)> arrived;
    int flyDir;
    float fromScale, toScale, duration;
    CCBezierConfig path;
    std::string trail, completeSound, burst;
};
using StreamPtr = std::shared_ptr<const Stream>;

void land(const StreamPtr& stream, const ObjectRef& copy, int number) {
    if (stream->arrived) stream->arrived(number);
    if (number == stream->count) playSound(stream->completeSound);
    if (copy && stream->bar && stream->bar->isLeft) return engine::destroy(copy);
    ObjectRef parent = engine::find("PopupUI");
    if (stream->icon && !stream->icon->isDestroying())
        parent = stream->icon->parent() ? stream->icon->parent() : stream->icon;
    ParticleUtil::PlayParticleFromResource(stream->burst, parent, stream->to, /*scale=*/1, "PopupUI1",
                                           /*sortingOrder=*/0, /*autoDestroy=*/true);
    if (copy) GameUtil::playCCQAction(copy, [copy] { engine::destroy(copy); });
}

void launch(const StreamPtr& stream, int number) {
    if (!stream->icon) return;
    const auto copy = engine::instantiateKeepingWorld(stream->icon, stream->icon->parent());
    copy->setActive(true);
    copy->setLocalScale(stream->fromScale);
    copy->setPosition(stream->from);
    ParticleUtil::PlayParticleFromResourceNew(stream->trail, copy, {}, /*scale=*/1, "PopupUI2", /*sortingOrder=*/0,
                                              /*autoDestroy=*/false);
    const auto move = CCBezierTo::create(stream->duration, stream->path);
    const CCFiniteTimeActionPtr eased = stream->flyDir == 1 ? CCFiniteTimeActionPtr(CCEaseIn::create(move, 1.5f))
                                                            : CCFiniteTimeActionPtr(CCEaseOut::create(move, 1.3f));
    const auto scale = CCScaleTo::create(stream->duration, stream->toScale);
    CCNode::create(copy)->runAction(
        CCSequence::create({CCSpawn::create({eased, scale}), CCCallFunc::create([=] { land(stream, copy, number); })}));
}
}

Seconds CurrencyUi::HeartMoveBezierAni(Vec3 startPos, Vec3 endPos, int count, const ObjectRef& iconObj,
                                       std::function<void(int)> everyMoveCallback, const std::string& name, int flyDir,
                                       float fromScale, float toScale, const std::string& particlePath,
                                       const std::string& startSound, const std::string& completeSound,
                                       const std::string& particleEndPath) {
    const Vec2 from(startPos.x, startPos.y), to(endPos.x, endPos.y);
    CCBezierConfig path;
    if (flyDir == 1) {
        const EffectContext fit = createMovingEffect(endPos, startPos, 3, 0.5f, 1, 1, 1, 0.5f, 0.4f);
        flyDuration = fit.duration;
        path = EffectPath(from, to, fit.param0, fit.param1, 0.024999976f, 0.2f, flyDir);
    } else {
        flyDuration = 0.6f;
        path = EffectPathSub(from, to);
    }
    const double stagger = flyDir == 1 ? 0.05 : 0.03;
    const int icons = std::clamp(count, 0, kMostIcons);
    playSound(startSound);
    const auto stream = std::make_shared<const Stream>(
        Stream{this, iconObj, startPos, endPos, count, std::move(everyMoveCallback), flyDir, fromScale, toScale,
               flyDuration, path, particlePath, completeSound, particleEndPath});
    for (int i = 0; i < icons; ++i) {
        const std::string id = engine::concat(name, i);
        engine::killTweens(id);
        const int number = i + 1 < icons ? i + 1 : count;  // the last one stands for all that do not fly
        engine::Sequence().interval(stagger * i).call([stream, number] { launch(stream, number); }).id(id);
    }
    return stagger * icons + flyDuration;
}

Seconds CurrencyUi::HeartMoveAnimation(Vec3 startPos, Vec3 endPos, int count, const ObjectRef& iconObj,
                                       std::function<void(int)> everyMoveCallback, const std::string& name,
                                       float moveScale) {
    for (int i = 0; i < count && iconObj; ++i) {
        const ObjectRef copy = engine::instantiate(iconObj, iconObj->parent());
        copy->setActive(false);
        copy->setPosition(startPos);
        copy->setLocalScale(moveScale);
        const float x = engine::decoration().range(-50, 50) / 100.f, y = engine::decoration().range(-50, 50) / 100.f;
        const std::string id = engine::concat(name, i);
        engine::killTweens(id);
        engine::Sequence flight;
        flight.interval(0.1 * i).call([copy, i] {
            if (!copy) return;
            copy->setActive(true);
            ParticleUtil::PlayParticleFromResourceNew(kGainTrail, copy, {}, false);
            if ((i + 1) % 4 == 1) playSound("Common_Coin");
        });
        flight.append(engine::moveTo(copy, startPos + Vec3{x, y, 0}, 0.1875)).interval(0.05);
        flight.append(engine::moveTo(copy, endPos, 0.2)).call([copy, i, everyMoveCallback] {
            if (everyMoveCallback) everyMoveCallback(i + 1);
            engine::destroy(copy);
        });
        flight.id(id).onKill([copy, iconObj, endPos, isLast = i + 1 == count] {
            playSound("Common_CoinFly");
            if (isLast && iconObj)
                ParticleUtil::PlayParticleFromResource(kLanding, iconObj->parent(), endPos, /*scale=*/1, "Default",
                                                       /*sortingOrder=*/0, /*autoDestroy=*/true);
            engine::destroy(copy);
        });
    }
    return std::max(count, 0) * 0.1 + 0.1875 + 0.25;
}

EffectContext CurrencyUi::createMovingEffect(Vec3 to, Vec3 from, float maxTotalTime, float maxDuration,
                                             float maxInterval, float minDuration, float minInterval, float normal,
                                             float delta) {
    float duration = maxDuration, interval = maxInterval, side = delta;
    if (maxDuration + maxInterval > maxTotalTime) {
        const auto randomSide = [&] { return (2 * float(engine::decoration().fraction()) - 1) * delta; };
        const float room = maxTotalTime - minDuration;
        if (maxInterval < room) {
            duration = maxTotalTime - maxInterval;
        } else {
            duration = minDuration;
            if (maxInterval / 5 >= room) {
                interval = std::max(room * 5, minInterval);
                side = randomSide();
            } else if (maxInterval / room > 1) {
                side = randomSide();
            }
        }
    }
    return {{}, normal, side, interval, duration, 1, to, from};
}

CCBezierConfig CurrencyUi::EffectPath(Vec2 fromPoint, Vec2 toPoint, float normalPointFactor, float deltaInNormalFactor,
                                      float deltaInDirectionFactor, float lastSegmentWithHeightRatio, int flyDir) {
    const Vec2 way = toPoint - fromPoint;  // the direction times the length
    const float side = float(flyDir) * deltaInNormalFactor;
    const Vec2 first = (fromPoint + toPoint) * normalPointFactor + Vec2(-way.y * side, way.x * side);
    const Vec2 second = first + Vec2(way.x * lastSegmentWithHeightRatio, way.y) * deltaInDirectionFactor;
    return {toPoint, first, second};
}

CCBezierConfig CurrencyUi::EffectPathSub(Vec2 fromPoint, Vec2 toPoint) {
    const auto between = [&](float x, float y) {
        return Vec2(fromPoint.x + (toPoint.x - fromPoint.x) * x, fromPoint.y + (toPoint.y - fromPoint.y) * y);
    };
    return {toPoint, between(0.25f, 0.65f), between(0.45f, 0.85f)};
}

}
