/*
 * Finds the guide popup that a player would see, reads its hand, text and darkness, and taps as it
 * asks. The questions look the guide up afresh instead of sharing a kept one, so the answer fits
 * the current frame. `follow` answers a guide once; `followLesson` repeats that, with pauses
 * between, until the lesson manager has moved on.
 */
#include "tests/support/level/test_guide.h"

#include "game/state/game_man.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/tutorials/level/fte_man.h"

using namespace zr;

namespace {

constexpr engine::Seconds kReading = 0.6, kLongestLesson = 120;
constexpr engine::Vec2 kAnywhere{40, 540};

bool showsHand(const UserGuidPopup& guide) { return guide.handTip && guide.handTip->isActive(); }
bool showsDark(const UserGuidPopup& guide) { return guide.unmask->isActiveAndEnabled(); }
bool isSeen(const Ref<UserGuidPopup>& guide) {
    const auto group = guide->get<engine::CanvasGroup>();  // none before it opens
    return group && group->alpha > 0 && (showsHand(*guide) || showsDark(*guide));
}

}

Ref<UserGuidPopup> TestGuide::find() {
    Ref<UserGuidPopup> newest;
    // With several in sight the highest id wins; with none `newest` stays null, which callers take
    // for "no guide".
    for (const auto& guide : engine::findAll<UserGuidPopup>())
        if (isSeen(guide) && (!newest || guide->id() > newest->id())) newest = guide;
    return newest;
}

int TestGuide::countSeen() { return int(std::ranges::count_if(engine::findAll<UserGuidPopup>(), isSeen)); }

bool TestGuide::isDark() {
    const auto guide = find();
    return guide && showsDark(*guide);
}

std::optional<engine::Vec2> TestGuide::hand() {
    const auto guide = find();
    return guide && showsHand(*guide) ? std::optional(engine::worldToScreen(*guide->fallowTarget)) : std::nullopt;
}

std::string TestGuide::tip() {
    const auto guide = find();
    return guide && guide->des->isActive() ? guide->desTexxt->text() : "";
}

bool TestGuide::follow(TestGame& game) {
    const auto guide = find();
    if (!guide) return false;
    const auto spot = hand();
    const bool isQuick = spot && guide->handTip->name() == "double_finger";
    // One tap unless the hand is "double_finger"; then the click mode of the game decides between
    // 3 and 2. Without a hand the tap lands on `kAnywhere`.
    const int taps = !isQuick ? 1 : GameMan::getInstance()->getTribleClickMode() ? 3 : 2;
    for (int i = 0; i < taps; ++i) game.engine().tap(spot.value_or(kAnywhere));
    return true;
}

void TestGuide::followLesson(TestGame& game, const Callback& onStep) {
    const auto runner = FTEMan::getInstance();
    game.until([&] { return runner->inDoing(); }, kLongestLesson);
    const FTEMan::Tutorial lesson = runner->_doingConfig;
    std::optional<size_t> seen;
    for (engine::Seconds spent = 0; lesson && runner->_doingConfig == lesson; spent += kReading) {
        // `spent` grows by 0.6 for each round, so a lesson gets about 200 rounds. The assertion
        // leaves this function only; the calling test runs on.
        ASSERT_LT(spent, kLongestLesson) << "lesson " << lesson->fteId << " stays in step " << runner->_curStepIndex;
        // Read before the pause and compared after it: a step that changed meanwhile is left for
        // the next round, so that a tap meets a step that has stood for a whole pause.
        const size_t step = runner->_curStepIndex;
        game.advance(kReading);
        if (runner->_doingConfig != lesson || runner->_curStepIndex != step || !find()) continue;
        // A step may need several taps but is reported once: steps 0, 0, 1 call `onStep` twice.
        if (std::exchange(seen, step) != step && onStep) onStep();
        follow(game);
    }
}
