#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class Text;
}

/// After a won level the main page may ask how the player likes the game. The preference "RateUsOptime" keeps the time
/// of the question, or "-1" once the player went to rate.
namespace zr {

/// "Like" leads on to the five stars, "dislike" to customer support. This popup and the next one move the arrival chain
/// on by themselves.
class PopupAssess : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;
    void OnBeginHide() override;

    Ref<engine::Text> title, desc, dislikeBtnText, likeBtnText;
    ObjectRef dislikeBtn, likeBtn, closeBtn;
    FIELDS_OF(PopupWindowBase, title, desc, dislikeBtnText, likeBtnText, dislikeBtn, likeBtn, closeBtn)

protected:
    void onAwake() override;

private:
    void like();
    bool isClose = true;  // no five stars follow
};

class PopupAssessHappy : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;

    Ref<engine::Text> title, desc, feedbackBtnText, scoreBtnText;
    ObjectRef feedbackBtn, scoreBtn;
    FIELDS_OF(PopupWindowBase, title, desc, feedbackBtnText, scoreBtnText, feedbackBtn, scoreBtn)

protected:
    void onAwake() override;
};

class FiveStarRateScript : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;

    ObjectRef laterBtn, okBtn;
    Ref<engine::Text> title, desc, laterBtnText, okBtnText;
    FIELDS_OF(PopupWindowBase, laterBtn, okBtn, title, desc, laterBtnText, okBtnText)

protected:
    void onAwake() override;
};

}
