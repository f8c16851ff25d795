#pragma once
#include "game/prelude.h"
#include "game/ui/panels/base_panel.h"
#include "game/ui/panels/game_setting_config.h"

namespace TAMSOR::CommonUI {

/// A settings panel that is put together from a `GameSettingConfig`.
/// The names of the content's children say which buttons it has. The game instantiates
/// the template, sets the two callbacks and calls `Show` within the same frame.
class GameSettingScript : public zr::BasePanel {
public:
    std::function<void(const std::string& button)> onClickedBtn;  ///< before the button does anything
    std::function<bool()> getMusicState;                          ///< true shows the icon of music that is off
    void Show(const Ref<GameSettingConfig>& config, const ObjectRef& tran);

protected:
    engine::Routine Start() override;

private:
    struct Entry;
    std::vector<Entry> entries();
    void setUpStore(const Ref<engine::Text>& label);
    void refreshMusicIcon();
    bool isStoreOff() const;
    void openPage(const std::string& url, bool inside);

    Ref<engine::Image> _homeBtn, _musicBtn, _musicIcon, _followBtn, _followIcon, _contactBtn, _storeBtn;
    Ref<engine::Image> _purchasedIcon, _rateUsBtn, _forParentsBtn, _userTermsBtn, _privacyBtn, _showBtn;
    Ref<engine::Image> _logoutBtn;
    Ref<GameSettingConfig> _config;
};

}
