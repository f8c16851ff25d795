/*
 * Layers background, effect and content of a popup within one sorting layer.
 */
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

#include "engine/ui/canvas.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/extensions.h"

namespace PopupWindow {

void PopupWidnowWithBgParticle::SetBgParticle(const std::string& path, engine::Vec3 vec3, ObjectRef parent, int) {
    const std::string layer(_popWindowCanvas->sortingLayer());
    // With a popup order of 100 and addNum 10 the content gets 110, the effect 108 and the
    // background 105, all above the popup's own canvas.
    const int content = _sortingOrder + addNum;
    if (bg) zr::Extensions::SetUISorting(bg, content - 5, layer);
    _bgParticle = zr::GameUtil::PlayParticleFromResource(path, parent ? parent : ObjectRef(object()), vec3, /*scale=*/1,
                                                         layer, content - 2, /*autoDestroy=*/true);
    zr::Extensions::SetUISorting(_contentTrans, content, layer);
}

}
