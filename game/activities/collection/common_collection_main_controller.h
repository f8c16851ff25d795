#pragma once
#include "game/activities/collection/common_collection_box_controller.h"
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class TrackEntry;
}

namespace zr {

class CommonCollectionActivity;

/// The progress of a collection. Each showing opens the first gift that is due, and pays it.
class CommonCollectionMainController : public PopupWindow::PopupWindowBase {
public:
    Ref<engine::Text> lbTitle, lblEndTime, lblDesc, lbStep, tip_label, lbPlay;
    ObjectRef ndHelp, tip_node, ndBtnPlay, ndBtnClose, progressParticlePos;
    ObjectRef ndTarget;  ///< shows what is collected
    std::vector<Ref<CommonCollectionBoxController>> ndRewards;
    std::vector<Ref<engine::Text>> lbRewards;  ///< the goals
    std::vector<ObjectRef> ndRewardPoss;       ///< where a gift's bubble points
    std::vector<ObjectRef> ndRewardLists;      ///< a gift's goods, always in view
    Ref<engine::Skeleton> aniProgress;
    Ref<engine::Canvas> top;
    void fields(engine::Fields& f) override;

    /// `funClosed` hears once whether the player is on the way to a level.
    void createAndPopup(const std::shared_ptr<IActivity>& activity, const std::shared_ptr<LevelConfig>& levelConfig,
                        const std::shared_ptr<GameFSM>& fsm, bool abort, std::function<void(bool)> funClosed,
                        Callback Goon) override;
    void SetClickPlay(bool value) { isPlay = value; }  ///< true: a level's popup lies below, so Play only closes
    PopupWindow::CurrencyState SetWindowCurrencyStates() override { return {.isLeft = true, .isCanClick = false}; }
    void OnBeginShow() override;
    void OnShowComplete() override;
    void OnBeginHide() override;
    void EscapeEvent() override;

    void updateRewardInfo();
    void updateTimeLabel();
    void setProgressPercentage(int index, float prePercent, float percent);  ///< of bar 1, 2 or 3
    void showRewardTip(int index, bool isDestroyAll);
    void onShowReward0() { showRewardTip(0, false); }
    void onShowReward1() { showRewardTip(1, false); }
    void onShowReward2() { showRewardTip(2, false); }
    void onClickPlay();
    void onClickHelp();
    void onClose();
    void close();

    bool isAni = false;  ///< it opens, or a gift does: neither the back key nor the time closes it

private:
    void onDidLoadFromCCB();
    void _onEnter();
    void onRewardClaimed() { updateRewardInfo(); }
    void onUIOpenedCheck();
    void checkGuide(Callback callback);
    void checkReward();
    void showGoods(int index);
    void claim(int index);
    void rest();

    std::shared_ptr<CommonCollectionActivity> activity;
    std::function<void(bool)> closeCallback;
    ObjectRef _LastBox;  // the bubble
    int _LastBoxIndex = -1;
    bool canShowRewardTip = true, isPlay = false;
    Ref<engine::TrackEntry> barTrack_;
};

}
