#pragma once
#include "game/level/popups/popup_level_task_lost.h"

namespace zr {

/// The offer of more time or customers, with a smaller one for a rewarded video beside it.
class PopupLevelTaskLostAds : public PopupLevelTaskLost {
public:
    Callback AdCallback;  ///< accepted by watching the video

    ObjectRef AdBut, AdIcon, LeftBG, RightBG;
    Ref<engine::Text> AdDesc;
    FIELDS_OF(PopupLevelTaskLost, AdBut, AdIcon, AdDesc, LeftBG, RightBG)

protected:
    void onFirstFrame() override;
    void InitIcon() override;

private:
    engine::Routine offerVideo();
    void showVideoFace();
    void ShowVideo();
    void WatchAD(bool rewarded, const std::string& param);
};

}
