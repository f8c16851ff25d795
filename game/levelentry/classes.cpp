#include "game/game.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void registerLevelEntry(engine::Registry& r) {
    addPopup<MarketUIView, PopupWindow::PopupWidnowWithBgParticle>(
        r, "Prefabs/PopupWindows/MapMarket/MarketUIView.prefab");
}

}
