#include "game/ui/widgets/q_action.h"

#include "game/state/effect_man.h"

namespace zr {

void QAction::onFirstFrame() {
    const float base = object()->localScale().x;
    object()->setLocalScale(0);
    EffectMan::playQAnim(object(), 1.1f, 0.9f, 0.2f, base);
}

}
