#pragma once
#include "game/prelude.h"
#include "game/ui/hud/currency_state.h"

namespace zr {
struct UpgradeConfigTemplate;
}

/// What the market page and its popups show alike.
namespace zr::market_display {

bool isGuiding();                          ///< a tutorial step is in progress, and decides what can be touched
PopupWindow::CurrencyState currencyBar();  ///< coins and gems, at the left
void showIslandCoin(const ObjectRef& icon);

/// Parses "x;y" or "x;y;z".
std::optional<engine::Vec3> parsePlace(const std::string& text);
/// A negative `scale` mirrors the picture.
void showPicture(const ObjectRef& image, const UpgradeConfigTemplate& row, float scale, const std::string& place);

/// Replaces whatever a tap on the button did before.
void setAction(const ObjectRef& button, Callback action, const std::string& sound = "Common_Button");

}
