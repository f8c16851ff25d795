#pragma once
#include "game/prelude.h"

namespace zr {

/// A tip fades in while it rises from where it stands, and stays long enough to be read; then the sequence completes.
engine::Sequence riseAndStay(const Ref<engine::CanvasGroup>& tip);

/// The floating text of `Util::addMoveTips`. It removes itself.
class FontMovingTipsController : public engine::Component {
public:
    void moveTip(const std::string& tip);

    Ref<engine::Text> tips;
    Ref<engine::CanvasGroup> canvasGroup;
    void fields(engine::Fields& f) override;
};

}
