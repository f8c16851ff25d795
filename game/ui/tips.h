#pragma once
#include "game/ui/popup_window_base.h"

namespace engine {
class Skeleton;
class Text;
class WorldText;
}
namespace zr {
class LevelConfig;

/// Says why there is no video. It lies above everything.
class NetworkTip : public PopupWindow::PopupWindowBase {
public:
    enum class NotworkState { NoNet, AdsNotReady };
    static engine::Ref<NetworkTip> Show(NotworkState state);
    using PopupWindowBase::Show;

    Callback mCloseCallBack;  ///< runs once, when it has closed

protected:
    void onAwake() override;
};

/// Offers to look for a level that still has stars to win.
class ThreeStarLevelTipUIView : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;
    void OnShowComplete() override;

    const std::shared_ptr<LevelConfig>& data() const { return m_data; }
    void data(std::shared_ptr<LevelConfig> level) { m_data = std::move(level); }

    engine::Ref<engine::Text> title;
    ObjectRef btn;
    FIELDS_OF(PopupWindowBase, title, btn)

private:
    std::shared_ptr<LevelConfig> m_data;
};

/// A popup that waits for its turn.
struct FuncInfo {
    std::function<engine::Ref<PopupWindow::PopupWindowBase>()> func;
    int priority = 0;
};

/// Templates hold text keys; this puts the player's language in their place, for all texts below its object. Numbers
/// stay, and what is no key becomes empty: keep it away from labels that code fills.
class UILocalizationText : public engine::Component {
public:
    std::vector<engine::Ref<engine::Text>> uiview;

protected:
    void onFirstFrame() override;
};

/// The same for texts in the world.
class LocalizationText : public engine::Component {
public:
    std::vector<engine::Ref<engine::WorldText>> uiview;

protected:
    void onFirstFrame() override;
};

/// A figure that crosses the map, now from one side, now from the other.
class Whales : public engine::Component {
public:
    engine::Ref<engine::Skeleton> whalesSke;
    engine::Ref<engine::Object> fromPos, endPos;
    bool isfrom = true;
    FIELDS_OF(engine::Component, whalesSke, fromPos, endPos, isfrom)

protected:
    void onAwake() override;

private:
    void jump();
};

}
