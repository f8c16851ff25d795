#include "game/monetisation/store/store_congratulation_get.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/state/util.h"
#include "game/ui/dialogs/reward_cells.h"

namespace zr {

namespace {

/// The fewer the rewards, the larger their cells.
void enlargeRow(const ObjectRef& row, size_t rewards) {
    const float scale = rewards == 1 ? 1.7f : rewards <= 4 ? 1.4f : 1.2f;
    const engine::Vec2 size = row->rect()->sizeDelta();
    row->setLocalScale(scale);
    row->rect()->setSizeDelta({size.x, size.y * scale});  // the layout around it does not look at scales
}

}

void StoreCongratulationGet::Init(const std::vector<RewardData>& datas, Callback confirmCallback, float delayHideTime,
                                  bool isquit, const std::string& tattleStr, const std::string& DesStr,
                                  bool startWithParticle, const std::string& popSound) {
    confirmCallback_ = std::move(confirmCallback);
    GameUtil::AddClickButtonEvent(_confirm, [this, delayHideTime](auto&, auto&) { confirm(delayHideTime); });
    Show("", true, popSound);
    _datas = datas;
    if (startWithParticle) playParticles();

    const std::string usualTitle = isquit ? "UI_giveback_title" : "UI_game_congradulation";
    _title->setText(GameUtil::GetLocalText(tattleStr.empty() ? usualTitle : tattleStr));
    ActivityText->object()->setActive(!DesStr.empty());
    ActivityText->setText(DesStr);

    std::vector<Reward> rewards;
    for (const RewardData& data : datas) rewards.emplace_back(Util::toId(data.config->id), data.count);
    showRewardRows(rewards, _templete, _upContent, _downContent);
    for (const ObjectRef& row : {_upContent, _downContent}) enlargeRow(row, rewards.size());
}

void StoreCongratulationGet::showGoods(const std::vector<RewardData>& datas, Callback confirmCallback,
                                       const std::string& popSound) {
    Init(datas, std::move(confirmCallback), /*delayHideTime=*/0, /*isquit=*/false, /*tattleStr=*/"", /*DesStr=*/"",
         /*startWithParticle=*/false, popSound);
}

void StoreCongratulationGet::confirm(float delayHideTime) {
    if (_state != WindowState::ShowComplete) return;
    if (const Callback callback = std::exchange(confirmCallback_, nullptr)) callback();
    if (delayHideTime <= 0) return Hide();
    _confirm->setActive(false);
    engine::delay(delayHideTime, this, [this] { Hide(); });
}

void StoreCongratulationGet::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    playParticles();
}

void StoreCongratulationGet::playParticles() {
    const int order = _sortingOrder;
    const std::string layer(_popWindowCanvas->sortingLayer());
    const auto play = [&](const char* effect, int above) {
        return GameUtil::playEffect(engine::concat("Particles/Partical_Prefab/Common/", effect), _contentTrans, layer,
                                    order + above);
    };
    if (!add_get) {
        play("add_get", 30);
        Extensions::SetUISorting(_contentTrans, order + 20, layer);
    }
    if (!new_show) new_show = play("new_show", 10);
}

PopupWindow::CurrencyState StoreCongratulationGet::SetWindowCurrencyStates() {
    return {.isLeft = true, .isUIMove = false, .isCanClick = false};  // no counter at all
}

}
