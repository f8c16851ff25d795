#pragma once
#include "game/foundation/singletons.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// A popup that waits for its turn.
struct FuncInfo {
    std::function<Ref<PopupWindow::PopupWindowBase>()> func;
    int priority = 0;
};

/// The shade below the dialogs of the second stack.
class ZROverlay : public engine::Component {
public:
    bool visible() const { return _visible; }
    void visible(bool value);
    int getOpacity() const { return _op; }  ///< 0 to 255, as it was set; fades leave it alone
    void setOpacity(int op);
    void setLocalZOrder(int order);
    void stopAllActions();
    void runActionFadeTo(int value, float time, float delayTime, Callback callback);

private:
    const Ref<engine::CanvasGroup>& group();
    Ref<engine::CanvasGroup> canvasGroup;
    int _op = 0;
    bool _visible = false;
};

/// A second stack of dialogs, with one shade below the highest that asked for it. The game opens none on it: pages make
/// the shade, and page switches close what is open.
class PopupWindowManager : public ZRMonoSingleton<PopupWindowManager, endsWithSave(34)> {
public:
    using Dialog = Ref<PopupWindow::PopupWindowBase>;
    enum class AnimType { NONE, SCALE };
    static constexpr int DIALOG_ZORDER_BEGIN = 99, DIALOG_ZORDER_STEP = 2, OVERLAY_OPACITY = 195;

    void InitBlackOverLay();  ///< by each page

    void popup(const Dialog& dlg, bool bBlackOverlay, AnimType animType, Callback callback = {},
               const std::string& popupSound = "");
    void close(const Dialog& dlg, bool dispose, AnimType animType, Callback callback = {});
    void closeAll();
    void clear();  ///< ends the shade

    int getDialogStackSize() const { return int(_dialogStack.size()); }
    Dialog getTopDialog() const { return getDialogByIndex(0); }
    Dialog getDialogByIndex(int index) const;  ///< from the top
    bool hasController(const std::string& controllerName) const;
    bool isDialogClosing(const Dialog& dlg) const;
    int getDialogPopedCount() const { return _dialogPopedCount; }
    void decDialogPopedCount() { --_dialogPopedCount; }
    void setBlackOverlayOpacity(int opacity) { _customerOpacity = opacity; }
    void resetBlackOverlayOpacity() { _customerOpacity = OVERLAY_OPACITY; }

protected:
    void Initialize() override;
    void onDestroy() override;

private:
    void onReceiveBackMsg();
    void fadeIn();
    void fadeOut();
    void placeOverlayWithout(const Dialog& dlg);

    int _customerOpacity = OVERLAY_OPACITY;
    std::vector<Dialog> _dialogStack;
    std::vector<char> _blackStack;  // which of them want the shade
    int _dialogPopedCount = 0;
    Ref<ZROverlay> _blackoverlay;
    float _scaleFactor = 1;
    bool _isBlackoverlayFadeout = false, _isBlackoverlayFadein = false;
};

}
