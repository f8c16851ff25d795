/*
 * Drives the popup of the paused level: audio switches, throw mode, the boost row and the ways on
 * and out. Setting it up stores the level, draws the current settings, locks the boosts already in
 * use and binds the buttons. Boosts chosen after that are spent when the player goes on. Leaving
 * hides this popup and hands over to a confirmation, whose "stay" answer resumes the level and
 * spends the boosts from copies of this popup's data.
 */
#include "game/level/popups/popup_pause.h"

#include "game/activities/activity_man.h"
#include "game/activities/activity_window_factory.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/level/popups/popup_lost_power.h"
#include "game/levelentry/begin/boost_controller.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"
#include "game/ui/dialogs/settings_popups.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using GameUtil::GetLocalText;
using PopupWindow::PopupWindowFactory;

namespace {

void report(const BrightmoorHelper::Values& values) { BrightmoorHelper::Track(GameWorld::BMFuncPopup, values); }

/// The switch of the sound effects or of the music.
struct AudioSwitch {
    const char *preference, *muteEvent, *unmuteEvent, *onIcon, *offIcon;
    int analyticsId;

    // Despite the "Mute" in the preference names, 1 means audible. A player who never touched the
    // switch gets the default 1, so it is on.
    bool isOn() const { return PlayerPrefsEx::GetInt(preference, 1) == 1; }

    void show(const ObjectRef& button) const {
        GameUtil::SetDynImage(button->child(0), "UI/uioutput/common2/ui/common/setting", isOn() ? onIcon : offIcon);
        GameUtil::SetDynImage(button, "UI/uioutput/common2/ui/common/common01",
                              isOn() ? "button_yellow_m" : "button_gray_M");
    }
    // Flips the stored value: from 1 it sends `muteEvent` and stores 0, from 0 it sends
    // `unmuteEvent` and stores 1. The value is stored before `show`, which reads it back to pick
    // the pictures.
    void toggle(const ObjectRef& button) const {
        const int on = isOn() ? 0 : 1;
        SoundManager::ExecuteEvent(on ? unmuteEvent : muteEvent);
        PlayerPrefsEx::SetInt(preference, on);
        show(button);
        report({2, 1, "", analyticsId, on});
    }
};
constexpr AudioSwitch kSound{"isMuteOtherOn", "MuteOther", "UnMuteOther", "sound", "sound01", 31};
constexpr AudioSwitch kMusic{"isMuteBGMOn", "MuteBGM", "UnMuteBGM", "music", "music01", 33};

// Spends each boost that is in use now but was not when the popup opened. With SUPER_COOK in
// `paidAlready` and one more boost chosen since, just that other one is reported and spent. Types
// missing from `kBoostUseOrder` are not spent here.
void spendChosenBoosts(const LevelConfig& level, const std::vector<BoostType>& paidAlready) {
    const auto boosts = BoostsMan::getInstance();
    BMUtils::getInstance()->useBoostLevelId = LevelHelper::Translate2BMLevelId(Util::toId(level.levelId));
    BMUtils::getInstance()->BMUseBoostSource(BMUseBoostSource::pauseWindow);
    for (const BoostType type : BaseLevelBeginController::kBoostUseOrder) {
        if (!boosts->isBoostInUse(type) || std::ranges::count(paidAlready, type) > 0) continue;
        DunlinTrackHelper::SendResourceUseEvent(GameWorld::getInstance()->newestLevel.get(), type,
                                                ResourcesFromType::use_lv, 1);
        boosts->checkAndUseBoost(type);
    }
}

}

void PopupPause::fields(engine::Fields& f) {
    BaseLevelBeginController::fields(f);
    f("CloseBut", CloseBut)("CloseText", CloseText)("ExitButton", ExitButton)("ExitText", ExitText);
    f("DropObj", DropObj)("DropText", DropText)("DeleteButton", DeleteButton)("DeleteText", DeleteText);
    f("DropModelPath", DropModelPath)("DeleteText1", DeleteText1)("DeleteText2", DeleteText2);
    f("TittleLevel", TittleLevel)("SoundBut", SoundBut)("BGMBut", BGMBut);
}

void PopupPause::onAwake() {
    BaseLevelBeginController::onAwake();
    // Until the level `dropModeLevel` is passed, the throw-mode row is hidden and `DropMode` keeps
    // its default of 2.
    if (LevelHelper::isLevelPass(engine::toText(GlobalConfig::dropModeLevel)))
        DropMode = GameDataManager::GetDropMode();
    else
        DropObj->setActive(false);
}

void PopupPause::initWithLevelConfig(const std::shared_ptr<LevelConfig>& level,
                                     const std::shared_ptr<GameFSM>& pausedLevel) {
    // `level` must not be null. It is stored before `Init`, which takes the title from it.
    _levelConfig = level;
    _fsm = pausedLevel;
    Init();
    ButtonEvent();
    levelId = level->levelId;
}

void PopupPause::Init() {
    _tipOrifinalPos = {0, -35, 0};
    showDropMode();
    kSound.show(SoundBut);
    kMusic.show(BGMBut);
    ExitText->setText(GetLocalText("UI_button_exit"));
    CloseText->setText(GetLocalText("UI_button_continue"));
    TittleLevel->setText(IslandMan::getInstance()->getLevelFullDisplayName(_levelConfig.get()));
    DropText->setText(GetLocalText("UI_setting_throw_mode"));
    report({2, 0});
    lockBoostsInUse();
}

// Has to run before the player can choose anything here: what is in use at this moment counts as
// paid for, so a boost chosen earlier than this call would never be charged by this popup.
void PopupPause::lockBoostsInUse() {
    const auto boosts = BoostsMan::getInstance();
    isSUPER_COOKAlreadyUse = boosts->isBoostInUse(BoostType::SUPER_COOK);
    for (const BoostType type : kBoostRow) {
        if (!boosts->isBoostInUse(type)) continue;
        preUsedBoosts.push_back(type);
        // Without its click handler the button can no longer change a boost that is already at
        // work. A type may have no button, hence the test.
        if (const auto button = findBoostButton(type)) GameUtil::ClearClick(button->object());
    }
}

void PopupPause::ButtonEvent() {
    bind(CloseButton, [this] { goOn(); });
    bind(CloseBut, [this] { goOn(); });
    bind(ExitButton, [this] { askToLeave(); });
    bind(DeleteButton, [this] { openDropMode(); });
    bind(SoundBut, [this] { kSound.toggle(SoundBut); });
    bind(BGMBut, [this] { kMusic.toggle(BGMBut); });
}

void PopupPause::showDropMode() {
    // Mode 2 shows the first picture, any other mode the second.
    GameUtil::SetDynImage(DeleteText, DropModelPath, DropMode == 2 ? DeleteText1 : DeleteText2);
}

void PopupPause::openDropMode() {
    const auto choice = PopupWindowFactory::Create<PopupDropMode>();
    if (!choice) return;
    report({4, 0, 42});
    choice->Show();
    // The choice is not handed over: when the other popup closes, the mode is read back from the
    // game data and the picture drawn again.
    choice->OnClose.connect(this, [this] {
        DropMode = GameDataManager::GetDropMode();
        showDropMode();
    });
}

// On and out

void PopupPause::CheckBoost(const LevelConfig& level) const { spendChosenBoosts(level, preUsedBoosts); }

void PopupPause::EscapeEvent() {
    // The back key does not come through the handlers bound in `ButtonEvent`, so it checks here
    // that no answer was given yet.
    if (isUndecided()) goOn();
}

void PopupPause::goOn() {
    // The level resumes first and the boosts are spent after it, the same order as in `stay`
    // below; a change to one belongs in the other too.
    if (Action) Action();
    CheckBoost(*_levelConfig);
    report({2, 2});
    hides(0.125f);
}

void PopupPause::askToLeave() {
    Hide(0);
    // The question outlives this popup, so its answers take copies along.
    const Callback stay = [resume = Action, level = _levelConfig, paid = preUsedBoosts] {
        if (resume) resume();
        // `CheckBoost` would need this popup, so the shared helper works on the copied list. The
        // shared pointer keeps the level's config alive until the answer comes.
        spendChosenBoosts(*level, paid);
    };
    const auto activity = ActivityMan::getInstance()->getMaxPriorityExitConfirm(levelId, true);
    const std::string controller = activity ? activity->getExitConfirmController(true) : "";
    // There are three routes. An activity that names a controller of its own gets its own window;
    // one that names "ConfirmExitController" gets the question with the collected items; without
    // an activity the plain question is asked.
    if (activity && controller != "ConfirmExitController") {
        const auto leave = [exit = ExitAction](bool) {
            if (exit) exit();
        };
        return ActivityWindowFactory::ShowActivityExitConfirmWindows(controller, activity, _levelConfig, _fsm, true,
                                                                     leave, stay);
    }
    Ref<QuitConfirmation> question;
    if (activity)
        question = PopupWindowFactory::Create<PopupLostPowerActivity>();
    else
        question = PopupWindowFactory::Create<PopupLostPower>();
    // This popup is already hidden, so without a question nobody could resume the level. It goes
    // on as if the player had chosen to stay.
    if (!question) return stay();
    question->levelConfig = _levelConfig;
    question->Action = stay;
    question->ExitAction = ExitAction;
    question->Show();
}

}
