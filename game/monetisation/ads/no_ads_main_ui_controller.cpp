#include "game/monetisation/ads/no_ads_main_ui_controller.h"

namespace zr {

void NoAdsMainUIController::onAwake() {
    BindCloseButton("close", [this] {
        if (closeBtnAction) closeBtnAction();
    });
}

// TODO: show the product and the offer of the day, and sell them.
void NoAdsMainUIController::Init() {}

}
