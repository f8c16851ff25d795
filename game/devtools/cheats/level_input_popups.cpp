/*
 * Lets a tester pick levels by label, then jumps to one or hands a range to autoplay. The shared
 * base collects a map from label to level id when the popup wakes, and the dropdowns show its
 * labels. Starting turns the selected label back into an id and looks that up in the level config
 * first, so a bad choice ends in a message and leaves the progress alone.
 */
#include "game/devtools/cheats/level_input_popups.h"

#include "game/config/map_data_config.h"
#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/devtools/cheats/developer_popups.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/shell/loading_scene.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/session_man.h"
#include "game/state/util.h"
#include "game/ui/widgets/toggle_image.h"

namespace zr {

namespace {

constexpr const char* kOneByOneKey = "IsAutoPlayLevelOneByOne";

/// Null, after a message, when there is no such level. `role` is "start" or "end".
std::shared_ptr<LevelConfig> findOrRefuse(const std::string& levelId, const char* role) {
    // Text that is not a number gives no id, so the lookup is skipped and the message ends without
    // speaking of a missing level.
    const auto id = engine::tryParseInt(levelId);
    const auto level = id ? IslandMan::getInstance()->getLevelConfig(*id) : nullptr;
    if (!level) refuseInput(engine::concat("The ", role, " level is wrong", id ? ": there is no such level." : "."));
    return level;
}

}

void LevelInputPopup::onAwake() {
    const auto world = IslandMan::getInstance();
    for (const int mapId : kMapsOfFirstIsland)
        if (const auto map = world->getMapInfo(engine::toText(mapId)))
            for (const auto& level : map->levelConfigs)
                levelInfo.set(world->getDisplayId(level->levelId), level->levelId);
    // Has to follow the loop, because fill reads the labels out of levelInfo.
    fill(*_startDropdownLevel);
    GameUtil::AddClickEvent(startBtn, [this](auto&, auto&) { onStart(); });
    GameUtil::AddClickEvent(closeBtn, [this](auto&, auto&) { Hide(); });
}

void LevelInputPopup::fill(engine::Dropdown& dropdown) const {
    std::vector<std::string> labels;
    for (const auto& [label, levelId] : levelInfo) labels.push_back(label);
    dropdown.clear();
    dropdown.add(labels);
}

void PopupGotoLevelInput::onStart() {
    _StartLevel = levelInfo.get(_startDropdownLevel->selected());
    const auto level = findOrRefuse(_StartLevel, "start");
    if (!level) return;
    GameWorld::getInstance()->moveTo(level);
    SessionMan::getInstance()->mark(SessionMan::kNextLevelIsFree);
    LoadingScene::GotoScene(GameUtil::GetPageName(PageNumber::P001));
}

void PopupAutoLevelInput::onAwake() {
    // The base has to run first: it collects the labels that the end dropdown is filled with too.
    LevelInputPopup::onAwake();
    fill(*_endDropdownLevel);
    // With nothing stored the default of 1 switches it on. The handler is attached afterwards, so
    // this first setting is not written back.
    oneByOne->IsOn(PlayerPrefsEx::GetInt(kOneByOneKey, 1) == 1);
    oneByOne->OnValueChanged = [](bool isOn) { PlayerPrefsEx::SetBool(kOneByOneKey, isOn); };
}

void PopupAutoLevelInput::onStart() {
    _StartLevel = levelInfo.get(_startDropdownLevel->selected());
    _EndLevel = levelInfo.get(_endDropdownLevel->selected());
    const auto first = findOrRefuse(_StartLevel, "start");
    // The end level is looked up only after a good start level, so two bad choices bring one
    // message.
    const auto last = first ? findOrRefuse(_EndLevel, "end") : nullptr;
    if (!last) return;
    if (last->displayId < first->displayId) return refuseInput("The end level comes before the start level.");
    AutoplayLevelsMan::getInstance()->playLevels(*first, *last);
}

}
