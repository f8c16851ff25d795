/*
 * Reads the tutorials from their table and decides whether one fits a level and an event.
 * `FTEConfigScheme::unmarshal` makes one `FTEConfig` of each row, whose JSON cells become the
 * level condition, the trigger and the steps. `FTEInitEvent::checkTrigger` then tests the level,
 * and `FTEEvent::checkTrigger` tests an event against the trigger as a pattern. The `create`
 * functions build the same objects without a row.
 */
#include "game/tutorials/fte_config.h"

#include "engine/data/json.h"
#include "game/config/level_config.h"
#include "game/config/tables/general.h"
#include "game/foundation/util/extensions.h"
#include "game/state/progress/island_man.h"
#include "game/state/util.h"

namespace zr {

namespace {

constexpr int kAny = -1;

template <class T>
T fromCell(const std::string& json) {
    // An empty cell gives a default object: a list without entries, or an event whose parameters
    // are missing and which therefore matches nothing.
    return json.empty() ? T() : engine::fromJson<T>(json);
}

bool matches(const engine::Any& pattern, const engine::Any& sent) {
    using namespace Extensions;
    // A missing value on either side fails before −1 is looked at. Otherwise −1 fits whatever was
    // sent, and a list fits each of its items: [3,5] takes 3 and 5.
    return !pattern.isNone() && !sent.isNone() &&
           (EqualsEx(pattern, kAny) || EqualsEx(pattern, sent) || IndexOfEx(pattern, sent) >= 0);
}

}

// Every condition must hold, and the first that fails ends the test. `gvID` and `gvGroups` take no
// part in it.
bool FTEInitEvent::checkTrigger(const LevelConfig& level) const {
    if (originMapId != kAny && originMapId != Util::toId(level.originMapId)) return false;
    if (mapId != kAny && mapId != Util::toId(level.mapId)) return false;
    if (levelId != kAny && levelIdCompareType == 0 && levelId != Util::toId(level.levelId)) return false;
    if (levelId != kAny && levelIdCompareType != 0) {
        // Above 0 means that the tutorial's level comes after the one played. "From it on"
        // therefore rejects a positive order and "up to it" a negative one; the level itself
        // passes both.
        const int order = IslandMan::getInstance()->compareLevel(engine::toText(levelId), level.levelId);
        if (levelIdCompareType > 0 ? order > 0 : order < 0) return false;
    }
    // 0 asks for a level without a time limit, and other values except −1 for one with a limit.
    if (timeout != kAny && (timeout != 0) != level.isLimitedTime()) return false;
    if (levelPassType != kAny && levelPassType != level.levelPassType) return false;
    return levelFailType == kAny || level.hasLevelFailType(ELevelFailedType(levelFailType));
}

FTEEvent::FTEEvent(FTEEventType kind, const engine::Any& first, const engine::Any& second)
    : type(int(kind)),
      param1(first.isNone() ? kAny : first.get<int>()),
      param2(second.isNone() ? kAny : second.get<int>()) {}

bool FTEEvent::checkTrigger(const FTEEvent& event) {
    // The list replaces the text in the pattern itself, so the parsing is done once and later
    // checks find the list ready. This is why the method is not const. A text that yields no items
    // stays as it is.
    if (param1.isText())
        if (const std::vector<std::string> items = bracketList(param1.get<std::string>()); !items.empty())
            param1 = engine::Any::List(items.begin(), items.end());
    return type == event.type && matches(param1, event.param1) && matches(param2, event.param2);
}

std::shared_ptr<FTEStepConfig> FTEStepConfig::create() {
    using enum FTEStepDisplayType;
    const auto step = std::make_shared<FTEStepConfig>();
    step->clearList = {int(LightSpot), int(Arrow), int(GuideInfo)};
    // `mayEndOn` dereferences this event without a check, so a step needs one even if nothing ends
    // it yet; only the second event may be null.
    step->finishInputEvent = std::make_shared<FTEEvent>(FTEEventType::None);
    return step;
}

std::shared_ptr<FTEConfig> FTEConfig::create() {
    const auto tutorial = std::make_shared<FTEConfig>();
    tutorial->initEvent = std::make_shared<FTEInitEvent>();
    tutorial->triggerEvent = std::make_shared<FTEEvent>();
    return tutorial;
}

void FTEConfig::unmarshal(const FTEConfigTemplate& row) {
    // Comes first, so that the assignments below have the last word on the members they set.
    row.fill(*this);
    initEvent = std::make_shared<FTEInitEvent>(fromCell<FTEInitEvent>(row.initEvent));
    triggerEvent = std::make_shared<FTEEvent>(fromCell<FTEEvent>(row.triggerEvent));
    stepList = fromCell<std::vector<std::shared_ptr<FTEStepConfig>>>(row.stepList);
    fteUnForcedBMInfo = fromCell<std::vector<FTEUnForcedBMInfo>>(row.unForcedBMInfo);
    // These three end as 0 whatever the row says; `clearGuide` is not reset.
    repeatGuide = canAutoServe = lowerZOrder = 0;
}

// Appends to the list, so a second call on the same object would list every tutorial twice.
void FTEConfigScheme::unmarshal() {
    forEachRow<FTEConfigTemplateByte>([this](const FTEConfigTemplate& row) {
        auto tutorial = std::make_shared<FTEConfig>();
        tutorial->unmarshal(row);
        fteConfigList.push_back(std::move(tutorial));
    });
}

}
