#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class Collection2Activity;

/// Warns of the items that go with a level that is given up. Answers true to go back to the offer.
class CommonCollectionExitConfirmController : public PopupWindow::PopupWindowBase {
public:
    Ref<engine::Text> lbCollectCount;
    ObjectRef spCollectionTarget, continueBtn, closeBtn;
    FIELDS_OF(PopupWindowBase, lbCollectCount, spCollectionTarget, continueBtn, closeBtn)

    void createAndPopup(const std::shared_ptr<IActivity>& activity, const std::shared_ptr<LevelConfig>& levelConfig,
                        const std::shared_ptr<GameFSM>& fsm, bool isAbort, std::function<void(bool)> cb,
                        Callback Goon) override;
    void initWith(const std::shared_ptr<Collection2Activity>& activity, std::function<void(bool)> cb);
    void onClickClose() { answer(false); }
    void onClickKeepPlaying() { answer(true); }
    void EscapeEvent() override { onClickClose(); }
    void OnBeginHide() override;

private:
    void answer(bool playOn);

    std::function<void(bool)> funClosed;
    bool keepPlaying = false;
};

}
