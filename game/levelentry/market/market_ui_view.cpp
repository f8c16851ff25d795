#include "game/levelentry/market/market_ui_view.h"

#include "game/shell/p_base.h"

namespace zr {

// TODO: list the market's items.
void MarketUIView::Data(MapMarketConfig* market) {
    _data = market;
    if (*PBase::s_curRunGameNumber == PageNumber::P000) BindCloseButton("close");
    Show();
}

void MarketUIView::RegisterClose(Callback action) { BindButton("close", std::move(action)); }

// TODO: true when the player could not pay for an upgrade and a video for coins is ready.
bool MarketUIView::CheckPopCoin() { return false; }

// TODO: point at the first item.
void MarketUIView::MarketGuid() {}

}
