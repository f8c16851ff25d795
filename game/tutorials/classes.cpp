/*
 * Registers the tutorial's components and its guide popup with the engine: the two masks as custom
 * graphics, the circle and the tip scaling as plain components, the popup with its prefab path.
 */
#include "game/game.h"
#include "game/tutorials/guide/guide_mask_3d_script.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void registerTutorials(engine::Registry& r) {
    r.add<TAMSOR::Guidance::GuideMask2DScript, engine::CustomGraphic>();
    r.add<TAMSOR::Guidance::GuideMask3DScript, engine::CustomGraphic>();
    r.add<NewGuideCircle, engine::Component>();
    r.add<GuideTippngScale, engine::Component>();
    addPopup<UserGuidPopup>(r, "Prefabs/PopupWindows/UserGuid/GuidPopup.prefab");
}

}
