#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Tells a new player which activity opens soon. However it closes, the arrival chain moves on or ends, once.
/// Its template has a child "nd10" for kind 10, and so on.
class BeginnerActivityNoticeController : public PopupWindow::PopupWindowBase {
public:
    Ref<engine::Text> lbTitle, lbNotice, lbNotice1;
    ObjectRef BtnOK;
    FIELDS_OF(PopupWindowBase, lbTitle, lbNotice, lbNotice1, BtnOK)

    int _activityId = 0;
    bool _errorLogged = false;  ///< the template lacks a kind

    void init(int activityId, Callback callback = {});
    void setActivityVisible();
    void setActivityTip() {}
    void update_time();
    void OnBeginShow() override;
    void EscapeEvent() override { close(); }

protected:
    void onAwake() override;

private:
    void close();
    void play();

    std::shared_ptr<IActivity> _activity;
};

}
