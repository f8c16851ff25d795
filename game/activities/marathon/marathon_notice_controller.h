#pragma once
#include "game/activities/streak/streak_popup.h"

namespace zr {

class MarathonActivity;
class MarathonNoticeProgressController;

/// The marathon's main popup. At a box it counts the last win up and then stays until the box is opened or passed by.
class MarathonNoticeController : public StreakPopup {
public:
    Ref<MarathonNoticeProgressController> ccbProgress;
    Ref<engine::Text> TittleTipText;
    void fields(engine::Fields& f) override;

    void createAndPopup(const std::shared_ptr<IActivity>&, const std::shared_ptr<LevelConfig>&,
                        const std::shared_ptr<GameFSM>&, bool, std::function<void(bool)> funClosed, Callback) override;
    /// After the count-up `chooseFunc` runs when there is one, or else the box opens with `boxAnimation`.
    void createAndPopup2(Callback onClose, bool boxAnimation, Callback chooseFunc);
    void update() override;
    void CleanOnDestroy() override;

protected:
    void onFirstFrame() override;
    void onClickClose() override;
    void onClickPlay() override;
    const char* helpTemplate() const override { return "Marathon/Prefabs/MarathonIntroduction.prefab"; }

private:
    void showRun();
    void openBox();
    void grant(int step, const Callback& afterFlight);
    void goOn();
    bool isHeld() const;
    void close();

    std::shared_ptr<MarathonActivity> activity;
    std::function<void(bool)> closeCallbackB;
    Callback popupChooseFunc;
    bool showBoxAnimation = false, ignoreClick = false;
};

}
