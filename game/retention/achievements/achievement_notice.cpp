#include "game/retention/achievements/achievement_notice.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/shell/p_base.h"

namespace zr {

void AchievementNotice::initWith(const std::string& title, const std::string& content) {
    lblTitle->setText(title);
    lblContent->setText(content);
}

void AchievementNotice::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    const engine::Vec3 rest = panel->localPosition();
    restY_ = rest.y;
    panel->setLocalPosition(rest - engine::Vec3{0, 500, 0});
    cup->setSortingOrder(_sortingOrder + 20);
}

void AchievementNotice::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    engine::moveLocalYTo(panel, restY_, 0.1).ease(engine::Ease::OutBack).owner(this).onComplete([this] {
        celebrate();
    });
    GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/Achievement/achieve_tip", object(), {0, restY_, 0},
                                       /*scale=*/1, "PopupUI2", /*sortingOrder=*/0, /*autoDestroy=*/true);
}

void AchievementNotice::celebrate() {
    ani->speed = 1;
    ani->play("AchievementNotice");
    engine::delay(0.75, this, [this] {
        PBase::SetSceneTouchEnable(true);  // the arrival chain has switched it off
        GameUtil::AddClickEvent(mask, [this](auto&...) { close(); });
        for (const auto& label : {lblTitle, lblContent})  // the rays shine behind it
            Extensions::SetUISorting(label->object(), _sortingOrder + 2, sortingName);
        GameUtil::playEffect("Particles/Partical_Prefab/Common/new_show_achievement", cup->object(), sortingName,
                             _sortingOrder + 1);
    });
    engine::delay(3.25, this, [this] { close(); });
}

void AchievementNotice::close() {
    if (std::exchange(hasClose, true)) return;
    PBase::SetSceneTouchEnable(false);
    engine::moveLocalYTo(panel, restY_ - 800, 0.1).owner(this).onComplete([this] { Hide(); });
}

void AchievementNotice::OnHideComplete() {
    PopupWindowBase::OnHideComplete();
    PBase::SetSceneTouchEnable(true);
}

}
