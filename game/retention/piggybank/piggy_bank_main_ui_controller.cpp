#include "game/retention/piggybank/piggy_bank_main_ui_controller.h"

#include "game/config/config.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/retention/piggybank/piggy_bank_info_controller.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/retention/piggybank/piggy_bank_reward_controller.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/session_man.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {
constexpr int kPiggyBankPage = 7;  // for analytics

void showHelp() {
    if (const auto help = PopupWindow::PopupWindowFactory::Create<PiggyBankInfoController>(true)) help->Show();
}

IslandMan::Level recommendedLevel() {
    const auto round = RoundsMan::getInstance()->getCurrentRoundConfig();
    const auto map = round ? ConfigMan::getInstance()->loadMapDataConfig(round->mapId) : nullptr;
    if (!map) return nullptr;
    return IslandMan::getInstance()
        ->getRecommendedResult(*map, {.ignoreIslandAndRound = true, .IsNormalLevel = true})
        .level;
}
}

void PiggyBankMainUIController::onAwake() {
    BindCloseButton("close");
    SetState();
    init();
    const auto bind = [this](const ObjectRef& button, Callback action, const char* sound) {
        GameUtil::AddClickButtonEvent(
            button, [act = whenOpen(std::move(action))](auto&, auto&) { act(); }, true, sound);
    };
    bind(infoBtn, showHelp, "Common_Button");
    bind(goButton, std::bind_front(&PiggyBankMainUIController::go, this), "Common_Button");
    bind(_buy_button, std::bind_front(&PiggyBankMainUIController::buy, this), "Common_GetItem");
    if (ndRemoveAdTip) ndRemoveAdTip->setActive(AdControlMan::getInstance()->needShowProductAdRemoveTip());
}

void PiggyBankMainUIController::onEnable() { *Config::enableInterstitial = false; }
void PiggyBankMainUIController::onDisable() { *Config::enableInterstitial = true; }

void PiggyBankMainUIController::SetState() {
    const auto bank = PiggyBankMan::getInstance();
    stateChange = bank->getCrushStateString();
    if (!bank->canCrushPiggyBank() && !bank->buyStateChanged && !bank->isUnlockInThisSession) return;
    bank->resetIsUnlockInThisSession();
    bank->resetBuyStateChanged();
    bank->setHasPopped();
}

float PiggyBankMainUIController::fillOf(int stored, int base, int ceiling) {
    constexpr float kAtBase = 0.6f;
    if (stored <= base) return base > 0 ? float(stored) * kAtBase / float(base) : 0;
    return kAtBase + float(stored - base) * (1 - kAtBase) / float(std::max(ceiling - base, 1));
}

void PiggyBankMainUIController::init() {
    const auto bank = PiggyBankMan::getInstance();
    title->setText(GameUtil::GetLocalText("UI_piggy_bank_title"));
    if (bank->_config) SessionMan::getInstance()->setActivityPopForInstanceId(bank->getInstanceId());

    const std::string base = engine::toText(bank->base());
    const bool isFull = bank->isStoredGemsFull();
    _label_current_diamond->setText(engine::toText(bank->getStoredGems()));
    _label_tip->setText(isFull ? "" : engine::replaceAll(GameUtil::GetLocalText("UI_piggy_bank_desc1"), "%s", base));
    _label_tip2->setText(isFull ? GameUtil::GetLocalText("UI_piggy_bank_desc2") : "");
    _label_base_diamond->setText(base);
    _label_limit_diamond->setText(engine::toText(bank->ceiling()));
    goText->setText(GameUtil::GetLocalText("UI_piggy_bank_help_go"));
    updateTimeLael();
    if (!bank->_config || bank->_config->limit.empty()) return engine::logError("piggy-bank: invalid config");

    const float fill = fillOf(bank->getStoredGems(), bank->base(), bank->ceiling());
    taskProgressTimer->setFillAmount(fill);
    ani->setSkin(engine::concat("fill", isFull ? 4 : int(std::ceil(fill * 3))));  // the gems in its belly
    onProductUpdate();
    subscribe({on<PIGGYBANK_CLAIMED>(this, &PiggyBankMainUIController::onClaimed),
               on<PIGGY_BANK_CLAIMING>(this, &PiggyBankMainUIController::onClaiming)});
    repeat("updateTimeLael", std::bind_front(&PiggyBankMainUIController::updateTimeLael, this), 1, 1);
}

void PiggyBankMainUIController::onProductUpdate() { buy_label->setText(PiggyBankMan::getInstance()->getPrice()); }

void PiggyBankMainUIController::updateTimeLael() {
    const auto bank = PiggyBankMan::getInstance();
    _label_count_down->setText(Util::getLetterTime(bank->getProgressingTimeLeft()));
    _buy_button->setActive(bank->canCrushPiggyBank());
    goButton->setActive(!bank->canCrushPiggyBank());
    if (bank->getProgressingTimeLeft() <= 0 && _state == WindowState::ShowComplete) Hide();
}

void PiggyBankMainUIController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    BrightmoorHelper::Track(GameWorld::BMEnter, {kPiggyBankPage});
    ParticleUtil::playEffectInSequence("Particles/Partical_Prefab/Store/PiggyBank.prefab", object(), sortingName,
                                       _sortingOrder + 3);
    if (stateChange != "cantbuy") ani->set(0, "aniShake", true);
}

void PiggyBankMainUIController::buy() {
    PiggyBankMan::getInstance()->crushPiggyBank();
    dispatch<ISLAND_CHECK_KILL>();
}

void PiggyBankMainUIController::go() {
    isClose = false;
    dispatch<ISLAND_CHECK_KILL>();
    MainScene::LeadToLevel(recommendedLevel());
    Hide();
}

/// The gems of an earlier payment come without a popup of their own.
void PiggyBankMainUIController::onClaimed() {
    isClose = !engine::findFirst<PiggyBankRewardController>();
    Hide();
}

void PiggyBankMainUIController::OnHideComplete() {
    if (isClose) dispatch<ISLAND_CHECK_NEXT>();
}

void PiggyBankMainUIController::CleanOnDestroy() {
    if (callback) callback();
}

}
