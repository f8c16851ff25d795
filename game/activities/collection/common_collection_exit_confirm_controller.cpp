#include "game/activities/collection/common_collection_exit_confirm_controller.h"

#include "game/activities/collection/collection2_activity.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"

namespace zr {

void CommonCollectionExitConfirmController::createAndPopup(const std::shared_ptr<IActivity>& activity,
                                                           const std::shared_ptr<LevelConfig>&,
                                                           const std::shared_ptr<GameFSM>&, bool,
                                                           std::function<void(bool)> cb, Callback) {
    initWith(std::dynamic_pointer_cast<Collection2Activity>(activity), std::move(cb));
}

void CommonCollectionExitConfirmController::initWith(const std::shared_ptr<Collection2Activity>& activity,
                                                     std::function<void(bool)> cb) {
    funClosed = std::move(cb);
    GameUtil::AddClickButtonEvent(continueBtn, [this](auto&...) { onClickKeepPlaying(); });
    GameUtil::AddClickButtonEvent(closeBtn, [this](auto&...) { onClickClose(); });
    if (!activity) return;
    lbCollectCount->setText(engine::toText(activity->itemCollectedOfThisLevel));
    GameUtil::SetDynImage(spCollectionTarget, activity->getIconPath(), activity->collectionTargetBgIcon);
}

void CommonCollectionExitConfirmController::answer(bool playOn) {
    if (_state != WindowState::ShowComplete) return;
    keepPlaying = playOn;
    Hide();
}

void CommonCollectionExitConfirmController::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    if (const auto closed = std::exchange(funClosed, nullptr)) closed(keepPlaying);
}

}
