#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Whether the popup class of this name is one of the tester's, which need the cheat switch.
bool isDeveloperPopup(std::string_view name);

/// Tells the tester, in the device's message box, why an input was refused.
void refuseInput(const std::string& message);

/// Moves the player's progress to any slot, and returns to the main page.
class AutoJumpPop : public PopupWindow::PopupWindowBase {
public:
    Ref<engine::InputField> displayid, sublevel;
    ObjectRef jump, close;
    FIELDS_OF(PopupWindowBase, displayid, sublevel, jump, close)

protected:
    void onEnable() override;

private:
    void onJump();
};

/// Adds to the progress of one achievement.
class CheatAchievementSystem : public PopupWindow::PopupWindowBase {
public:
    bool LeaveCommonui() const override { return false; }
    bool isAddWindow() const override { return false; }
    void OnBeginShow() override;

    ObjectRef button;
    Ref<engine::InputField> id, progress;
    FIELDS_OF(PopupWindowBase, button, id, progress)

protected:
    void onAwake() override { BindCloseButton("close"); }

private:
    void apply();
};

/// Shows the id of the device.
class PopupUUID : public PopupWindow::PopupWindowBase {
public:
    ObjectRef closeBtn;
    Ref<engine::InputField> InputUUID;
    FIELDS_OF(PopupWindowBase, closeBtn, InputUUID)

protected:
    void onAwake() override;
};

}
