#include "game/ui/tips.h"

#include "engine/draw/skeleton.h"
#include "engine/draw/world_text.h"
#include "engine/ui/graphic.h"
#include "game/foundation/game_util.h"
#include "game/foundation/input_manager.h"
#include "game/foundation/touch_binding.h"
#include "game/state/event_dispatcher.h"
#include "game/ui/popup_window_factory.h"

namespace zr {

// Network tip

engine::Ref<NetworkTip> NetworkTip::Show(NotworkState state) {
    const char* path =
        state == NotworkState::NoNet ? "Prefabs/CommonUI/NoNet.prefab" : "Prefabs/CommonUI/AdsNotReady.prefab";
    const auto tip = PopupWindow::PopupWindowFactory::Create<NetworkTip>(path, engine::find("PopupUI_S"));
    if (!tip) return nullptr;
    tip->Show("Loading", true, "");
    tip->object()->setLocalPosition({0, 0, -1500});
    return tip;
}

void NetworkTip::onAwake() {
    BindCloseButton("close");
    OnClose.add([this] {
        if (mCloseCallBack) mCloseCallBack();
    });
}

// Three stars

void ThreeStarLevelTipUIView::OnBeginShow() {  // without the base's work: the tip hears taps at once
    BindCloseButton("close");
    GameUtil::AddClickButtonEvent(btn, [this](auto&, auto&) {
        if (_state != WindowState::ShowComplete) return;
        Hide(0.125f, true, true);
        dispatch(FIND_SIBLING_REOPEN);
    });
}

void ThreeStarLevelTipUIView::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    InputManager::SetTouchEnable(true);
}

// Texts

namespace {

template <class T>
void translate(const engine::Component& above, std::vector<engine::Ref<T>>& texts) {
    texts = above.object()->getAllInChildren<T>(true);
    for (const auto& text : texts)
        if (!engine::tryParseInt(text->text())) text->setText(GameUtil::GetLocalText(text->text()));
}

}

void UILocalizationText::onFirstFrame() { translate(*this, uiview); }
void LocalizationText::onFirstFrame() { translate(*this, uiview); }

// Map figure

void Whales::onAwake() {
    jump();
    if (!whalesSke) return;
    whalesSke->set(0, "aniRun", true);
    whalesSke->complete.add({this, &Whales::jump});
}

void Whales::jump() {
    const engine::Vec3 scale = object()->localScale();
    const float width = std::abs(scale.x);
    if (const auto& end = isfrom ? fromPos : endPos) object()->setPosition(end->position());
    object()->setLocalScale({isfrom ? width : -width, scale.y, scale.z});
    isfrom = !isfrom;
}

}
