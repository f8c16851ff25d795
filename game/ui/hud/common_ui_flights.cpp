/*
 * Shows gains and prices as icons that fly between a place on the screen and the HUD. Coins,
 * diamonds and power are passed on to CurrencyUi, while candy and boosts are booked here and
 * borrow only its flight animations. The booking comes before the flight, so the stored numbers do
 * not depend on an animation reaching its end. Arrivals then drive what the player sees: the candy
 * counter, the caller's callback and the removal of temporary icons. Methods that return Seconds
 * give the length of the flight, or 0 where they start none themselves.
 */
#include "game/foundation/util/data_manager.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"

namespace zr {

using engine::Seconds;
using engine::Vec3;
using Balance = GameDataManager;

// By the currency bar

Seconds CommonUI::AddCoin(int coinCount, CoinType coinType, bool needAnim, Place fromPos, Callback callback,
                          bool onlyAni) {
    // Mind the order of arguments: here needAnim stands before the place, while in the other
    // methods for gains and prices the place comes first.
    return CurrencyUi::getInstance()->AddCoin(coinCount, coinType, needAnim, fromPos, std::move(callback), onlyAni);
}
Seconds CommonUI::AddDiamond(int diamondCount, Place fromPos, bool needAnim, Callback callback, bool onlyAni,
                             int bmType) {
    return CurrencyUi::getInstance()->AddDiamond(diamondCount, fromPos, needAnim, std::move(callback), onlyAni, bmType);
}
Seconds CommonUI::AddPower(int powerCount, Place fromPos, bool needAnim, Callback callback) {
    return CurrencyUi::getInstance()->AddPower(powerCount, fromPos, needAnim, std::move(callback));
}
Seconds CommonUI::SubCoin(int coinCount, CoinType coinType, Place toPos, bool needAnim, Callback callback,
                          bool withSound) {
    return CurrencyUi::getInstance()->SubCoin(coinCount, coinType, toPos, needAnim, std::move(callback), withSound);
}
Seconds CommonUI::SubDiamond(int diamondCount, Place toPos, bool needAnim, Callback callback, bool withSound,
                             bool onlyAni) {
    return CurrencyUi::getInstance()->SubDiamond(diamondCount, toPos, needAnim, std::move(callback), withSound,
                                                 onlyAni);
}
void CommonUI::SubPower(int subNum) { CurrencyUi::getInstance()->SubPower(subNum); }
void CommonUI::ResetCurrencyPos() { CurrencyUi::getInstance()->ResetPos(); }

// A balance equal to the price is enough: 50 can be paid from 50.
bool CommonUI::CanSubCoin(int num, CoinType coinType) { return Balance::GetCoinNumber(coinType) >= num; }
bool CommonUI::CanSubCoin(int num, int island, CoinType coinType) {
    return Balance::GetCoinNumber(coinType, island) >= num;
}

// Candy has a counter of its own

void CommonUI::SetCandyNum(int candyNum) {
    const int limit = Balance::GetSugarLimit();
    // The clamp concerns the text alone. With a limit of 100, a value of 120 reads "100/100" and a
    // value of -3 reads "0/100".
    if (candyUiNum) candyUiNum->setText(engine::concat(std::clamp(candyNum, 0, limit), "/", limit));
}

void CommonUI::AddSugar(int candyCount, bool needAnim, Place fromPos, Callback callback) {
    const int current = Balance::GetCoinNumber(CoinType::Candy);
    // What exceeds the limit is lost: 95 plus 10 with a limit of 100 is stored as 100. The flight
    // still gets the full 10 as its count of icons.
    const int toNum = std::clamp(current + candyCount, 0, Balance::GetSugarLimit());
    Balance::SetCoinNumber(toNum, CoinType::Candy);
    flyCandy(true, current, toNum, candyCount, needAnim, fromPos, std::move(callback));
}
void CommonUI::SubSugar(int candyCount, Place toPos, bool needAnim, Callback callback) {
    // No lower bound is applied to the stored number, so whether the balance suffices is for the
    // caller to ask beforehand, as with CanSubCoin.
    const int current = Balance::GetCoinNumber(CoinType::Candy), toNum = current - candyCount;
    Balance::SetCoinNumber(toNum, CoinType::Candy);
    flyCandy(false, current, toNum, candyCount, needAnim, toPos, std::move(callback));
}

void CommonUI::flyCandy(bool isGain, int current, int toNum, int count, bool needAnim, Place away, Callback callback) {
    if (!needAnim) {
        // Without a flight the callback runs at once, before this method returns.
        if (callback) callback();
        return;
    }
    candyGetBtn->setActive(true);
    // While an earlier flight is under way the canvas is already on "Loading". Saving the layer
    // then would lose the real one, so it is read only when no landing is pending.
    if (candyLanding_.done()) candyLayer_ = candyUiCanvas->sortingLayer();
    // The earlier landing would put the layer back in the middle of the new flight; the new
    // landing takes over that duty.
    candyLanding_.kill();
    candyUiCanvas->setSortingLayer("Loading");
    const auto bar = CurrencyUi::getInstance();
    // Large amounts fly as a limited number of icons, so one icon may stand for more than one
    // candy.
    const int icons = std::clamp(count, 0, bar->maxHeartAnimCount);
    const Vec3 counter = candyUiImg->object()->position(), other = away.value_or(Vec3());
    // Each arrival moves the counter by one and the last one jumps to the final number. For a gain
    // of 30 on 20 with 10 icons, it shows 21 to 29 and then 50. The reference is tested because
    // the HUD may be gone before the icons land.
    const auto arrived = [=, hud = Ref(this)](int number) {
        if (hud) hud->SetCandyNum(number == icons ? toNum : current + (isGain ? number : -number));
    };
    // A gain flies to the counter and a price flies away from it; the same arrivals count up or
    // down.
    const Seconds time = bar->HeartMoveAnimation(isGain ? other : counter, isGain ? counter : other, icons,
                                                 candyUiImg->object(), arrived, "HeartMoveAnimationCandy");
    // Waits as long as the flight lasts, so that the counter stays lifted until the last icon is
    // in and the callback comes after it.
    candyLanding_ = engine::delay(time, this, [this, callback = std::move(callback)] {
        candyUiCanvas->setSortingLayer(candyLayer_);
        if (callback) callback();
    });
}

// Boosts

namespace {
const std::string kBoostTrail = "Particles/Partical_Prefab/Common/tail02",
                  kBoostLanding = "Particles/Partical_Prefab/Common/add_get_1.prefab";

void grant(BoostType type, int count, bool onlyAni, bool sendBM) {
    // With onlyAni the boost has been stored elsewhere, and only the number on display grows. That
    // number is raised in both cases, before the flight begins.
    if (!onlyAni) storage().setBoostData(type, storage().GetBoostDataCount(type) + count, sendBM);
    if (const auto config = BoostsMan::getInstance()->getBoostConfig(type))
        config->SetUICount(config->GetUICount() + count);
}

/// Of its own for each boost: flights of one name cut each other short.
std::string nameOfFlight(BoostType type) { return engine::concat("BoostMoveAnimation", int(type), "_"); }

/// What the boost looks like, outside of any canvas.
ObjectRef createIcon(BoostType type, Vec3 place, float scale, const std::string& layer) {
    const auto icon = engine::create("BoostIcon");
    icon->setPosition(place);
    icon->setLocalScale(scale);
    // A sprite has no canvas to order it, so the layer decides whether it is drawn over the
    // popups.
    icon->add<engine::SpriteRenderer>()->setSortingLayer(layer);
    if (const auto config = BoostsMan::getInstance()->getBoostConfig(type))
        GameUtil::SetDynImage(icon, config->imagepath, config->image);
    return icon;
}
}

Seconds CommonUI::AddBoostCount(BoostType type, int count, Vec3 startPos, Arrived callback, bool onlyAni, bool sendBM) {
    // Nothing is given and the callback is not called, so a caller must not wait for an arrival
    // here.
    if (count <= 0) return 0;
    // The backpack is in the folding list, which has to be open for the boosts to land there.
    ListAni(true, true, 0.1f);
    grant(type, count, onlyAni, sendBM);
    // The original only serves as a model for the copies that fly, so it is parked far from the
    // scene.
    const ObjectRef icon = createIcon(type, {500, 500, 500}, 0.5f, "PopupUI1");
    const auto arrived = [=](int number) {
        if (callback) callback(number);
        // The model has to last until the final arrival; with a count of 3 it goes after number 3.
        if (number == count) engine::destroy(icon);
    };
    // The list is still unfolding, so the button's present position would be a wrong target. Its
    // saved place inside the box is converted to world coordinates instead.
    const Vec3 backpack = boxBg->toWorld(DataManagerShortcuts::GetSavedLocalPositon(backpackBtn));  // in the open list
    return CurrencyUi::getInstance()->HeartMoveBezierAni(startPos, backpack, count, icon, arrived, nameOfFlight(type),
                                                         1, 0.7f, 0.5f, kBoostTrail, "Common_PropFly", "",
                                                         kBoostLanding);
}

Seconds CommonUI::AddBoostCount(BoostType type, int count, Vec3 startPos, Arrived callback, const ObjectRef& iconObj,
                                bool onlyAni, float fromScale, float toscale) {
    if (count <= 0) return 0;
    grant(type, count, onlyAni, true);
    // At scale 0 the model itself stays unseen at the start, while the flight sets its own scales.
    // An icon handed in by the caller is used as it is and is not destroyed here.
    const ObjectRef icon = iconObj ? iconObj : createIcon(type, startPos, 0, "PopupUI2");
    return flyToBackpack(icon, !iconObj, count, startPos, std::move(callback), nameOfFlight(type), fromScale, toscale);
}

Seconds CommonUI::AddUnlimitedBoostCount(const std::shared_ptr<RewardCfg>& cfg, int count, Vec3 startPos,
                                         Callback callback, const ObjectRef& iconObj, bool onlyAni, float fromScale,
                                         float toscale) {
    if (!onlyAni) RewardsMan::getInstance()->AddRewardData(cfg, count, "", ResourcesFromType::none);
    // Called with onlyAni as well, since that flag only leaves out the reward data.
    BoostsMan::getInstance()->AddRealUnlimitedBoost();
    ObjectRef icon = iconObj;
    if (!icon) {
        icon = GameUtil::InstantiateDump("Prefabs/CommonUI/UnlimitedBoostItem.prefab", engine::find("PopupUI"));
        if (!icon) {
            // Without the template there is no flight, but the reward is already dealt with, so
            // the callback still runs and lets the caller go on.
            if (callback) callback();
            return 0;
        }
        icon->setLocalScale(0);
        icon->setPosition(startPos);
        // A canvas of its own lets the icon be sorted separately from the PopupUI it hangs under.
        icon->getOrAdd<engine::Canvas>()->setSortingLayer("PopupUI2");
        GameUtil::SetDynImage(icon->child(0), cfg->imagePath, cfg->image);
    }
    const auto arrived = [callback = std::move(callback)](int) {
        if (callback) callback();
    };
    // One icon flies whatever count is, so the callback runs for a single arrival. The id in the
    // name keeps the flights of different rewards apart.
    return flyToBackpack(icon, !iconObj, 1, startPos, arrived, "BoostMoveAnimation" + cfg->id, fromScale, toscale);
}

/// While the HUD is away a backpack of its own receives what has no other icon to fly from.
Seconds CommonUI::flyToBackpack(const ObjectRef& icon, bool isOwnIcon, int count, Vec3 startPos, Arrived callback,
                                const std::string& name, float fromScale, float toscale) {
    if (isOwnIcon) {
        onlyShowBackpackBtn->setActive(true);
        const Vec3 place = onlyShowBackpackBtn->position();
        // Takes only the x of the real backpack and keeps its own height. The target is read after
        // this move, or the icons would fly to the old place.
        onlyShowBackpackBtn->setPosition({backpackBtn->position().x, place.y, 0});
    }
    const Vec3 target = (isOwnIcon ? onlyShowBackpackBtn : backpackBtn)->position();
    const auto arrived = [=, hud = Ref(this), callback = std::move(callback)](int number) {
        if (callback) callback(number);
        // The cleanup waits for the last arrival and leaves an icon owned by the caller alone.
        if (number != count || !isOwnIcon) return;
        engine::destroy(icon);
        // The substitute backpack stays for another 0.3 seconds so that the landing can be seen.
        // The icon is destroyed even if the HUD has gone by then, but hiding the backpack needs
        // the HUD.
        if (hud) engine::delay(0.3, hud, [hud] { hud->onlyShowBackpackBtn->setActive(false); });
    };
    return CurrencyUi::getInstance()->HeartMoveBezierAni(startPos, target, count, icon, arrived, name, 1, fromScale,
                                                         toscale, kBoostTrail, "", "", kBoostLanding);
}

}
