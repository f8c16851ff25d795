#pragma once
#include "game/prelude.h"
#include "game/ui/hud/currency_state.h"

namespace engine {
class Canvas;
class CanvasGroup;
}
namespace zr {
class GameFSM;
class IActivity;
class LevelConfig;
class PointerListener;
}

namespace PopupWindow {

/// In the second stack of popups only.
enum class DIALOG_STATE { OPENING = 1, OPENED, CLOSING, CLOSED };

/// Base of every popup. The factory makes one, its maker sets it up and shows it once; closing destroys it.
///
///     if (auto popup = PopupWindowFactory::Create<PopupPower>()) popup->Show("", true, "Common_PopupNormal");
///
/// A popup lies above all that are open and takes their input until it is gone. While it scales in or out it hears no
/// taps, but listeners that are bound after the base's `OnBeginShow` do: what pays, grants or opens goes through
/// `whenOpen`.
///
/// Its template has the direct children "mask", which darkens and shields all below, and "frame", which scales.
class PopupWindowBase : public engine::Component {
public:
    enum class WindowState { None, StartShow, ShowComplete, StartHide, HideComplete };

    // What all popups share
    static inline engine::Static<std::vector<Ref<PopupWindowBase>>> OpenedWindowList;  ///< the last is on top
    static inline engine::Static<int> openedWindowNums;    ///< those that count for the HUD and the back key
    static inline engine::Static<int> curMaxSortingOrder;  ///< of the popup shown last, also after it closed
    static inline engine::Static<std::vector<CurrencyState>> windowCurrencyStates;
    static inline const std::string sortingName = "PopupUI1";

    static Ref<PopupWindowBase> getTopWindow();  ///< guides are passed over
    static int GetOpenedWindCount() { return int(OpenedWindowList->size()); }
    static const std::vector<Ref<PopupWindowBase>>& GetOpenedWind() { return *OpenedWindowList; }
    static void ClearOnLoading(bool isDestroy);  ///< a page switch: all are forgotten, and end with their scene

    WindowState GetState() const { return _state; }
    const std::string& Name() const { return _name; }  ///< its class

    // What a popup may decide for itself. Overrides of the hooks call the base first.
    virtual bool LeaveCommonui() const { return true; }  ///< the HUD leaves the main page meanwhile
    virtual bool isAddWindow() const { return true; }    ///< counts for the HUD, the currency bar and the back key
    virtual void createAndPopup(const std::shared_ptr<zr::IActivity>& activity,
                                const std::shared_ptr<zr::LevelConfig>& levelConfig,
                                const std::shared_ptr<zr::GameFSM>& fsm, bool abort,
                                std::function<void(bool)> funClosed, Callback Goon);
    virtual void EscapeEvent() { Hide(); }  ///< the back key, while this popup is on top
    virtual CurrencyState SetWindowCurrencyStates() { return {}; }
    virtual void ResetWindowCurrencyState();

    /// Opens a new popup. Empty texts: the usual layer, no sound.
    virtual void Show(const std::string& sortingLayerName = "", bool withani = true,
                      const std::string& soundEvent = "");
    static constexpr float kHideDelay = 0.125f;  ///< a tapped button springs back before its popup closes
    /// Closes an open popup after `delay` seconds. Ignored while it still opens.
    virtual void Hide(float delay = kHideDelay, bool isHideMask = true, bool isPlaySound = true);
    virtual void OnBeginShow();
    virtual void OnShowComplete();
    virtual void OnBeginHide();
    virtual void OnHideComplete() {}
    virtual float ShowWithAnim();  ///< answers its length
    virtual float HideWithAnim();
    virtual void CleanOnDestroy() {}
    virtual void update() {}
    virtual void OnPause(const engine::TypeInfo& upperWindowType);  ///< one of that class opened above
    virtual void OnReuse(const engine::TypeInfo& upperWindowType);  ///< and is gone

    // For others
    engine::Handlers<> OnClose;  ///< it has closed and is about to end; not called when its page ends first
    engine::Handlers<> onShowComplete, onBeginHide;
    Ref<PopupWindowBase> previousWindow;  ///< the one that it paused
    void DisableCollectedEventListener();
    void EnableCollectedEventListener();

    // Template
    ObjectRef CloseButton;                ///< hidden while closing
    bool closeBtnFitNotchScreen = false;  ///< the close button keeps clear of a notch
    bool playCloseBtnSound = false;       ///< the button sound besides the closing one
    bool callDownOnReuse = true;          ///< the popup below works again afterwards
    void fields(engine::Fields& f) override;

    // The second stack
    float __defaultScale = 1;
    DIALOG_STATE _dialogState = DIALOG_STATE::CLOSED;
    virtual void setLocalZOrder(int order);
    int getLocalZOrder();
    virtual void onFocusChanged(bool /*isFocus*/) {}
    void _Show();
    void _ShowByAni(float time, Callback callback);
    void _Hide();
    void _HideByAni(float time, Callback callback);

protected:
    /// The child of this name, from anywhere below, calls `callback` when tapped.
    ObjectRef BindButton(const std::string& name, Callback callback);
    ObjectRef BindButton(const ObjectRef& go, Callback callback, float f = 1.2f, bool IsPlayQAnim = true);
    ObjectRef BindCloseButton(const std::string& closeName, Callback onClickClose = {});
    /// Answers when the button has sprung back; not when another one has closed the popup by then.
    void BindUpClick(const ObjectRef& go, Callback callback);
    /// The callback, but only while the popup is fully open.
    Callback whenOpen(Callback callback);
    void completeShow();  ///< it is open now; one that failed closes again
    void HideMask();
    void ShowMask();
    void AddWindowCurrencyStates();

    void onFrame() override;
    void onDestroy() override;

    WindowState _state = WindowState::None;
    ObjectRef _contentTrans, _mask;
    Ref<engine::Canvas> _popWindowCanvas;
    Ref<engine::CanvasGroup> _canvas;
    int _sortingOrder = 0;
    float delayHideTime = 0;

private:
    friend class PopupWindowFactory;
    static constexpr int _windowSortingDistance = 50;
    static Ref<PopupWindowBase> lastActive();
    static void arrangeLayers();
    const engine::TypeInfo& type() const;
    engine::Routine SetCanvasOrder();
    engine::Routine DelayHideWindow();
    engine::Routine playOpeningSound(std::string soundEvent);
    Ref<engine::Canvas> takeCanvas(const std::string& sortingLayerName);
    void findContent();
    void beginHide();
    void uncount();
    void CleanState(bool fromDestroy);

    std::string _name, layer_;
    std::vector<Ref<zr::PointerListener>> _activeListener;
    engine::RoutineHandle canvasOrder_, delayedHide_;
    bool cleared = false, hasCurrencyState_ = false, isBroken_ = false;
};

}
