#include "game/retention/piggybank/piggy_bank_entrance_controller.h"

#include "game/retention/piggybank/piggy_bank_main_ui_controller.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/util.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/island/level_item.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

namespace {
constexpr int kPiggyBankButton = 5;  // for analytics

engine::Vec3 placeOfLastLevel() {
    const auto page = MainScene::current();
    const auto level = GameWorld::getInstance()->LastEnterLevel();
    if (!page || !page->islandItem || !level) return {};
    const auto slot = page->islandItem->GetLevelByName(engine::toText(level->displayId));
    return slot ? slot->object()->position() : engine::Vec3();
}
}

void PiggyBankEntranceController::onFirstFrame() {
    EntranceIcon::onFirstFrame();
    updateStateAnim();
    subscribe({on<PIGGYBANK_CLAIMED>(this, &PiggyBankEntranceController::onClaimed)});
    refresh();
}

void PiggyBankEntranceController::onDestroy() {
    if (const auto bank = PiggyBankMan::getInstance()) bank->resetLastStoredGems();  // null while the game ends
}

void PiggyBankEntranceController::onClick() {
    BrightmoorHelper::Track(GameWorld::BMClickButton, {kPiggyBankButton});
    if (const auto window = PopupWindow::PopupWindowFactory::Create<PiggyBankMainUIController>(true))
        window->Show("", true, "Common_PopupSpecial");
}

void PiggyBankEntranceController::onClaimed() {
    PiggyBankMan::getInstance()->isInClaimedCD = true;
    PiggyBankMan::getInstance()->SetPiggyBankClaimedTime(GameUtil::GetTimeStampL());
    refresh();
}

bool PiggyBankEntranceController::isOpen() const { return PiggyBankMan::getInstance()->isProgressing(); }

void PiggyBankEntranceController::refresh() {
    updateGems();
    if (!isOpen() || PiggyBankMan::getInstance()->isInClaimedCD) engine::destroy(object());
}

void PiggyBankEntranceController::updateTime() {
    const auto bank = PiggyBankMan::getInstance();
    if (const int64_t left = bank->getProgressingTimeLeft(); left > 0)
        return _label_time->setText(Util::getLetterTime(left));
    root->setActive(false);
    bank->_config.reset();
    bank->isInFinishCD = true;
    engine::destroy(object());
}

void PiggyBankEntranceController::updateGems() { showGems(PiggyBankMan::getInstance()->lastStoredGems); }
void PiggyBankEntranceController::updateGemsByIconRefresh() { showGems(PiggyBankMan::getInstance()->getStoredGems()); }

void PiggyBankEntranceController::showGems(int gems) {
    const bool isFull = isOpen() && PiggyBankMan::getInstance()->isStoredGemsFull();
    ndNotFull->setActive(!isFull);
    ndFull->setActive(isFull);
    _label_full->setText(GameUtil::GetLocalText("UI_energy_full"));
    _label_stored_gems->object()->setActive(isOpen());
    _label_stored_gems->setText(engine::toText(gems));
}

void PiggyBankEntranceController::updateStateAnim() {
    const auto bank = PiggyBankMan::getInstance();
    ani->speed = bank->isStoredGemsFull() || bank->reachBase() ? 1 : 0;
}

void PiggyBankEntranceController::updateGemsAnimated() {
    const auto bank = PiggyBankMan::getInstance();
    if (bank->isStoredGemsFull()) {
        updateGems();
        return updateStateAnim();
    }
    const int last = bank->lastStoredGems, current = bank->getStoredGems();
    if (current <= last) return;
    const auto bar = CurrencyUi::getInstance();
    const engine::Seconds time = bar->HeartMoveBezierAni(
        placeOfLastLevel(), object()->position(), std::min(current - last, bar->maxHeartAnimCount),
        bar->diamondUiCanvas->object()->findDeep("iconImg"), {}, "HeartMoveAnimationPiggy", 1, 0.45f, 0.45f,
        "Particles/Partical_Prefab/Common/tail02.prefab");
    constexpr engine::Seconds kFirstLanding = 0.5;
    const auto count = [this](float gems) {
        _label_stored_gems->setText(engine::toText(std::clamp(int(gems), 0, GameDataManager::MAX_COIN)));
    };
    engine::value(float(last), float(current), std::max(time - kFirstLanding, 0.0), count)
        .delay(kFirstLanding)
        .owner(this);
}

}
