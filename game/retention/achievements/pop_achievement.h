#pragma once
#include "game/foundation/scroll_adaptor.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The rows of the achievements: first those with a star to claim, last the completed ones.
class AchievementScrollAdaptor : public ScrollAdaptorBase {
protected:
    void InitAllListItem() override;
};

/// The list of achievements. The first time that a star waits, a guide points at its button.
class PopAchievement : public PopupWindow::PopupWindowBase {
public:
    void leaveFor(Callback next);  ///< closes, and then runs `next`

    void OnBeginShow() override;
    void OnShowComplete() override;
    void OnHideComplete() override;
    void EscapeEvent() override;

    Ref<engine::Text> title;
    ObjectRef content;               ///< holds the rows
    std::vector<ObjectRef> tipObjs;  ///< floating tips of the rows, which end with the list
    bool isGuiding = false;
    FIELDS_OF(PopupWindowBase, title, content)

protected:
    void onAwake() override;

private:
    void guideFirstClaim();
};

}
