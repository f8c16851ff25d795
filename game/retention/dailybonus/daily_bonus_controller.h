#pragma once
#include "game/retention/dailybonus/daily_bonus.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class DailyBonusItemController;
struct DailybonusConfigTemplate;

/// The calendar of the login bonus. Today's reward is collected, or doubled by a video; after that it counts down to
/// the next one.
class DailyBonusController : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;
    void OnBeginHide() override;

    std::vector<ObjectRef> dayItemsPos;
    ObjectRef ndClaim, btnWathVideo, ndClose, ndCountDown, addImage;
    Ref<engine::Text> lbClaim, lbDouble, title, lbCountDown, addCount;
    FIELDS_OF(PopupWindowBase, dayItemsPos, ndClaim, btnWathVideo, ndClose, ndCountDown, lbClaim, lbDouble, title,
              lbCountDown, addImage, addCount)

    int reward_index = 1;   ///< today in the cycle
    bool canClaim = false;  ///< at the last refresh

private:
    void createDays();
    void refresh();
    void showButtons();
    void showDays();
    void showDoubling(const DailybonusConfigTemplate& row);
    engine::Routine countDown();

    engine::Vec3 placeOfToday() const { return dayItemsPos[reward_index - 1]->position(); }
    void claim();
    void showVideo();
    void celebrate(bool wasPaid);

    std::vector<Ref<DailyBonusItemController>> _dayItems;
    int64_t toTomorrowDt = 0;   // `DailyBonus::nextChange` at the last refresh
    engine::Vec3 besideVideo_;  // of the claim button
    bool hasClaimed_ = false;
};

}
