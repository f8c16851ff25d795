#include "game/ui/dialogs/reward_popups.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/state/progress/island_man.h"

namespace zr {

namespace {

constexpr int kCoins = 201, kUnlimitedEnergy = 301;
constexpr size_t kOneRow = 4;

bool isOneOf(int id, std::initializer_list<int> ids) { return std::ranges::find(ids, id) != ids.end(); }
bool isCoinPicture(int id) { return isOneOf(id, {201, 202, 203}); }
bool isUnlimitedBoost(int id) { return isOneOf(id, {801, 802, 803, 813, 814}); }

}

// Welcome back

void PopupWelcomeBack::Init(const std::vector<Reward>& datas, Callback confirmCallback, float delayHideTime) {
    Show("", true, "Common_PopupSpecial");
    const size_t above = datas.size() <= kOneRow ? datas.size() : (datas.size() + 1) / 2;
    _upContent->setActive(true);
    if (above < datas.size()) _downContent->setActive(true);
    for (size_t i = 0; i < datas.size(); ++i) addCell(datas[i], i < above ? _upContent : _downContent);
    GameUtil::AddClickButtonEvent(
        _confirm, [=, this](auto&, auto&) { whenOpen([&] { confirm(confirmCallback, delayHideTime); })(); });
}

void PopupWelcomeBack::addCell(const Reward& reward, const ObjectRef& row) {
    const ObjectRef cell = engine::instantiate(_templete, row);
    cell->setActive(true);
    const ObjectRef icon = cell->findDeep("icon");
    if (reward.id == kCoins)
        icon->setLocalScale(0.8f);
    else if (isOneOf(reward.id, {202, 203, 102, 103}))
        icon->setLocalScale(icon->localScale() * 0.5f);
    if (isCoinPicture(reward.id)) {
        const auto [path, name] = GameUtil::GetCoinReward(IslandMan::getInstance()->getCurrentIslandID(), reward.id);
        GameUtil::SetDynImage(icon, path, name);
    } else {
        const RewardCfg look(engine::toText(reward.id));
        GameUtil::SetDynImage(icon, look.imagePath, look.image);
    }

    const ObjectRef num = cell->findDeep("num");
    const bool lasting = isUnlimitedBoost(reward.id);
    num->get<engine::Text>()->setText(lasting || reward.id == kUnlimitedEnergy ? GameUtil::CastTime(reward.count)
                                                                               : engine::concat("X", reward.count));
    num->setActive(reward.count != 0);
    if (lasting) cell->findDeep("infinite")->setActive(true);
}

void PopupWelcomeBack::confirm(const Callback& callback, float delayHideTime) {
    if (std::exchange(confirmed_, true)) return;
    if (callback) callback();
    if (delayHideTime <= 0) return Hide(0.125f, true, true);
    _confirm->setActive(false);
    engine::delay(delayHideTime, this, [this] { Hide(0.125f, true, true); });
}

void PopupWelcomeBack::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/Common/Welcomebacklizi", object(), {}, 1, sortingName,
                                       *curMaxSortingOrder + 1, true);
    Extensions::SetUISorting(frameCanvas->object(), *curMaxSortingOrder + 20, sortingName);
}

void PopupWelcomeBack::EscapeEvent() { engine::click(_confirm); }

PopupWindow::CurrencyState PopupWelcomeBack::SetWindowCurrencyStates() {
    return {.isLeft = true, .isUIMove = false, .isCanClick = false};  // no counter at all
}

// One reward

void CongratulationGet::Init(const Ref<engine::Sprite>& sprite, int num, std::function<float()> confirmCallback) {
    Show("", true, "");
    _num->setText(engine::concat("<size=80%>X</size>", num));
    _image->setSprite(sprite);
    _image->setNativeSize();
    GameUtil::AddClickButtonEvent(_confirm, [this, confirmCallback = std::move(confirmCallback)](auto&, auto&) {
        if (_state != WindowState::ShowComplete || std::exchange(confirmed_, true)) return;
        engine::delay(confirmCallback(), this, [this] { Hide(0.125f, true, true); });
    });
}

float CongratulationGet::ShowWithAnim() {
    _contentTrans->setLocalScale(1);
    engine::killTweensOf(_canvas);
    _canvas->alpha = 0;
    _contentTrans->setActive(false);
    engine::alphaTo(_canvas, 1, 1.7).onComplete([this] {
        _contentTrans->setActive(true);
        _state = WindowState::ShowComplete;
        OnShowComplete();
    });
    return 0.1f;
}

void CongratulationGet::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    const int order = *curMaxSortingOrder;
    const std::string layer(_popWindowCanvas->sortingLayer());
    auto play = [&](const char* effect, int above) {
        GameUtil::PlayParticleFromResource(engine::concat("Particles/Partical_Prefab/Common/", effect), _contentTrans,
                                           {}, 1, layer, order + above, true);
    };
    play("add_get", 30);
    play("new_show", 10);
    Extensions::SetUISorting(_contentTrans, order + 20, layer);
}

void CongratulationGet::EscapeEvent() { engine::click(_confirm); }

}
