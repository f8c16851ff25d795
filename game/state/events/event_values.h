#pragma once
#include "game/prelude.h"
#include "game/state/events/common_event.h"

namespace PopupWindow {
class PopupWindowBase;
}

namespace zr {

class BasicAreaComponent;
class CookAreaComponent;
class Customer;
class GameFSM;
enum class BoostType;
enum class CoinType;
struct Achievement;
struct CInputEvent;

/// What an event carries. One without a line here can be neither sent nor heard.
template <CommonEvent>
struct Carried;
template <CommonEvent event>
using EventValue = typename Carried<event>::Value;

/// `void` carries nothing, `std::optional` a value or nothing.
#define EVENT(name, ...)           \
    template <>                    \
    struct Carried<name> {         \
        using Value = __VA_ARGS__; \
    };

// The application and its pages
EVENT(EVENT_HIDE, bool)                            // the game lost the focus (false) or has it again (true)
EVENT(AFTER_TRIGGER_BACK_EVENT, void)              // the back key, on the cooking page
EVENT(BACKGAME_ENBALE_EVENT, std::optional<bool>)  // whether the back key works and a lost focus pauses the game
EVENT(DOWN_LOAD_FAIL, std::string)                 // the resources of this folder did not arrive
EVENT(FACEBOOK_IS_LOGIN_IN, bool)                  // signed in or out
EVENT(ON_INTERSTITIAL_AD_FINISHED, void)           // an advert between two pages has closed
EVENT(REWARD_VIDEO_NEEDCHECK, void)                // other places may offer a video now

// Popups
EVENT(NewWindowPop, Ref<PopupWindow::PopupWindowBase>)  // this one begins to open
EVENT(DIALOG_POPUP, void)                               // a dialog of the second stack opens
EVENT(DIALOG_CLOSE, void)                               // one of them begins to close
EVENT(AUTO_HIDE_UI, void)                               // the first of them opens
EVENT(AUTO_SHOW_UI, void)                               // the last of them has closed
EVENT(after_trigger_back_event, void)                   // the back key, when no dialog was there to take it
EVENT(ADD_MASK, void)                                   // a show begins that no tap may disturb
EVENT(REMOVE_MASK, void)                                // and has ended
EVENT(GUIDER_EXECUTING_STATE_CHANGED, bool)             // a guide begins (true) or ends

// The kitchen
EVENT(TIMER_PAUSE, void)                             // the level's clock stands
EVENT(TIMER_RESUME, void)                            // and goes on
EVENT(COOKING_PHASE_UPDATE, Ref<CookAreaComponent>)  // this cooker has reached its next phase
EVENT(TRAY_ITEM_UPDATE, Ref<BasicAreaComponent>)     // another food, or none, is on this tray
EVENT(SPARE_ITEM_UPDATE, Ref<BasicAreaComponent>)    // or in this spare slot
EVENT(DISH_COUNT_CHANGED, Ref<BasicAreaComponent>)   // this stack has more or fewer dishes
EVENT(SHACK_TRASH, void)                             // a food was thrown away

// A level
EVENT(LEVEL_BEGIN_ENTER, void)                     // the popup before a level exists, still empty
EVENT(LEVEL_BEGIN, Ref<GameFSM>)                   // a run begins, also after a restart
EVENT(LEVEL_END, Ref<GameFSM>)                     // won, lost or left, before the result is told
EVENT(LEVEL_RESULT_SETTLED, CInputEvent)           // its `result` and `statistic`
EVENT(LEVEL_EXTRA_START, BoostType)                // it goes on with more customers or more time
EVENT(LEVEL_PASS_COUNT_CHANGE, CInputEvent)        // `delta` more of what the level asks for, from `customer`
EVENT(ORDER_CHECKOUTED, CInputEvent)               // `customer` has got everything
EVENT(FOOD_PROVIDED, CInputEvent)                  // `customer` has got one food
EVENT(SHOW_FOODPRICE, std::string)                 // what a customer has paid, in words for testers
EVENT(CUSTOMER_BORN, Ref<Customer>)                // comes in
EVENT(CUSTOMER_ORDER, Ref<Customer>)               // shows the order
EVENT(CUSTOMER_LEAVE, Ref<Customer>)               // has walked out
EVENT(ALL_EXTRA_CUSTOMER_LEAVE, void)              // a second chance was offered and refused
EVENT(COMBO_CHANGED, CInputEvent)                  // the combo has reached `stage`, worth `coinCount`
EVENT(COMBO_PAUSED, void)                          // a lesson holds the countdown of the combo, which slows down first
EVENT(COMBO_PAUSED_NO_SLOW, void)                  // the same, without slowing down
EVENT(COMBO_RESUMED, void)                         // and it goes on
EVENT(COMBO_BOOSTS_EFFICACY, bool)                 // the boost for longer combos works (true) or has ended
EVENT(IN_GAME_USE_BOOSTS, std::vector<BoostType>)  // the pause is over, and these are in use
EVENT(WholeDiamondFoodClicked, void)               // a lesson had the player tap the big pudding
EVENT(SHOW_COOKINGTASK, void)                      // the level's bar comes in
EVENT(HIDE_COOKINGTASK, void)                      // and leaves
EVENT(SHOW_LEVEL_TARGET_POPUP, void)               // there is energy again for the replay that was asked for

// The island
EVENT(LEVEL_POPUP, void)                          // the guides are done: the newest level may open
EVENT(ROUND_REFRESHED, int)                       // another round is open; the map that opened with it, or 0
EVENT(ROUND_BOX_OPEN, void)                       // the round's keys are complete, and its box opens
EVENT(ROUND_BOX_CLAIMED, void)                    // it is claimed
EVENT(FRAGMENT_REFRESHED, void)                   // another number of keys
EVENT(FIND_LATEST_FRAGMENT, std::optional<bool>)  // go to the level with the next key; true: the game asks by itself
EVENT(FIND_SIBLING_REOPEN, void)                  // go to the newest level that is open for a replay
EVENT(SHOW_RECOMMENDED_RESULT, void)              // the show of an opened round is over
EVENT(SKINNED_LEVEL_ENTRANCE_REFRESHED, void)     // an activity marks other levels

// The arrival chain
EVENT(ISLAND_CHECK_NEXT, engine::Any)  // run the next step, which gets this
EVENT(ISLAND_CHECK_KILL, void)         // end the chain
EVENT(MAINPOPFINISH, void)             // it has ended

// Balances and the store
EVENT(COIN_OR_POWERCHANGE, CoinType)  // this balance has changed
EVENT(ENERGY_CHANGED, std::string)    // the countdown of energy, every few frames; empty when full
EVENT(REFRESH_BOOST, void)            // another number of boosts
EVENT(BOOST_ADDED, void)              // boosts were bought or granted
EVENT(StoreBuySuccess, void)          // a purchase was paid
EVENT(PackageRefresh, void)           // the store has other packages
EVENT(StoreGemRefresh, void)          // the gem cards have other marks
EVENT(GiveOutRewardFinish, void)      // bought goods have flown to their place
EVENT(CLOSE_GEMSTORE, void)           // an offer begins to close

// Gifts and tasks
EVENT(ACHIEVEMENT_ACCOMPLISHED, Achievement)  // this one is reached; again with each further progress
EVENT(ACHIEVEMENT_UPDATED, void)              // one is reached or claimed
EVENT(DAILY_BONUS_REFRESH, void)              // a new day: videos are offered anew
EVENT(DAILY_BONUS_CLAIMED, void)              // today's is claimed
EVENT(CLOSE_DAILY_BONUS, void)                // and its popup begins to close
EVENT(DAILY_TASK_PROGRESS, int)               // the task in this slot has lost its progress
EVENT(DAILY_TASK_COMPLETED, int)              // its reward is claimed
EVENT(DAILY_TASK_RESET, void)                 // new tasks are dealt
EVENT(PIGGY_BANK_CLAIMING, void)              // its gems are paid for and granted
EVENT(PIGGYBANK_CLAIMED, void)                // and it is empty again
EVENT(TURNTABLE_AD_CHANGEDSTATE, void)        // the wheel's turn for a video was used

// Activities
EVENT(activity_show_icon, void)                // other activities show an icon
EVENT(COMMON_COLLECTION_REWARD_CLAIMED, void)  // a reward of the collection is claimed
EVENT(MARATHON_OPEN_BOX, void)                 // its box is to be opened
EVENT(MARATHON_CONTINUE, void)                 // the player leaves a box and plays on for the next
EVENT(MARATHON_BLUE, void)                     // an activity is over, and its icon hides
EVENT(BATTLE_PASS_UPDATE_RED_POINT, void)      // rewards may have been claimed

// The automatic play: pages and popups say that they stand, and the robot answers
EVENT(AUTOPLAY_ISLAND_ENTERED, void)
EVENT(AUTOPLAY_NEXT_LEVEL, int)  // the level to play
EVENT(AUTOPLAY_LEVEL_BEGIN, void)
EVENT(AUTOPLAY_LEVEL_PROCCEED_ENTERED, bool)  // whether it is won
EVENT(AUTOPLAY_BUY_MORE_REJECT, void)
EVENT(AUTOPLAY_NEW_FOOD_GUIDE_CONTINUE, void)
EVENT(AUTOPLAY_UPGRADE_END, void)
EVENT(AUTOPLAY_GOTO_END, void)
EVENT(AUTOPLAY_LEVELUP_END, void)

// Heard, but sent by nobody yet
EVENT(CHANGE_LANG, void)                      // the language has changed
EVENT(trigger_back_event, void)               // the back key, for the second stack
EVENT(UPGRADE_FINISH, void)                   // something was upgraded in the market
EVENT(ISLAND_CHECK_NEXT_PAUSE, void)          // hold the chain, as often as it is said
EVENT(ISLAND_CHECK_NEXT_RESUME, void)         // and let it go on
EVENT(ACTIVITY_TIME_END, void)                // an activity's time is over
EVENT(RESET_COLLECT_GUIDE, void)              // guides of activities come again
EVENT(CHEF_CHALLENGE_UNLOCK, void)            // the chef's challenge is open
EVENT(MILESTONE_SHOW_NEXT_GIFT, engine::Any)  // show the next box; the activity or its id, nothing: all
EVENT(MILESTONE_BOX_OPEN, engine::Any)        // open the box; the same
EVENT(BATTLE_PASS_BUY, void)                  // the pass is bought
EVENT(BATTLE_PASS_BUY_ANI_FINISH, void)       // and shown
EVENT(BATTLE_PASS_REFRESH_BIG_REWARD, void)   // its great reward has changed
EVENT(AUTOPLAY_LEVEL_CHOOSER_ENTERED, void)
EVENT(AUTOPLAY_LEVEL_BEGIN_ENTERED, void)
EVENT(AUTOPLAY_BUY_MORE_ENTERED, void)
EVENT(AUTOPLAY_NEW_FOOD_GUIDE_PAUSED, void)
EVENT(AUTOPLAY_UPGRADE_ENTERED, void)
EVENT(AUTOPLAY_GOTO_ENTERED, void)
EVENT(AUTOPLAY_LEVELUP_ENTERED, void)
EVENT(AUTOPLAY_SCORE_SETTLED, void)
#undef EVENT

}
