#pragma once
#include "engine/motion/animator.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The toast that slides in from below when an achievement was reached. It leaves by itself, or sooner at a tap.
class AchievementNotice : public PopupWindow::PopupWindowBase {
public:
    void initWith(const std::string& title, const std::string& content);

    bool LeaveCommonui() const override { return false; }
    void EscapeEvent() override {}
    void OnBeginShow() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    Ref<engine::Text> lblTitle, lblContent;
    ObjectRef panel, mask;
    Ref<engine::Animator> ani;
    Ref<engine::Canvas> cup;
    FIELDS_OF(PopupWindowBase, lblTitle, lblContent, panel, mask, ani, cup)

protected:
    void onAwake() override { ani->speed = 0; }

private:
    void celebrate();
    void close();

    float restY_ = 0;
    bool hasClose = false;
};

}
