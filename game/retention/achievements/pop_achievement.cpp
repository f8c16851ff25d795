#include "game/retention/achievements/pop_achievement.h"

#include "engine/draw/camera.h"
#include "game/foundation/util/game_util.h"
#include "game/retention/achievements/achievement_item.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {
constexpr int kScreen = 6, kGuide = 77;  // their numbers in analytics
}

void AchievementScrollAdaptor::InitAllListItem() {
    std::vector<const Achievement*> shown;
    for (const auto& [id, achievement] : AchievementMan::getInstance()->cfg.getUnlockedAchievementList())
        shown.push_back(achievement);
    std::ranges::stable_sort(shown, {}, [](auto* one) { return std::pair(one->isComplete(), !one->isAchieved()); });
    mDataArray.clear();
    for (const Achievement* achievement : shown) {
        const auto row = std::make_shared<ListItemData>();
        row->id = engine::toText(achievement->id);
        mDataArray.push_back(row);
    }
}

void PopAchievement::onAwake() {
    BindCloseButton("Close");
    title->setText(GameUtil::GetLocalText("UI_achievement_title_text"));
    AchievementMan::getInstance()->pController = this;
}

void PopAchievement::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    BrightmoorHelper::Track("enter", {kScreen});
}

void PopAchievement::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    const auto guider = GuiderMan::getInstance();
    if (AchievementMan::getInstance()->hasCompletedAchievement() && !guider->isFinished(GuiderStep::GET_ACHIEVEMENT))
        guideFirstClaim();
    else
        guider->stop();
}

void PopAchievement::guideFirstClaim() {
    const auto row = content->getInChildren<AchievementItem>();
    if (!row || row->state != AwardItemsState::Getting) return;
    const auto guide = PopupWindow::PopupWindowFactory::Create<UserGuidPopup>();
    if (!guide) return;
    BrightmoorHelper::Track("newGuide", {0, kGuide});
    isGuiding = true;
    guide->Init(engine::worldToScreen(*row->getBtn), MASKSHAPE::circle, /*description=*/"", /*desPos=*/{},
                /*offset=*/{}, "Common_PopupNormal");
    guide->RefreshMesh(row->getBtn);
    guide->SetCircleVisible(true);
    guide->unmask->clickThrough = false;
    guide->SetArrowVisible(true);
    const auto claim = [list = Ref(this), row](const ObjectRef&, const engine::Any& overlay) {
        GuiderMan::getInstance()->saveStep(GuiderStep::GET_ACHIEVEMENT);  // first, so that the claim saves it too
        if (row) row->RefreshItemState();
        overlay.get<Ref<UserGuidPopup>>()->Hide();
        if (list) list->isGuiding = false;
        BrightmoorHelper::Track("newGuide", {1, kGuide});
    };
    guide->filterAction = {claim, object(), guide};
}

void PopAchievement::leaveFor(Callback next) {
    if (_state != WindowState::ShowComplete) return;
    OnClose.add(std::move(next));
    Hide();
}

void PopAchievement::EscapeEvent() {
    if (!isGuiding) PopupWindowBase::EscapeEvent();
}

void PopAchievement::OnHideComplete() {
    PopupWindowBase::OnHideComplete();
    for (const ObjectRef& tip : tipObjs) engine::destroy(tip);
}

}
