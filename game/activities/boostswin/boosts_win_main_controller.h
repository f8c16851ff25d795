/*
 * Declares the streak's main popup and the stage item inside it. The popup keeps the streak and
 * hands each item its boosts and seconds; a tapped item gives its tip back to the popup through
 * _parentController.
 */
#pragma once
#include "game/activities/streak/streak_popup.h"

namespace zr {

class BoostsWinActivity;

/// The winning streak's main popup: the wins so far, and what each stage lends.
class BoostsWinMainController : public StreakPopup {
public:
    Ref<engine::Text> lblCurrent;
    FIELDS_OF(StreakPopup, lblCurrent)

    using PopupWindowBase::createAndPopup;
    // This overload only stores the callback, which close later takes out and runs. The using line
    // above keeps the base overloads visible beside it.
    void createAndPopup(Callback onClose) { closeCallback = std::move(onClose); }
    void showProgress(int passed, int stage);
    void update() override;

protected:
    void onFirstFrame() override;
    void onClickClose() override { close({}); }
    void onClickPlay() override;
    const char* helpTemplate() const override {
        return "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/boost_win_info.prefab";
    }

private:
    void _initUI();
    void onUIOpened();
    void onClickInfo(const Callback& infoCallBack);
    void close(const Callback& cb);

    // Set on the first frame; showProgress reads the stage needs from it and must not run while it
    // is null.
    std::shared_ptr<BoostsWinActivity> _activity;
};

/// One stage in that popup. A tap explains its seconds.
class BoostsWinMainItemController : public engine::Component {
public:
    Ref<engine::Text> lblTime;
    Ref<BoostsWinMainController> _parentController;
    ObjectRef ndTip;
    FIELDS_OF(engine::Component, lblTime, _parentController, ndTip)

    void setData(int index, const std::vector<std::string>& boosts, int boostTime);
    void onClick();

protected:
    void onFirstFrame() override;

private:
    int _boostTime = 0;
};

}
