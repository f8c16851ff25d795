#include "tests/playtest/watch.h"

#include "engine/draw/screen.h"
#include "engine/ui/pointer.h"
#include "game/foundation/input/input_manager.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "game/worldmap/page/main_scene.h"
#include "tests/playtest/screen_check.h"
#include "tests/support/level/test_guide.h"

namespace playtest {

namespace {

using namespace zr;

constexpr std::pair<CoinType, const char*> kCurrencies[] = {
    {CoinType::Diamond, "gems"}, {CoinType::CoinType1, "coins"}, {CoinType::Power, "energy"}};
constexpr engine::Seconds kLongestWait = 10;

bool isOnTheMap() {
    return TestGame::page() == "Main" && TestGame::isIdle() && !PopupWindow::PopupWindowBase::getTopWindow();
}

/// The first currency of which the player has another amount than the bar shows. The coins of an achievement's star show
/// with the next arrival.
std::string unshownBalance() {
    for (const auto& [type, name] : kCurrencies) {
        const int displayed = GameDataManager::GetCoinNumber(type), actual = GameDataManager::GetCoinNumberActual(type);
        if (type == CoinType::CoinType1 ? displayed > actual : displayed != actual)
            return engine::concat(displayed, " ", name, " are displayed, but there are ", actual);
    }
    return "";
}

bool comesTrue(TestGame& game, const std::function<bool()>& condition) {
    for (engine::Seconds waited = 0; waited < kLongestWait && !condition(); waited += 0.1) game.advance(0.1);
    return condition();
}

/// What looks wrong, but not only while it moves.
std::vector<std::string> lastingFaults(TestGame& game) {
    std::vector<std::string> faults = screenFaults();
    if (faults.empty()) return faults;
    game.advance(1.3);
    const std::vector<std::string> now = screenFaults();
    std::erase_if(faults, [&](const std::string& fault) { return std::ranges::count(now, fault) == 0; });
    return faults;
}

}

std::string describeScreen() {
    std::string text = InputManager::GetTouchEnable() ? "open popups:" : "touch is off; open popups:";
    for (const auto& popup : PopupWindow::PopupWindowBase::GetOpenedWind())
        if (popup) text += engine::concat(" ", popup->Name(), " (state ", int(popup->GetState()), ")");
    const auto hand = TestGuide::hand();
    const engine::Vec2 middle{float(engine::screen().width) / 2, float(engine::screen().height) / 2};
    text += hand ? "; below the hand:" : "; in the middle:";
    for (const auto& object : engine::uiAt(hand.value_or(middle))) text += "\n      " + object->path();
    return text;
}

void Watch::look() {
    if (TestGame::page().empty()) return;  // the save may not be read yet
    for (const auto& [type, name] : kCurrencies)
        if (GameDataManager::GetCoinNumber(type) < 0 || GameDataManager::GetCoinNumberActual(type) < 0)
            ADD_FAILURE() << "the balance of " << name << " is negative";

    const auto keep = [&](const std::string& what, int now) {
        const int before = std::exchange(reached_[what], now);
        if (now < before) ADD_FAILURE() << what << " went back from " << before << " to " << now;
    };
    for (const auto& [mapId, progress] : storage().upgradeData.mapUpgradeData) {
        keep("the stars of map " + mapId, progress.getPassedCount());
        for (const auto& [item, level] : progress.upgradeLevels)
            keep(engine::concat("the upgrade ", item, " of map ", mapId), progress.getUpgradeLevel(item));
    }
}

void Watch::comeToRest(TestGame& game) {
    if (!comesTrue(game, isAnyButtonInReach)) ADD_FAILURE() << "stuck: nothing can be tapped";
    const auto unshown = [&] { return isOnTheMap() ? unshownBalance() : ""; };
    if (!comesTrue(game, [&] { return unshown().empty(); })) ADD_FAILURE() << unshown();
    const auto hasArrived = [] {
        return !isOnTheMap() || GuiderMan::isScreenDark() || MainScene::current()->isChainFinished();
    };
    if (!comesTrue(game, hasArrived)) ADD_FAILURE() << "the arrival never ends, and late goods would not show";
    for (const std::string& fault : lastingFaults(game)) ADD_FAILURE() << fault;
    look();
}

}
