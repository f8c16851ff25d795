#pragma once
#include "engine/draw/skeleton.h"
#include "game/config/rewards.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Breaks the pig after a purchase. Its gems are granted already; they fly to the counter when the popup closes.
class PiggyBankRewardController : public PopupWindow::PopupWindowBase {
public:
    using PopupWindowBase::createAndPopup;
    void createAndPopup(std::vector<Reward> rewardList,
                        Callback cb);  ///< before `Show`; `cb` when the gems have landed
    void close();

    void OnBeginShow() override;
    void OnShowComplete() override;
    void OnBeginHide() override;
    void OnHideComplete() override;

    std::vector<Reward> rewards;
    Callback closeCallback;

    ObjectRef okBtn, particlePos;
    Ref<engine::Canvas> panel;  ///< the gems and their number
    Ref<engine::Skeleton> ani;
    Ref<engine::Text> lbCount, lbOk;
    FIELDS_OF(PopupWindowBase, okBtn, particlePos, panel, ani, lbCount, lbOk)

private:
    void showGems();
};

}
