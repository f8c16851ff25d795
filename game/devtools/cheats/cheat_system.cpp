/*
 * Builds the cheat panel as a list of rows, each a label and an action bound by AddCheat().
 * onAwake() creates them group by group, and a few rows depend on the page or the configuration at
 * that moment. The actions run later, on a tap, and write straight to the managers and the
 * storage. Energy and piggy bank actions look up the HUD at the time of the tap, because it exists
 * on the main page only. The static jump and boost helpers can be called without a panel.
 */
#include "game/devtools/cheats/cheat_system.h"

#include "engine/app/app.h"
#include "game/activities/activity_id.h"
#include "game/activities/activity_man.h"
#include "game/activities/collection/collection2_activity.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/config/config.h"
#include "game/config/rewards.h"
#include "game/devtools/cheats/cheat_button.h"
#include "game/devtools/cheats/developer_popups.h"
#include "game/devtools/cheats/level_input_popups.h"
#include "game/foundation/util/game_util.h"
#include "game/levelentry/market.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/retention/tasks/new_daily_task_config.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/account/fire_auth_manager.h"
#include "game/services/account/network_manager.h"
#include "game/services/time_setting_asset.h"
#include "game/shell/bundles/scene_manager.h"
#include "game/shell/loading_scene.h"
#include "game/shell/p_base.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/timer.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/dialogs/application_popups.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

using enum BoostType;
using engine::concat;
using PopupWindow::PopupWindowFactory;

// The last three fields are the arguments of Unlock2Level(). The round is given explicitly, so a
// jump back also lowers the unlocked round.
struct Jump {
    const char* label;
    int displayId, progress, round;
};
// The row for level 98 wins two stars in each slot up to 98 and sets round 11. The negative
// progress of the first row asks for the stars up to the key instead of a fixed count.
constexpr Jump kJumps[] = {{"Level 5-1", 5, CheatSystem::kUpToTheKey, 1},
                           {"Level 14-3", 14, 3, 2},
                           {"Level 15-3", 15, 3, 2},
                           {"Level 36-3", 36, 3, 5},
                           {"Level 40-3", 40, 3, 5},
                           {"Level 51-3", 51, 3, 7},
                           {"Level 60-3", 60, 3, 7},
                           {"Level 70-3", 70, 3, 8},
                           {"Level 80-3", 80, 3, 9},
                           {"Level 98, 2 stars", 98, 2, 11},
                           {"Level 120, 3 stars", 120, 3, 13},
                           {"Level 120, keys", 120, CheatSystem::kUpToTheKey, 13},
                           {"Level 120, 1 star", 120, 1, 13}};
// Kept out of the table because its row appears only if Config::enableEnterIsland2 is set.
constexpr Jump kSecondIsland{"2 island", 121, 3, 14};

/// Null in a kitchen.
Ref<CommonUI> findHud() { return PBase::isMainPage() ? *CommonUI::Instance : nullptr; }

// Each tap creates a new popup; if the factory returns none, nothing is shown. The instantiated
// function serves directly as a row's action.
template <class Popup>
void show() {
    if (const auto popup = PopupWindowFactory::Create<Popup>()) popup->Show();
}

// Progress is rewritten before the main page loads, so the page is built from the new state.
void jumpTo(const Jump& jump) {
    CheatSystem::Unlock2Level(jump.displayId, jump.progress, jump.round);
    LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000));
}

// The currency bar hears of the actual balance only, and then draws the displayed one: so that one changes first.
void addGems(int count) {
    GameDataManager::addDiamond(count);
    GameDataManager::addDiamondActual(count);
}
void addCoins(int count) {
    GameDataManager::addCoin(count);
    GameDataManager::addCoinActual(count);
}
// Displayed number first, actual one second, for the same reason as in addGems().
void clearBalance(CoinType type) {
    GameDataManager::SetCoinNumber(0, type);
    GameDataManager::SetCoinNumberActual(0, type);
}

// On the main page the change goes through the HUD, elsewhere straight to EnergyMan. Exactly one
// of the two is called, so a tap counts once.
void takeEnergy(int count) {
    if (const auto hud = findHud())
        hud->SubPower(count);
    else
        EnergyMan::getInstance()->decEnergy(count);
}
void giveEnergy() {
    if (const auto hud = findHud())
        hud->AddPower(1);
    else
        EnergyMan::getInstance()->addEnergy(1);
}

// The stored count is written even if the boost has no config; the number on screen is updated
// only if it has one.
void setBoostCount(BoostType type, int count) {
    storage().setBoostData(type, count, true);
    if (const auto boost = BoostsMan::getInstance()->getBoostConfig(type)) boost->SetUICount(count);
}

// A missing activity and a closed one both give null, so callers need a single check before they
// change its progress.
template <class Activity>
std::shared_ptr<Activity> findOpen(int activityId) {
    const auto activity = ActivityMan::getInstance()->getActivity<Activity>(activityId);
    return activity && activity->isOpen() ? activity : nullptr;
}

void finishDailyTasks() {
    // Slots without a task are skipped. The others get the task's own goal as their progress: a
    // task with a count of 20 is set to 20.
    for (int slot = 0; slot < NewDailyTaskMan::slotCount; ++slot)
        if (const auto task = NewDailyTaskMan::getInstance()->getTaskConfigBySlot(slot))
            storage().setTaskProgress(slot, task->count);
}

void showUpdateTips(bool isForced) {
    const auto tips = PopupWindowFactory::Create<PopupWindow::PopupUpdateTips>();
    if (!tips) return;
    tips->Show();
    // Refreshed after Show(), with the flag that tells a forced update from an optional one.
    tips->RefreshUI(isForced);
}

// Save() comes before quitting so that the deletion is written out and the old values don't return
// at the next start.
void wipeAndQuit() {
    PlayerPrefsEx::DeleteAll();
    PlayerPrefsEx::Save();
    engine::quitGame();
}

}

// Rows are created in the order of these calls. Whether the kitchen rows exist is decided here,
// once for the life of the panel.
void CheatSystem::onAwake() {
    BindCloseButton("close");
    AddCheat("Remove cheat button", [this] { destroyButton(); });
    addJumps();
    AddCheat("Clear game data", [] {
        // Logging out comes first, since wipeAndQuit() ends the game.
        FireAuthManager::getInstance()->LoginOut();
        wipeAndQuit();
    });
    AddCheat("Achievement progress", [this] {
        show<CheatAchievementSystem>();
        close();
    });
    addBalances();
    addFeatures();
    addSpeeds();
    AddCheat("Go to level", show<PopupGotoLevelInput>);
    addRestaurants();
    AddCheat("Device id", show<PopupUUID>);
    AddCheat("30 second chances", [] { storage().setBoostData(SECOND_CHANCE, 30, true); });
    if (PBase::isKitchenPage()) addKitchenLevels();
    addApplication();
    AddCheat("Close", [this] { close(); });
}

// Copies the template row under the scroll content, then gives it its name, label, click action
// and colour. The action is moved into the button, so whatever its lambda captured lives as long
// as the row. Lambdas that capture `this` rely on the row belonging to this panel.
void CheatSystem::AddCheat(const std::string& name, Callback action) {
    const ObjectRef row = engine::instantiate(baseItem, scrollContent);
    row->setName(name);
    row->getInChildren<engine::Text>(true)->setText(name);
    row->get<engine::Button>()->onClick.add(std::move(action));
    auto& chance = engine::random();
    // Random colours tell neighbouring rows apart. The limits keep every channel between 0.2 and
    // 0.8, away from black and white.
    row->get<engine::Image>()->setColor({chance.range(0.3f, 0.8f), chance.range(0.2f, 0.8f), chance.range(0.2f, 0.8f)});
    // Switched on last, when the copy has its text, action and colour.
    row->setActive(true);
}

void CheatSystem::addJumps() {
    // The jump is captured by value, as the loop variable is gone by the time of a tap.
    for (const Jump& jump : kJumps) AddCheat(jump.label, [jump] { jumpTo(jump); });
    if (Config::enableEnterIsland2) AddCheat(kSecondIsland.label, [] { jumpTo(kSecondIsland); });
    AddCheat("free Jump", show<AutoJumpPop>);
}

void CheatSystem::addBalances() {
    for (const int gems : {20, 200}) AddCheat(concat("Gems +", gems), [gems] { addGems(gems); });
    for (const int coins : {500, 5000}) AddCheat(concat("Coins +", coins), [coins] { addCoins(coins); });
    AddCheat("Gems to 0", [] { clearBalance(CoinType::Diamond); });
    AddCheat("Coins to 0", [] { clearBalance(CoinType::CoinType1); });
    AddCheat("Energy to 0", [] {
        // Unlimited energy is a state apart from the count, so taking points alone would not end
        // it.
        EnergyMan::getInstance()->StopUnlimitedEnergy();
        takeEnergy(5);  // a balance above 5 needs another tap
    });
    AddCheat("Energy -1", [] { takeEnergy(1); });
    AddCheat("Energy +1", giveEnergy);
}

void CheatSystem::addFeatures() {
    AddCheat("Piggy bank +30", [] {
        // Checked at the tap, not when the row is built: away from the main page the row is there
        // but does nothing.
        if (PBase::isMainPage()) PiggyBankMan::getInstance()->addGems(30);
    });
    AddCheat("Collection +20", [] {
        if (const auto collection = findOpen<Collection2Activity>(ActivityId::COMMON_COLLECTION))
            collection->addCollectionItemCount(20);
    });
    AddCheat("Marathon +4", [] {
        const auto marathon = findOpen<MarathonActivity>(ActivityId::MARATHON);
        if (!marathon) return;
        // Only a win on the last step ends the run, so that one is left to the tester.
        marathon->passed += std::clamp(marathon->getLength() - 1 - marathon->passed, 0, 4);
        marathon->CheatData();
    });
    AddCheat("Open piggy bank", [] {
        if (const auto hud = findHud()) hud->TestCreatePiggyBank(true);
    });
    AddCheat("Unlock all boosts", [] {
        for (const BoostType type : {DOUBLE_PROFIT, SUPER_COOK, INSTANT_COOK, COMBO_DELAY, AUTO_SERVE, PUDDING})
            UnloclBoost(type);
    });
    AddCheat("Clear boosts", [] {
        // This list is longer than the one above: ADD_TIME, ADD_CUSTOMER and SECOND_CHANCE are
        // emptied here too, though the unlock row does not give them.
        for (const BoostType type : {SUPER_COOK, AUTO_SERVE, DOUBLE_PROFIT, INSTANT_COOK, COMBO_DELAY, ADD_TIME,
                                     ADD_CUSTOMER, SECOND_CHANCE, PUDDING})
            setBoostCount(type, 0);
    });
}

void CheatSystem::addSpeeds() {
    // The value is a multiplier for the shared Timer, and it replaces the previous one: x5 after
    // x2 gives 5, not 10.
    for (const int speed : {1, 2, 5, 10})
        AddCheat(speed == 1 ? "Normal speed" : concat("Speed x", speed),
                 [speed] { Timer::getInstance()->setSpeedMult(float(speed)); });
}

void CheatSystem::addRestaurants() {
    int number = 0;
    // The number in the label is the position in the list, counted from 1, while the action works
    // with the map id.
    for (const int mapId : kMapsOfFirstIsland)
        AddCheat(concat("Unlock restaurant ", ++number), [mapId] {
            MapmarketController::getInstance()->UnlockMap(engine::toText(mapId));
            MapmarketController::getInstance()->TryUnlockAndSetProgress(mapId, 2);
        });
}

void CheatSystem::addKitchenLevels() {
    for (const int level : {0, 1, 2})
        AddCheat(concat("Kitchen to level ", level), [level] {
            // The level is looked up at the tap, so the kitchen entered last is the one that
            // changes. If no level has been entered, nothing happens.
            if (const auto played = GameWorld::getInstance()->LastEnterLevel())
                MapmarketController::getInstance()->TryUnlockAndSetProgress(Util::convertToMapId(played->levelId),
                                                                            level);
        });
}

void CheatSystem::addApplication() {
    // Label and action are fixed when the panel is built, as the opposite of the setting at that
    // time. A second tap in the same panel sets the same value again instead of switching back.
    const bool enables = !TimeSettingAsset::EnableServerTime();
    AddCheat(concat("Server time ", enables ? "on" : "off", " (restart)"),
             [enables] { TimeSettingAsset::EnableServerTime(enables); });
    AddCheat("Finish daily tasks", finishDailyTasks);
    AddCheat("Clear data and cloud save", [this] {
        close();
        // Quitting before the answer would cut the request off.
        NetworkManager::getInstance()->UploadNullUserDataInSilently([] {
            NetworkManager::getInstance()->logOutWithoutUpload();
            wipeAndQuit();
        });
    });
    AddCheat("Forced update", [] { showUpdateTips(true); });
    AddCheat("Optional update", [] { showUpdateTips(false); });
}

// Removes the button that opens the panel, then the panel itself. destroyNow() has to stay last:
// no member may be used once the object is gone. Without a GameUI object both remain.
void CheatSystem::destroyButton() {
    const ObjectRef ui = engine::find("GameUI");
    if (!ui) return;
    engine::destroy(ui->findDeep(CheatButton::kName));
    Hide(0);
    engine::destroyNow(object());
}

void CheatSystem::UnloclBoost(BoostType type) {
    const auto boost = BoostsMan::getInstance()->getBoostConfig(type);
    if (!boost) return;
    // Writes to the loaded config object, not to the storage. Both level ids are moved to the
    // first unlock level, so the boost and its guide no longer wait for a later one.
    boost->unlockLevel = boost->guideLevel = engine::toText(GlobalConfig::firstUnlockLevelId);
    setBoostCount(type, 5);
    // Marking the boost's guide step as finished keeps the lesson from appearing for a boost that
    // was given by a cheat.
    GuiderMan::getInstance()->SetFinish(BoostGuider::getBoostGuiderStep(type));
}

// Returns the routine of an asynchronous load of the main page, whereas jumpTo() goes there
// through LoadingScene.
engine::Routine CheatSystem::LoadMain() {
    return SceneManager::LoadSceneAsync(GameUtil::GetPageName(PageNumber::P000), engine::SceneMode::Single);
}

}
