#include "engine/data/registry.h"
#include "game/game.h"
#include "game/ui/anchors.h"
#include "game/ui/common_ui.h"
#include "game/ui/culture.h"
#include "game/ui/dynamic_texture_holder.h"
#include "game/ui/wrap_layout.h"

namespace zr {

void registerPopups(engine::Registry& r);

void registerUi(engine::Registry& r) {
    using namespace TSLibraryVestaDynamicTexture;
    r.add<DynamicTexture, engine::Asset>("DynamicTexture");
    r.add<DynamicTextureSettingAsset, engine::Asset>("DynamicTextureSettingAsset");
    r.add<DynamicTextureHolder, engine::Component>("DynamicTextureHolder");
    r.add<CultureImage, engine::Image>("CultureImage");
    r.add<CultureText, engine::Text>("CultureText");
    r.add<SwitchObjectByLanguage, engine::Component>("SwitchObjectByLanguage");
    r.add<TextMeshProFontAdaptor, engine::Component>("TextMeshProFontAdaptor");
    r.add<GameViewAnchor, engine::Component>("GameViewAnchor");
    r.add<GameViewLayerScalar, engine::Component>("GameViewLayerScalar");
    r.add<UGUIAnchor, engine::Component>("UGUIAnchor");
    r.add<UGUIAnchorFitNotchScreen, engine::Component>("UGUIAnchorFitNotchScreen");
    r.add<IpadScreen, engine::Component>("IpadScreen");
    r.add<SafeArea, engine::Component>("SafeArea");
    r.add<TAMSOR::CommonUI::WrapLayout, engine::Component>("WrapLayout");
    r.add<CurrencyUi, engine::Component>("CurrencyUi");
    r.add<CommonUI, engine::Component>("CommonUI");
    r.add<EntranceIcon, engine::Component>("EntranceIcon");
    registerPopups(r);
}

}
