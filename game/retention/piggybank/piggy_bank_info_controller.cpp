#include "game/retention/piggybank/piggy_bank_info_controller.h"

#include "game/foundation/input/touch_binding.h"

namespace zr {

namespace {
constexpr engine::Seconds kItemTime = 0.3;
}

void PiggyBankInfoController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    for (const ObjectRef& item : infos) item->setActive(false);
}

void PiggyBankInfoController::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    GameUtil::AddClickEvent(mask, [this](auto&, auto&) { Hide(); });
    engine::Sequence appearance;
    appearance.owner(this);
    for (const ObjectRef& item : infos) appearance.call([this, item] { showItem(item); }).interval(kItemTime);
}

void PiggyBankInfoController::showItem(const ObjectRef& item) {
    item->setActive(true);
    const engine::Vec3 size = item->localScale();
    item->setLocalScale(size * 0.5f);
    engine::scaleTo(item, size, kItemTime).ease(aniCurve);
}

}
