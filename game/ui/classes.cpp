/*
 * Registers the UI classes with the engine's registry, so that it knows each type together with
 * its base, and for most popups the prefab they are made from. The one entry point, registerUi,
 * runs registerParts first, adds the textures, texts, anchors and HUD classes itself, and calls
 * registerPopups near the end. Nothing is created here and no state is kept; a class is added by
 * including its header and giving it one line in the fitting group.
 */
#include "engine/data/registry.h"
#include "game/game.h"
#include "game/ui/dialogs/account_popups.h"
#include "game/ui/dialogs/application_popups.h"
#include "game/ui/dialogs/network_tip.h"
#include "game/ui/dialogs/rate_us_popups.h"
#include "game/ui/dialogs/reward_popups.h"
#include "game/ui/dialogs/settings_popups.h"
#include "game/ui/dialogs/three_star_tip.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/hud/daily_task_entrance_controller.h"
#include "game/ui/input/collider_event_trigger_listener.h"
#include "game/ui/input/drag_scroll_rect.h"
#include "game/ui/input/game_view_input_manager.h"
#include "game/ui/input/sprite_drag.h"
#include "game/ui/input/ugui_event_delegate.h"
#include "game/ui/panels/base_full_screen_panel.h"
#include "game/ui/panels/game_setting_script.h"
#include "game/ui/panels/loading_scene_script.h"
#include "game/ui/popup/popup_widnow_with_bg_particle.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/ui/popup/popup_window_manager.h"
#include "game/ui/widgets/anchors.h"
#include "game/ui/widgets/canvas_figure.h"
#include "game/ui/widgets/circle_text.h"
#include "game/ui/widgets/culture.h"
#include "game/ui/widgets/icon_text_button.h"
#include "game/ui/widgets/localization_text.h"
#include "game/ui/widgets/q_action.h"
#include "game/ui/widgets/simulator_buttons.h"
#include "game/ui/widgets/sprite_atlas_uv.h"
#include "game/ui/widgets/toggle_image.h"
#include "game/ui/widgets/whales.h"
#include "game/ui/widgets/wrap_layout.h"

namespace zr {

namespace {
// The using directive lets the dialogs be named without their PopupWindow namespace.
void registerPopups(engine::Registry& r) {
    using namespace PopupWindow;
    // The second type is the base class. It has to agree with the base in the class's own
    // FIELDS_OF, as BaseFullScreenPanel shows with engine::Component in both places, so a class
    // that changes its base needs both edited. Bases from these lists stand ahead of the classes
    // built on them; keep that order when adding one.
    r.add<PopupWindowBase, engine::Component>();
    r.add<PopupWidnowWithBgParticle, PopupWindowBase>();
    // Ties the popup type to its prefab. The path is plain text that the compiler cannot check, so
    // moving or renaming a prefab means changing it here as well.
    addPopup<PopupGameSetting>(r, "Prefabs/PopupWindows/PopupGameSetting.prefab");
    addPopup<PopupChooseLanguage>(r, "Prefabs/PopupWindows/PopupChooseLanguage.prefab");
    addPopup<PopupDropMode>(r, "Prefabs/PopupWindows/PopupDropMode.prefab");
    // The folder is spelled "FaceBook" while the classes say "Facebook"; the text has to follow
    // the folder.
    addPopup<PopupFacebookConnect>(r, "Prefabs/PopupWindows/FaceBook/PopupFacebookConnect.prefab");
    addPopup<PopupFacebookLoad>(r, "Prefabs/PopupWindows/FaceBook/PopupFacebookLoad.prefab");
    addPopup<PopupFacebookNotice01>(r, "Prefabs/PopupWindows/FaceBook/PopupFacebookNotice01.prefab");
    addPopup<PopupFacebookNotice02>(r, "Prefabs/PopupWindows/FaceBook/PopupFacebookNotice02.prefab");
    addPopup<PopupFacebookYesOrNo>(r, "Prefabs/PopupWindows/FaceBook/PopupFacebookYesOrNo.prefab");
    // Paths are written out whole because the prefabs do not share one folder: this one lies
    // directly under Prefabs, Welcomeback under CommonUI.
    addPopup<BlockAccount>(r, "Prefabs/BlockAccount.prefab");
    addPopup<PopupUpdateTips>(r, "Prefabs/PopupWindows/PopupUpdateTips.prefab");
    addPopup<PopupCommonYesOrNo>(r, "Prefabs/PopupWindows/Common/PopupCommonYesOrNo.prefab");
    addPopup<PopupAssess>(r, "Prefabs/PopupWindows/PopupAssess.prefab");
    addPopup<PopupAssessHappy>(r, "Prefabs/PopupWindows/PopupAssessHappy.prefab");
    addPopup<FiveStarRateScript>(r, "Prefabs/PopupWindows/FiveStar.prefab");
    addPopup<PopupWelcomeBack>(r, "Prefabs/CommonUI/Welcomeback.prefab");
    addPopup<CongratulationGet>(r, "Prefabs/PopupWindows/CongratulationGet.prefab");
    // Added as a plain type with its base and no prefab path, unlike the popups around it.
    r.add<NetworkTip, PopupWindowBase>();
    addPopup<ThreeStarLevelTipUIView>(r, "Prefabs/ThreeStar_Tip.prefab");

    // From here on the classes are ordinary components and not popups.
    r.add<CopyBtn, engine::Component>();
    r.add<UILocalizationText, engine::Component>();
    r.add<LocalizationText, engine::Component>();
    r.add<Whales, engine::Component>();
    r.add<ZROverlay, engine::Component>();
}

// Input helpers, full-screen panels and small widgets, none of them tied to a prefab path here.
void registerParts(engine::Registry& r) {
    r.add<ColliderEventChecker, engine::Component>();
    r.add<ColliderEventTriggerListener, engine::Component>();
    r.add<DragScrollRect, engine::Component>();
    // Built on DragScrollRect, so it comes after it.
    r.add<DragScrollRectBar, DragScrollRect>();
    r.add<GameViewInputManager, engine::Component>();
    r.add<SpriteDrag, engine::Component>();
    r.add<UGUIEventDelegate, engine::Component>();

    r.add<BaseFullScreenPanel, engine::Component>();
    r.add<BasePanel, engine::Component>();
    // Registered as an asset, meaning data and not something attached to an object, while the
    // script below is a panel.
    r.add<TAMSOR::CommonUI::GameSettingConfig, engine::Asset>();
    r.add<TAMSOR::CommonUI::GameSettingScript, BasePanel>();
    r.add<IconTextButton, engine::Component>();
    r.add<LoadingSceneScript, engine::Component>();

    // Drawn classes name the engine's drawing type as their base, here Graphic and for ToggleImage
    // Image, instead of the bare Component.
    r.add<CircleTextMeshProUI, engine::Graphic>();
    r.add<QAction, engine::Component>();
    r.add<SimulatorButtonBase, engine::Component>();
    r.add<SimulatorButtonCommon, SimulatorButtonBase>();
    r.add<SimulatorSystem, engine::Component>();
    r.add<SpriteAtlasUV2SpriteUV, engine::Component>();
    r.add<ToggleImage, engine::Image>();
}
}

// Call this once for the whole UI; the two helpers above are local to this source.
void registerUi(engine::Registry& r) {
    using namespace TSLibraryVestaDynamicTexture;
    registerParts(r);
    // Two asset types, followed by the component that belongs to the same group.
    r.add<DynamicTexture, engine::Asset>();
    r.add<DynamicTextureSettingAsset, engine::Asset>();
    r.add<DynamicTextureHolder, engine::Component>();
    r.add<CultureImage, engine::Image>();
    r.add<CultureText, engine::Text>();
    r.add<SwitchObjectByLanguage, engine::Component>();
    r.add<TextMeshProFontAdaptor, engine::Component>();
    r.add<GameViewAnchor, engine::Component>();
    r.add<GameViewLayerScalar, engine::Component>();
    r.add<UGUIAnchor, engine::Component>();
    r.add<UGUIAnchorFitNotchScreen, engine::Component>();
    r.add<IpadScreen, engine::Component>();
    r.add<SafeArea, engine::Component>();
    r.add<TAMSOR::CommonUI::WrapLayout, engine::Component>();
    r.add<CurrencyUi, engine::Component>();
    r.add<CommonUI, engine::Component>();
    r.add<DailyTaskEntranceController, engine::Component>();
    r.add<EntranceIcon, engine::Component>();
    // Comes after registerParts and the HUD entries; the popup base is added inside, ahead of the
    // popups.
    registerPopups(r);
    r.add<CanvasFigure, engine::Component>();
}

}
