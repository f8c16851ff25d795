#pragma once
#include "game/ui/popup/popup_widnow_with_bg_particle.h"

namespace zr {

class MapMarketConfig;

/// The market page: the upgrades of one kitchen.
class MarketUIView : public PopupWindow::PopupWidnowWithBgParticle {
public:
    MapMarketConfig* Data() const { return _data; }
    void Data(MapMarketConfig* market);  ///< opens the page on this market

    /// On the cooking page the close button does only what its opener registers.
    void RegisterClose(Callback action);
    bool CheckPopCoin();  ///< whether closing offers free coins
    void MarketGuid();    ///< the first step of the market tutorial

    void EscapeEvent() override { engine::click(object()->findDeep("close")); }
    bool LeaveCommonui() const override { return false; }

private:
    MapMarketConfig* _data = nullptr;
};

}
