#pragma once
#include "game/monetisation/offers/reward_data_view.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

struct NotificationConfigTemplate;

/// One good of an announcement: "X10".
class NotificationRewardDataView : public RewardDataView {
protected:
    void SetNumberText() override;
};

/// An announcement with its gift. The only way out is to collect, which moves the arrival chain on.
class NotificationPop : public PopupWindow::PopupWindowBase {
public:
    Ref<engine::Text> descriptionText;
    ObjectRef icon, getBtn, rewardsParent;
    Ref<NotificationRewardDataView> rewardTemplete;
    FIELDS_OF(PopupWindowBase, descriptionText, icon, getBtn, rewardsParent, rewardTemplete)

    void Init(const NotificationConfigTemplate& row);  ///< also shows it
    static std::string GetLocalizationStr(const NotificationConfigTemplate& row);
    void GenerateRewards(const ObjectRef& parent, const std::vector<RewardData>& datas);
    static void GiveReward(const std::vector<RewardData>& datas, Callback callback);

    float ShowWithAnim() override;
    PopupWindow::CurrencyState SetWindowCurrencyStates() override { return {.isLeft = true, .isCanClick = false}; }
    void EscapeEvent() override { engine::click(getBtn); }
};

}
