#pragma once
#include "game/activities/streak/streak_popup.h"

namespace zr {

class MarathonActivity;
class MarathonRewardBoxController;

/// Over the main popup, at the first and the second box: take this one, or run for the next?
class MarathonChoiceController : public PopupWithTips {
public:
    Ref<MarathonRewardBoxController> Icon1, Icon2;
    ObjectRef EndBut, PlayBut;
    void fields(engine::Fields& f) override;

    using PopupWindowBase::createAndPopup;
    void createAndPopup(std::shared_ptr<MarathonActivity> activity) { marathon = std::move(activity); }
    void EscapeEvent() override;  ///< leaves it open: the run needs an answer
    void update() override;

protected:
    void onFirstFrame() override;

private:
    void showBox(MarathonRewardBoxController& box, int step, const char* animation);
    void askToEnd();

    std::shared_ptr<MarathonActivity> marathon;
};

}
