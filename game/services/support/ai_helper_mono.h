#pragma once
#include "game/foundation/singletons.h"
#include "game/services/analytics/dunlin_track_helper.h"

namespace zr {

/// The way to customer support.
class AiHelperMono : public ZRMonoSingleton<AiHelperMono> {
public:
    EAiHelpEntrance currentEntrance = EAiHelpEntrance::contactBtn;  ///< where it was last opened from
    void Show(EAiHelpEntrance entrance);

protected:
    void Initialize() override;
};

}
