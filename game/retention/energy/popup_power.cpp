#include "game/retention/energy/popup_power.h"

#include "game/foundation/util/game_util.h"
#include "game/shell/loading_scene.h"
#include "game/shell/p_base.h"

namespace zr {

void PopupPower::onAwake() {
    BindCloseButton("close", [] {
        if (*PBase::s_curRunGameNumber == PageNumber::P001)
            LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P000));
    });
}

}
