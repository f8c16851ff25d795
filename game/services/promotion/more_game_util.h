#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// Puts the more-games button above the popups of the page that asks for it. Starts cross-promotion.
class MoreGameUtil : public ZRMonoSingleton<MoreGameUtil, kOutlivesSave> {
public:
    bool IsShowMoreGame() const;  ///< false until the promotion service has sent games
    void ShowMiniGameMoreGame();
    void HideMiniGameMoreGame();

protected:
    void Initialize() override {}
    void onFirstFrame() override;
};

}
