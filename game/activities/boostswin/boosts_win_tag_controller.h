#pragma once
#include "game/prelude.h"

namespace zr {

class BoostsWinActivity;
class BoostsWinTagItemController;

/// The streak's progress on a level's popup. It shows itself only for the streak's own level.
class BoostsWinTagController : public engine::Component {
public:
    enum Kind { kBeforeLevel = 1, kAfterWin, kAfterLoss };

    Ref<engine::Image> spProgress;
    Ref<engine::Text> lbProgress;
    Ref<BoostsWinTagItemController> ndItem;
    void fields(engine::Fields& f) override;

    void Init(int level, int uiType);  ///< `uiType` is a `Kind`
    void showEffect();                 ///< after a win it shows the streak before it; this adds the win
    void showProgress(int progress, bool needAnim);
    void setProgress(int progress, int total, int stage, bool needAnim);
    void onClick();

protected:
    void onFirstFrame() override;

private:
    void _initUI();

    int levelId = 0, UIType = 0, showingStage = 0;
    bool shouldShow = false;
    std::shared_ptr<BoostsWinActivity> activity;
};

}
