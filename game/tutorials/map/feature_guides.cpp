/*
 * Runs the lessons that start on the island map: one for each boost in a table, and one for the
 * daily tasks. CheckBoostGuid picks a lesson and BoostGuid puts a spotlight on its gift; after the
 * tap the gift flies to the HUD and the level's begin popup opens at the boost's button.
 * SUPER_COOK takes a detour through the store, and PUDDING ends on the map. The stages are chained
 * by taps, delays and popup callbacks, and share the guider's current step and the global touch
 * switch. Touch is turned off between stages, so each path has to turn it on again or put the
 * lesson off.
 */
#include "game/config/level_config.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/util/game_util.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/store/store_main_popup_view.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/retention/tasks/new_task_controller.h"
#include "game/services/analytics/bm_utils.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/map/spotlight.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/reward_npc.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {

using enum BoostType;
using Guide = Ref<UserGuidPopup>;

/// A boost's lesson. Analytics number its two halves: the gift on the island and the button in the begin popup.
struct BoostLesson {
    BoostType type;
    // PUDDING has -1 as its guideId because its branch in BoostGuid never reports a second half.
    int giveId, guideId;
};
// The order is the priority: CheckBoostGuid starts the first lesson that is wanted.
constexpr BoostLesson kBoostLessons[] = {{SUPER_COOK, 38, 40}, {INSTANT_COOK, 70, 7001}, {DOUBLE_PROFIT, 67, 68},
                                         {AUTO_SERVE, 72, 73}, {COMBO_DELAY, 74, 75},    {PUDDING, 69, -1}};
constexpr int kGiftCount = 3;
constexpr int kDailyTaskReport = 71, kDailyTaskTip = 84;

Ref<GuiderMan> guider() { return GuiderMan::getInstance(); }

// Without a newest level no boost can be taught.
bool canTeach(BoostType type) {
    const auto newest = GameWorld::getInstance()->newestLevel;
    return newest && BoostGuider::canShowBoostGuider(type, newest->levelId);
}

bool isWanted(BoostType type) {
    const GuiderStep step = BoostGuider::getBoostGuiderStep(type);
    // Tested first, since a finished PUDDING lesson could otherwise pass the line below again.
    if (type == PUDDING && guider()->isFinished(step)) return false;
    // A lesson whose step is still the current one stays wanted, even if the level alone no longer
    // calls for it.
    return canTeach(type) || guider()->CurrentGuid() == int(step);
}

/// True the first time.
bool giveOnce(BoostType type, int count, BMGetBoostSource source) {
    // A mark for each boost in the player prefs keeps the gift from being given twice.
    const std::string key = "boostGive" + nameOf(type);
    if (PlayerPrefsEx::GetInt(key) != 0) return false;
    BMUtils::getInstance()->BMGetBoostSource(source);
    // Adds to what the player owns: 2 in stock and a gift of 3 are saved as 5.
    storage().setBoostData(type, storage().GetBoostDataCount(type) + count, true);
    PlayerPrefsEx::SetInt(key, 1);
    return true;
}

// Touch stays off while the popup opens, so that no tap can get ahead of the hand on the boost's
// button.
void leadToBoostButton(GuiderStep step, BoostType type, int guideId) {
    InputManager::SetTouchEnable(false);
    const auto popup = MainScene::OpenLevelStartView(GameWorld::getInstance()->newestLevel, false);
    if (!popup) return putOffLesson();
    popup->onShowComplete = [=] {
        popup->GuidBoost(step, type, guideId);
        engine::delay(0.5, popup, [step] {
            // After the half second touch comes back only if this step is still the current one.
            if (guider()->CurrentGuid() == int(step)) InputManager::SetTouchEnable(true);
        });
        // Cleared so that the lesson doesn't run again with a later showing. It comes last because
        // the closure belongs to the handler being cleared.
        popup->onShowComplete.clear();
    };
}

/// The store's own lesson hands out the gift.
void leadToStore(const Ref<IslandItem>& island, GuiderStep step, BoostType type, int guideId) {
    // Relies on _npc being there; BoostGuid gets this far only with a guide built on the stand
    // that the NPC gave.
    island->_npc->HideView();
    const Spotlight look{.text = "New_Tutorial_text_202",
                         .textAt = {350, -70},
                         .hand = {{-44, 23, 0}},
                         .flipsHand = true,
                         .handAngle = -38};
    const Guide guide = look.onButton((*CommonUI::Instance)->storeBtn);
    if (!guide) return putOffLesson();
    awaitTap(guide, island->object(), [=] {
        const auto store =
            StoreManager::getInstance()->OpenStore(EnterStoreWay::mainSceneClick, StorePageType::boosts, type);
        hideGuide(guide);
        if (!store) return putOffLesson();
        // The second half waits for the store to close, then half a second more with touch off.
        // Its report is sent here, where the other boosts send theirs right after the gift is
        // tapped.
        store->OnClose.connect(island, [=] {
            InputManager::SetTouchEnable(false);
            engine::delay(0.5, island, [=] {
                reportGuideShown(guideId);
                leadToBoostButton(step, type, guideId);
            });
        });
    });
}

/// Answers how long the gift flies.
engine::Seconds handOverGift(BoostType type, engine::Vec3 from) {
    const Ref<CommonUI> hud = *CommonUI::Instance;
    hud->ListAni(true, true, 0.1f);
    // Saves the gift before the animation starts. If it was given earlier nothing is added, but
    // the boosts still fly.
    giveOnce(type, kGiftCount, BMGetBoostSource::clickCooker);
    // The stock was already raised above, so the HUD is asked for the animation only.
    return hud->AddBoostCount(type, kGiftCount, from, /*callback=*/{}, /*onlyAni=*/true);
}

}

// Starts at most one lesson, the first wanted one of the table. The next step of the arrival chain
// is called here only when none starts.
void IslandItem::CheckBoostGuid() {
    const NextStep next(this);
    const auto lesson = std::ranges::find_if(kBoostLessons, isWanted, &BoostLesson::type);
    const bool starts = lesson != std::end(kBoostLessons);
    if (starts) {
        lesson->type == PUDDING ? next.drop() : next.end();  // only that one moves the chain on when it is over
        reportGuideShown(lesson->giveId);
        BoostGuid(lesson->type, BoostGuider::getBoostGuiderStep(lesson->type), lesson->giveId, lesson->guideId);
    }
    // This boost has no lesson, so its single gift is handed out silently, whether or not another
    // lesson has just started. canTeach comes first, or the mark would be spent before the boost's
    // level.
    if (canTeach(SECOND_CHANCE) && giveOnce(SECOND_CHANCE, 1, BMGetBoostSource::completeLevel))
        BoostsMan::getInstance()->getBoostConfig(SECOND_CHANCE)->SetUICount(storage().GetBoostDataCount(SECOND_CHANCE));
    if (!starts) next();
}

void IslandItem::BoostGuid(BoostType type, GuiderStep step, int giveId, int guideId) {
    // Set before the spotlight is built, because isWanted and leadToBoostButton recognise the
    // lesson by this step.
    guider()->CurrentGuid(int(step));
    const ObjectRef marker = object()->findDeep(nameOf(type));
    const ObjectRef stand = marker && _npc ? _npc->Init(marker, type) : nullptr;
    Spotlight look;
    if (type == SUPER_COOK && GameUtil::IsIpad()) look = {.hand = {{-53, 0, 0}}, .flipsHand = true, .handAngle = -16};
    const Guide guide = look.onIsland(stand);
    if (!guide) return putOffLesson();

    // The handler runs long after this method has returned, so it keeps its own copies of the
    // arguments.
    awaitTap(guide, object(), [=, this] {
        InputManager::SetTouchEnable(false);
        BMUtils::getInstance()->BMGetBoostSource(BMGetBoostSource::clickCooker);
        if (type == SUPER_COOK) {
            engine::delay(0.1, this, [=, this] {
                hideGuide(guide, 0);  // not before, or the map would flash between two dark layers
                leadToStore(this, step, type, guideId);
            });
            return;
        }
        hideGuide(guide);
        reportGuideDone(giveId);
        // Adds 0.2 seconds to the flight, so the next stage starts just after the boosts have
        // landed.
        const engine::Seconds landed = handOverGift(type, stand->position()) + 0.2;
        if (type == PUDDING) {  // it has no button before the level
            // Marked as finished when the flight starts, as the gift is already saved by then.
            guider()->SetFinish(step);
            engine::delay(landed, this, [] {
                InputManager::SetTouchEnable(true);
                // CheckBoostGuid dropped its next step for this lesson, so this event is what
                // moves the arrival chain on.
                dispatch<ISLAND_CHECK_NEXT>();
                MainScene::current()->SetNpc();
            });
        } else {
            reportGuideShown(guideId);
            // Touch remains off during the flight; leadToBoostButton turns it on once the popup is
            // ready.
            engine::delay(landed, this, [=] { leadToBoostButton(step, type, guideId); });
        }
    });
}

/// The popup of the tasks finishes the step.
void IslandItem::CheckDailyTaskGuid() {
    const NextStep next(this);
    // Before the daily tasks have worked, or once their guide is done, the arrival chain simply
    // goes on.
    if (!NewDailyTaskMan::getInstance()->hasWorked() || NewTaskController::isGuideDone()) return next();
    next.end();
    guider()->CurrentGuid(int(GuiderStep::NEW_TASK_GUIDE));
    reportGuideShown(kDailyTaskReport);

    guider()->showGuide(/*rect=*/nullptr, /*opacity=*/1, /*dontClearStencil=*/true);
    guider()->addStencil();
    guider()->showDark();
    guider()->showArrow((*CommonUI::Instance)->dailyTaskBtn);
    guider()->showTutorial(kDailyTaskTip);
    guider()->initTouchEvent(false);
    // The tap removes the arrow, the tip and the hole in the darkness but leaves the dark layer
    // for the popup. If the popup can't be created, that layer has to go too, or it would stay
    // over the map.
    guider()->regTouchClippingEvent([] {
        guider()->hideArrow();  // the popup goes on in the same darkness
        guider()->hideTutorial();
        guider()->clearClippingStencil();
        if (const auto tasks = PopupWindow::PopupWindowFactory::Create<NewTaskController>()) return tasks->Show();
        guider()->hideAll();
        putOffLesson();
    });
    // Comes last, so the first tap already finds its handler registered.
    InputManager::SetTouchEnable(true);
}

}
