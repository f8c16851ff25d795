#pragma once
#include "game/config/rewards.h"
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class Canvas;
class Image;
class Sprite;
class Text;
}

namespace zr {

/// Hands over what waited for the player: up to four rewards in one row, more in two.
class PopupWelcomeBack : public PopupWindow::PopupWindowBase {
public:
    /// Also shows it. `confirmCallback` runs at the player's "collect"; the popup closes `delayHideTime` seconds later.
    void Init(const std::vector<Reward>& datas, Callback confirmCallback, float delayHideTime);
    void OnShowComplete() override;
    void EscapeEvent() override;
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;

    ObjectRef _confirm, _templete, _upContent, _downContent;
    Ref<engine::Canvas> frameCanvas;  ///< the content: confetti flies between it and the panel
    FIELDS_OF(PopupWindowBase, _confirm, _templete, _upContent, _downContent, frameCanvas)

private:
    void confirm(const Callback& callback, float delayHideTime);
    bool confirmed_ = false;
};

/// Shows one thing that the player received.
class CongratulationGet : public PopupWindow::PopupWindowBase {
public:
    /// Also shows it. `confirmCallback` answers how many seconds later the popup closes.
    void Init(const Ref<engine::Sprite>& sprite, int num, std::function<float()> confirmCallback);
    float ShowWithAnim() override;
    void OnShowComplete() override;
    void EscapeEvent() override;

    Ref<engine::Image> _image;
    Ref<engine::Text> _num;
    ObjectRef _confirm;
    FIELDS_OF(PopupWindowBase, _image, _num, _confirm)

private:
    bool confirmed_ = false;
};

}
