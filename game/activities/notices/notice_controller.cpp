#include "game/activities/notices/notice_controller.h"

#include "engine/draw/skeleton.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/shell/p_base.h"

namespace zr {

void NoticeController::fields(engine::Fields& f) {
    PopupWindowBase::fields(f);
    ENGINE_EACH(ENGINE_FIELD, f, lblContent, lblOk, lblOk0, lblCancel, lblTitle, btnClose, ndYes, ndNo, ndOk, Sk)
}

void NoticeController::createAndPopup(const std::string& content, Callback yes, Callback no, const std::string& yesStr,
                                      const std::string& noStr, bool hasCloseBtn, const std::string& titleStr) {
    init(content, std::move(yes), std::move(no));
    if (!yesStr.empty()) setButtonString(yesStr, noStr);
    btnClose->setActive(hasCloseBtn);
    if (!titleStr.empty()) lblTitle->setText(GameUtil::GetLocalText(titleStr));
}

void NoticeController::init(const std::string& content, Callback yes, Callback no) {
    lblContent->setText(GameUtil::GetLocalText(content));
    const bool isQuestion = bool(no);
    (isQuestion ? yesHandler : okHandler) = std::move(yes);
    noHandler = std::move(no);
    ndYes->setActive(isQuestion);
    ndNo->setActive(isQuestion);
    ndOk->setActive(!isQuestion);
}

void NoticeController::setButtonString(const std::string& yesStr, const std::string& noStr) {
    lblOk->setText(GameUtil::GetLocalText(yesStr));
    lblOk0->setText(lblOk->text());
    if (!noStr.empty()) lblCancel->setText(GameUtil::GetLocalText(noStr));
}

void NoticeController::onFirstFrame() {
    const auto bind = [this](const ObjectRef& button, Callback action) {
        GameUtil::AddClickButtonEvent(button, [tapped = whenOpen(std::move(action))](auto&...) { tapped(); });
    };
    bind(ndYes, [this] { onYes(); });
    bind(ndNo, [this] { onNo(); });
    bind(btnClose, [this] { onNo(); });
    bind(ndOk, [this] {
        onOk();
        leave();
    });
    Sk->initialize();
    Sk->set(0, "aniopen", false);
    Sk->add(0, "aniidle", true);
}

void NoticeController::onOk() {
    if (okHandler) okHandler();
}

void NoticeController::onYes() {
    if (yesHandler) yesHandler();
    leave();
}

void NoticeController::onNo() {
    if (const Callback& handler = cancelCallback ? cancelCallback : noHandler) handler();
    leave();
}

void NoticeController::leave() {
    Sk->set(0, "aniclose", true);
    Hide();
}

void NoticeController::EscapeEvent() { PBase::SetSceneTouchEnable(true); }

}
