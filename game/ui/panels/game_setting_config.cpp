/*
 * Answers the choices of the settings panel that depend on the language, the shape of the screen
 * and the purchase, worked out anew at each call.
 */
#include "game/ui/panels/game_setting_config.h"

#include "engine/draw/screen.h"
#include "game/shell/i18n.h"

namespace TAMSOR::CommonUI {

Ref<engine::Sprite> GameSettingConfig::FixSprites::Sprite() const {
    const bool chinese = zr::I18N::isChinese();
    // A square screen counts as portrait: height has to be below width for landscape.
    if (engine::screen().height < engine::screen().width) return chinese ? landscape_Cn : landscape_En;
    return chinese ? portrait_Cn : portrait_En;
}

const TMPInfo& GameSettingConfig::StoreBtnTMPInfos::GetInfo(bool isStore, bool isPurchased) const {
    if (isStore) return storeTxt;
    return isPurchased ? subscribedTxt : subscribeTxt;
}

Ref<engine::Sprite> GameSettingConfig::FollowBtnIcon() const {
    return zr::I18N::isChinese() ? TikTokIcon() : FacebookIcon();
}

}
