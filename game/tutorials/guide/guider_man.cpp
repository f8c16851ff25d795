#include "game/tutorials/guide/guider_man.h"

#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"

namespace zr {

namespace {
constexpr const char* kCurrentGuide = "GuiderMan_CurrentGuid";
}

// Steps

bool GuiderMan::isFinished(GuiderStep step) const {
    const auto& finished = storage().guiderStepArray;
    return *test::bAutoPlayLevels || std::ranges::find(finished, step) != finished.end();
}

void GuiderMan::saveStep(GuiderStep step) {
    const auto save = StorageMan::getInstance();
    save->addGuiderStep(step);
    if (step == GuiderStep::LEVEL_BEGIN) {
        save->addGuiderStep(GuiderStep::ISLAND);
        save->addGuiderStep(GuiderStep::CHOOSE_LEVEL);
    }
    save->saveGuiderStep();
}

void GuiderMan::SetFinish(GuiderStep step) {
    CurrentGuid(-1);
    saveStep(step);
}

int GuiderMan::CurrentGuid() const { return PlayerPrefsEx::GetInt(kCurrentGuide, -1); }
void GuiderMan::CurrentGuid(int step) { PlayerPrefsEx::SetInt(kCurrentGuide, step); }

void GuiderMan::setExecuting(bool executing) {
    isExecuting = executing;
    dispatch(GUIDER_EXECUTING_STATE_CHANGED, executing);
}

void GuiderMan::stop() {
    engine::logInfo("GuiderMan:stop");
    if (const Callback callback = _stopCallback) callback();
}

// The overlay

void GuiderMan::showGuide(const FTERect*, float, bool) { setExecuting(true); }
void GuiderMan::hideAll() { setExecuting(false); }

// TODO: keep a hidden guide popup on every page and hand these calls on to it.
void GuiderMan::Init() {}
void GuiderMan::SetSortingLayer(const std::string&) {}
void GuiderMan::showDark(bool) {}
void GuiderMan::showRectGuide(const ObjectRef&, float, bool, bool, bool) {}
void GuiderMan::addStencil() {}
void GuiderMan::showArrow(const ObjectRef&, bool, bool, bool, const std::string&, bool) {}
void GuiderMan::showArrowWithoutHand(const ObjectRef&, bool) {}
void GuiderMan::showTutorial(int, bool, const engine::Any&, bool) {}
void GuiderMan::hideTutorial() {}
void GuiderMan::refrechCircleInfo(const DisplayRect&) {}
void GuiderMan::switchGuideTipType(GuideTipType) {}
void GuiderMan::SetFingerPos(engine::Vec3) {}
void GuiderMan::initTouchEvent(bool) {}
void GuiderMan::regTouchClippingEvent(Callback, bool) {}
void GuiderMan::registerFTETouchCallback(Callback) {}
void GuiderMan::setClippingLayerFilter(FilterAction) {}
void GuiderMan::clearParameter() {}

}
