#include "game/worldmap/popups/extra_job_tip.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"

namespace zr {

void ExtraJobTip::onAwake() {
    for (const ObjectRef& button : {close, okBtn})
        GameUtil::AddClickButtonEvent(button, [this](auto&, auto&) { Hide(); });
}

void ExtraJobTip::SetImg(const std::string& imgPath, const std::string& ImgName) {
    GameUtil::SetDynImage(Img, imgPath, ImgName, true, false);
}

}
