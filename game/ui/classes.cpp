#include "engine/data/registry.h"
#include "game/game.h"
#include "game/ui/anchors.h"
#include "game/ui/base_full_screen_panel.h"
#include "game/ui/collider_event_trigger_listener.h"
#include "game/ui/common_ui.h"
#include "game/ui/culture.h"
#include "game/ui/drag_scroll_rect.h"
#include "game/ui/dynamic_texture_holder.h"
#include "game/ui/game_setting_script.h"
#include "game/ui/game_view_input_manager.h"
#include "game/ui/icon_text_button.h"
#include "game/ui/loading_scene_script.h"
#include "game/ui/simulator_buttons.h"
#include "game/ui/small_effects.h"
#include "game/ui/sprite_drag.h"
#include "game/ui/toggle_image.h"
#include "game/ui/ugui_event_delegate.h"
#include "game/ui/wrap_layout.h"

namespace zr {

void registerPopups(engine::Registry& r);

namespace {
void registerParts(engine::Registry& r) {
    r.add<ColliderEventChecker, engine::Component>("ColliderEventChecker");
    r.add<ColliderEventTriggerListener, engine::Component>("ColliderEventTriggerListener");
    r.add<DragScrollRect, engine::Component>("DragScrollRect");
    r.add<DragScrollRectBar, DragScrollRect>("DragScrollRectBar");
    r.add<GameViewInputManager, engine::Component>("GameViewInputManager");
    r.add<SpriteDrag, engine::Component>("SpriteDrag");
    r.add<UGUIEventDelegate, engine::Component>("UGUIEventDelegate");

    r.add<BaseFullScreenPanel, engine::Component>("BaseFullScreenPanel");
    r.add<BasePanel, engine::Component>("BasePanel");
    r.add<TAMSOR::CommonUI::GameSettingConfig, engine::Asset>("GameSettingConfig");
    r.add<TAMSOR::CommonUI::GameSettingScript, BasePanel>("GameSettingScript");
    r.add<IconTextButton, engine::Component>("IconTextButton");
    r.add<LoadingSceneScript, engine::Component>("LoadingSceneScript");

    r.add<CircleTextMeshProUI, engine::Graphic>("CircleTextMeshProUI");
    r.add<QAction, engine::Component>("QAction");
    r.add<SimulatorButtonBase, engine::Component>("SimulatorButtonBase");
    r.add<SimulatorButtonCommon, SimulatorButtonBase>("SimulatorButtonCommon");
    r.add<SimulatorSystem, engine::Component>("SimulatorSystem");
    r.add<SpriteAtlasUV2SpriteUV, engine::Component>("SpriteAtlasUV2SpriteUV");
    r.add<ToggleImage, engine::Image>("ToggleImage");
}
}

void registerUi(engine::Registry& r) {
    using namespace TSLibraryVestaDynamicTexture;
    registerParts(r);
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
