/*
 * Small stateless helpers for the currency bar, the pictures and the buttons of the market.
 * Tutorial and island are asked at each call, so what was shown before does not follow a later
 * change until the helper is called again.
 */
#include "game/levelentry/market/market_display.h"

#include "game/config/tables/upgrade_rows.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/state/progress/island_man.h"
#include "game/tutorials/guide/guider_man.h"

namespace zr::market_display {

bool isGuiding() { return GuiderMan::getInstance()->isLeading(); }

PopupWindow::CurrencyState currencyBar() {
    // The bar can be tapped only outside a tutorial step, as judged at the moment of the call.
    return {.isLeft = true, .isCoinActive = true, .isDiamondActive = true, .isCanClick = !isGuiding()};
}

void showIslandCoin(const ObjectRef& icon) {
    const auto [atlas, coin] =
        GameUtil::GetCoinReward(IslandMan::getInstance()->getCurrentIslandID(), reward_id::kCoins);
    GameUtil::SetDynImage(icon, atlas, coin);
}

std::optional<engine::Vec3> parsePlace(const std::string& text) {
    std::vector<float> numbers;
    for (const std::string& part : engine::split(text, ";")) {
        const auto number = engine::tryParseFloat(part);
        // One unreadable part rejects the whole text, so no half-read place is used.
        if (!number) return std::nullopt;
        numbers.push_back(*number);
    }
    // "12;-4" becomes (12, -4, 0). One number, or more than three, gives none.
    if (numbers.size() == 2) numbers.push_back(0);
    if (numbers.size() != 3) return std::nullopt;
    return engine::Vec3{numbers[0], numbers[1], numbers[2]};
}

void showPicture(const ObjectRef& image, const UpgradeConfigTemplate& row, float scale, const std::string& place) {
    image->setActive(true);
    GameUtil::SetDynImage(image, row.iamgePath, row.image);
    // Only the width keeps the sign: a scale of -0.8 gives (-0.8, 0.8, 1), mirrored but upright.
    image->setLocalScale({scale, std::abs(scale), 1});
    image->setLocalPosition(parsePlace(place).value_or(engine::Vec3()));
}

void setAction(const ObjectRef& button, Callback action, const std::string& sound) {
    // Has to come first; otherwise a button that is set up again would also run its earlier
    // actions.
    GameUtil::ClearClick(button);
    GameUtil::AddVestaButtonClickEvent(
        button, [action = std::move(action)](auto&) { action(); }, true, sound);
}

}
