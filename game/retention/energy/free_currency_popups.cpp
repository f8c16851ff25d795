#include "game/retention/energy/free_currency_popups.h"

namespace zr {

void PopupDiamond::onAwake() {
    BindCloseButton("close", [this] { CloseCallBack(false); });
}

void PopupGetPower::onAwake() {
    BindCloseButton("close", [this] {
        if (closeCallback) closeCallback([] {});
    });
}

void PopupGetPower::Init(int index, AwardType type, CloseCall closeCall) {
    _Type = type;
    Num = index;
    closeCallback = std::move(closeCall);
}

}
